/*
 * Builds a Figure from its source. The Assembler goes through the parts joint by joint and gathers
 * triangles in the space of their joints, descending into shapes and other figures; one
 * MeshBuilder carries the current joint, paint, placing and random sequence through these calls.
 * BuildFigure then sorts a room's triangles, stands them at rest to find bounds and shade, and
 * packs them. Triangles and shade are matched by index, so nothing may be reordered once the rest
 * triangles are made.
 */
#include "platform/figures/FigureBuilder.h"

#include <fmt/format.h>

#include "platform/figures/Land.h"
#include "platform/figures/MeshBuilder.h"
#include "platform/figures/Posing.h"
#include "platform/figures/RoomParts.h"
#include "platform/figures/Shade.h"
#include "platform/figures/Turns.h"

namespace platform {

using glm::vec2;
using glm::vec3;

namespace {

constexpr int kDeepestPlace = 6;   // deeper, shapes are placed in each other in a circle

// Works from right to left: scale, then turn and move, then swing about the y axis of the
// surrounding space. With a ring step of 60, copy 2 stands 120 degrees round. The row step comes
// before the swing, so a ring and a row together make a spiral.
glm::mat4 PlaceOf(const FigurePart& part, int copy) {
    const float number = static_cast<float>(copy);
    return TurnedY(part.RingStart + part.RingStep * number) * Placed(part.At + part.RowStep * number, part.Turn) *
           Scaled(part.Scale);
}

class Assembler {
public:
    explicit Assembler(FigureReader& reader) : _reader(reader) {}

    std::vector<MeshVertex> Assemble(const FigureSource& source, int depth = 0);

private:
    void AddAll(MeshBuilder& mesh, const FigureSource& source, const std::vector<FigurePart>& parts, int depth);
    void AddOnLand(MeshBuilder& mesh, const FigureSource& source, const FigurePart& part, int depth);
    void AddOne(MeshBuilder& mesh, const FigureSource& source, const FigurePart& part, int depth);
    void AddFigure(MeshBuilder& mesh, const FigurePart& part, int depth);

    FigureReader& _reader;
    // Kept in the space of their figure, not of its joints, so one entry serves every place where
    // that figure is used during this build.
    std::map<std::string, std::vector<MeshVertex>, std::less<>> _placed;   // other figures, at rest
};

std::vector<MeshVertex> Assembler::Assemble(const FigureSource& source, int depth) {
    MeshBuilder mesh;
    // A name that is no joint stands for a pair: "arm" is built on "armL" and again, mirrored in
    // x, on "armR".
    for (const auto& [joint, parts] : source.On) {
        mesh.Joint = source.JointIndex(joint);
        if (mesh.Joint >= 0) {
            AddAll(mesh, source, parts, depth);
            continue;
        }
        mesh.Joint = source.JointIndex(joint + "L");
        AddAll(mesh, source, parts, depth);
        mesh.Joint = source.JointIndex(joint + "R");
        // Holds until the end of this round of the loop, so the left side has to be added before
        // it.
        const MeshBuilder::Placing mirrored(mesh, Scaled({-1, 1, 1}));
        AddAll(mesh, source, parts, depth);
    }
    return std::move(mesh.Vertices);
}

void Assembler::AddAll(MeshBuilder& mesh, const FigureSource& source, const std::vector<FigurePart>& parts, int depth) {
    for (const FigurePart& part : parts) {
        // Parts that grow wild or line the road get their places from the land and do not use
        // `Copies`.
        if (part.Wild >= 0 || part.Along.z > 0) {
            AddOnLand(mesh, source, part, depth);
            continue;
        }
        for (int copy = 0; copy < part.Copies; copy++) {
            // Remembers where this copy begins, so that its tone reaches both of its mirrored
            // halves and nothing earlier.
            const std::size_t from = mesh.Vertices.size();
            glm::mat4 place = PlaceOf(part, copy);
            if (part.Spread != vec3(0)) {
                Scatter& random = mesh.Random;
                // Braces keep the draws in the order x, y, z.
                const vec3 aside{random.Around0(part.Spread.x), random.Around0(part.Spread.y),
                                 random.Around0(part.Spread.z)};
                const float turn = random.Around0(180), size = random.Between(.7f, 1.3f);
                // The shift happens in the surrounding space, while the turn and size apply about
                // the copy's own origin, so they do not carry it away.
                place = Moved(aside) * place * TurnedY(turn) * Scaled(vec3(size));
            }
            // The mirrored half reuses the same place, random spread included, and is thus an
            // exact counterpart.
            for (const float side : {1.f, -1.f}) {
                const MeshBuilder::Placing placed(mesh, Scaled({side, 1, 1}) * place);
                AddOne(mesh, source, part, depth);
                if (!part.Both) break;
            }
            // A part that stands alone keeps its colour. Skipping takes no number from the
            // sequence, so giving a part a tone also changes the random choices after it.
            if (part.Tone <= 0 || part.Copies == 1) continue;
            // One brightness for the whole copy: a tone of .1 gives .9 to 1.1.
            const float brightness = 1 + mesh.Random.Around0(part.Tone);
            for (MeshVertex& vertex : std::span(mesh.Vertices).subspan(from)) vertex.Colour *= brightness;
        }
    }
}

// Relies on Fail not coming back, as the next line follows the pointer.
const Land& LandOf(const FigureSource& source, const FigurePart& part) {
    if (!source.Ground) part.Where.Fail("this needs land; say \"land\" above it");
    return *source.Ground;
}

void Assembler::AddOnLand(MeshBuilder& mesh, const FigureSource& source, const FigurePart& part, int depth) {
    for (const glm::mat4& place : LandOf(source, part).PlacesOf(part, mesh.Random)) {
        const std::size_t from = mesh.Vertices.size();
        // What grows wild is scattered around `at`, what lies along the road is moved by it.
        const vec3 aside = part.Wild >= 0 ? vec3(0, part.At.y, 0) : part.At;
        const MeshBuilder::Placing placed(mesh, place * Placed(aside, part.Turn) * Scaled(part.Scale));
        AddOne(mesh, source, part, depth);
        const float brightness = 1 + mesh.Random.Around0(part.Tone);
        for (MeshVertex& vertex : std::span(mesh.Vertices).subspan(from)) vertex.Colour *= brightness;
    }
}

// Has to run before a part's sizes are read by index. `which` completes the message for whoever
// writes the figure.
void NeedSizes(const FigurePart& part, std::size_t least, const char* which) {
    if (part.Sizes.size() < least)
        part.Where.Fail(
            fmt::format("the part of \"{}\" has {} sizes, but needs {}", part.Material, part.Sizes.size(), which));
}

/// Sizes from the second on, taken together in pairs or fours.
template <class Group>
std::vector<Group> GroupsOf(const FigurePart& part) {
    // A vec2 takes 2 numbers, a vec4 takes 4. Sizes 6, .5, 0, .3, 1 as vec2 leave out the 6 and
    // give (.5, 0) and (.3, 1). At least one size must be there, or the subtraction wraps round.
    constexpr std::size_t kEach = sizeof(Group) / sizeof(float);
    if ((part.Sizes.size() - 1) % kEach)
        part.Where.Fail(fmt::format(
            "the part of \"{}\" has a number too many or too few: after the first they come in groups of {}",
            part.Material, kEach));
    std::vector<Group> groups;
    for (std::size_t i = 1; i < part.Sizes.size(); i += kEach) {
        Group group{};
        for (std::size_t k = 0; k < kEach; k++) group[static_cast<glm::length_t>(k)] = part.Sizes[i + k];
        groups.push_back(group);
    }
    return groups;
}

int SidesOf(const FigurePart& part) {
    const float sides = part.Sizes[0];
    // Sizes are floats, so 6.5 is refused here instead of being cut to 6 unnoticed.
    if (sides < 3 || sides > 64 || sides != std::floor(sides))
        part.Where.Fail(fmt::format("\"{}\" sides are not possible; say 3 to 64", sides));
    return static_cast<int>(sides);
}

void AddCloth(MeshBuilder& mesh, const FigurePart& part) {
    NeedSizes(part, 3, "width above, width below and length");
    if (part.Grid.x < 1 || part.Grid.y < 1) part.Where.Fail("the cloth's grid needs at least one column and one row");
    const float above = part.Sizes[0], below = part.Sizes[1], length = part.Sizes[2];
    // u runs across the cloth and v down it, both 0 to 1; y starts at 0 and goes down to -length.
    const auto at = [&](float u, float v) {
        const float x = (u - .5f) * 2;
        // Rounding, not cutting, finds the column even if u times the columns comes out a hair too
        // small.
        const bool fold = std::lround(u * static_cast<float>(part.Grid.x)) % 2;   // every other column comes forward
        // Raises the middle of the hem into a notch. It is deepest at x = 0 and gone from about
        // .75 outwards; at the hem its depth is all of Fork.x, further up it leans towards the
        // share Fork.y.
        const float cut = part.Fork.x * std::max(0.f, 1 - std::abs(x) * 1.34f) * glm::mix(part.Fork.y, 1.f, v);
        // Columns that come forward also hang lower by `Ragged`, growing from nothing at the top.
        return vec3(-x * glm::mix(above, below, v) * .5f, -length * v - (fold ? part.Ragged * v : 0) + cut,
                    part.Lean.x * v - part.Fold * (.35f + v) * (fold ? 1.f : -.25f) + part.Bow * x * x * (1 - v * .3f));
    };
    mesh.Sheet(part.Grid, at, part.Thick);
}

/// Colours from foot to tip, along the part's own upright axis.
void Fade(std::span<MeshVertex> vertices, const glm::mat4& place, const vec3 (&colours)[3]) {
    // Heights are measured with the placing undone, so a leaning or lying part still fades along
    // its own length.
    const glm::mat4 own = glm::inverse(place);
    float low = 1e9f, high = -1e9f;
    const auto height = [&](const MeshVertex& v) { return (own * glm::vec4(v.Place, 1)).y; };
    for (const MeshVertex& v : vertices) low = std::min(low, height(v)), high = std::max(high, height(v));
    constexpr float kMiddle = .45f;
    for (MeshVertex& v : vertices) {
        // The lower limit keeps a part without height from dividing by zero; it gets the foot's
        // colour throughout.
        const float t = (height(v) - low) / std::max(high - low, 1e-4f);
        // Replaces the painted colour. The middle one is reached at .45, so t = .225 is half foot
        // and half middle.
        v.Colour = t < kMiddle ? glm::mix(colours[0], colours[1], t / kMiddle)
                               : glm::mix(colours[1], colours[2], (t - kMiddle) / (1 - kMiddle));
    }
}

// Adds one part at the mesh's current placing and joint. A Place leads back into AddAll or
// AddFigure one level deeper; the other kinds check their sizes first and then build triangles.
void Assembler::AddOne(MeshBuilder& mesh, const FigureSource& source, const FigurePart& part, int depth) {
    if (part.Kind == PartKind::Place) {
        // A circle cannot be told from deep nesting, so the depth decides. Shapes and figures
        // count together.
        if (depth > kDeepestPlace) part.Where.Fail(fmt::format("\"{}\" is placed within itself", part.Material));
        const auto shape = source.Shapes.find(part.Material);
        // A shape of the source hides a figure of the same name.
        if (shape != source.Shapes.end()) AddAll(mesh, source, shape->second, depth + 1);
        else AddFigure(mesh, part, depth + 1);
        return;
    }
    const auto paint = source.Materials.find(part.Material);
    if (paint == source.Materials.end()) part.Where.Fail(fmt::format("there is no material \"{}\"", part.Material));
    // The mesh is shared by all parts, so the paint is set anew before each one.
    mesh.Paint = paint->second;
    const std::size_t from = mesh.Vertices.size();
    const auto& n = part.Sizes;
    switch (part.Kind) {
        case PartKind::Box:
            NeedSizes(part, 3, "width, height and depth");
            mesh.Box({n[0], n[1], n[2]}, part.Bevel);
            break;
        case PartKind::Block:
            NeedSizes(part, 5, "width and depth below, width and depth above, and height");
            mesh.Block({n[0], n[1]}, {n[2], n[3]}, n[4], part.Bevel, part.Lean);
            break;
        case PartKind::Round: {
            NeedSizes(part, 5, "sides, then radius and height of at least two rings");
            const int sides = SidesOf(part);
            // Flat starts half a side further round: 30 degrees for 6 sides.
            mesh.Round(GroupsOf<vec2>(part), sides, part.Flat ? 180.f / static_cast<float>(sides) : part.Arc.x,
                       part.Arc.y);
            break;
        }
        case PartKind::Plate:
            NeedSizes(part, 7, "depth, then x and y of at least three corners");
            mesh.Plate(GroupsOf<vec2>(part), n[0], part.Bevel);
            break;
        case PartKind::Tube:
            NeedSizes(part, 9, "sides, then x, y, z and radius of at least two rings");
            mesh.Tube(GroupsOf<glm::vec4>(part), SidesOf(part), part.Oval);
            break;
        case PartKind::Cloth:
            AddCloth(mesh, part);
            break;
        case PartKind::Masonry:
            NeedSizes(part, 5, "width, height, depth, height of a course and width of a block");
            if (n[3] <= 0 || n[4] <= 0) part.Where.Fail("courses and blocks need a size above 0");
            AddMasonry(mesh, {n[0], n[1], n[2]}, n[3], n[4], part.Tone);
            break;
        case PartKind::Cliff:
            NeedSizes(part, 4, "width, height, roughness and width of a facet");
            if (n[3] <= 0) part.Where.Fail("facets need a width above 0");
            AddCliff(mesh, {n[0], n[1]}, n[2], n[3], part.Tone);
            break;
        case PartKind::Ground:
            NeedSizes(part, 3, "width, depth and width of a facet");
            LandOf(source, part).AddGround(mesh, source, {n[0], n[1]}, n[2]);
            break;
        case PartKind::Road:
            NeedSizes(part, 2, "its share of the road's width and its height above the ground");
            LandOf(source, part).AddRoad(mesh, n[0], n[1]);
            break;
        // What is left are the kinds of floor, which AddFloor tells apart itself. Fractions of
        // columns and rows are cut off.
        default:
            NeedSizes(part, 2, "columns and rows");
            AddFloor(mesh, part.Kind, {static_cast<int>(n[0]), static_cast<int>(n[1])}, n.size() > 2 ? n[2] : .105f,
                     part.Share, part.Tone);
    }
    // Comes after the switch, when the part's vertices exist, and touches those from `from` on
    // alone.
    if (part.Fades) Fade(std::span(mesh.Vertices).subspan(from), mesh.Place(), part.Fade);
}

// Adds another figure as a rigid whole. It is read and assembled on first use, and later uses copy
// the stored triangles.
void Assembler::AddFigure(MeshBuilder& mesh, const FigurePart& part, int depth) {
    auto known = _placed.find(part.Material);
    if (known == _placed.end()) {
        if (FigureFile(_reader.Paths(), part.Material).empty())
            part.Where.Fail(fmt::format("there is neither a shape nor a figure \"{}\"", part.Material));
        const FigureSource source = _reader.Read(part.Material);
        // This may come back here for figures within that figure. The result is stored afterwards,
        // so one that contains itself is not found half done but runs into the depth limit.
        std::vector<MeshVertex> vertices = Assemble(source, depth);
        JointMatrices rest;
        // Fills the matrices of this source's joints alone; the others are left unset and must not
        // be used.
        PlaceJoints(source.Joints, {}, rest);
        for (MeshVertex& v : vertices) {
            const glm::mat4& joint = rest[static_cast<std::size_t>(v.Joint)];
            v.Place = vec3(joint * glm::vec4(v.Place, 1));
            // Joints at rest turn and move but do not scale, so their matrix suits normals as it
            // is.
            v.Normal = glm::mat3(joint) * v.Normal;
        }
        known = _placed.emplace(part.Material, std::move(vertices)).first;
    }
    const glm::mat4& place = mesh.Place();
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));   // right for uneven scales as well
    // A negative determinant means the placing mirrors. That reverses the order of the corners and
    // would turn the triangles inside out, so two of them are swapped at the end.
    const bool mirrored = glm::determinant(glm::mat3(place)) < 0;
    const std::size_t from = mesh.Vertices.size();
    for (MeshVertex vertex : known->second) {
        vertex.Place = vec3(place * glm::vec4(vertex.Place, 1));
        vertex.Normal = glm::normalize(turn * vertex.Normal);
        // Its own joints are given up: all of it now moves with the joint it is placed on.
        vertex.Joint = mesh.Joint;
        mesh.Vertices.push_back(vertex);
    }
    if (mirrored)
        for (std::size_t i = from; i + 2 < mesh.Vertices.size(); i += 3)
            std::swap(mesh.Vertices[i + 1], mesh.Vertices[i + 2]);
}

/// The same triangles as they stand at rest.
std::vector<ShadeTriangle> AtRest(std::span<const MeshVertex> vertices, const JointMatrices& rest) {
    std::vector<ShadeTriangle> triangles(vertices.size() / 3);
    for (std::size_t i = 0; i < triangles.size(); i++) {
        const MeshVertex* corners = &vertices[i * 3];
        const glm::mat4& joint = rest[static_cast<std::size_t>(corners->Joint)];
        for (int k = 0; k < 3; k++) triangles[i].Corners[k] = vec3(joint * glm::vec4(corners[k].Place, 1));
        triangles[i].Normal = glm::normalize(glm::mat3(joint) * corners->Normal);
        triangles[i].Casts = corners->Glow < .5f;   // a flame darkens nothing
    }
    return triangles;
}

// Clamps first, since tones can lift a colour above 1. A share of .5 becomes 128.
std::uint8_t Byte(float share) { return static_cast<std::uint8_t>(std::lround(glm::clamp(share, 0.f, 1.f) * 255)); }
// Uses -127 to 127 and leaves out -128, so opposite directions stay exact opposites.
std::int8_t SignedByte(float share) {
    return static_cast<std::int8_t>(std::lround(glm::clamp(share, -1.f, 1.f) * 127));
}

FigureVertex Packed(const MeshVertex& v) {
    return {{v.Place.x, v.Place.y, v.Place.z},
            {SignedByte(v.Normal.x), SignedByte(v.Normal.y), SignedByte(v.Normal.z)},
            SignedByte(std::max(v.Grain, 0.f)),
            {Byte(v.Colour.r), Byte(v.Colour.g), Byte(v.Colour.b)},
            Byte(v.Glow),
            static_cast<std::uint8_t>(v.Joint),
            Byte(v.Gloss),
            Byte(v.Shade)};
}

bool IsRoom(std::string_view file) { return file.starts_with("rooms/"); }

/// Rooms are felt further. Figures and wares stand on a floor; what is seen on cards and what flies does not.
ShadeSettings ShadeFor(std::string_view file) {
    if (IsRoom(file)) return {.Reach = .9f, .Rays = 48, .Strength = 1.05f, .Floor = {}};
    // So a figure under art/items/ gets a floor at height 0, and the rest of art/ gets none.
    const bool floats = file.starts_with("art/") && !file.starts_with("art/items/");
    return {.Reach = .45f, .Rays = 64, .Strength = 1, .Floor = floats ? std::nullopt : std::optional(0.f)};
}

/// What lies flat comes last, since it needs to cast no shadow. Returns how many vertices stand before it.
std::size_t PutLyingLast(std::vector<MeshVertex>& vertices) {
    // Takes the first of a triangle's three corners. All of them must be below .02, and on joint
    // 0, so that nothing on another joint counts as floor.
    const auto lies = [](const MeshVertex* v) {
        constexpr float kFloor = .02f;
        return v->Joint == 0 && v[0].Place.y < kFloor && v[1].Place.y < kFloor && v[2].Place.y < kFloor;
    };
    std::vector<MeshVertex> standing, lying;
    // Moves whole triangles and keeps their order within both groups.
    for (std::size_t i = 0; i + 2 < vertices.size(); i += 3) {
        auto& to = lies(&vertices[i]) ? lying : standing;
        to.insert(to.end(), &vertices[i], &vertices[i] + 3);
    }
    // Has to be counted before the lying ones are appended.
    const std::size_t count = standing.size();
    standing.insert(standing.end(), lying.begin(), lying.end());
    vertices = std::move(standing);
    return count;
}

}   // namespace

Figure BuildFigure(FigureReader& reader, const FigureSource& source, bool shaded) {
    // The Assembler lives for this line alone, so the figures it remembers are not carried over to
    // the next build.
    std::vector<MeshVertex> vertices = Assembler(reader).Assemble(source);
    // The file goes by the name up to its first space: "a b" is looked up as "a". Without a space,
    // find gives npos and substr takes it all.
    const std::string file = FigureFile(reader.Paths(), source.Name.substr(0, source.Name.find(' ')));

    Figure figure;
    figure.Name = source.Name;
    figure.Joints = source.Joints;
    figure.Poses.insert(source.Poses.begin(), source.Poses.end());
    figure.Lights = source.Lights;
    figure.Tiles = source.Tiles;
    figure.Stand = source.Stand;
    // The sorting must come before AtRest, or shade would end up on the wrong vertices.
    figure.Standing = static_cast<std::uint32_t>(IsRoom(file) ? PutLyingLast(vertices) : vertices.size());

    JointMatrices rest;
    PlaceJoints(source.Joints, {}, rest);
    std::vector<ShadeTriangle> triangles = AtRest(vertices, rest);
    // A figure without triangles keeps bounds of 0; otherwise they start inside out, so that the
    // first corner sets both.
    if (!triangles.empty()) figure.Low = vec3(1e9f), figure.High = vec3(-1e9f);
    for (const ShadeTriangle& triangle : triangles)
        for (const vec3& corner : triangle.Corners) {
            figure.Low = glm::min(figure.Low, corner);
            figure.High = glm::max(figure.High, corner);
        }
    if (shaded) {
        const std::vector<float> shade = BakeShade(triangles, ShadeFor(file));
        // One value per vertex, in the order of the triangles' corners.
        for (std::size_t i = 0; i < vertices.size(); i++) vertices[i].Shade = shade[i];
    }
    figure.Vertices.reserve(vertices.size());
    // Packed last, because bounds and shade are worked out from the full floats.
    for (const MeshVertex& vertex : vertices) figure.Vertices.push_back(Packed(vertex));
    return figure;
}

Figure BuildFigure(FigureReader& reader, std::string_view name) { return BuildFigure(reader, reader.Read(name)); }

}   // namespace platform

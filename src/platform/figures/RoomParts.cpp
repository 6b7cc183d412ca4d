/*
 * Builds the floors, block walls and rock faces of rooms into a mesh. A floor goes tile by tile: a
 * lot fixed by the tile's place decides whether it is laid, then the tile gets its own random
 * sequence, tint and place, and one of four helpers shapes it. Walls and rock draw from the mesh's
 * own sequence instead, so they depend on what was drawn from it before. All of them share the
 * mesh's paint: shades are multiplied from a colour saved at the start, never from the last shade,
 * and the three public functions put that colour back at the end.
 */
#include "platform/figures/RoomParts.h"

#include "platform/figures/Turns.h"

namespace platform {

using glm::vec2;
using glm::vec3;

namespace {

using Outline = std::vector<vec2>;
constexpr float kEdge = .484f;   // half a tile, less the joint between two

/// The lot of a tile, 0 to 1: the same in every kind of floor, so that their shares fill each other's gaps.
float LotOf(int x, int z) noexcept {
    // Unsigned products wrap around on overflow, which is well defined; the same sum in int would
    // not be.
    std::uint32_t mixed =
        static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(z) * 668265263u + 5 * 2246822519u;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177u;
    // Sixteen bits over 65536 stay below 1, so a share of {0, 1} takes in every tile.
    return static_cast<float>((mixed ^ (mixed >> 16)) & 0xffff) / 65536.f;
}

Outline Octagon(float edge, float cut) {
    const float in = edge - cut;
    return {{-in, -edge}, {in, -edge}, {edge, -in}, {edge, in}, {in, edge}, {-in, edge}, {-edge, in}, {-edge, -in}};
}

/// Three in ten are cracked through or have lost a corner.
void AddSlabTile(MeshBuilder& mesh, Scatter& random, float top, float cut) {
    constexpr float e = kEdge, kGap = .012f;
    const vec3 colour = mesh.Paint.Colour;
    // Lots 0 to 3 of 13 are the damaged ones: 4 / 13 is about .31.
    const std::uint32_t lot = random.Whole() % 13;
    if (lot == 0) {   // cracked from front to back
        const float a = random.Around0(.15f), b = random.Around0(.15f);
        // The crack runs from a at the front to b at the back. Each piece keeps kGap away from
        // that line, which leaves it .024 wide.
        mesh.Slab({{-e, -e}, {a - kGap, -e}, {b - kGap, e}, {-e, e}}, top, .2f, .026f);
        mesh.Paint.Colour = colour * .95f;
        mesh.Slab({{a + kGap, -e}, {e, -e}, {e, e}, {b + kGap, e}}, top - .006f, .2f, .026f);
    } else if (lot == 1) {   // cracked from side to side, with a bend
        const float a = random.Around0(.12f), b = random.Around0(.12f), bend = .05f + random.Around0(.1f);
        // The bend keeps the same width: its two points lie .03 and .006 below a, again .024
        // apart.
        mesh.Slab({{-e, -e}, {e, -e}, {e, b - kGap}, {bend, a - .03f}, {-e, a - kGap}}, top, .2f, .026f);
        mesh.Paint.Colour = colour * 1.05f;
        mesh.Slab({{-e, a + kGap}, {bend, a - .006f}, {e, b + kGap}, {e, e}, {-e, e}}, top - .004f, .2f, .026f);
    } else if (lot < 4) {   // a corner has broken off and sunk
        // `side` mirrors x, so the lost corner is at the right or the left of the far edge. With
        // lost = .2 the break runs from z = .284 on the side to x = .324 on the far edge, and the
        // sunken piece begins .03 further out on both.
        const float lost = .12f + random.Share() * .10f, side = random.Whole() & 1 ? 1.f : -1.f;
        mesh.Slab({{-e * side, -e}, {e * side, -e}, {e * side, e - lost}, {(e - lost * .8f) * side, e}, {-e * side, e}},
                  top, .2f, .026f);
        mesh.Paint.Colour = colour * .8f;
        mesh.Slab({{e * side, e - lost + .03f}, {e * side, e}, {(e - lost * .8f + .03f) * side, e}}, top - .03f, .16f,
                  .01f);
    } else {
        mesh.Slab(Octagon(e, cut), top, .2f, .03f);
    }
}

/// One plate, broken into three or four worn stones.
void AddFlagTile(MeshBuilder& mesh, Scatter& random, float top) {
    constexpr float e = kEdge, kGap = .010f;
    const vec3 colour = mesh.Paint.Colour;
    const vec2 middle{random.Around0(.12f), random.Around0(.12f)};
    // One point on each side of the tile. Quarter i lies between rim[i] and rim[i + 1] and holds
    // corner[i], which is why both lists go round in the same direction.
    const vec2 rim[4] = {
        {random.Around0(.2f), -e}, {e, random.Around0(.2f)}, {random.Around0(.2f), e}, {-e, random.Around0(.2f)}};
    const vec2 corner[4] = {{e, -e}, {e, e}, {-e, e}, {-e, -e}};
    const int joined = static_cast<int>(random.Whole() % 6);   // this quarter and the next are one stone; 4 and 5: none
    for (int i = 0; i < 4; i++) {
        // The quarter after the joined one is already part of that stone. Without the test for 4,
        // joined = 4 would wrap around and leave out quarter 1.
        if (joined < 4 && i == (joined + 1) % 4) continue;
        Outline stone = {middle, rim[i], corner[i], rim[(i + 1) % 4]};
        // The joined stone skips the rim point between its two quarters and takes both corners:
        // for joined = 3 it uses corners 3 and 0 and ends at rim[1].
        if (i == joined) stone = {middle, rim[i], corner[i], corner[(i + 1) % 4], rim[(i + 2) % 4]};
        vec2 heart(0);
        for (const vec2& point : stone) heart += point / static_cast<float>(stone.size());
        // Drawing the points towards the stone's heart opens the joints. The heart must be
        // complete before the first point moves.
        for (vec2& point : stone) point = glm::clamp(point + glm::normalize(heart - point) * kGap, vec2(-e), vec2(e));
        mesh.Paint.Colour = colour * random.Between(.92f, 1.06f);
        mesh.Slab(stone, top - random.Between(0, .012f), .2f, .022f);
    }
}

/// Five boards, nailed to a frame.
void AddPlankTile(MeshBuilder& mesh, Scatter& random, float top) {
    const Material wood = mesh.Paint;
    Material nail = wood;
    nail.Colour = vec3(58, 56, 68) / 255.f;
    nail.Vary = 0;
    const MeshBuilder::Placing turned(mesh, TurnedY(random.Whole() & 1 ? 90 : 0));
    // Boards are .1936 apart and .1816 wide, so .012 stays open between two of them.
    constexpr float kWidth = 2 * kEdge / 5, kHalf = kWidth / 2 - .006f;
    for (int i = 0; i < 5; i++) {
        const float x = -kEdge + kWidth * (static_cast<float>(i) + .5f);
        // A board ends at .454 or further out, so the nails at .40 always sit on it.
        const float y = top + random.Around0(.012f), end = kEdge - random.Between(0, .03f);
        mesh.Paint.Colour = wood.Colour * random.Between(.82f, 1.1f);
        mesh.Slab({{x - kHalf, -end}, {x + kHalf, -end}, {x + kHalf, end}, {x - kHalf, end}}, y, .1f, .012f);
        mesh.Paint = nail;
        for (const float z : {-.40f, .40f}) {
            const MeshBuilder::Placing placed(mesh, Moved({x, y + .004f, z}));
            mesh.Round(std::array{vec2(.016f, 0), vec2(.010f, .008f)}, 5);
        }
        // The whole material goes back, not just the colour: otherwise the nail's Vary of 0 would
        // stay for the next boards and for later tiles.
        mesh.Paint = wood;
    }
}

/// Iron with a raised middle and four rivets, now and then a grating.
void AddPlateTile(MeshBuilder& mesh, Scatter& random, float top) {
    const vec3 colour = mesh.Paint.Colour;
    const bool grating = random.Whole() % 4 == 0;
    // Under a grating the plate lies .05 deeper, as the ground seen between the bars.
    mesh.Slab(Octagon(kEdge, .05f), top - (grating ? .05f : 0), .2f, .02f);
    if (grating) {
        mesh.Paint.Colour = colour * 1.15f;
        // Seven bars from -.39 to .39, each .045 wide, leave openings of .085.
        for (int i = -3; i <= 3; i++) {
            const MeshBuilder::Placing placed(mesh, Moved({static_cast<float>(i) * .13f, top - .015f, 0}));
            mesh.Box({.045f, .04f, .90f}, .008f);
        }
        for (const float z : {-.44f, .44f}) {
            const MeshBuilder::Placing placed(mesh, Moved({0, top - .012f, z}));
            mesh.Box({.94f, .045f, .07f}, .01f);
        }
    } else {
        mesh.Paint.Colour = colour * .9f;
        mesh.Slab(Octagon(kEdge * .70f, .08f), top + .008f, .03f, .012f);
    }
    mesh.Paint.Colour = colour * 1.25f;
    for (int i = 0; i < 4; i++) {
        // The rivet is moved to a corner first and then turned about the tile's middle. The other
        // way round, all four would land in the same corner.
        const MeshBuilder::Placing placed(mesh, TurnedY(static_cast<float>(i) * 90) * Moved({.40f, top, .40f}));
        mesh.Round(std::array{vec2(.032f, 0), vec2(.026f, .014f), vec2(0, .02f)}, 6);
    }
}

}   // namespace

void AddFloor(MeshBuilder& mesh, PartKind kind, glm::ivec2 tiles, float cut, vec2 share, float tone) {
    const vec3 colour = mesh.Paint.Colour;
    for (int x = 0; x < tiles.x; x++)
        for (int z = 0; z < tiles.y; z++) {
            const float lot = LotOf(x, z);
            // The upper end is left out, so {0, .6} and {.6, 1} together lay each tile exactly
            // once.
            if (lot < share.x || lot >= share.y) continue;
            // A sequence of its own for each tile: a change in one leaves the others as they were.
            Scatter random(static_cast<std::uint32_t>(1 + 7919 * x + 104729 * z), 4);
            mesh.Paint.Colour = colour * ((x + z) & 1 ? .95f : 1.04f) * random.Between(1 - tone, 1 + tone);
            // Centres the floor on the origin: four tiles stand at -1.5 to 1.5, three at -1 to 1.
            const MeshBuilder::Placing placed(mesh,
                                              Moved({static_cast<float>(x) - static_cast<float>(tiles.x - 1) / 2, 0,
                                                     static_cast<float>(z) - static_cast<float>(tiles.y - 1) / 2}));
            const float top = -random.Between(0, .010f);
            if (kind == PartKind::Slabs) AddSlabTile(mesh, random, top, cut);
            else if (kind == PartKind::Flags) AddFlagTile(mesh, random, top);
            else if (kind == PartKind::Planks) AddPlankTile(mesh, random, top);
            else AddPlateTile(mesh, random, top);
        }
    mesh.Paint.Colour = colour;
}

void AddMasonry(MeshBuilder& mesh, vec3 size, float course, float block, float tone) {
    const vec3 colour = mesh.Paint.Colour;
    const float end = size.x / 2;
    int row = 0;
    // `course` and `block` must be above 0, or these loops never end. The .01 keeps rounding from
    // adding a sliver of a course on top.
    for (float y = 0; y < size.y - .01f; y += course, row++) {
        // The last course is cut to fit: a height of 1 in courses of .3 gives .3, .3, .3 and .1.
        const float height = std::min(course, size.y - y);
        float x = -end - (row & 1 ? block * .5f : 0);   // every other course begins with half a block
        while (x < end - .02f) {
            // The half block begins outside the wall and is cut off at its end.
            const float from = std::max(x, -end);
            float to = std::min(x + block * mesh.Random.Between(.8f, 1.25f), end);
            if (end - to < .14f) to = end;   // no splinter at the end of a course
            x = to;
            // x has already moved on, so leaving out a sliver cannot stall the loop.
            if (to - from < .05f) continue;
            mesh.Paint.Colour = colour * mesh.Random.Between(1 - tone, 1 + tone);
            const MeshBuilder::Placing placed(
                mesh, Moved({(from + to) / 2, y + height / 2, -size.z / 2 + mesh.Random.Between(-.02f, .025f)}));
            mesh.Box({to - from - .018f, height - .018f, size.z}, .03f);
        }
    }
    mesh.Paint.Colour = colour;
}

void AddCliff(MeshBuilder& mesh, vec2 size, float rough, float facet, float tone) {
    const vec3 colour = mesh.Paint.Colour;
    // At least two, so that there is a point inside the rim that can move. A width of 3 with
    // facets of .9 gives three columns of 1.
    const int columns = std::max(2, static_cast<int>(std::lround(size.x / facet)));
    const int rows = std::max(2, static_cast<int>(std::lround(size.y / facet)));
    std::vector<vec3> places;
    for (int j = 0; j <= rows; j++)
        for (int i = 0; i <= columns; i++) {
            // The rim keeps its straight outline in x and y, but still stands out in z like the
            // rest. Inner points move by up to .32 of a facet, so two that are a facet apart
            // cannot pass each other.
            const bool rim = i == 0 || i == columns || j == 0 || j == rows;
            const float loose = rim ? 0 : facet * .32f;
            places.push_back({-size.x / 2 + size.x * static_cast<float>(i) / static_cast<float>(columns) +
                                  mesh.Random.Around0(loose),
                              size.y * static_cast<float>(j) / static_cast<float>(rows) + mesh.Random.Around0(loose),
                              mesh.Random.Around0(rough)});
        }
    // Rows lie one after another with columns + 1 points in each: with six columns, at(0, 1) is
    // place 7.
    const auto at = [&](int i, int j) { return places[static_cast<std::size_t>(j * (columns + 1) + i)]; };
    const auto face = [&](vec3 a, vec3 b, vec3 c) {
        mesh.Paint.Colour = colour * mesh.Random.Between(1 - tone, 1 + tone);
        mesh.Triangle(a, b, c);
    };
    for (int j = 0; j < rows; j++)
        for (int i = 0; i < columns; i++) {
            const vec3 a = at(i, j), b = at(i + 1, j), c = at(i + 1, j + 1), d = at(i, j + 1);
            // Either diagonal may part the four corners, which breaks up the grid. All four
            // triangles run counterclockwise seen from +z; keep that order when changing them.
            if (mesh.Random.Whole() & 1) face(a, b, c), face(a, c, d);
            else face(a, b, d), face(b, c, d);
        }
    mesh.Paint.Colour = colour;
}

}   // namespace platform

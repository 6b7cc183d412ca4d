/*
 * Builds boxes, turned bodies, tubes, plates, slabs and sheets as flat-shaded triangles, all of
 * which pass through Triangle: it applies the standing matrix and copies the paint into three new
 * vertices. Each builder first creates a Body, whose destructor goes over the vertices added since
 * and applies gradient and variation, so Paint has to stay as it is until then. `_brightness`
 * brightens bevels and is put back to 1 afterwards. Some builders order their corners to face
 * outwards themselves, others leave that to TriangleFrom and QuadFrom.
 */
#include "platform/figures/MeshBuilder.h"

#include <algorithm>

namespace platform {

using glm::vec2;
using glm::vec3;

/// Everything made while it lives is one body: it is shaded from foot to top and varied from facet to facet.
class MeshBuilder::Body {
public:
    // Keeps an index rather than a pointer, since Vertices may move in memory as it grows.
    explicit Body(MeshBuilder& mesh) : _mesh(mesh), _from(mesh.Vertices.size()) {}
    // Runs on a builder's early return too. Heights are taken after placing, so a body that is
    // turned over still gets Foot at its lower end.
    ~Body() {
        const std::span<MeshVertex> made = std::span(_mesh.Vertices).subspan(_from);
        const Material& paint = _mesh.Paint;
        float low = 1e9f, high = -1e9f;
        for (const MeshVertex& v : made) low = std::min(low, v.Place.y), high = std::max(high, v.Place.y);
        // A level body has no height to divide by; with this least value all of it gets Foot.
        const float height = std::max(high - low, 1e-4f);
        for (MeshVertex& v : made) v.Colour *= glm::mix(paint.Foot, paint.Top, (v.Place.y - low) / height);
        if (paint.Vary <= 0) return;
        for (std::size_t i = 0; i + 2 < made.size(); i += 3) {
            const float brightness = 1 + _mesh.Random.Around0(paint.Vary);
            for (MeshVertex& v : made.subspan(i, 3)) v.Colour *= brightness;
        }
    }
    Body(const Body&) = delete;
    Body& operator=(const Body&) = delete;

private:
    MeshBuilder& _mesh;
    std::size_t _from;
};

void MeshBuilder::PlaceBy(const glm::mat4& place) {
    _place = place;
    // A negative determinant means that the matrix mirrors, which would turn each triangle's front
    // to the back.
    _mirrored = glm::determinant(glm::mat3(place)) < 0;
}

void MeshBuilder::Triangle(vec3 a, vec3 b, vec3 c) {
    // Undoes in advance the reversal that mirroring brings, so callers can order corners as if
    // nothing were mirrored.
    if (_mirrored) std::swap(b, c);
    const vec3 corners[] = {vec3(_place * glm::vec4(a, 1)), vec3(_place * glm::vec4(b, 1)),
                            vec3(_place * glm::vec4(c, 1))};
    const vec3 across = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    const float size = glm::length(across);
    if (size < 1e-9f) return;   // a point or a line: bodies that end in a tip make some
    for (const vec3& corner : corners)
        Vertices.push_back(
            {corner, across / size, Paint.Colour * _brightness, Paint.Glow, Paint.Gloss, Paint.Grain, 1, Joint});
}

void MeshBuilder::Quad(vec3 a, vec3 b, vec3 c, vec3 d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
}

void MeshBuilder::TriangleFrom(vec3 inside, vec3 a, vec3 b, vec3 c) {
    if (glm::dot(glm::cross(b - a, c - a), (a + b + c) / 3.f - inside) < 0) std::swap(b, c);
    Triangle(a, b, c);
}

void MeshBuilder::QuadFrom(vec3 inside, vec3 a, vec3 b, vec3 c, vec3 d) {
    // Compares the normal with the way from `inside` to the middle of the face. Exchanging b and d
    // reverses the order around the quad but keeps it cut from a to c.
    if (glm::dot(glm::cross(c - a, d - b), (a + b + c + d) / 4.f - inside) < 0) std::swap(b, d);
    Quad(a, b, c, d);
}

// ---- boxes

void MeshBuilder::Hexahedron(const std::array<vec3, 8>& corners, float bevel) {
    // A corner's number has a bit for each axis: 1 x, 2 y, 4 z. Each side lists its corners in their order around it.
    constexpr int kSides[6][4] = {{0, 2, 6, 4}, {1, 5, 7, 3}, {0, 4, 5, 1}, {2, 3, 7, 6}, {0, 1, 3, 2}, {4, 6, 7, 5}};
    const auto has = [&](int side, int corner) {
        return std::ranges::find(kSides[side], corner) != std::end(kSides[side]);
    };

    Body body(*this);
    vec3 middle(0);
    for (const vec3& corner : corners) middle += corner / 8.f;

    // Every side is drawn in from its edges by the bevel...
    vec3 inner[6][8];
    for (int side = 0; side < 6; side++) {
        for (int k = 0; k < 4; k++) {
            // Only the entries of a side's own four corners are filled; the loops below pick
            // theirs with `has` and don't touch the rest.
            const int corner = kSides[side][k];
            const vec3 next = corners[kSides[side][(k + 1) & 3]] - corners[corner];
            const vec3 before = corners[kSides[side][(k + 3) & 3]] - corners[corner];
            const float toNext = glm::length(next), toBefore = glm::length(before);
            // Held below half of the shorter edge, so that the insets from both ends can't meet:
            // an edge of .1 with a bevel of .1 is drawn in by .045 at each end.
            const float in = std::min(bevel, .45f * std::min(toNext, toBefore));
            // A body that narrows to a ridge or tip has edges without length, which can't be
            // normalized.
            inner[side][corner] = corners[corner] + (toNext > 1e-6f ? next / toNext * in : vec3(0)) +
                                  (toBefore > 1e-6f ? before / toBefore * in : vec3(0));
        }
        const auto& c = kSides[side];
        QuadFrom(middle, inner[side][c[0]], inner[side][c[1]], inner[side][c[2]], inner[side][c[3]]);
    }
    if (bevel <= 0) return;

    // ... and strips along the edges and triangles at the corners close the gaps.
    _brightness = Paint.Edge;
    // Two sides that share two corners are neighbours: of the 15 pairs, 12 are edges and 3 are
    // opposite sides, which share none.
    for (int a = 0; a < 6; a++)
        for (int b = a + 1; b < 6; b++) {
            int shared[2], count = 0;
            for (int corner = 0; corner < 8; corner++)
                if (has(a, corner) && has(b, corner)) shared[count++] = corner;
            if (count == 2)
                QuadFrom(middle, inner[a][shared[0]], inner[a][shared[1]], inner[b][shared[1]], inner[b][shared[0]]);
        }
    for (int corner = 0; corner < 8; corner++) {
        vec3 around[3];
        int count = 0;
        for (int side = 0; side < 6; side++)
            if (has(side, corner)) around[count++] = inner[side][corner];
        TriangleFrom(middle, around[0], around[1], around[2]);
    }
    _brightness = 1;
}

void MeshBuilder::Box(vec3 size, float bevel) {
    std::array<vec3, 8> corners;
    for (int i = 0; i < 8; i++) corners[i] = size * vec3(i & 1 ? .5f : -.5f, i & 2 ? .5f : -.5f, i & 4 ? .5f : -.5f);
    Hexahedron(corners, bevel);
}

void MeshBuilder::Block(vec2 below, vec2 above, float height, float bevel, vec2 lean) {
    std::array<vec3, 8> corners;
    for (int i = 0; i < 8; i++) {
        // The bit for y picks the upper size and the lean. For i = 6, a top of 1 by 1 and a lean
        // of (.2, 0), the corner lies at x = -.5 + .2 = -.3 and z = .5.
        const bool top = i & 2;
        const vec2 at = (top ? above : below) * vec2(i & 1 ? .5f : -.5f, i & 4 ? .5f : -.5f) + (top ? lean : vec2(0));
        corners[i] = {at.x, top ? height : 0, at.y};
    }
    Hexahedron(corners, bevel);
}

// ---- round bodies

void MeshBuilder::Round(std::span<const vec2> profile, int sides, float from, float arc) {
    Body body(*this);
    constexpr float kTip = 1e-5f;   // a radius below it is a point
    // The angle starts at +z and grows towards +x. With a profile that runs upwards the order of
    // corners below faces outwards; one that runs down would turn the body inside out.
    const auto at = [&](std::size_t ring, int side) {
        const float angle = glm::radians(from + arc * static_cast<float>(side) / static_cast<float>(sides));
        return vec3(std::sin(angle) * profile[ring].x, profile[ring].y, std::cos(angle) * profile[ring].x);
    };
    for (std::size_t ring = 0; ring + 1 < profile.size(); ring++)
        for (int side = 0; side < sides; side++) {
            const vec3 a = at(ring, side), b = at(ring, side + 1), c = at(ring + 1, side + 1), d = at(ring + 1, side);
            if (profile[ring].x < kTip) Triangle(a, c, d);
            else if (profile[ring + 1].x < kTip) Triangle(a, b, c);
            else Quad(a, b, c, d);
        }
    // Part of a turn gets no lids. The small margin allows for an arc that falls short of 360 by
    // rounding.
    if (arc < 359.9f) return;
    const std::size_t last = profile.size() - 1;
    // The lower lid takes its corners the other way round from the upper one, so that it faces
    // down.
    if (profile[0].x > kTip)
        for (int side = 1; side + 1 < sides; side++) Triangle(at(0, 0), at(0, side + 1), at(0, side));
    if (profile[last].x > kTip)
        for (int side = 1; side + 1 < sides; side++) Triangle(at(last, 0), at(last, side), at(last, side + 1));
}

void MeshBuilder::Tube(std::span<const glm::vec4> rings, int sides, vec2 oval) {
    Body body(*this);
    const std::size_t count = rings.size(), last = count - 1;
    std::vector<vec3> corners;
    corners.reserve(count * static_cast<std::size_t>(sides));
    vec3 up(0);
    for (std::size_t i = 0; i < count; i++) {
        // Taken between the neighbours on both sides, so that a ring at a bend leans half way into
        // it; the end rings have just one neighbour. Needs at least two rings, and the two points
        // compared must differ.
        const vec3 along = glm::normalize(vec3(rings[std::min(i + 1, last)]) - vec3(rings[i ? i - 1 : 0]));
        if (i == 0) up = std::abs(along.y) < .9f ? vec3(0, 1, 0) : vec3(1, 0, 0);
        up = glm::normalize(up - along * glm::dot(up, along));   // carried on from ring to ring, so that nothing twists
        const vec3 aside = glm::cross(along, up);
        for (int k = 0; k < sides; k++) {
            const float angle = glm::radians(360.f) * static_cast<float>(k) / static_cast<float>(sides);
            corners.push_back(vec3(rings[i]) +
                              (up * std::cos(angle) * oval.y + aside * std::sin(angle) * oval.x) * rings[i].w);
        }
    }
    const auto at = [&](std::size_t ring, int k) {
        return corners[ring * static_cast<std::size_t>(sides) + static_cast<std::size_t>(k % sides)];
    };
    for (std::size_t i = 0; i < last; i++)
        for (int k = 0; k < sides; k++)
            QuadFrom((vec3(rings[i]) + vec3(rings[i + 1])) / 2.f, at(i, k), at(i, k + 1), at(i + 1, k + 1),
                     at(i + 1, k));
    // The next ring's centre serves as the inside: the lid's own centre lies in its plane and
    // couldn't tell front from back.
    for (int k = 1; k + 1 < sides; k++) TriangleFrom(vec3(rings[1]), at(0, 0), at(0, k), at(0, k + 1));
    for (int k = 1; k + 1 < sides; k++) TriangleFrom(vec3(rings[last - 1]), at(last, 0), at(last, k), at(last, k + 1));
}

// ---- outlines

float SignedArea(std::span<const vec2> outline) noexcept {
    float twice = 0;
    for (std::size_t i = 0; i < outline.size(); i++) {
        const vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        // The edges of a unit square, taken against the clock from the origin, add 0, 1, 1 and 0,
        // which halved gives 1.
        twice += a.x * b.y - b.x * a.y;
    }
    return twice / 2;
}

/// Moves every corner inwards, so that each edge keeps its distance. Sharp corners would run away and are held at
/// `most`.
static std::vector<vec2> Inset(std::span<const vec2> outline, float by, float most) {
    const std::size_t count = outline.size();
    std::vector<vec2> inner(count);
    for (std::size_t i = 0; i < count; i++) {
        const vec2 before = glm::normalize(outline[i] - outline[(i + count - 1) % count]);
        const vec2 after = glm::normalize(outline[(i + 1) % count] - outline[i]);
        // Sum of the normals of the two edges. Scaled by 2 over its squared length it moves both
        // edges by 1: at a square's corner (1, 1) has the squared length 2 and stays (1, 1).
        vec2 inwards(-before.y - after.y, before.x + after.x);
        const float square = glm::dot(inwards, inwards);
        inwards = square > 1e-4f ? inwards * (2 / square) : vec2(-before.y, before.x);
        if (glm::length(inwards) > most) inwards = glm::normalize(inwards) * most;
        inner[i] = outline[i] + inwards * by;
    }
    return inner;
}

/// Cuts an outline that runs against the clock into triangles: always the next corner that has no other inside.
static std::vector<std::size_t> Triangulated(std::span<const vec2> p) {
    const auto turn = [&](std::size_t a, std::size_t b, std::size_t c) {
        return (p[b].x - p[a].x) * (p[c].y - p[a].y) - (p[b].y - p[a].y) * (p[c].x - p[a].x);
    };
    std::vector<std::size_t> left, triangles;
    for (std::size_t i = 0; i < p.size(); i++) left.push_back(i);
    const auto cutOne = [&] {
        for (std::size_t i = 0; i < left.size(); i++) {
            const std::size_t a = left[(i + left.size() - 1) % left.size()], b = left[i],
                              c = left[(i + 1) % left.size()];
            // Corners that bend inwards or lie on a straight line can't be cut yet; they may
            // become free as others go.
            if (turn(a, b, c) <= 1e-9f) continue;
            const bool holds = std::ranges::any_of(left, [&](std::size_t q) {
                return q != a && q != b && q != c && turn(a, b, q) >= 0 && turn(b, c, q) >= 0 && turn(c, a, q) >= 0;
            });
            if (holds) continue;
            triangles.insert(triangles.end(), {a, b, c});
            left.erase(left.begin() + static_cast<std::ptrdiff_t>(i));
            return true;
        }
        return false;   // an outline that crosses itself
    };
    // Five corners give three triangles. If no corner can be cut, the loop ends with more than
    // three left, and these stay uncovered.
    while (left.size() > 3 && cutOne()) {}
    if (left.size() == 3) triangles.insert(triangles.end(), left.begin(), left.end());
    return triangles;
}

void MeshBuilder::Plate(std::vector<vec2> outline, float depth, float bevel) {
    Body body(*this);
    // Inset, Triangulated and the order of the quads below all count on an outline against the
    // clock.
    if (SignedArea(outline) < 0) std::ranges::reverse(outline);
    const std::vector<vec2> face = Inset(outline, bevel, 2.5f);
    // Depth .1 and bevel .02 give a front at .05 and a rim at .03. A bevel of half the depth or
    // more leaves no rim, and the side wall is left out.
    const float front = depth / 2, rim = std::max(0.f, depth / 2 - bevel);
    const std::vector<std::size_t> triangles = Triangulated(face);
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const vec2 a = face[triangles[i]], b = face[triangles[i + 1]], c = face[triangles[i + 2]];
        Triangle(vec3(a, front), vec3(b, front), vec3(c, front));
        Triangle(vec3(a, -front), vec3(c, -front), vec3(b, -front));
    }
    for (std::size_t i = 0; i < outline.size(); i++) {
        const std::size_t j = (i + 1) % outline.size();
        if (bevel > 0) {
            _brightness = Paint.Edge;
            Quad(vec3(outline[i], rim), vec3(outline[j], rim), vec3(face[j], front), vec3(face[i], front));
            _brightness = 1;
        }
        if (rim > 0) Quad(vec3(outline[i], -rim), vec3(outline[j], -rim), vec3(outline[j], rim), vec3(outline[i], rim));
        if (bevel > 0)
            Quad(vec3(face[i], -front), vec3(face[j], -front), vec3(outline[j], -rim), vec3(outline[i], -rim));
    }
}

void MeshBuilder::Slab(std::vector<vec2> outline, float top, float height, float bevel) {
    constexpr int kRings = 3, kSteps = 4;
    Body body(*this);
    if (SignedArea(outline) < 0) std::ranges::reverse(outline);
    const std::vector<vec2> face = Inset(outline, bevel, 2.2f);
    vec2 middle(0);
    for (const vec2& corner : face) middle += corner / static_cast<float>(face.size());
    // Turning y into -z keeps the outline against the clock as seen from above, so the top faces
    // up.
    const auto at = [](vec2 corner, float y) { return vec3(corner.x, y, -corner.y); };
    for (std::size_t i = 0; i < outline.size(); i++) {
        const std::size_t j = (i + 1) % outline.size();
        const auto inner = [&](int ring, int step) {
            const vec2 onRim = glm::mix(face[i], face[j], static_cast<float>(step) / kSteps);
            return at(glm::mix(middle, onRim, static_cast<float>(ring) / kRings), top);
        };
        for (int ring = 0; ring < kRings; ring++)
            for (int step = 0; step < kSteps; step++) {
                // In the innermost ring the inner steps all fall on the middle, where this
                // triangle would have no area. An edge thus gets 4 + 8 + 8 = 20 triangles on top.
                if (ring > 0) Triangle(inner(ring, step), inner(ring + 1, step + 1), inner(ring, step + 1));
                Triangle(inner(ring, step), inner(ring + 1, step), inner(ring + 1, step + 1));
            }
        const float under = top - bevel * .8f;
        _brightness = Paint.Edge;
        Quad(at(outline[i], under), at(outline[j], under), at(face[j], top), at(face[i], top));
        _brightness = 1;
        Quad(at(outline[i], top - height), at(outline[j], top - height), at(outline[j], under), at(outline[i], under));
    }
}

// ---- cloth

void MeshBuilder::Sheet(glm::ivec2 grid, const std::function<vec3(float, float)>& at, float thick) {
    Body body(*this);
    const auto index = [&](int i, int j) { return static_cast<std::size_t>(j * (grid.x + 1) + i); };
    // The index one row past the last is the number of corners: (6 + 1) * (3 + 1) = 28 for a grid
    // of 6 by 3.
    std::vector<vec3> places(index(0, grid.y + 1));
    for (int j = 0; j <= grid.y; j++)
        for (int i = 0; i <= grid.x; i++)
            places[index(i, j)] = at(static_cast<float>(i) / static_cast<float>(grid.x),
                                     static_cast<float>(j) / static_cast<float>(grid.y));

    // The two sides lie apart along smoothed normals, so that folds never gape.
    std::vector<vec3> out(places.size(), vec3(0));
    for (int j = 0; j < grid.y; j++)
        for (int i = 0; i < grid.x; i++) {
            const vec3 corner = places[index(i, j)];
            const vec3 normal = glm::normalize(
                glm::cross(places[index(i + 1, j)] - corner, places[index(i, j + 1)] - corner) + vec3(1e-9f));
            // Neighbouring cells add their normals to the corners they share, so both are moved by
            // the same offset there and stay joined.
            for (const std::size_t k : {index(i, j), index(i + 1, j), index(i, j + 1), index(i + 1, j + 1)})
                out[k] += normal;
        }
    for (vec3& offset : out) offset = glm::normalize(offset) * thick * .5f;

    for (int j = 0; j < grid.y; j++)
        for (int i = 0; i < grid.x; i++) {
            const std::size_t a = index(i, j), b = index(i + 1, j), c = index(i + 1, j + 1), d = index(i, j + 1);
            const auto front = [&](std::size_t k) { return places[k] + out[k]; };
            const auto back = [&](std::size_t k) { return places[k] - out[k]; };
            Quad(front(a), front(b), front(c), front(d));
            Quad(back(a), back(d), back(c), back(b));
            // The rim is closed along the border cells only, with each strip facing outwards.
            if (j == 0) Quad(back(a), back(b), front(b), front(a));
            if (j == grid.y - 1) Quad(front(d), front(c), back(c), back(d));
            if (i == 0) Quad(front(a), front(d), back(d), back(a));
            if (i == grid.x - 1) Quad(back(b), back(c), front(c), front(b));
        }
}

}   // namespace platform

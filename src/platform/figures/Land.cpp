/*
 * Turns the lines under `land` into noise settings, hills, water, a road, level yards and covers,
 * and builds the ground, the road's ribbon and the places of parts from them. Reading fills the
 * fields; afterwards heights come from HeightAt alone, so that mesh, ribbon and parts agree on
 * them. The noise depends on nothing but the place, whereas brightness and scattering draw from
 * the caller's random numbers. A line can name only joints and materials that the source already
 * has.
 */
#include "platform/figures/Land.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/figures/FigureSource.h"
#include "platform/figures/Turns.h"

namespace platform {

using glm::vec2;
using glm::vec3;

namespace {

constexpr int kSteps = 24;      // of a way, from one of its points to the next
constexpr float kYard = .95f;   // radius of the level ground at a place
constexpr float kBed = -.62f;   // the ground below water

// Scrambles a grid corner into a number from 0 to 1. The same corner gives the same number, which
// lets neighbouring cells meet without a step. Negative coordinates wrap around as unsigned
// numbers.
float Lot(int x, int y) {
    std::uint32_t mixed = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177u;
    return static_cast<float>((mixed ^ (mixed >> 16)) & 0xffff) / 65535.f;
}

/// Soft noise, 0 to 1, one hill for each unit.
float Noise(vec2 at) {
    // Rounds down rather than towards zero: -.3 belongs to cell -1 with .7 left, so the pattern
    // runs on across the axes.
    const vec2 cell = glm::floor(at);
    vec2 in = at - cell;
    in = in * in * (3.f - 2.f * in);
    const int x = static_cast<int>(cell.x), y = static_cast<int>(cell.y);
    return glm::mix(glm::mix(Lot(x, y), Lot(x + 1, y), in.x), glm::mix(Lot(x, y + 1), Lot(x + 1, y + 1), in.x), in.y);
}
float FineNoise(vec2 at) {
    return Noise(at) * .55f + Noise(at * 2.1f + vec2(9, 0)) * .28f + Noise(at * 4.3f + vec2(0, 5)) * .17f;
}

/// A curve through all points.
std::vector<vec2> Smoothed(const std::vector<vec2>& points) {
    // Catmull-Rom pieces, with the first and last point doubled where a neighbour is lacking.
    // Point n ends up at index n * kSteps: three points give 2 * 24 + 1 = 49 entries. `points`
    // must not be empty.
    std::vector<vec2> line;
    for (std::size_t i = 0; i + 1 < points.size(); i++) {
        const vec2 a = points[i ? i - 1 : 0], b = points[i], c = points[i + 1],
                   d = points[std::min(i + 2, points.size() - 1)];
        for (int k = 0; k < kSteps; k++) {
            const float t = static_cast<float>(k) / kSteps;
            line.push_back(.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t +
                                  (3.f * b - a - 3.f * c + d) * t * t * t));
        }
    }
    line.push_back(points.back());
    return line;
}

// Measures to the entries of the line, not to the stretches between them, so it relies on the
// close spacing of Smoothed. The answer is at most 99, also for an empty line.
float DistanceTo(const std::vector<vec2>& line, vec2 at) {
    float least = 99;
    for (const vec2& point : line) least = std::min(least, glm::distance(point, at));
    return least;
}

}   // namespace

void Land::ReadWay(TextLines& line, const FigureSource& source, Way& way, bool levels) {
    way.Half = line.Number("half the way's width");
    std::vector<vec2> points;
    while (!line.Done()) {
        if (line.IsNumber()) {
            points.push_back(line.Two());
            continue;
        }
        const std::string_view name = line.Word("a joint, or x and z");
        const int joint = source.JointIndex(name);
        // Fail has to leave the method: a joint of -1 would become a huge index in the next line.
        if (joint < 0) line.Fail(fmt::format("the way leads to \"{}\", but there is no such joint above", name));
        const vec3 place = source.Joints[static_cast<std::size_t>(joint)].Place;
        points.push_back({place.x, place.z});
        if (levels) _yards.push_back({points.back(), vec2(kYard), place.y});
    }
    if (points.size() < 2) line.Fail("a way needs two points");
    way.Line = Smoothed(points);
}

void Land::Read(TextLines& line, const FigureSource& source) {
    // The braces matter: they evaluate their calls from left to right, so numbers are taken in the
    // order in which they are written.
    if (line.TakeIf("relief")) _relief = line.Three();
    else if (line.TakeIf("sides")) _sides = {line.Three(), line.Number()};
    else if (line.TakeIf("hill")) _hills.push_back({line.Two(), line.Two(), line.Number()});
    else if (line.TakeIf("lake")) _lakes.push_back({line.Two(), line.Two()});
    else if (line.TakeIf("yard")) {
        const vec3 yard = line.Three();
        _yards.push_back({{yard.x, yard.z}, vec2(kYard), yard.y});
    } else if (line.TakeIf("river")) ReadWay(line, source, _rivers.emplace_back(), false);
    else if (line.TakeIf("road")) ReadWay(line, source, _road, true);
    else if (line.TakeIf("cover")) {
        Cover cover{.Material = std::string(line.Word("a material"))};
        // Checked here because AddGround looks the material up with `at`, which throws for an
        // unknown name.
        if (!source.Materials.contains(cover.Material))
            line.Fail(fmt::format("there is no material \"{}\"", cover.Material));
        if (line.TakeIf("patch")) cover.What = By::Patch;
        else if (line.TakeIf("steep")) cover.What = By::Steep;
        else if (line.TakeIf("high")) cover.What = By::High;
        else line.Fail("a cover lies by patch, steep or high");
        // From may be the larger one: the cover then fades out as the value grows. The two must
        // differ, since smoothstep divides by their difference.
        cover.From = line.Number();
        cover.To = line.Number();
        _covers.push_back(std::move(cover));
    } else {
        line.Fail(
            fmt::format("land has relief, sides, hill, lake, river, road, yard and cover, but no \"{}\"", line.Peek()));
    }
    line.End();
}

// Layers go on in a fixed order: relief, sides and hills add up, water pulls them down, the road
// overrides water and yards override the road.
float Land::HeightAt(vec2 at) const {
    float height = FineNoise(at * _relief.y + vec2(3, 0)) * _relief.x + _relief.z;
    // 0 on the valley floor, 1 a slope's width beyond it: with the middle at 0, half a width of 4
    // and a slope of 2, x = 5 gives .5. The lower limit also keeps a negative base from pow.
    const float aside = glm::clamp((std::abs(at.x - _sides.x) - _sides.y) / _sides.z, 0.f, 1.5f);
    height += std::pow(aside, 1.4f) * _sides.w * (.55f + .9f * Noise(at * .8f + vec2(0, 3)));
    for (const Spot& hill : _hills)
        height += hill.Height * glm::smoothstep(1.f, 0.f, glm::length((at - hill.At) / hill.Half)) *
                  (.6f + .8f * Noise(at * .9f + vec2(2, 0)));
    float shore = 99;   // how far it is to the water
    // Negative inside the ellipse. The shorter half scales it, so for halves 3 and 2 a point 4.5
    // along x gives (1.5 - 1) * 2 = 1, although the edge is 1.5 away.
    for (const Spot& lake : _lakes)
        shore = std::min(shore, (glm::length((at - lake.At) / lake.Half) - 1) * std::min(lake.Half.x, lake.Half.y));
    for (const Way& river : _rivers) shore = std::min(shore, (DistanceTo(river.Line, at) - river.Half) * 1.8f);
    height = glm::mix(kBed, height, glm::smoothstep(0.f, 1.f, shore));
    if (!_road.Line.empty()) {
        const float beside = glm::smoothstep(1.1f, .35f, DistanceTo(_road.Line, at));
        height = glm::mix(height, .10f + .05f * std::sin(at.y * .7f), beside * .92f);
    }
    for (const Spot& yard : _yards)
        height = glm::mix(height, yard.Height, glm::smoothstep(kYard + .55f, kYard, glm::distance(yard.At, at)));
    return height;
}

void Land::AddGround(MeshBuilder& mesh, const FigureSource& source, vec2 size, float facet) const {
    const Material paint = mesh.Paint;
    const int columns = static_cast<int>(size.x / facet), rows = static_cast<int>(size.y / (facet * .92f));
    std::vector<vec3> places;
    for (int j = 0; j <= rows; j++)
        for (int i = 0; i <= columns; i++) {
            // Moves a corner by at most .225 of a facet to either side, so neighbours in a row
            // can't change places.
            const vec2 loose = vec2(Lot(i + 50, j), Lot(i, j + 90)) - .5f;
            const vec2 at =
                (vec2(static_cast<float>(i) + (j & 1 ? .5f : 0), static_cast<float>(j) * .92f) + loose * .45f) * facet -
                size * .5f;
            places.push_back({at.x, HeightAt(at), at.y});
        }
    const auto face = [&](vec3 a, vec3 b, vec3 c) {
        const vec3 middle = (a + b + c) / 3.f, up = glm::normalize(glm::cross(b - a, c - a));
        // In the order of By, which serves as the index.
        const float values[] = {Noise(vec2(middle.x, middle.z) * .55f), 1 - up.y, middle.y};
        vec3 colour = paint.Colour;
        for (const Cover& cover : _covers)
            colour = glm::mix(colour, source.Materials.at(cover.Material).Colour,
                              glm::smoothstep(cover.From, cover.To, values[static_cast<std::size_t>(cover.What)]));
        mesh.Paint.Colour = colour * mesh.Random.Between(1 - paint.Vary, 1 + paint.Vary);
        mesh.Triangle(a, b, c);
    };
    const auto at = [&](int i, int j) { return places[static_cast<std::size_t>(j * (columns + 1) + i)]; };
    for (int j = 0; j < rows; j++)
        for (int i = 0; i < columns; i++) {
            const vec3 a = at(i, j), b = at(i + 1, j), c = at(i + 1, j + 1), d = at(i, j + 1);
            // Odd rows are shifted by half a facet, so the shorter diagonal changes from row to
            // row; cutting along it keeps the triangles even. Both orders face up.
            if (j & 1) face(a, c, b), face(a, d, c);
            else face(a, d, b), face(b, d, c);
        }
    mesh.Paint = paint;
}

void Land::AddRoad(MeshBuilder& mesh, float width, float above) const {
    const auto edge = [&](std::size_t i, float side) {
        const vec2 along = glm::normalize(_road.Line[i + 1] - _road.Line[i - 1]);
        const float half = _road.Half * width * (1 + .2f * Lot(static_cast<int>(i), side > 0 ? 1 : 2));
        const vec2 at = _road.Line[i] + vec2(-along.y, along.x) * half * side;
        return vec3(at.x, HeightAt(at) + above, at.y);
    };
    const vec3 colour = mesh.Paint.Colour;
    // edge() reads a neighbour on either side, hence the bounds: with 25 points the last strip
    // runs from 21 to 23.
    for (std::size_t i = 1; i + 3 < _road.Line.size(); i += 2) {
        mesh.Paint.Colour = colour * mesh.Random.Between(1 - mesh.Paint.Vary, 1 + mesh.Paint.Vary);
        const vec3 a = edge(i, -1), b = edge(i, 1), c = edge(i + 2, 1), d = edge(i + 2, -1);
        mesh.Triangle(a, b, c);
        mesh.Triangle(a, c, d);
    }
    mesh.Paint.Colour = colour;
}

bool Land::IsWild(vec2 at, float density) const {
    constexpr float kLow = .02f, kHigh = 1.2f;   // above the water, below the bare heights
    const float height = HeightAt(at);
    // Refusing low noise rather than drawing lots makes growth gather in patches.
    if (height < kLow || height > kHigh || Noise(at * .7f + vec2(20, 0)) < density) return false;
    if (!_road.Line.empty() && DistanceTo(_road.Line, at) < _road.Half + .38f) return false;
    return std::ranges::none_of(_yards, [&](const Spot& yard) { return glm::distance(yard.At, at) < kYard + .33f; });
}

std::vector<glm::mat4> Land::PlacesOf(const FigurePart& part, Scatter& random) const {
    std::vector<glm::mat4> places;
    const auto stand = [&](vec2 at, float turn, float size) {
        places.push_back(Moved({at.x, HeightAt(at), at.y}) * TurnedY(turn) * Scaled(vec3(size)));
    };
    if (part.Wild >= 0) {
        constexpr int kTries = 30;   // for each copy: where hardly anything can grow, hardly anything does
        for (int tries = part.Copies * kTries; tries > 0 && places.size() < static_cast<std::size_t>(part.Copies);
             tries--) {
            const vec2 at =
                vec2(part.At.x, part.At.z) + vec2(random.Around0(part.Spread.x), random.Around0(part.Spread.z));
            if (IsWild(at, part.Wild)) stand(at, random.Around0(180), random.Between(.75f, 1.3f));
        }
        return places;
    }
    if (_road.Line.empty()) part.Where.Fail("this lies along a road, but the land has none");
    // Along counts in the way's points: from 1 to 2 becomes entries 24 to 48.
    const auto first = static_cast<std::size_t>(part.Along.x * kSteps);
    const auto last = std::min(_road.Line.size() - 1, static_cast<std::size_t>(part.Along.y * kSteps));
    float next = 0;   // tiles to the next copy: counted from the road's beginning, so that stretches fit together
    for (std::size_t i = 1; i <= last; i++) {
        const vec2 from = _road.Line[i - 1], step = _road.Line[i] - from;
        const float length = glm::length(step);
        // Tiles .5 apart on stretches of .3: one lies at 0, then `next` is .5, and less .3 it is
        // .2, which puts the second .2 into the next stretch. Along.z must be above 0 for this to
        // end.
        for (; next < length; next += part.Along.z) {
            const vec2 at = from + step * (next / length);
            const bool inYard = std::ranges::any_of(
                _yards, [&](const Spot& yard) { return glm::distance(yard.At, at) < kYard + .07f; });
            if (i > first && !inYard) stand(at, glm::degrees(std::atan2(step.x, step.y)), 1);
        }
        next -= length;
    }
    return places;
}

}   // namespace platform

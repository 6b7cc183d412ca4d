// Nearly all of the time of a bake is spent here, so the build compiles this file at full speed and without sanitizers.
#include "platform/figures/Shade.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <thread>

namespace platform {

using glm::vec3;

namespace {

// Four boxes, or four triangles, are tested at once.
using Four = float __attribute__((vector_size(16)));
using FourBits = std::int32_t __attribute__((vector_size(16)));
struct Four3 {
    Four X, Y, Z;
};
Four3 operator-(const Four3& a, const Four3& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
Four Dot(const Four3& a, const Four3& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
Four3 Cross(const Four3& a, const Four3& b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
Four All(float x) { return Four{x, x, x, x}; }
Four3 All(vec3 v) { return {All(v.x), All(v.y), All(v.z)}; }
Four Smaller(Four a, Four b) { return __builtin_elementwise_min(a, b); }
Four Greater(Four a, Four b) { return __builtin_elementwise_max(a, b); }

/// A tree of boxes in which each node has up to four children: nodes, or leaves of four triangles.
class BoxTree {
public:
    struct Triangle {
        vec3 A, B, C;
    };

    explicit BoxTree(std::vector<Triangle> triangles) : _triangles(std::move(triangles)) {
        Build(0, _triangles.size());
    }

    /// The distance to the first triangle along the ray, or `reach`.
    float FirstHit(vec3 from, vec3 along, float reach) const noexcept;

private:
    struct Node {
        Four3 Low, High;
        std::array<std::int32_t, 4> Children;   // below 0: the complement is a leaf's number
    };
    struct Leaf {
        Four3 A, ToB, ToC;
    };

    std::int32_t Build(std::size_t from, std::size_t to);
    std::int32_t BuildLeaf(std::size_t from, std::size_t to);
    std::size_t Split(std::size_t from, std::size_t to);

    std::vector<Triangle> _triangles;
    std::vector<Node> _nodes;
    std::vector<Leaf> _leaves;
};

void Put(Four3& all, int i, vec3 one) { all.X[i] = one.x, all.Y[i] = one.y, all.Z[i] = one.z; }

std::int32_t BoxTree::BuildLeaf(std::size_t from, std::size_t to) {
    Leaf leaf{};   // what is left empty has no area and is never hit
    for (std::size_t i = from; i < to; i++) {
        const Triangle& t = _triangles[i];
        const int slot = static_cast<int>(i - from);
        Put(leaf.A, slot, t.A);
        Put(leaf.ToB, slot, t.B - t.A);
        Put(leaf.ToC, slot, t.C - t.A);
    }
    _leaves.push_back(leaf);
    return ~static_cast<std::int32_t>(_leaves.size() - 1);
}

/// A box around some triangles, and how likely a ray is to meet it.
struct Bounds {
    vec3 Low{1e9f}, High{-1e9f};
    void Add(const Bounds& other) { Low = glm::min(Low, other.Low), High = glm::max(High, other.High); }
    float Area() const {
        const vec3 size = High - Low;
        return size.x < 0 ? 0 : size.x * size.y + size.y * size.z + size.z * size.x;
    }
};

/// Parts the triangles so that a ray has to look at as few of them as possible: tries some planes along each axis and
/// takes the one after which (area of a side) x (triangles in it) is the least.
std::size_t BoxTree::Split(std::size_t from, std::size_t to) {
    constexpr int kSlices = 12;
    const auto begin = _triangles.begin() + static_cast<std::ptrdiff_t>(from);
    const auto end = _triangles.begin() + static_cast<std::ptrdiff_t>(to);
    const auto middle = [](const Triangle& t) { return (t.A + t.B + t.C) / 3.f; };
    Bounds middles;
    for (auto t = begin; t != end; ++t) middles.Add({middle(*t), middle(*t)});
    const vec3 size = glm::max(middles.High - middles.Low, vec3(1e-6f));
    const auto sliceOf = [&](const Triangle& t, int axis) {
        return std::min(kSlices - 1, static_cast<int>((middle(t)[axis] - middles.Low[axis]) / size[axis] * kSlices));
    };
    float best = 1e30f;
    int bestAxis = 0, bestSlice = 0;
    for (int axis = 0; axis < 3; axis++) {
        std::array<Bounds, kSlices> boxes;
        std::array<float, kSlices> counts{}, costs{};
        for (auto t = begin; t != end; ++t) {
            const auto slice = static_cast<std::size_t>(sliceOf(*t, axis));
            boxes[slice].Add({glm::min(t->A, glm::min(t->B, t->C)), glm::max(t->A, glm::max(t->B, t->C))});
            counts[slice]++;
        }
        Bounds below, above;
        float countBelow = 0, countAbove = 0;
        for (std::size_t i = 0; i + 1 < kSlices; i++) {
            const std::size_t j = kSlices - 1 - i;
            below.Add(boxes[i]), countBelow += counts[i], costs[i + 1] += below.Area() * countBelow;
            above.Add(boxes[j]), countAbove += counts[j], costs[j] += above.Area() * countAbove;
        }
        for (int i = 1; i < kSlices; i++)
            if (costs[static_cast<std::size_t>(i)] < best)
                best = costs[static_cast<std::size_t>(i)], bestAxis = axis, bestSlice = i;
    }
    const auto cut = std::partition(begin, end, [&](const Triangle& t) { return sliceOf(t, bestAxis) < bestSlice; });
    if (cut == begin || cut == end) return from + (to - from) / 2;   // all in one place
    return from + static_cast<std::size_t>(cut - begin);
}

std::int32_t BoxTree::Build(std::size_t from, std::size_t to) {
    const auto index = _nodes.size();
    _nodes.emplace_back();
    const std::size_t middle = Split(from, to);
    const std::size_t ends[5] = {from, middle - from > 1 ? Split(from, middle) : middle, middle,
                                 to - middle > 1 ? Split(middle, to) : to, to};
    for (int i = 0; i < 4; i++) {
        vec3 low(1e9f), high(-1e9f);
        if (ends[i] == ends[i + 1]) high = low;   // an empty child is a point that no ray reaches
        for (std::size_t k = ends[i]; k < ends[i + 1]; k++) {
            const Triangle& t = _triangles[k];
            low = glm::min(low, glm::min(t.A, glm::min(t.B, t.C)));
            high = glm::max(high, glm::max(t.A, glm::max(t.B, t.C)));
        }
        const std::int32_t child =
            ends[i + 1] - ends[i] <= 4 ? BuildLeaf(ends[i], ends[i + 1]) : Build(ends[i], ends[i + 1]);
        Node& node = _nodes[index];
        Put(node.Low, i, low);
        Put(node.High, i, high);
        node.Children[static_cast<std::size_t>(i)] = child;
    }
    return static_cast<std::int32_t>(index);
}

float BoxTree::FirstHit(vec3 from, vec3 along, float reach) const noexcept {
    const Four3 origin = All(from), way = All(along), inverse = All(1.f / along);
    struct Visit {
        std::int32_t Child;
        float Distance;
    };
    Visit waiting[96];
    int count = 0;
    waiting[count++] = {0, 0};
    float nearest = reach;
    while (count) {
        const Visit visit = waiting[--count];
        if (visit.Distance >= nearest) continue;
        if (visit.Child < 0) {
            const Leaf& leaf = _leaves[static_cast<std::size_t>(~visit.Child)];
            const Four3 p = Cross(way, leaf.ToC), s = origin - leaf.A, q = Cross(s, leaf.ToB);
            const Four determinant = Dot(leaf.ToB, p), inverted = All(1) / determinant;
            const Four u = Dot(s, p) * inverted, v = Dot(way, q) * inverted, distance = Dot(leaf.ToC, q) * inverted;
            const FourBits hit =
                (u >= All(0)) & (v >= All(0)) & (u + v <= All(1)) & (distance > All(1e-4f)) & (distance < All(nearest));
            for (int i = 0; i < 4; i++)
                if (hit[i]) nearest = std::min(nearest, distance[i]);
            continue;
        }
        const Node& node = _nodes[static_cast<std::size_t>(visit.Child)];
        const Four3 a = node.Low - origin, b = node.High - origin;
        const Four ax = a.X * inverse.X, ay = a.Y * inverse.Y, az = a.Z * inverse.Z;
        const Four bx = b.X * inverse.X, by = b.Y * inverse.Y, bz = b.Z * inverse.Z;
        const Four in = Greater(Greater(Smaller(ax, bx), Smaller(ay, by)), Greater(Smaller(az, bz), All(0)));
        const Four out = Smaller(Smaller(Greater(ax, bx), Greater(ay, by)), Smaller(Greater(az, bz), All(nearest)));
        const FourBits met = in <= out;
        // The nearest child is visited first: what it hits spares the others.
        const int first = count;
        for (int i = 0; i < 4; i++) {
            if (!met[i]) continue;
            int place = count++;
            for (; place > first && waiting[place - 1].Distance < in[i]; place--) waiting[place] = waiting[place - 1];
            waiting[place] = {node.Children[static_cast<std::size_t>(i)], in[i]};
        }
    }
    return nearest;
}

std::vector<vec3> Hemisphere(int rays) {
    std::vector<vec3> directions;
    for (int i = 0; i < rays; i++) {
        const float share = (static_cast<float>(i) + .5f) / static_cast<float>(rays),
                    angle = static_cast<float>(i) * 2.39996323f;   // a sunflower's spiral
        directions.push_back(
            {std::sqrt(share) * std::cos(angle), std::sqrt(share) * std::sin(angle), std::sqrt(1 - share)});
    }
    return directions;
}

/// A ray that runs exactly along an axis would divide by zero.
vec3 NoZero(vec3 v) {
    for (int i = 0; i < 3; i++)
        if (v[i] == 0) v[i] = 1e-6f;
    return v;
}

}   // namespace

std::vector<float> BakeShade(std::span<const ShadeTriangle> triangles, const ShadeSettings& settings) {
    std::vector<BoxTree::Triangle> casting;
    for (const ShadeTriangle& t : triangles)
        if (t.Casts) casting.push_back({t.Corners[0], t.Corners[1], t.Corners[2]});
    std::vector<float> shade(triangles.size() * 3, 1.f);
    if (casting.empty()) return shade;   // only what glows
    const BoxTree tree(std::move(casting));
    const std::vector<vec3> directions = Hemisphere(settings.Rays);

    const auto shadeOf = [&](const ShadeTriangle& triangle, vec3 corner) {
        const vec3 normal = triangle.Normal,
                   middle = (triangle.Corners[0] + triangle.Corners[1] + triangle.Corners[2]) / 3.f;
        const vec3 aside = glm::normalize(glm::cross(std::abs(normal.y) < .9f ? vec3(0, 1, 0) : vec3(1, 0, 0), normal));
        const vec3 up = glm::cross(normal, aside);
        const auto hidden = [&](float towardsMiddle) {
            const vec3 from = corner + (middle - corner) * towardsMiddle + normal * .004f;
            float sum = 0;
            for (const vec3& d : directions) {
                const vec3 along = NoZero(aside * d.x + up * d.y + normal * d.z);
                const float floor = settings.Floor ? (*settings.Floor - from.y) / along.y : -1;
                const float hit =
                    tree.FirstHit(from, along, floor > 0 ? std::min(floor, settings.Reach) : settings.Reach);
                if (hit < settings.Reach) sum += 1 - std::pow(hit / settings.Reach, .7f);
            }
            return sum / static_cast<float>(settings.Rays);
        };
        float dark = hidden(.08f);
        // A corner that is buried in a neighbouring part must not blacken the whole face: look again nearer to the
        // middle.
        if (dark > .62f) dark = std::min(dark, hidden(.5f) * 1.15f);
        return glm::clamp(1 - dark * settings.Strength, 0.f, 1.f);
    };

    std::atomic<std::size_t> next = 0;
    const auto work = [&] {
        constexpr std::size_t kAtOnce = 64;
        for (std::size_t from; (from = next.fetch_add(kAtOnce)) < triangles.size();)
            for (std::size_t i = from; i < std::min(from + kAtOnce, triangles.size()); i++)
                for (std::size_t k = 0; k < 3; k++) shade[i * 3 + k] = shadeOf(triangles[i], triangles[i].Corners[k]);
    };
    // Several figures may be shaded at once: together they take no more helpers than there are other processors.
    static std::atomic<int> idle = static_cast<int>(std::thread::hardware_concurrency()) - 1;
    const auto help = [&] {
        work();
        idle++;
    };
    {
        std::vector<std::jthread> helpers;   // they are waited for at the end of this block
        for (int i = idle.exchange(0); i > 0; i--) helpers.emplace_back(help);
        work();
    }
    return shade;
}

}   // namespace platform

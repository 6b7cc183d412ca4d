/*
 * Turns a list of triangles into a buffer of distinct corners and one index buffer that holds two
 * orders. The constructors settle bounds and the number of standing corners, then Upload merges
 * equal corners and records the layout. The draw methods differ only in the range of indices they
 * take: the first half for the full look, the second for mere shape, and the beginning of the
 * second for shadows.
 */
#include "platform/render/FigureMesh.h"

#include <epoxy/gl.h>

#include <bit>
#include <cstring>

namespace platform {

namespace {

/// Finds records that are alike byte for byte. A flat table, because a map has a hundred thousand corners, and its page
/// shall open at once.
template <class Record>
class Alike {
public:
    // The size is a power of two, so a mask can wrap the slot number, and it exceeds twice the
    // number of records, so a search always meets a free slot. Three records ask for 7 and get 8.
    explicit Alike(std::span<const Record> all) : _all(all), _slots(std::bit_ceil(all.size() * 2 + 1), kFree) {}

    /// The first one like this. Ask for all of them in their order.
    std::uint32_t FirstOf(std::uint32_t record) {
        static_assert(sizeof(Record) % 4 == 0);
        std::uint32_t words[sizeof(Record) / 4];
        std::memcpy(words, &_all[record], sizeof words);
        std::uint64_t hash = 0;
        for (const std::uint32_t word : words) hash = std::rotl((hash ^ word) * 0x9E3779B97F4A7C15ull, 29);
        // A taken slot with a different record sends the search on to the next one, around the end
        // if need be.
        for (std::size_t slot = hash;; slot++) {
            std::uint32_t& found = _slots[slot & (_slots.size() - 1)];
            // The record that claims a free slot gets its own number back; this is how Upload
            // knows that a corner is new.
            if (found == kFree) return found = record;
            if (std::memcmp(&_all[found], words, sizeof words) == 0) return found;
        }
    }

private:
    static constexpr std::uint32_t kFree = ~0u;
    std::span<const Record> _all;
    std::vector<std::uint32_t> _slots;
};

}   // namespace

FigureMesh::FigureMesh(const Figure& figure)
    : _joints(std::max(1, int(figure.Joints.size()))), _low(figure.Low), _high(figure.High) {
    // Standing 0 means that everything casts shadows. Joints are at least 1, so a figure without
    // joints still gets one matrix.
    Upload(figure.Vertices, figure.Standing ? figure.Standing : figure.Vertices.size());
}

// The bounds start inside out, so that the first corner sets both. Without triangles they stay
// that way.
FigureMesh::FigureMesh(std::span<const FigureVertex> triangles) : _low(1e9f), _high(-1e9f) {
    for (const FigureVertex& vertex : triangles) {
        const glm::vec3 place(vertex.Place[0], vertex.Place[1], vertex.Place[2]);
        _low = glm::min(_low, place);
        _high = glm::max(_high, place);
    }
    Upload(triangles, triangles.size());
}

void FigureMesh::Upload(std::span<const FigureVertex> triangles, std::size_t standing) {
    // Flat faces repeat their corners. Each different one is stored and computed once; the orders behind each other
    // are: all triangles as they look, then all triangles as mere shapes, where corners that differ only in their look
    // are one.
    struct Spot {
        // Four members of four bytes leave no padding, which matters because Alike compares raw
        // bytes.
        float Place[3];
        std::uint32_t Joint;
    };
    std::vector<Spot> spots(triangles.size());
    for (std::size_t i = 0; i < triangles.size(); i++) {
        std::memcpy(spots[i].Place, triangles[i].Place, sizeof triangles[i].Place);
        spots[i].Joint = triangles[i].Joint;
    }
    std::vector<FigureVertex> corners;
    std::vector<std::uint32_t> order(triangles.size()), shape(triangles.size());
    Alike<FigureVertex> byLook(triangles);
    Alike<Spot> byPlace(spots);
    for (std::uint32_t i = 0; i < triangles.size(); i++) {
        const std::uint32_t first = byLook.FirstOf(i);
        if (first == i) corners.push_back(triangles[i]);
        // If corner 5 differs from corner 1 only in colour, as in a b c a c d, the corners are a b
        // c d, the order is 0 1 2 0 2 3 and the shape 0 1 2 0 2 1. The order must be filled in
        // before the shape, which looks up the entry of the first corner at that place, perhaps i
        // itself.
        order[i] = first == i ? std::uint32_t(corners.size() - 1) : order[first];
        shape[i] = order[byPlace.FirstOf(i)];
    }
    _all = int(order.size());
    _standing = int(standing);
    order.insert(order.end(), shape.begin(), shape.end());
    // With 65536 corners the highest index is 65535, which still fits 16 bits.
    _wide = corners.size() > 65536;

    _vertices = Buffer(std::as_bytes(std::span(corners)));
    if (_wide) {
        _order = Buffer(std::as_bytes(std::span(order)));
    } else {
        const std::vector<std::uint16_t> narrow(order.begin(), order.end());
        _order = Buffer(std::as_bytes(std::span(narrow)));
    }

    _layout = decltype(_layout)::Make();
    glBindVertexArray(_layout);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices.Name());
    // The vertex array remembers the index buffer, and through the pointers below also the vertex
    // buffer. So both are bound while it is, and it is released at the end before others bind
    // theirs.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _order.Name());
    const auto part = [](GLuint place, GLint count, GLenum type, GLboolean whole, std::size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, type, whole, sizeof(FigureVertex), reinterpret_cast<const void*>(offset));
    };
    part(0, 3, GL_FLOAT, GL_FALSE, offsetof(FigureVertex, Place));
    // GL_TRUE scales bytes: normals to -1 to 1, colours and joints to 0 to 1. Joint 7 therefore
    // reaches the shader as 7 / 255.
    part(1, 4, GL_BYTE, GL_TRUE, offsetof(FigureVertex, Normal));
    part(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(FigureVertex, Colour));
    part(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(FigureVertex, Joint));
    glBindVertexArray(0);
}

namespace {
void DrawPart(std::uint32_t layout, bool wide, int first, int count, int copies) {
    glBindVertexArray(layout);
    // The start is given in bytes: index 300 lies at 600 in a narrow order and at 1200 in a wide
    // one.
    const auto* from = reinterpret_cast<const void*>(std::size_t(first) * (wide ? 4 : 2));
    glDrawElementsInstanced(GL_TRIANGLES, count, wide ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT, from, copies);
}
}   // namespace

void FigureMesh::Draw(int copies) const { DrawPart(_layout, _wide, 0, _all, copies); }
void FigureMesh::DrawShape() const { DrawPart(_layout, _wide, _all, _all, 1); }
// Counts from the start of the shape order, so triangles that stand must come before those that
// lie flat.
void FigureMesh::DrawStanding(int copies) const { DrawPart(_layout, _wide, _all, _standing, copies); }

}   // namespace platform

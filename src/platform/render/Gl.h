#pragma once
#include <array>
#include <cstdint>
#include <glm/glm.hpp>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Owners of what lives on the graphics card. Each is freed with its object and can be moved, not copied. All of them
/// need a living GraphicsDevice.
namespace platform {

/// How the log lines begin that tell of refused calls; see GraphicsDevice.
inline constexpr std::string_view kGlFault = "OpenGL: ";

enum class GlKind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };
std::uint32_t MakeGlName(GlKind kind);
void FreeGlName(GlKind kind, std::uint32_t name) noexcept;
/// How many of each kind live now, in the order of the kinds: what grows from screen to screen is a leak.
using GlNameCounts = std::array<int, 6>;
const GlNameCounts& GlNamesAlive() noexcept;

/// The number of a graphics object, or none. The object goes with its owner.
template <GlKind Kind>
class GlName {
public:
    GlName() = default;
    static GlName Make() { return GlName(MakeGlName(Kind)); }
    GlName(GlName&& other) noexcept : _name(std::exchange(other._name, 0)) {}
    GlName& operator=(GlName&& other) noexcept {
        std::swap(_name, other._name);
        return *this;
    }
    ~GlName() {
        if (_name) FreeGlName(Kind, _name);
    }
    operator std::uint32_t() const { return _name; }

private:
    explicit GlName(std::uint32_t name) : _name(name) {}
    std::uint32_t _name = 0;
};

enum class TextureFormat {
    Rgba,     // colours as the screen shows them
    Light,    // colours as amounts of light, not as sRGB; blending adds light
    Grey,     // one channel: letters, masks, noise
    Shadow,   // depth, read by comparison
    Depth     // depth, read as a number
};
enum class TextureEdge { Clamp, Repeat };

class Texture {
public:
    Texture() = default;
    /// `pixels` fit the format, the top row first; none leaves the contents open.
    Texture(glm::ivec2 size, TextureFormat format, const void* pixels = nullptr, TextureEdge edge = TextureEdge::Clamp);

    /// Replaces a rectangle.
    void Upload(glm::ivec2 at, glm::ivec2 size, const void* pixels);
    /// Copies a rectangle of another one of this format to the place `to`.
    void Take(const Texture& from, glm::ivec2 at, glm::ivec2 size, glm::ivec2 to);
    /// Gives a copy for drawing it at less than half its size. Begin with the one of half the size, at level 1, and
    /// leave none out, down to a single pixel.
    void AddMipmap(int level, const void* pixels);

    glm::ivec2 Size() const { return _size; }
    TextureFormat Format() const { return _format; }
    std::uint32_t Name() const { return _name; }
    explicit operator bool() const { return _name != 0; }

private:
    GlName<GlKind::Texture> _name;
    glm::ivec2 _size{0};
    TextureFormat _format = TextureFormat::Rgba;
};

/// Something that can be drawn on: the screen, or a texture that is drawn on something else later.
class RenderTarget {
public:
    struct Options {
        bool Depth = false;   // so that what is near hides what is far
        int Samples = 1;      // more make edges smooth, but such a target is no picture: copy it to a plain one
        int Colours = 1;      // how many colours a shader writes at once; more than one only with several samples
    };
    RenderTarget() = default;
    RenderTarget(glm::ivec2 size, TextureFormat format) : RenderTarget(size, format, Options()) {}
    RenderTarget(glm::ivec2 size, TextureFormat format, const Options& options);
    /// The window itself.
    static RenderTarget Window(glm::ivec2 size);

    /// What is drawn from now on lands here, over its whole size.
    void Bind() const;
    void Clear(glm::vec4 colour) const;
    /// Copies the lowest rows of one of the colours (0: all rows) into another target, to the height `at`.
    void CopyTo(const RenderTarget& to, int colour = 0, int at = 0, int rows = 0) const;

    /// Fills another target of the same kind with a part of this one: colours or depth, whichever this one has.
    void CopyWindow(const RenderTarget& to, glm::ivec2 from) const;

    glm::ivec2 Size() const { return _size; }
    /// What was drawn, as a texture. It lies upside down: draw it on a canvas with the part `kWhole`.
    const Texture& Picture() const { return _picture; }
    static constexpr glm::vec4 kWhole{0, 1, 1, 0};
    std::uint32_t Name() const { return _name; }

private:
    GlName<GlKind::Framebuffer> _name;
    Texture _picture;
    std::vector<GlName<GlKind::Renderbuffer>> _colours;
    GlName<GlKind::Renderbuffer> _depth;
    glm::ivec2 _size{0};
};

/// Vertices, or one record for each copy of a shape.
class Buffer {
public:
    Buffer() = default;
    explicit Buffer(std::span<const std::byte> bytes);

    /// New contents for this frame. The card's memory only grows.
    void Stream(std::span<const std::byte> bytes);
    std::uint32_t Name() const { return _name; }

private:
    GlName<GlKind::Buffer> _name;
    std::size_t _room = 0;
};

/// Draws a list of records in one call.
class Batch {
public:
    enum class Record {
        Quad,     // a rectangle: the vertex shader makes its corners from gl_VertexID (0 to 3)
        Corner,   // of a triangle
    };
    /// One input of the vertex shader, in the order of their locations.
    struct Input {
        int Numbers;
        std::size_t Offset;
        bool Whole = false;   // int instead of float
    };
    Batch() = default;
    Batch(Record record, std::size_t size, std::span<const Input> inputs);

    template <class T>
    void Draw(const std::vector<T>& records) {
        if (!records.empty()) Draw(std::as_bytes(std::span(records)), int(records.size()));
    }

private:
    void Draw(std::span<const std::byte> records, int count);
    Record _record = Record::Quad;
    Buffer _records;
    GlName<GlKind::VertexArray> _layout;
};

/// A vertex and a fragment shader. An error names the file and the line.
class Program {
public:
    Program() = default;
    /// Reads FOLDER/VERTEX.vert and FOLDER/FRAGMENT.frag. `#include "NAME"` takes in another file of the folder; each
    /// of the `defines` becomes a line `#define ...` before the first one.
    Program(const std::string& folder, const std::string& vertex, const std::string& fragment,
            std::span<const std::string_view> defines = {});

    void Use() const;
    /// Uniforms that the shaders do not use are ignored. Call Use() first.
    void Set(std::string_view name, int value) const;
    void Set(std::string_view name, float value) const;
    void Set(std::string_view name, glm::vec2 value) const;
    void Set(std::string_view name, glm::ivec2 value) const;
    void Set(std::string_view name, const glm::vec3& value) const;
    void Set(std::string_view name, const glm::vec4& value) const;
    void Set(std::string_view name, const glm::mat4& value) const;
    void Set(std::string_view name, std::span<const glm::vec4> values) const;
    void Set(std::string_view name, std::span<const glm::mat4> values) const;
    /// Binds the texture to the sampler's own unit.
    void Set(std::string_view name, const Texture& texture) const;

    explicit operator bool() const { return _name != 0; }

private:
    struct Uniform {
        std::string Name;
        int Place;
        int Unit;   // of a sampler; -1: none
    };
    const Uniform* Find(std::string_view name) const;

    GlName<GlKind::Program> _name;
    std::vector<Uniform> _uniforms;
};

}   // namespace platform

/*
 * Wraps OpenGL's textures, framebuffers, buffers and shader programs. Their names come from
 * MakeGlName and go back through FreeGlName, which keep a tally of living names by kind. Texture
 * data passes through InfoOf, so uploads agree with the storage. A Program reads, compiles and
 * links its shaders at once and lists its uniforms, which Set later finds by name. Methods may
 * leave their objects bound, so a caller binds what it needs anew.
 */
#include "platform/render/Gl.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cctype>
#include <glm/gtc/type_ptr.hpp>
#include <sstream>
#include <stdexcept>

#include "platform/assets/TextLines.h"

namespace platform {

namespace {

// A device belongs to one thread at a time, and so do these.
GlNameCounts namesAlive{};

}   // namespace

std::uint32_t MakeGlName(GlKind kind) {
    GLuint name = 0;
    switch (kind) {
        case GlKind::Texture:
            glGenTextures(1, &name);
            break;
        case GlKind::Buffer:
            glGenBuffers(1, &name);
            break;
        case GlKind::VertexArray:
            glGenVertexArrays(1, &name);
            break;
        case GlKind::Framebuffer:
            glGenFramebuffers(1, &name);
            break;
        case GlKind::Renderbuffer:
            glGenRenderbuffers(1, &name);
            break;
        case GlKind::Program:
            name = glCreateProgram();
    }
    // The kind's number is the index of its tally; FreeGlName takes one off the same entry.
    namesAlive[static_cast<std::size_t>(kind)]++;
    return name;
}

void FreeGlName(GlKind kind, std::uint32_t name) noexcept {
    // Counted before the switch, because the cases return directly.
    namesAlive[static_cast<std::size_t>(kind)]--;
    switch (kind) {
        case GlKind::Texture:
            return glDeleteTextures(1, &name);
        case GlKind::Buffer:
            return glDeleteBuffers(1, &name);
        case GlKind::VertexArray:
            return glDeleteVertexArrays(1, &name);
        case GlKind::Framebuffer:
            return glDeleteFramebuffers(1, &name);
        case GlKind::Renderbuffer:
            return glDeleteRenderbuffers(1, &name);
        case GlKind::Program:
            return glDeleteProgram(name);
    }
}

// A reference to the running tallies, not a snapshot: to compare two moments, copy the first.
const GlNameCounts& GlNamesAlive() noexcept { return namesAlive; }

namespace {

struct FormatInfo {
    // Stored is how the card keeps a pixel; Given and Type describe the caller's memory.
    GLenum Stored, Given, Type;
};
FormatInfo InfoOf(TextureFormat format) {
    switch (format) {
        case TextureFormat::Rgba:
            return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
        case TextureFormat::Light:
            return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
        case TextureFormat::Grey:
            return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
        case TextureFormat::Shadow:
            return {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT};
        case TextureFormat::Depth:
            return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT};
    }
    throw std::invalid_argument("unknown texture format");
}

}   // namespace

Texture::Texture(glm::ivec2 size, TextureFormat format, const void* pixels, TextureEdge edge)
    : _name(decltype(_name)::Make()), _size(size), _format(format) {
    const FormatInfo info = InfoOf(format);
    glBindTexture(GL_TEXTURE_2D, _name);
    // By default OpenGL expects rows to start at multiples of four bytes. A grey picture 5 pixels
    // wide would be read 8 bytes a row and come out slanted; with 1, rows follow each other
    // without gaps.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // With null for pixels this only reserves memory, and the contents are undefined until
    // something is drawn or uploaded.
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(info.Stored), size.x, size.y, 0, info.Given, info.Type, pixels);
    const GLint wrap = edge == TextureEdge::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    // OpenGL ES does not filter depth that is read as plain numbers. Shadow may be linear because
    // there it is the results of comparisons that are blended.
    const GLint filter = format == TextureFormat::Depth ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    if (format == TextureFormat::Shadow) {
        // Reading then gives not the depth but whether the asked depth is less than or equal to
        // it, as a sampler2DShadow needs.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    }
}

// Replaces a rectangle in level 0 only; smaller levels keep what they had. The rectangle must lie
// within the texture, and the pixels must have the format it was made with.
void Texture::Upload(glm::ivec2 at, glm::ivec2 size, const void* pixels) {
    const FormatInfo info = InfoOf(_format);
    glBindTexture(GL_TEXTURE_2D, _name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y, size.x, size.y, info.Given, info.Type, pixels);
}

void Texture::Take(const Texture& from, glm::ivec2 at, glm::ivec2 size, glm::ivec2 to) {
    // OpenGL copies into a texture from a framebuffer, so the source is attached to one that lives
    // only for this call. When it is deleted while bound, reading falls back to the window's
    // framebuffer.
    const auto reader = GlName<GlKind::Framebuffer>::Make();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from._name, 0);
    glBindTexture(GL_TEXTURE_2D, _name);
    // `at` is the corner in the source and `to` the one here. Nothing passes through main memory.
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, to.x, to.y, at.x, at.y, size.x, size.y);
}

void Texture::AddMipmap(int level, const void* pixels) {
    const FormatInfo info = InfoOf(_format);
    // Each level halves the sides, but not below 1: level 7 of 256 x 64 is 2 x 1.
    const glm::ivec2 size = glm::max(_size >> level, 1);
    glBindTexture(GL_TEXTURE_2D, _name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, level, GLint(info.Stored), size.x, size.y, 0, info.Given, info.Type, pixels);
    // From now on sampling expects a full chain, so all levels down to 1 x 1 have to be added
    // before the texture is drawn with.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
}

RenderTarget::RenderTarget(glm::ivec2 size, TextureFormat format, const Options& options)
    : _name(decltype(_name)::Make()), _size(size) {
    glBindFramebuffer(GL_FRAMEBUFFER, _name);
    GLint most = 0;   // one only with some drivers that draw without a card
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // One sample must be asked for as none, or copies between targets are refused.
    const GLsizei samples = std::min(options.Samples, most) > 1 ? std::min(options.Samples, most) : 0;
    // Those not filled in stay GL_NONE, so a depth target writes no colour. There is room for four
    // colours at most.
    GLenum places[4] = {GL_NONE};
    // There are three kinds of storage: a depth texture, a colour texture that shaders can read
    // directly, or multisampled renderbuffers, which cannot be sampled and have to be copied to
    // another target first.
    if (format == TextureFormat::Shadow || format == TextureFormat::Depth) {
        _picture = Texture(size, format);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _picture.Name(), 0);
        glReadBuffer(GL_NONE);
    } else if (options.Samples <= 1) {
        _picture = Texture(size, format);
        places[0] = GL_COLOR_ATTACHMENT0;
        glFramebufferTexture2D(GL_FRAMEBUFFER, places[0], GL_TEXTURE_2D, _picture.Name(), 0);
    } else {
        for (int i = 0; i < options.Colours; i++) {
            _colours.push_back(decltype(_depth)::Make());
            places[i] = GL_COLOR_ATTACHMENT0 + GLenum(i);
            glBindRenderbuffer(GL_RENDERBUFFER, _colours.back());
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, InfoOf(format).Stored, size.x, size.y);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, places[i], GL_RENDERBUFFER, _colours.back());
        }
    }
    glDrawBuffers(options.Colours, places);
    if (options.Depth) {
        _depth = decltype(_depth)::Make();
        glBindRenderbuffer(GL_RENDERBUFFER, _depth);
        // Colour and depth must have the same number of samples, or the framebuffer is incomplete.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth);
    }
    // Catches sizes and combinations that the card refuses, since drawing into an incomplete
    // framebuffer would only raise OpenGL errors.
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("This graphics card cannot draw into a picture of " + std::to_string(size.x) + " x " +
                                 std::to_string(size.y) + " pixels.");
}

RenderTarget RenderTarget::Window(glm::ivec2 size) {
    // Makes no framebuffer of its own: the name stays empty, and CopyTo tests for that.
    RenderTarget window;
    window._size = size;
    return window;
}

void RenderTarget::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, _name);
    // The viewport does not belong to the framebuffer. Without this, the last target's size would
    // still scale what is drawn.
    glViewport(0, 0, _size.x, _size.y);
}

void RenderTarget::Clear(glm::vec4 colour) const {
    Bind();
    // Clearing obeys the scissor, so a clip left over would spare everything outside it. The test
    // stays off afterwards.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(colour.r, colour.g, colour.b, colour.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void RenderTarget::CopyTo(const RenderTarget& to, int colour, int at, int rows) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _name);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to._name);
    // The window has no numbered colour attachments, so its read buffer is left alone.
    if (_name) glReadBuffer(GL_COLOR_ATTACHMENT0 + GLenum(colour));
    if (rows == 0) rows = _size.y;
    // Rows count from the bottom: `rows` 100 with `at` 300 fills rows 300 to 399 of the other
    // target. Source and destination have the same size, and from a multisampled target the
    // samples are merged on the way.
    glBlitFramebuffer(0, 0, _size.x, rows, 0, at, _size.x, at + rows, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void RenderTarget::CopyWindow(const RenderTarget& to, glm::ivec2 from) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _name);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to._name);
    // The other target decides how much is copied: a piece of its full size, beginning at `from`.
    const glm::ivec2 end = from + to._size;
    const bool depth = _picture.Format() == TextureFormat::Depth;
    // Nothing is scaled, and depth may be copied with GL_NEAREST only.
    glBlitFramebuffer(from.x, from.y, end.x, end.y, 0, 0, to._size.x, to._size.y,
                      depth ? GL_DEPTH_BUFFER_BIT : GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Buffer::Buffer(std::span<const std::byte> bytes) : _name(decltype(_name)::Make()), _room(bytes.size()) {
    glBindBuffer(GL_ARRAY_BUFFER, _name);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes.size()), bytes.data(), GL_STATIC_DRAW);
}

void Buffer::Stream(std::span<const std::byte> bytes) {
    if (!_name) _name = decltype(_name)::Make();
    glBindBuffer(GL_ARRAY_BUFFER, _name);
    // Grows by half more than needed and never shrinks. If 1000 bytes do not fit, room for 1500 is
    // made, and later frames up to that size keep it.
    if (bytes.size() > _room) _room = bytes.size() + bytes.size() / 2;
    // Fresh memory, so that the card need not finish the last frame first.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_room), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(bytes.size()), bytes.data());
}

Batch::Batch(Record record, std::size_t size, std::span<const Input> inputs)
    : _record(record), _layout(decltype(_layout)::Make()) {
    // Gives the buffer its name and leaves it bound, because the pointers below record the buffer
    // bound at that moment. Later calls refill the same name, so the layout stays valid.
    _records.Stream({});
    glBindVertexArray(_layout);
    GLuint place = 0;
    for (const Input& input : inputs) {
        const auto* offset = reinterpret_cast<const void*>(input.Offset);
        glEnableVertexAttribArray(place);
        if (input.Whole) glVertexAttribIPointer(place, input.Numbers, GL_INT, GLsizei(size), offset);
        else glVertexAttribPointer(place, input.Numbers, GL_FLOAT, GL_FALSE, GLsizei(size), offset);
        // A divisor of 1 moves on once per quad instead of once per corner, so all four corners
        // see the same record.
        glVertexAttribDivisor(place++, record == Record::Quad ? 1 : 0);
    }
    glBindVertexArray(0);
}

// `count` means records for quads but corners for triangles, and the bytes must hold that many.
void Batch::Draw(std::span<const std::byte> records, int count) {
    _records.Stream(records);
    glBindVertexArray(_layout);
    // Four corners in a strip for each record. As they share all inputs, the vertex shader has to
    // tell them apart by their number.
    if (_record == Record::Quad) glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, count);
    else glDrawArrays(GL_TRIANGLES, 0, count);
}

namespace {

// Some drivers lose track of which text a line came from, so the number of the file is part of the line's number.
constexpr std::size_t kLinesPerFile = 10000;

/// The text of one shader with what it includes.
std::string WithIncludes(const std::string& folder, const std::string& name, std::vector<std::string>& files) {
    const std::string path = folder + "/" + name;
    // File 0 has lines from 1, file 1 from 10001 and so on, and WithFileNames divides them again.
    // This works while a file stays below 10000 lines.
    const std::size_t first = files.size() * kLinesPerFile;
    // Entered before its includes are read, so that they get higher numbers.
    files.push_back(path);
    std::istringstream lines(ReadWholeFile(path, path));
    std::string text = "#line " + std::to_string(first + 1) + "\n";
    std::size_t count = 0;
    for (std::string line; std::getline(lines, line);) {
        count++;
        // Only a line that begins exactly so is an include; one that is indented goes to the
        // driver as it is. The name starts after these ten characters and is looked up in the same
        // folder.
        if (line.rfind("#include \"", 0) != 0) {
            text += line + "\n";
            continue;
        }
        text += WithIncludes(folder, line.substr(10, line.find('"', 10) - 10), files);
        text += "#line " + std::to_string(first + count + 1) + "\n";
    }
    return text;
}

/// Drivers write "0:12(5): error: ..." or "ERROR: 0:12: ...": the place becomes "FILE:12".
std::string WithFileNames(const std::string& log, const std::vector<std::string>& files) {
    std::string text;
    std::istringstream lines(log);
    for (std::string line; std::getline(lines, line);) {
        // If nothing is found, start is npos and digits has wrapped around, so the conditions
        // below check start first.
        const std::size_t start = line.find("0:"), digits = start + 2;
        std::size_t end = digits;
        while (start != std::string::npos && end < line.size() && std::isdigit(static_cast<unsigned char>(line[end])))
            end++;
        if (start != std::string::npos && end > digits) {
            const std::size_t number = std::stoul(line.substr(digits, end - digits)), file = number / kLinesPerFile;
            if (file < files.size())
                line = files[file] + ":" + std::to_string(number % kLinesPerFile) + line.substr(end);
        }
        text += (text.empty() ? "" : "\n") + line;
    }
    return text;
}

std::uint32_t Compiled(GLenum kind, const std::string& folder, const std::string& name, const std::string& head) {
    std::vector<std::string> files;
    // The head comes first because #version must open a shader. The #line that follows it keeps it
    // from shifting the numbers in messages.
    const std::string text = head + WithIncludes(folder, name, files);
    const char* start = text.c_str();
    const std::uint32_t shader = glCreateShader(kind);
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (fine) return shader;
    // Longer logs are cut off here, and the resize drops what was not filled.
    std::string log(4000, '\0');
    GLsizei length = 0;
    glGetShaderInfoLog(shader, GLsizei(log.size()), &length, log.data());
    log.resize(std::size_t(length));
    glDeleteShader(shader);
    throw std::runtime_error(WithFileNames(log, files));
}

}   // namespace

Program::Program(const std::string& folder, const std::string& vertex, const std::string& fragment,
                 std::span<const std::string_view> defines) {
    std::string head =
        "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\nprecision highp "
        "sampler2DShadow;\n";
    // After the version and before the text, so that its #if lines see them. Both shaders get the
    // same head.
    for (const std::string_view define : defines) head += "#define " + std::string(define) + "\n";

    const std::uint32_t first = Compiled(GL_VERTEX_SHADER, folder, vertex + ".vert", head);
    std::uint32_t second = 0;
    try {
        second = Compiled(GL_FRAGMENT_SHADER, folder, fragment + ".frag", head);
    } catch (...) {
        // The first shader is a bare number that nothing frees by itself, so it is deleted before
        // the error goes on.
        glDeleteShader(first);
        throw;
    }
    _name = decltype(_name)::Make();
    for (const std::uint32_t shader : {first, second}) glAttachShader(_name, shader);
    glLinkProgram(_name);
    for (const std::uint32_t shader : {first, second}) {
        glDetachShader(_name, shader);   // or its text and all that was made of it would stay in memory
        glDeleteShader(shader);
    }
    GLint fine = 0;
    glGetProgramiv(_name, GL_LINK_STATUS, &fine);
    if (!fine) {
        char log[2000] = "";
        glGetProgramInfoLog(_name, sizeof log, nullptr, log);
        throw std::runtime_error(folder + "/" + vertex + ".vert and " + fragment + ".frag do not fit together: " + log);
    }

    GLint count = 0;
    int units = 0;
    glGetProgramiv(_name, GL_ACTIVE_UNIFORMS, &count);
    // glUniform1i writes to the program in use, so the sampler units below need this. The program
    // is still in use when the constructor ends.
    glUseProgram(_name);
    for (GLint i = 0; i < count; i++) {
        char name[100] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(_name, GLuint(i), sizeof name, nullptr, &size, &type, name);
        const GLint place = glGetUniformLocation(_name, name);
        if (place < 0) continue;   // it belongs to a block
        const bool sampler = type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW;
        // Samplers get units 0, 1, 2 and so on in the order the driver lists them, fixed for the
        // program's life. Two textures of one program thus do not displace each other, nor do a
        // plain and a shadow sampler meet on one unit.
        if (sampler) glUniform1i(place, units);
        const std::string_view plain = name;
        // Drivers report an array as "uJoints[0]". Cut at the bracket, it is found under the plain
        // name. The unit is -1 for what is not a sampler.
        _uniforms.push_back({std::string(plain.substr(0, plain.find('['))), place, sampler ? units++ : -1});
    }
}

void Program::Use() const { glUseProgram(_name); }

// Null also for a uniform that the driver removed because the shader does not use it. The Set
// functions then do nothing, so one caller can set the same list for all variants of a program, as
// Canvas2D does.
const Program::Uniform* Program::Find(std::string_view name) const {
    for (const Uniform& uniform : _uniforms)
        if (uniform.Name == name) return &uniform;
    return nullptr;
}

// Like the other overloads for numbers, it writes to the program in use, so Use must have been
// called on this one before.
void Program::Set(std::string_view name, int value) const {
    if (auto* at = Find(name)) glUniform1i(at->Place, value);
}
void Program::Set(std::string_view name, float value) const {
    if (auto* at = Find(name)) glUniform1f(at->Place, value);
}
void Program::Set(std::string_view name, glm::vec2 value) const {
    if (auto* at = Find(name)) glUniform2f(at->Place, value.x, value.y);
}
void Program::Set(std::string_view name, glm::ivec2 value) const {
    if (auto* at = Find(name)) glUniform2i(at->Place, value.x, value.y);
}
void Program::Set(std::string_view name, const glm::vec3& value) const {
    if (auto* at = Find(name)) glUniform3f(at->Place, value.x, value.y, value.z);
}
void Program::Set(std::string_view name, const glm::vec4& value) const {
    if (auto* at = Find(name)) glUniform4f(at->Place, value.x, value.y, value.z, value.w);
}
void Program::Set(std::string_view name, const glm::mat4& value) const {
    // GL_FALSE: glm keeps matrices column by column, just as OpenGL expects them.
    if (auto* at = Find(name)) glUniformMatrix4fv(at->Place, 1, GL_FALSE, glm::value_ptr(value));
}
void Program::Set(std::string_view name, std::span<const glm::vec4> values) const {
    // The values must not be empty, since the first is read for its address. Fewer than the
    // shader's array holds is fine: the rest keeps its old contents.
    if (auto* at = Find(name)) glUniform4fv(at->Place, GLsizei(values.size()), glm::value_ptr(values[0]));
}
void Program::Set(std::string_view name, std::span<const glm::mat4> values) const {
    if (auto* at = Find(name))
        glUniformMatrix4fv(at->Place, GLsizei(values.size()), GL_FALSE, glm::value_ptr(values[0]));
}
void Program::Set(std::string_view name, const Texture& texture) const {
    auto* at = Find(name);
    if (!at) return;
    // Takes the unit that the constructor gave this sampler, so the name must be a sampler's. The
    // unit stays active, and a texture bound afterwards lands on it.
    glActiveTexture(GL_TEXTURE0 + GLenum(at->Unit));
    glBindTexture(GL_TEXTURE_2D, texture.Name());
}

}   // namespace platform

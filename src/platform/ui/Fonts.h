#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "platform/assets/ContentPaths.h"

namespace platform {

enum class FontFace : std::uint8_t {
    Title,   // names, titles, buttons
    Text,    // sentences
    Strong   // numbers and what stands out in sentences
};
constexpr int kFontFaces = 3;

/// Their files in the baked folder, where tools/bake puts the ones of the system's font packages: the game needs none
/// installed.
inline constexpr std::array<std::string_view, kFontFaces> kBakedFonts = {
    "fonts/Vollkorn-Black.ttf", "fonts/Manrope-Bold.ttf", "fonts/Manrope-ExtraBold.ttf"};
inline constexpr std::uint32_t kBakedFontVersion = 1;

/// One letter in its place on an endless line. All lengths are shares of the type size.
struct ShapedGlyph {
    std::uint32_t Glyph;
    int Character;   // the first of the characters it stands for
    FontFace Face;
    float X, Y;   // beyond the pen, y up
    float Advance;
};

/// A letter as grey pixels.
struct GlyphPicture {
    int Width = 0, Height = 0;
    int Left = 0, Top = 0;   // from the pen on the baseline to the upper left pixel; Top counts upwards
    std::vector<std::uint8_t> Pixels;
};

/// The typefaces.
class Fonts final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Throws a sentence that names the missing file.
    explicit Fonts(const ContentPaths& paths);
    ~Fonts() override;

    /// Appends the letters for `characters`; `first` is the number of the first one. A character that the face lacks is
    /// taken from another one.
    void Shape(std::span<const char32_t> characters, int first, FontFace face, std::vector<ShapedGlyph>& into);
    /// `pixels` is the type size, `shift` the pen's place between two pixels (0 to 1), `outline` the width of a border
    /// around the letter, which is filled.
    GlyphPicture Draw(FontFace face, std::uint32_t glyph, float pixels, float shift, float outline);
    /// The height of a capital as a share of the type size: what people see as the middle of a line.
    static float CapitalHeight(FontFace face) { return face == FontFace::Title ? 0.64f : 0.72f; }

private:
    struct Library;
    std::unique_ptr<Library> _library;
};

}   // namespace platform

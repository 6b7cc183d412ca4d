/*
 * Chooses glyphs for characters and renders them as grey pixels. The constructor opens each
 * typeface twice over the same bytes: in HarfBuzz, with which Shape finds glyphs and distances,
 * and in FreeType, which looks up characters for Shape and renders for Draw. Glyph number and face
 * from Shape are what Draw takes. Shape measures in shares of the type size, so its result serves
 * all sizes, while Draw works for one size in pixels. Both use state that is kept between calls,
 * the line buffer, the face's size and the stroker, so calls must not overlap.
 */
#include "platform/ui/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ft.h>
#include <hb.h>

#include <cmath>
#include <stdexcept>
#include <string>

#include "platform/assets/BakedFile.h"

namespace platform {

namespace {

// Old-style figures dance in a column of numbers.
constexpr hb_feature_t kFeatures[] = {{HB_TAG('l', 'n', 'u', 'm'), 1, 0, ~0u}, {HB_TAG('k', 'e', 'r', 'n'), 1, 0, ~0u}};

}   // namespace

struct Fonts::Library {
    FT_Library Free = nullptr;
    std::optional<BakedFile> Files[kFontFaces];   // the two libraries read from them
    FT_Face Faces[kFontFaces] = {};
    hb_font_t* Shapers[kFontFaces] = {};
    float UnitsPerSize[kFontFaces] = {};
    hb_buffer_t* Line = hb_buffer_create();
    FT_Stroker Stroker = nullptr;

    // Also runs when the constructor of Fonts throws halfway, hence the checks for null. Stroker
    // and faces belong to the FreeType library and must go before it. The bytes in Files outlive
    // them, because members are destroyed only after this body.
    ~Library() {
        if (Stroker) FT_Stroker_Done(Stroker);
        hb_buffer_destroy(Line);
        for (hb_font_t* shaper : Shapers) hb_font_destroy(shaper);
        for (FT_Face face : Faces)
            if (face) FT_Done_Face(face);
        if (Free) FT_Done_FreeType(Free);
    }
    bool Has(FontFace face, char32_t character) const { return FT_Get_Char_Index(Faces[int(face)], character) != 0; }
    // The wanted face comes first, then the others in the order of the enum. If none has the
    // character, it stays with the wanted face.
    FontFace FaceFor(char32_t character, FontFace wanted) const {
        if (Has(wanted, character)) return wanted;
        for (int i = 0; i < kFontFaces; i++)
            if (Has(FontFace(i), character)) return FontFace(i);
        return wanted;
    }
};

Fonts::Fonts(const ContentPaths& paths) : _library(std::make_unique<Library>()) {
    Library& library = *_library;
    if (FT_Init_FreeType(&library.Free)) throw std::runtime_error("The library for typefaces does not start.");
    FT_Stroker_New(library.Free, &library.Stroker);
    for (int i = 0; i < kFontFaces; i++) {
        const std::string name(kBakedFonts[std::size_t(i)]);
        library.Files[i] = BakedFile::Load(paths, name, kBakedFontVersion);
        if (!library.Files[i])
            throw std::runtime_error(
                "The typeface " + (paths.Baked / name).string() +
                " is missing. A build of everything puts it there, and so does its target `baked`.");
        const std::string_view bytes = library.Files[i]->Bytes();
        if (FT_New_Memory_Face(library.Free, reinterpret_cast<const FT_Byte*>(bytes.data()), FT_Long(bytes.size()), 0,
                               &library.Faces[i]))
            throw std::runtime_error((paths.Baked / name).string() + " is no typeface. Delete it and build again.");
        library.UnitsPerSize[i] = float(library.Faces[i]->units_per_EM);
        // Neither library copies the bytes: both read from Files[i] for as long as they live, so
        // that entry must not be replaced or reset.
        hb_blob_t* file =
            hb_blob_create(bytes.data(), unsigned(bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
        hb_face_t* face = hb_face_create(file, 0);
        library.Shapers[i] = hb_font_create(face);   // measures in the face's own units, so once for all sizes
        // HarfBuzz counts references: the font holds the face and the face holds the blob. After
        // these two calls the font alone keeps them alive, and destroying it frees all three.
        hb_face_destroy(face);
        hb_blob_destroy(file);
    }
}

Fonts::~Fonts() = default;

// Cuts the characters into runs that one face can show and shapes each run by itself, so kerning
// does not reach across a change of face.
void Fonts::Shape(std::span<const char32_t> characters, int first, FontFace face, std::vector<ShapedGlyph>& into) {
    const Library& library = *_library;
    std::size_t begin = 0;
    while (begin < characters.size()) {
        const FontFace used = library.FaceFor(characters[begin], face);
        std::size_t end = begin + 1;
        while (end < characters.size() && library.FaceFor(characters[end], face) == used) end++;

        hb_buffer_t* line = library.Line;
        hb_buffer_reset(line);
        // The last argument is the cluster, which comes back with the glyph and becomes Character.
        // With `first` 10, the third character gets 12, whichever run it falls into.
        for (std::size_t i = begin; i < end; i++) hb_buffer_add(line, characters[i], unsigned(first) + unsigned(i));
        hb_buffer_set_content_type(line, HB_BUFFER_CONTENT_TYPE_UNICODE);
        hb_buffer_guess_segment_properties(line);
        // Must follow the guess, which sets a direction of its own beside script and language. The
        // runs are appended from left to right.
        hb_buffer_set_direction(line, HB_DIRECTION_LTR);
        hb_shape(library.Shapers[int(used)], line, kFeatures, unsigned(std::size(kFeatures)));

        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(line, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(line, &count);
        // Turns units of the face into shares of the type size: with 1000 units per em, an advance
        // of 500 becomes 0.5.
        const float unit = 1 / library.UnitsPerSize[int(used)];
        // After shaping, `codepoint` no longer holds the character but the number of the glyph in
        // its face.
        for (unsigned i = 0; i < count; i++)
            into.push_back({glyphs[i].codepoint, int(glyphs[i].cluster), used, float(places[i].x_offset) * unit,
                            float(places[i].y_offset) * unit, float(places[i].x_advance) * unit});
        begin = end;
    }
}

GlyphPicture Fonts::Draw(FontFace face, std::uint32_t glyph, float pixels, float shift, float outline) {
    const Library& library = *_library;
    const FT_Face source = library.Faces[int(face)];
    // FreeType counts in 64ths of a point, and at 72 dots per inch a point is a pixel: 20.5 pixels
    // are passed as 1312.
    FT_Set_Char_Size(source, 0, FT_F26Dot6(std::lround(pixels * 64)), 72, 72);
    GlyphPicture picture;
    FT_Glyph shape = nullptr;
    if (FT_Load_Glyph(source, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(source->glyph, &shape))
        return picture;   // a damaged letter shows as a gap
    if (outline > 0) {
        FT_Stroker_Set(library.Stroker, FT_Fixed(std::lround(outline * 64)), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes only the outer border, which when filled is the letter grown by `outline` on each
        // side. The last argument frees the plain letter and puts the border in its place.
        FT_Glyph_StrokeBorder(&shape, library.Stroker, false, true);
    }
    FT_Vector pen{FT_Pos(std::lround(shift * 64)), 0};
    // On success the bitmap replaces the outline in `shape`, and on failure the outline stays
    // there, so the one FT_Done_Glyph below fits both cases.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &pen, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        picture.Width = int(drawn->bitmap.width);
        picture.Height = int(drawn->bitmap.rows);
        picture.Left = drawn->left;
        picture.Top = drawn->top;
        picture.Pixels.resize(std::size_t(picture.Width) * std::size_t(picture.Height));
        for (int y = 0; y < picture.Height; y++)
            std::copy_n(drawn->bitmap.buffer + std::ptrdiff_t(y) * drawn->bitmap.pitch, picture.Width,
                        picture.Pixels.begin() + std::ptrdiff_t(y) * picture.Width);
    }
    FT_Done_Glyph(shape);
    // A border wider than the hole of an 8 opens it again, and a narrower one closes it.
    if (outline > 1 && picture.Width > 0) {
        // Calls itself with half the border until that is at most 1: an outline of 3 also draws
        // 1.5 and 0.75. The brighter pixel wins, so what any of them fills stays filled.
        const GlyphPicture narrow = Draw(face, glyph, pixels, shift, outline / 2);
        // Both pictures are measured from the same pen. Left counts to the right and Top upwards,
        // so the differences are taken the other way round: Left -3 and -1 give 2, Top 20 and 18
        // give 2.
        const int left = narrow.Left - picture.Left, top = picture.Top - narrow.Top;
        for (int y = 0; y < narrow.Height; y++) {
            for (int x = 0; x < narrow.Width; x++) {
                auto& pixel = picture.Pixels[std::size_t((y + top) * picture.Width + x + left)];
                pixel = std::max(pixel, narrow.Pixels[std::size_t(y * narrow.Width + x)]);
            }
        }
    }
    return picture;
}

}   // namespace platform

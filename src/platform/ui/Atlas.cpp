/*
 * Packs what the interface draws into two textures, a grey one for letters and icons and a
 * coloured one for pictures, and gives out parts of them. A request looks in a map under a packed
 * key; on a miss the picture is drawn or loaded, placed on its sheet and kept. A sheet without
 * room grows in steps, and once it cannot, it is marked full and BeginFrame replaces it.
 * BeginFrame has to come before the frame's requests, as it also advances the frame number by
 * which unseen pictures are dropped.
 */
#include "platform/ui/Atlas.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/log/EngineLog.h"

namespace platform {

namespace {

constexpr int kSheetSize = 2048, kStep = 256;           // of its height; a fight on a large phone needs two or three
constexpr int kLarge = 900;                             // pixels; two pages of a comic would fill the common texture
constexpr std::uint64_t kForgetAfter = 120;             // frames
constexpr std::chrono::milliseconds kMostInAFrame(3);   // of making pictures, when pages open in steps
constexpr int kSmall = 64;                              // pixels: such pictures never wait, as no icon does

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

/// With colours multiplied by alpha.
Bitmap ToImage(const SDL_Surface& surface) {
    Bitmap image{surface.w, surface.h, std::vector<std::uint8_t>(std::size_t(surface.w) * std::size_t(surface.h) * 4)};
    for (int y = 0; y < surface.h; y++) {
        const auto* from = static_cast<const std::uint8_t*>(surface.pixels) + std::ptrdiff_t(y) * surface.pitch;
        std::uint8_t* to = &image.Pixels[std::size_t(y) * std::size_t(surface.w) * 4];
        for (int x = 0; x < surface.w; x++, from += 4, to += 4) {
            // Adding 127 rounds to the nearest: 200 at alpha 128 gives (25600 + 127) / 255 = 100.
            for (int i = 0; i < 3; i++) to[i] = std::uint8_t((from[i] * from[3] + 127) / 255);
            to[3] = from[3];
        }
    }
    return image;
}

bool IsIconName(std::string_view name) { return name.find_first_of(".:") == name.npos; }

}   // namespace

Atlas::Atlas(Fonts& fonts, const ContentPaths& paths)
    : _folder(paths.Content.string()),
      _fonts(fonts),
      _letters(NewSheet(TextureFormat::Grey, kStep)),
      _pictures(NewSheet(TextureFormat::Rgba, kStep)) {}

Texture Atlas::NewSheet(TextureFormat format, int height) {
    // Letters are read with what lies around them, which must be empty. Pictures bring a border of their own.
    const std::size_t pixels = std::size_t(kSheetSize) * std::size_t(height);
    const std::vector<std::uint8_t> empty(format == TextureFormat::Grey ? pixels : 0);
    return Texture({kSheetSize, height}, format, empty.empty() ? nullptr : empty.data());
}

// Fills rows from left to right, with a free pixel between neighbours. In a width of 2048, a
// picture 50 wide at x 2000 would need 2051, so it starts a new row below the tallest picture of
// the old one. A failed try may already have moved to that row; the next try goes on from there.
std::optional<glm::ivec2> Atlas::Sheet::Place(glm::ivec2 size) {
    const glm::ivec2 room = Kept.Size();
    if (Next.x + size.x + 1 > room.x) Next = {1, Next.y + RowHeight + 1}, RowHeight = 0;
    if (Next.y + size.y + 1 > room.y || size.x + 2 > room.x) return std::nullopt;
    const glm::ivec2 place = Next;
    Next.x += size.x + 1;
    RowHeight = std::max(RowHeight, size.y);
    return place;
}

std::optional<glm::vec4> Atlas::Keep(Sheet& sheet, glm::ivec2 size, const std::uint8_t* pixels) {
    auto place = sheet.Place(size);
    while (!place && sheet.Kept.Size().y < kSheetSize) {
        Grow(sheet);
        place = sheet.Place(size);
    }
    // The sheet is not replaced here, since parts given out in this frame still point into it.
    sheet.Full |= !place;
    if (!place) return std::nullopt;
    sheet.Kept.Upload(*place, size, pixels);
    // Worked out after the loop, because growing changes the height: 64 by 32 pixels at (1, 1) in
    // a sheet 256 high reach from 1/256 to 33/256 in y.
    return glm::vec4(*place, *place + size) / glm::vec4(sheet.Kept.Size(), sheet.Kept.Size());
}

void Atlas::Grow(Sheet& sheet) {
    Growing.Raise();
    const auto before = float(sheet.Kept.Size().y), after = before + kStep;
    Texture larger = NewSheet(sheet.Kept.Format(), int(after));
    larger.Take(sheet.Kept, {0, 0}, sheet.Kept.Size(), {0, 0});
    sheet.Kept = std::move(larger);
    // The pixels stay where they are, so their share of the height shrinks: from 256 to 512, 0.5
    // becomes 128 / 512 = 0.25. Rounding keeps errors from adding up over several growths.
    // References to kept letters and pictures see the change, copies of a part do not.
    const auto shrink = [=](glm::vec4& part) {   // they lie on whole pixels
        part.y = std::round(part.y * before) / after;
        part.w = std::round(part.w * before) / after;
    };
    const bool areLetters = &sheet == &_letters;
    // Icons lie in the letters' sheet and have to shrink with it. A picture with its own texture
    // spans 0 to 1 there and must stay so.
    for (auto& [key, picture] : _keptPictures)
        if (picture.Shown.IsIcon == areLetters && !picture.Own) shrink(picture.Shown.Part);
    if (!areLetters) return;
    for (auto& [key, letter] : _keptLetters) shrink(letter.Part);
}

void Atlas::BeginFrame() {
    _frame++;
    _spent = {};
    _makesPictures = std::exchange(_arePicturesAsked, false);
    // A large picture last seen in frame 10 gives its texture back in frame 130.
    std::erase_if(_keptPictures,
                  [this](const auto& kept) { return kept.second.Own && kept.second.SeenIn + kForgetAfter <= _frame; });
    // Icons go with the letters, as their parts point into the sheet that is replaced. References
    // from FindLetter end here.
    if (_letters.Full) {
        _keptLetters.clear();
        std::erase_if(_keptPictures, [](const auto& kept) { return kept.second.Shown.IsIcon; });
        _letters = {NewSheet(TextureFormat::Grey, kSheetSize)};
    }
    if (_pictures.Full) BeginPicturesAnew();
}

/// What was seen in the last frame is copied: to make all of it again would take too long for one frame.
void Atlas::BeginPicturesAnew() {
    const Sheet before = std::exchange(_pictures, {NewSheet(TextureFormat::Rgba, kSheetSize)});
    // The frame number has already advanced: in frame 50, what was seen in 49 stays and what was
    // last seen in 48 goes. Pictures that found no room go too, so that the next request tries
    // them again.
    std::erase_if(_keptPictures, [this](const auto& kept) {
        return kept.second.IsInSheet() && (kept.second.SeenIn + 1 < _frame || !kept.second.Shown.Exists);
    });
    std::vector<Picture*> seen;
    for (auto& [key, picture] : _keptPictures)
        if (picture.IsInSheet()) seen.push_back(&picture.Shown);
    // In their old order they take no more room than before.
    std::ranges::sort(seen, {}, [](const Picture* picture) { return std::pair(picture->Part.y, picture->Part.x); });
    const glm::vec2 room = before.Kept.Size();
    for (Picture* picture : seen) {
        const glm::ivec2 low = glm::ivec2(glm::round(glm::vec2(picture->Part) * room)) - 1;   // with its border
        const glm::ivec2 high = glm::ivec2(glm::round(glm::vec2(picture->Part.z, picture->Part.w) * room)) + 1;
        const auto place = _pictures.Place(high - low);
        picture->Exists = place.has_value();
        _pictures.Full |= !place;
        if (!place) continue;
        _pictures.Kept.Take(before.Kept, low, high - low, *place);
        // A picture sheet is marked full only at its greatest height, so both sheets have the same
        // size and one division suits the old and the new place.
        const glm::vec2 moved = glm::vec2(*place - low) / room;
        picture->Part += glm::vec4(moved, moved);
    }
}

const Atlas::Letter& Atlas::FindLetter(FontFace face, std::uint32_t glyph, float pixels, float shift, float outline) {
    // Quarters of a pixel are as fine as people see.
    const auto quarters = std::uint64_t(std::lround(std::min(pixels, 1000.f) * 4));
    const auto shifts = std::uint64_t(shift * 4) & 3, border = std::uint64_t(std::lround(outline * 4)) & 255;
    // Bits 0 to 31 hold the glyph, 32 to 45 the size, 46 and 47 the shift, 48 to 55 the outline,
    // and the face lies above. The limit of 1000 pixels gives at most 4000 quarters, which fit
    // into their 14 bits.
    const std::uint64_t key = glyph | quarters << 32 | shifts << 46 | border << 48 | std::uint64_t(face) << 56;
    if (const auto kept = _keptLetters.find(key); kept != _keptLetters.end()) return kept->second;

    // Drawn from the rounded values, so that the result serves each request with the same key:
    // 17.3 pixels become 69 quarters, thus 17.25.
    const GlyphPicture drawn = _fonts.Draw(face, glyph, float(quarters) / 4, float(shifts) / 4, float(border) / 4);
    Letter letter;
    if (drawn.Width > 0) {
        if (const auto part = Keep(_letters, {drawn.Width, drawn.Height}, drawn.Pixels.data()))
            letter = {*part, {drawn.Width, drawn.Height}, {drawn.Left, -drawn.Top}};
    }
    // Empty letters are kept as well and not drawn again. One that found no room stays empty until
    // BeginFrame clears the map.
    return _keptLetters.emplace(key, letter).first->second;
}

int Atlas::NumberOf(std::string_view name) {
    if (const auto found = _numbers.find(name); found != _numbers.end()) return found->second;
    const int number = int(_sources.size());
    _sources.push_back({std::string(name)});
    _numbers.emplace(name, number);
    return number;
}

bool Atlas::IsIcon(int number) const { return IsIconName(_sources[std::size_t(number)].Name); }

// The name is the text before the colon. A picture that was asked for before its source was added
// stays missing until Forget.
void Atlas::AddSource(std::string name, base::Ref<IPictureSource> source) {
    _makers.insert_or_assign(std::move(name), std::move(source));
}

const Atlas::Picture& Atlas::FindPicture(int number, glm::ivec2 pixels, bool canWait) {
    const std::uint64_t key =
        std::uint64_t(number) << 32 | std::uint64_t(pixels.x & 0xFFFF) << 16 | std::uint64_t(pixels.y & 0xFFFF);
    auto kept = _keptPictures.find(key);
    if (kept == _keptPictures.end()) {
        static constexpr Picture kLater;
        const bool isLarge = !IsIcon(number) && std::max(pixels.x, pixels.y) > kSmall;
        // The frame in which a page opens has enough to do with its words.
        if (_opensInSteps && canWait && isLarge && (!_makesPictures || _spent > kMostInAFrame)) {
            // The first frame only notes the wish, and BeginFrame turns it into leave for the next
            // one. There pictures are made until more than 3 ms are spent; the rest come here
            // again, as kLater is not kept. The time is compared before a picture is made, so a
            // slow one can overrun it.
            _arePicturesAsked = true;
            return kLater;
        }
        const auto begin = std::chrono::steady_clock::now();
        kept = _keptPictures.emplace(key, Make(number, pixels)).first;
        _spent += std::chrono::steady_clock::now() - begin;
    }
    kept->second.SeenIn = _frame;
    return kept->second.Shown;
}

Atlas::Picture Atlas::FindOtherSize(int number, glm::ivec2 pixels) {
    KeptPicture* largest = nullptr;
    float width = 0;
    for (auto& [key, kept] : _keptPictures) {
        if (int(key >> 32) != number || !kept.Shown.Exists) continue;
        const glm::vec2 size(key >> 16 & 0xFFFF, key & 0xFFFF), wanted(pixels);
        // Multiplied crosswise to avoid a division: 101 by 150 for a wanted 200 by 300 differs by
        // 300, less than 3% of 30300, and fits. An entry kept under size 0 never matches, as the
        // right side is then 0.
        const bool hasShape = std::abs(size.x * wanted.y - size.y * wanted.x) < 0.03f * size.x * wanted.y;
        if (hasShape && size.x > width) largest = &kept, width = size.x;
    }
    if (!largest) return {};
    largest->SeenIn = _frame;
    return largest->Shown;
}

glm::ivec2 Atlas::OwnSize(int number) {
    Source& source = _sources[std::size_t(number)];
    if (!source.Name.ends_with(".png")) return {0, 0};
    // The picture stays in Whole, so that the first Make need not read the file again.
    if (source.OwnSize.x == 0 && !source.Missing) source.Whole = Load(source, {});
    return source.OwnSize;
}

void Atlas::Forget(std::string_view name) {
    const auto found = _numbers.find(name);
    if (found == _numbers.end()) return;
    std::erase_if(_keptPictures, [&](const auto& kept) { return int(kept.first >> 32) == found->second; });
    // The entry is renewed in place, so numbers held elsewhere stay valid, and Missing and OwnSize
    // start afresh. Its old room on a sheet stays taken until that sheet is replaced.
    _sources[std::size_t(found->second)] = {std::string(name)};
}

Atlas::KeptPicture Atlas::Make(int number, glm::ivec2 pixels) {
    Source& source = _sources[std::size_t(number)];
    KeptPicture made;
    Picture& picture = made.Shown;
    picture.IsIcon = IsIconName(source.Name);
    const Bitmap image = Load(source, pixels);
    source.Whole = {};
    if (image.Pixels.empty()) return made;
    if (!picture.IsIcon && std::max(image.Width, image.Height) > kLarge) {
        made.Own =
            std::make_unique<Texture>(glm::ivec2(image.Width, image.Height), TextureFormat::Rgba, image.Pixels.data());
        // Alone points to a texture on the heap, which stays put when the result is moved into the
        // map.
        picture = {{0, 0, 1, 1}, false, true, made.Own.get()};
        return made;
    }

    std::optional<glm::vec4> part;
    if (picture.IsIcon) {
        std::vector<std::uint8_t> cover(image.Pixels.size() / 4);
        for (std::size_t i = 0; i < cover.size(); i++) cover[i] = image.Pixels[i * 4 + 3];
        part = Keep(_letters, {image.Width, image.Height}, cover.data());
    } else {
        // A border of repeated pixels: smooth edges read a little beyond the picture.
        const int width = image.Width + 2, height = image.Height + 2;
        _framed.resize(std::size_t(width) * std::size_t(height) * 4);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                std::memcpy(&_framed[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4],
                            image.At(std::clamp(x - 1, 0, image.Width - 1), std::clamp(y - 1, 0, image.Height - 1)), 4);
        part = Keep(_pictures, {width, height}, _framed.data());
        // Read after Keep, which may have made the sheet higher. The part then leaves out the
        // border, a pixel on each side.
        const glm::vec2 pixel = 1.f / glm::vec2(_pictures.Kept.Size());
        if (part) *part += glm::vec4(pixel, -pixel);
    }
    if (part) picture.Part = *part, picture.Exists = true;
    return made;
}

Bitmap Atlas::Load(Source& source, glm::ivec2 pixels) {
    if (source.Missing) return {};
    const std::string& name = source.Name;
    if (const auto colon = name.find(':'); colon != name.npos) {
        // For "card:FireBall" the source "card" is asked for "FireBall", and its bitmap is used in
        // the size it comes in.
        const auto maker = _makers.find(std::string_view(name).substr(0, colon));
        if (maker != _makers.end())
            return maker->second->MakePicture(std::string_view(name).substr(colon + 1),
                                              glm::max(pixels, glm::ivec2(1)));
        source.Missing = true;
        base::EngineLog::Warning("picture " + name + ": nobody makes pictures of this kind");
        return {};
    }

    const std::string path = IsIconName(name) ? _folder + "/icons/" + name + ".svg" : _folder + "/" + name;
    const bool isDrawing = path.ends_with(".svg");
    if (!source.Whole.Pixels.empty()) return Resized(source.Whole, pixels.x > 0 ? pixels : source.OwnSize);
    SDL_RWops* file = SDL_RWFromFile(path.c_str(), "rb");
    // Twice the size, then halved: the library's own smoothing is coarse.
    const glm::ivec2 wanted = glm::max(pixels, glm::ivec2(1));
    Surface raw(!file       ? nullptr
                : isDrawing ? IMG_LoadSizedSVG_RW(file, wanted.x * 2, wanted.y * 2)
                            : IMG_Load_RW(file, 0));
    // Neither loader closes the file; the 0 tells IMG_Load_RW to leave it open.
    if (file) SDL_RWclose(file);
    // ToImage counts on bytes in the order red, green, blue, alpha, whatever the file held.
    Surface surface(raw ? SDL_ConvertSurfaceFormat(raw.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
    if (!surface) {
        source.Missing = true;
        base::EngineLog::Warning("picture " + path + ": " + (file ? SDL_GetError() : "there is no such file"));
        return {};
    }
    const Bitmap image = ToImage(*surface);
    if (isDrawing) return Resized(image, wanted);
    source.OwnSize = {image.Width, image.Height};
    return Resized(image, pixels.x > 0 ? pixels : source.OwnSize);
}

}   // namespace platform

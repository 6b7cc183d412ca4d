#include "platform/render/PackedBitmap.h"

#include <array>

#include "platform/assets/Bytes.h"

namespace platform {

namespace {

using Pixel = std::array<std::uint8_t, 4>;

/// Each step begins with a byte that says in its upper bits how the next pixel differs from the last one.
enum Step : std::uint8_t {
    kKnown = 0x00,    // it was seen a while ago, in this slot
    kNear = 0x40,     // each colour by up to two: red, green, blue
    kShift = 0x80,    // all by as much as green; the next byte has what red and blue differ from that
    kSame = 0xC0,     // so many pixels more are like the last one
    kColour = 0xFE,   // three bytes follow
    kWhole = 0xFF     // four
};
constexpr int kMostSame = kColour - kSame, kLongestStep = 5;
// Steps are short and pixels many: no picture has more of them for each byte.
constexpr std::uint64_t kMostPerByte = kMostSame;

/// What both sides remember.
struct Memory {
    std::array<Pixel, 64> Known{};
    Pixel Last{0, 0, 0, 255};

    static std::size_t SlotOf(const Pixel& pixel) {
        return (pixel[0] * 3u + pixel[1] * 5u + pixel[2] * 7u + pixel[3] * 11u) % 64;
    }
    void Keep(const Pixel& pixel) { Known[SlotOf(pixel)] = Last = pixel; }
};

}   // namespace

std::string Pack(const Bitmap& image) {
    ByteWriter out;
    out.Put(std::uint32_t(image.Width));
    out.Put(std::uint32_t(image.Height));
    const auto put = [&out](auto... bytes) { (out.Bytes.push_back(char(bytes)), ...); };
    const auto isWithin = [](int value, int half) { return value >= -half && value < half; };
    Memory memory;
    int same = 0;
    const auto endSame = [&] {
        if (same > 0) put(kSame + same - 1);
        same = 0;
    };
    for (std::size_t i = 0; i < image.Pixels.size(); i += 4) {
        Pixel pixel;
        std::memcpy(pixel.data(), &image.Pixels[i], 4);
        const Pixel last = memory.Last;
        if (pixel == last) {
            if (++same == kMostSame) endSame();
            continue;
        }
        endSame();
        // Colours go round from 255 to 0, and so do their differences.
        const auto change = [&](std::size_t colour) { return int(std::int8_t(pixel[colour] - last[colour])); };
        const int red = change(0), green = change(1), blue = change(2);
        const int redMore = std::int8_t(red - green), blueMore = std::int8_t(blue - green);
        const std::size_t slot = Memory::SlotOf(pixel);
        if (memory.Known[slot] == pixel) put(kKnown + slot);
        else if (pixel[3] != last[3]) put(kWhole, pixel[0], pixel[1], pixel[2], pixel[3]);
        else if (isWithin(red, 2) && isWithin(green, 2) && isWithin(blue, 2))
            put(kNear + (red + 2) * 16 + (green + 2) * 4 + blue + 2);
        else if (isWithin(green, 32) && isWithin(redMore, 8) && isWithin(blueMore, 8))
            put(kShift + green + 32, (redMore + 8) * 16 + blueMore + 8);
        else put(kColour, pixel[0], pixel[1], pixel[2]);
        memory.Keep(pixel);
    }
    endSame();
    out.Bytes.append(kLongestStep, '\0');   // so that a reader looks for the end only once in each step
    return std::move(out.Bytes);
}

Bitmap Unpack(std::string_view bytes) {
    ByteReader in(bytes);
    const std::uint64_t width = in.Take<std::uint32_t>(), height = in.Take<std::uint32_t>();
    if (width > 0xFFFF || height > 0xFFFF || width * height > in.Left() * kMostPerByte)
        throw std::out_of_range("the picture's size is wrong");
    Bitmap image{int(width), int(height), std::vector<std::uint8_t>(std::size_t(width * height) * 4)};

    const auto* from = reinterpret_cast<const std::uint8_t*>(bytes.data() + bytes.size() - in.Left());
    const auto* const end = reinterpret_cast<const std::uint8_t*>(bytes.data() + bytes.size());
    std::uint8_t* to = image.Pixels.data();
    std::uint8_t* const last = to + image.Pixels.size();
    const auto add = [&to](const Pixel& pixel) {
        std::memcpy(to, pixel.data(), 4);
        to += 4;
    };
    Memory memory;
    while (to < last) {
        if (end - from < kLongestStep) throw std::out_of_range("the picture ends too early");
        const int step = *from++;
        if (step >= kSame && step < kColour) {
            for (int left = step - kSame + 1; left > 0 && to < last; left--) add(memory.Last);
            continue;
        }
        Pixel pixel = memory.Last;
        const auto change = [&pixel](int red, int green, int blue) {
            pixel[0] = std::uint8_t(pixel[0] + red);
            pixel[1] = std::uint8_t(pixel[1] + green);
            pixel[2] = std::uint8_t(pixel[2] + blue);
        };
        if (step >= kColour) {
            const int count = step == kWhole ? 4 : 3;
            for (int i = 0; i < count; i++) pixel[std::size_t(i)] = *from++;
        } else if (step >= kShift) {
            const int green = step - kShift - 32, more = *from++;
            change(green + more / 16 - 8, green, green + more % 16 - 8);
        } else if (step >= kNear) {
            change((step - kNear) / 16 - 2, step / 4 % 4 - 2, step % 4 - 2);
        } else {
            pixel = memory.Known[std::size_t(step)];
        }
        memory.Keep(pixel);
        add(pixel);
    }
    return image;
}

}   // namespace platform

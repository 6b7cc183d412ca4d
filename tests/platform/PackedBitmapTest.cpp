/*
 * Packs a painted picture into a string and unpacks it again, expecting the same pixels, and
 * checks that incomplete or contradictory data throws instead of giving a picture.
 */
#include "base/Random.h"
#include "platform/render/PackedBitmap.h"

using namespace platform;

/// From flat grounds over soft shades to noise, with edges that shine through.
static Bitmap Painted(int noise) {
    // The fixed seed gives the same picture on each run.
    base::Random random(7);
    Bitmap image{90, 70, {}};
    for (int y = 0; y < image.Height; y++)
        for (int x = 0; x < image.Width; x++)
            for (int i = 0; i < 4; i++) {
                // The top 20 rows are flat. Below them the channels rise at different rates, and
                // alpha is 255 up to column 59, then x * 3, which starts at 180 and wraps past 255
                // from column 86 on.
                const int shade = y < 20 ? 200 : i < 3 ? x * (i + 1) + y : x < 60 ? 255 : x * 3;
                image.Pixels.push_back(static_cast<std::uint8_t>(shade + (noise && i < 3 ? random.Below(noise) : 0)));
            }
    return image;
}

TEST(PackedBitmap, is_read_back_pixel_for_pixel) {
    for (const int noise : {0, 3, 20, 256}) {
        SCOPED_TRACE(noise);
        const Bitmap image = Painted(noise), read = Unpack(Pack(image));
        EXPECT_EQ(read.Width, image.Width);
        EXPECT_EQ(read.Pixels, image.Pixels);
    }
}

TEST(PackedBitmap, is_refused_when_it_is_cut_off_or_its_size_is_wrong) {
    const std::string packed = Pack(Painted(20));
    for (const std::size_t left : {0, 5, 8, 40, 5000}) EXPECT_THROW(Unpack(packed.substr(0, left)), std::out_of_range);
    // Here the data has its full length but no longer fits the changed size.
    std::string vast = packed;
    vast[3] = vast[7] = 1;
    EXPECT_THROW(Unpack(vast), std::out_of_range);
}

/*
 * Plays effects at chosen moments through AddEffect and looks at the vertices it leaves in an
 * EffectPicture. The effects come either from the shipped "battle" content or from short texts
 * read under the name test.fx. AddEffect appends to the picture, so a test that wants one moment
 * alone must call Clear first.
 */
#include "platform/effects/Effects.h"

#include <gmock/gmock.h>

#include <cstring>

#include "ErrorOf.h"

namespace platform {
namespace {

// The last two vectors have length 1 (.36 + .64) and stand at right angles to each other and to
// the line from (0, 16, 12) to the origin, as 16 * .6 - 12 * .8 = 0.
const EffectView kView{{0, 16, 12}, {1, 0, 0}, {0, .6f, -.8f}};

TEST(Effects, the_shipped_ones_stay_small_and_end) {
    constexpr std::size_t kMostQuads = 38;
    const Effects effects = ReadEffects(ContentPaths::Find(), "battle");
    ASSERT_TRUE(effects.ByName.contains("explosion"));
    EffectPicture picture;
    for (const auto& [name, effect] : effects.ByName) {
        std::size_t drawn = 0;
        for (float time = 0; time < effect.Length; time += .01f) {
            picture.Clear();
            AddEffect(effect, {{1, 0, 2}, 40, 7}, time, kView, picture);
            // Six vertices make one quad, so the bar is 38 * 6 = 228 for smoke and bright
            // together.
            EXPECT_LE(picture.Smoke.size() + picture.Bright.size(), kMostQuads * 6) << name << " at " << time;
            drawn += picture.Smoke.size() + picture.Bright.size();
            for (const auto* pass : {&picture.Smoke, &picture.Bright})
                for (const EffectVertex& v : *pass)
                    ASSERT_TRUE(std::isfinite(v.Place.x + v.Place.y + v.Place.z + v.Colour.a)) << name;
        }
        EXPECT_GT(drawn, 0u) << name;
        picture.Clear();
        // Two seconds past its length a looping effect must still show something, and one that
        // does not loop must have left nothing, solids included.
        AddEffect(effect, {}, effect.Length + 2, kView, picture);
        EXPECT_EQ(picture.Smoke.size() + picture.Bright.size() + picture.Solids.size() > 0, effect.Loops) << name;
    }
}

TEST(Effects, a_moment_looks_the_same_whenever_it_is_asked_for) {
    const Effects effects = ReadEffects("test.fx", "effect burst 1\n spark 0 1 n 5 speed 1 2 rise 0 80 FFFFFF\n");
    const Effect& burst = effects.ByName.at("burst");
    EffectPicture played, asked;
    // The times jump about and .4 comes last, so what stays in played is that moment after a later
    // one.
    for (const float time : {.1f, .9f, .4f}) {
        played.Clear();
        AddEffect(burst, {}, time, kView, played);
    }
    AddEffect(burst, {}, .4f, kView, asked);
    // Five sparks of six vertices each.
    ASSERT_EQ(asked.Bright.size(), 30u);
    EXPECT_EQ(std::memcmp(asked.Bright.data(), played.Bright.data(), 30 * sizeof(EffectVertex)), 0);
    // Without a Clear the second playing lands behind the first: vertex 30 is its first one.
    AddEffect(burst, {.Seed = 2}, .4f, kView, asked);
    EXPECT_NE(asked.Bright[0].Place, asked.Bright[30].Place) << "another playing has other sparks";
}

TEST(Effects, a_flame_that_flies_nowhere_is_not_seen) {
    Effects effects = ReadEffects("test.fx", "effect fire 1\n flame 0 1 n 5 FFFFFF\n light 0 1 FFFFFF\n");
    Effect& fire = effects.ByName.at("fire");
    for (EffectLayer& layer : fire.Layers) layer.Life = 0;   // a walled-in dragon's
    EffectPicture picture;
    AddEffect(fire, {}, 0, kView, picture);
    EXPECT_TRUE(picture.Bright.empty());
    EXPECT_TRUE(picture.Lights.empty());
}

TEST(Effects, a_fault_names_the_file_the_line_and_the_word) {
    struct Case {
        const char *Text, *Fault;
    };
    // Lines count from 1, and a word that is missing is charged to the line of its layer.
    for (const Case& wrong : {Case{"spark 0 1 FFFFFF", "test.fx:1: \"spark\" stands before the first effect"},
                              Case{"effect a 1\n spark 0 1 sped 2 FFFFFF", "test.fx:2: a layer has no \"sped\""},
                              Case{"effect a 1\n spark 0 1", "test.fx:2: the spark has no colour"}})
        EXPECT_EQ(ErrorOf([&] { ReadEffects("test.fx", wrong.Text); }), wrong.Fault);
}

}   // namespace
}   // namespace platform

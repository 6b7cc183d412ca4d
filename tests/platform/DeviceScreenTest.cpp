/*
 * Checks how a fraction of the screen becomes device pixels and how changes of size and allowed
 * orientation are passed on. A test turns the scripted device by assigning a new size, and
 * CheckResolutionChange then compares it with the last known one and tells the subscribers.
 * Orientation settings are read back from SDL's hint.
 */
#include "platform/device/DeviceScreen.h"

#include <SDL.h>

#include "ScriptedServices.h"

using namespace platform;

namespace {

class DeviceScreens : public testing::Test {
protected:
    ~DeviceScreens() override { SDL_DestroyWindow(Window); }

    SDL_Window* Window = SDL_CreateWindow("", 0, 0, 1000, 500, SDL_WINDOW_HIDDEN);
    scripted::Device Device;
    DeviceScreen Screen{Window, Device};
};

TEST_F(DeviceScreens, tools_hear_of_a_new_size_once) {
    std::string heard;
    const auto listening = Screen.EventResolutionChange.Subscribe(
        [&](int width, int height) { heard += std::to_string(width) + "x" + std::to_string(height) + " "; });
    // The pixels come from the device, not from the 1000 by 500 window: half of 1080 is 540.
    EXPECT_EQ(Screen.ConvertToScreenRect({0, 0, 0.5f, 1}), (DeviceScreen::Rect{0, 0, 540, 2340}));
    Screen.CheckResolutionChange();
    EXPECT_EQ(heard, "");
    Device.Screen = {2340, 1080};   // the phone was turned
    Screen.CheckResolutionChange();
    Screen.CheckResolutionChange();
    Screen.CheckResolutionChange();
    EXPECT_EQ(heard, "2340x1080 ");
    // The last two numbers are a width and a height, not a far corner: 0.5 * 2340 = 1170 and 0.5 *
    // 1080 = 540.
    EXPECT_EQ(Screen.ConvertToScreenRect({0.5f, 0, 0.5f, 0.5f}), (DeviceScreen::Rect{1170, 0, 1170, 540}));
}

TEST_F(DeviceScreens, the_screen_turns_only_where_it_may) {
    EXPECT_TRUE(Screen.AutorotateToPortrait());   // at first, everywhere
    Screen.SetAutorotateToLandscapeLeft(false);
    Screen.SetAutorotateToLandscapeRight(false);
    EXPECT_STREQ(SDL_GetHint(SDL_HINT_ORIENTATIONS), "Portrait PortraitUpsideDown ");
    Screen.SetOrientation(ScreenOrientation::Portrait);
    EXPECT_STREQ(SDL_GetHint(SDL_HINT_ORIENTATIONS), "Portrait");
    Screen.SetOrientation(ScreenOrientation::Auto);
    // Both landscapes are still off from above, so now no orientation is left.
    Screen.SetAutorotateToPortrait(false);
    Screen.SetAutorotateToPortraitUpsideDown(false);
    EXPECT_FALSE(Screen.AutorotateToPortrait());
}

}   // namespace

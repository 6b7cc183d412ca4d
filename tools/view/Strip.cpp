/*
 * Cuts the same part out of successive phone-sized pictures and sets the cuts side by side, and
 * steps through "film:" words. The strip clears the device's screen once, then each Add copies a
 * cut and moves on to the right.
 */
#include "Strip.h"

using namespace platform;

namespace view {

Strip::Strip(const Desk& desk, std::size_t moments, glm::vec2 middle)
    : _device(desk.Device),
      _canvas(desk.Device),
      _phone(kPhone, TextureFormat::Rgba),
      _half(glm::vec2(desk.Device.Size().x / int(moments), desk.Device.Size().y) * .5f),
      _middle(middle) {
    _device.Screen().Clear({0, 0, 0, 1});
}

void Strip::Add() {
    // The cut's edges as fractions of the phone's picture; the vertical ones are turned over
    // below, as 1 - y.
    const glm::vec2 from = (_middle - _half) / glm::vec2(kPhone), to = (_middle + _half) / glm::vec2(kPhone);
    _canvas.Begin(_device.Screen());
    _canvas.Use(_phone.Picture(), {});
    _canvas.Draw({.Centre = {_left + _half.x, _half.y},
                  .Right = {_half.x, 0},
                  .Down = {0, _half.y},
                  .Half = _half,
                  .Shape = {4, -1, 0, 0},
                  .Part = {from.x, 1 - from.y, to.x, 1 - to.y}});
    _canvas.End();
    _left += 2 * _half.x;
}

void Film(const std::string& word, const std::function<void(float)>& pass,
          const std::function<void(const std::string&, int)>& draw) {
    int count = 0, milliseconds = 0;
    char name[256] = "";
    // %255s leaves room for the closing zero in `name`, and stops at a blank.
    if (std::sscanf(word.c_str(), "film:%dx%d:%255s", &count, &milliseconds, name) != 3)
        throw std::invalid_argument(word + ": give it as film:20x50:NAME");
    for (int i = 0; i < count; ++i) {
        // Time passes before the drawing, so film:20x50 shows 50 ms first and 1000 ms last.
        pass(float(milliseconds) / 1000);
        draw(name, i);
    }
}

}   // namespace view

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

}   // namespace view

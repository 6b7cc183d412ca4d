#pragma once
// What tests and tools do with the screens of a program. Things are found by the names that templates give them.
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/Host.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UserInterface.h"

namespace onscreen {

inline void Pass(engine::Host& program, float seconds) {
    for (float passed = 0; passed < seconds - 0.001f; passed += 0.02f) program.Frames.RunFrame(0.02f);
}

inline platform::SceneObject& Find(engine::Host& program, std::string_view name) {
    if (platform::SceneObject* object = program.Ui().Root().Find(name)) return *object;
    throw std::runtime_error("Nothing on the screen is called " + std::string(name));
}

inline glm::vec2 PixelOf(engine::Host& program, const platform::SceneObject& object) {
    program.Ui().Arrange();   // as before each picture
    return program.Ui().ToPixel(object.Place().PointToWorld({object.Rect()->Area().Middle(), 0}));
}

/// As people do it: what has just opened takes no fingers for a moment.
inline void Tap(engine::Host& program, const platform::SceneObject& object) {
    const auto* screens = Find(program, "Screens").Get<platform::CanvasGroup>();
    for (float waited = 0; screens && !screens->LetsPointerIn() && waited < 1.2f; waited += 0.02f) Pass(program, 0.02f);
    const glm::vec2 pixel = PixelOf(program, object);
    program.Pointer().Down(0, pixel);
    program.Pointer().Up(0, pixel);
}

}   // namespace onscreen

#pragma once
#include <filesystem>
#include <glm/vec2.hpp>
#include <string>

#include "base/Event.h"
#include "base/Object.h"

namespace platform {
using namespace base;

/// What the game knows of the phone or computer it runs on, and asks of it. All events come on the main thread.
class IDevice : public virtual Object {
public:
    struct Area {
        glm::ivec2 From, Size;   // pixels, from the upper left corner
    };

    virtual glm::ivec2 ScreenSize() const = 0;   // pixels
    virtual float DotsPerInch() const = 0;
    /// Where no camera, corner or system bar covers the picture.
    virtual Area SafeArea() const = 0;

    /// Its code: "en". Empty if the system does not say.
    virtual std::string SystemLanguage() const = 0;
    virtual std::string Model() const = 0;
    virtual std::string AppId() const = 0;
    virtual std::string AppVersion() const = 0;
    /// Where files survive the end of the program.
    virtual std::filesystem::path DataFolder() const = 0;

    /// Whether there is any network at all; whether a server answers is known only to who asks it.
    virtual bool IsNetworkReachable() const = 0;
    /// Shows it in the system's browser or shop.
    virtual void OpenAddress(const std::string& address) = 0;
    virtual std::string Clipboard() const = 0;
    virtual void SetClipboard(const std::string& text) = 0;

    /// Asks the program to end after this frame.
    virtual void Quit() = 0;
    virtual bool IsQuitting() const = 0;

    /// The player looks at something else now, and the system may end the game without a further word: save here.
    Event<> Suspending;
    Event<> Resumed;
    Event<> LowMemory;
};

}   // namespace platform

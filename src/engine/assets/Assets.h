#pragma once
#include <glm/glm.hpp>
#include <string>

#include "engine/Fwd.h"
#include "platform/audio/Audio.h"

namespace engine {

/// Around the middle of a picture; 100 pixels are as long as 1. What is drawn in any size, as icons are, is a square.
struct SpriteBounds {
    glm::vec2 Min{-0.5f}, Max{0.5f};
};

/// A picture that exists, by the name under which an `Image` shows it.
class Sprite final : public virtual Object {
public:
    explicit Sprite(std::string name, const SpriteBounds& bounds = {}) : Name(std::move(name)), Bounds(bounds) {}

    const std::string Name;
    const SpriteBounds Bounds;
};

struct SpriteExtensions {
    /// Width and height.
    static glm::vec2 GetResolution(const Sprite& sprite) { return glm::abs(sprite.Bounds.Max - sprite.Bounds.Min); }
    /// Its height for a width of 1.
    static float GetAspectRatio(const Sprite& sprite) {
        const glm::vec2 size = GetResolution(sprite);
        return size.y / size.x;
    }
};

/// A sound that lies ready: it starts without a file being read.
class Sound final : public virtual Object {
public:
    explicit Sound(platform::SoundInstance instance) : Instance(std::move(instance)) {}
    ~Sound() override { Instance.Release(); }

    platform::SoundInstance Instance;
};

}   // namespace engine

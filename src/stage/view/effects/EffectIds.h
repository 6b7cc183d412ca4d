#pragma once
#include <span>
#include <string_view>

namespace platform {
class ContentCheck;
struct ContentPaths;
class Templates;
}   // namespace platform

namespace battle {

/// What the rules play on a kind of unit, and the template whose presenter has to know it. Whoever plays a new effect
/// adds its id here; the content check then asks for its look.
struct EffectIds {
    std::string_view Template;
    std::span<const std::string_view> Persistent, Spawnable, Anchors;
};
std::span<const EffectIds> EffectsOfRules() noexcept;

/// Finds effects that are missing, by template and id, and particles that no file describes.
void AddEffectCheck(platform::ContentCheck& check, const platform::ContentPaths& paths, platform::Templates& templates);

}   // namespace battle

/*
 * Turns the share of the way in time, from 0 to 1, into the share of the way in value, and finds a
 * curve by its lower-case name. Each curve begins at 0 and ends at 1.
 */
#include "platform/animation/Ease.h"

#include <utility>

namespace platform {

float Eased(Ease ease, float share) noexcept {
    const float left = 1 - share;
    switch (ease) {
        case Ease::In:
            return share * share * share;
        case Ease::Out:
            return 1 - left * left * left;
        case Ease::Line:
            return share;
        case Ease::Over: {
            constexpr float kOvershoot = 1.9f;   // by about a tenth of the way
            // At a share of .5 this gives 1 + .25 * (1.9 - 1.45), about 1.11, before it settles
            // back to 1.
            return 1 + left * left * (kOvershoot - (kOvershoot + 1) * left);
        }
        case Ease::Step:
            return share < 1 ? 0.f : 1.f;
        case Ease::Soft:
        case Ease::Flow:
            break;
    }
    // Soft and Flow share this curve. Its halves meet at .5, where both give .5; a share of .25
    // gives .0625.
    return share < .5f ? 4 * share * share * share : 1 - 4 * left * left * left;
}

std::optional<Ease> EaseNamed(std::string_view name) noexcept {
    constexpr std::pair<std::string_view, Ease> kNames[] = {
        {"soft", Ease::Soft}, {"in", Ease::In},     {"out", Ease::Out},  {"line", Ease::Line},
        {"over", Ease::Over}, {"flow", Ease::Flow}, {"step", Ease::Step}};
    for (const auto& [known, ease] : kNames)
        if (known == name) return ease;
    // An unknown name gives an empty result, which leaves the complaint to the caller.
    return {};
}

}   // namespace platform

#pragma once

namespace battle {

/// A card that is too dear and the points that it lacks blink together.
constexpr float kBlinkSeconds = 0.5f;
/// Twice, and dark at the end.
constexpr bool IsLit(float share) { return share < 0.3f || (share >= 0.5f && share < 0.8f); }

}   // namespace battle

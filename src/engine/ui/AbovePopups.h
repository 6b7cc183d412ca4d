#pragma once
#include "platform/ui/Canvas.h"

namespace engine {

/// Draws a part of a page over every popup and the dark around it, but below the messages that speak of it: what a
/// lesson points at, or what a popup explains. The veil of a lesson has the order 81 in its template.
inline void RaiseAbovePopups(platform::Canvas& part) { part.SetOrder(82); }

}   // namespace engine

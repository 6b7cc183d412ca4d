#pragma once

namespace base {
class Container;
class Frames;
}   // namespace base

/// The framework between the platform and the game: flows and screens, the player's saved state, tables, sound, texts.
namespace engine {
using namespace base;

class Value;
class IPrecedent;
class IPrecedentBuilder;
class IPrecedentNavigation;
class PrecedentContext;
class PrecedentRegistry;
}   // namespace engine

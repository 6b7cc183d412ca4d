#pragma once

namespace base {}
namespace engine {
class IJsonSettingLoader;
}
namespace battle {}

/// What lies between two fights: the player's state, his cards and heroes, worlds, dungeons and offers.
namespace meta {
using namespace base;
using namespace battle;
}   // namespace meta

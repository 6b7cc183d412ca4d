#pragma once
// The world map and what it opens.
#include <string>

#include "engine/ui/ScreenUtils.h"
#include "meta/worlds/Worlds.h"

namespace screens {
class ComicsScreenPresenter;
class DungeonInfoScreenPresenter;
class WorldScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::WorldScreenPresenter, void()> WorldScreen;
/// With `mustOpen` there is no other way out than the dungeon.
inline constexpr ScreenOf<screens::DungeonInfoScreenPresenter, void(Ref<IDungeonModel> dungeon, bool mustOpen)>
    DungeonInfoScreen;
inline constexpr ScreenOf<screens::ComicsScreenPresenter, void(std::string id)> ComicsScreen;
/// For whoever passes on what `ComicsScreen` is to be opened with.
struct ComicsShowParams {
    std::string ComicsId;
};

}   // namespace meta

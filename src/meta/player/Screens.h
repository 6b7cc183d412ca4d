#pragma once
// The player's purse, energy and settings.
#include <optional>

#include <boost/describe/enum.hpp>

#include "engine/ui/ScreenUtils.h"
#include "meta/Enums.h"

namespace screens {
class EnergyScreenPresenter;
class HardOfferScreenPresenter;
class LackOfCurrencyScreenPresenter;
class NicknameScreenPresenter;
class PauseScreenPresenter;
class PlayerStatsScreenPresenter;
class SaveNoticePopupPresenter;
class SettingsScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::PlayerStatsScreenPresenter, void()> PlayerStatsScreen;
inline constexpr ScreenOf<screens::SettingsScreenPresenter, void()> SettingsScreen;
/// The player writes another name. True: he has one now.
inline constexpr ScreenOf<screens::NicknameScreenPresenter, bool()> NicknameScreen;
inline constexpr ScreenOf<screens::EnergyScreenPresenter, EnergyScreenResult(bool fromDungeonInfo)> EnergyScreen;
inline constexpr ScreenOf<screens::HardOfferScreenPresenter, void(int price)> HardOfferScreen;
/// Not enough coins. True: the player wants to see the shop.
inline constexpr ScreenOf<screens::LackOfCurrencyScreenPresenter, bool()> LackOfCurrencyScreen;

/// What the player is told of his saved game.
enum class SaveNotice {
    CannotSave,
    MayNotSave,   // the game is not allowed to
    InParts,      // something could not be read
    Lost,
};
BOOST_DESCRIBE_ENUM(SaveNotice, CannotSave, MayNotSave, InParts, Lost)
inline constexpr ScreenOf<screens::SaveNoticePopupPresenter, void(SaveNotice notice)> SaveNoticePopup;

/// Of a fight that ends after so many.
struct TurnsOfFight {
    int Made = 0, Most = 0;
};
/// Over a fight. True: the player leaves it. Without turns it tells of the run.
inline constexpr ScreenOf<screens::PauseScreenPresenter, bool(std::optional<TurnsOfFight> turns)> PauseScreen;

}   // namespace meta

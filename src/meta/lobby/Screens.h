#pragma once
// The screens of the start and of the lobby, as their flows open them.
#include <optional>
#include <string>

#include "engine/ui/ScreenUtils.h"
#include "meta/Enums.h"

namespace screens {
class CanUpdatePopupPresenter;
class ChangeDeckPopupPresenter;
class CompleteScreenPresenter;
class FadeScreenPresenter;
class HeroPreviewScreenPresenter;
class InfoScreenPresenter;
class LoadingScreenPresenter;
class MetaNavigationScreenPresenter;
class NoInternetScreenPresenter;
class PolicyScreenPresenter;
class PreloadingScreenPresenter;
class TutorialMessageScreenPresenter;
class UpdatePopupScreenPresenter;
class WikiScreenPresenter;
}   // namespace screens

namespace meta {

/// For what the network is missing.
enum class NoInternetScreenType { Standart = 0, Leaderboard = 1, Shop = 2 };
BOOST_DESCRIBE_ENUM(NoInternetScreenType, Standart, Leaderboard, Shop)

/// What one caller wants otherwise than the message's own line in the configuration says.
struct MessageShowParams {
    std::optional<bool> BlockInput, HideOnClick, EnableTypeAnimation;
};

using engine::ScreenOf;
inline constexpr ScreenOf<screens::LoadingScreenPresenter, void()> LoadingScreen;
inline constexpr ScreenOf<screens::PolicyScreenPresenter, void()> PolicyScreen;
inline constexpr ScreenOf<screens::PreloadingScreenPresenter, void()> PreloadingScreen;   // before a battle
inline constexpr ScreenOf<screens::FadeScreenPresenter, void(engine::FadeScreenAnimation animation)> FadeScreen;
inline constexpr ScreenOf<screens::MetaNavigationScreenPresenter, void(MetaScreenType selected)> MetaNavigationScreen;
inline constexpr ScreenOf<screens::WikiScreenPresenter, void()> WikiScreen;
inline constexpr ScreenOf<screens::HeroPreviewScreenPresenter, void()> HeroPreviewScreen;
inline constexpr ScreenOf<screens::ChangeDeckPopupPresenter, void()> ChangeDeckPopup;
inline constexpr ScreenOf<screens::CompleteScreenPresenter, void()> CompleteScreen;   // the last dungeon is passed
inline constexpr ScreenOf<screens::UpdatePopupScreenPresenter, void()> UpdatePopup;   // what is new
inline constexpr ScreenOf<screens::CanUpdatePopupPresenter, void()> CanUpdatePopup;   // there is a newer version
/// Implements battle::ITutorialMessage. Ends when the player has read it, or by its opener's hand.
inline constexpr ScreenOf<screens::TutorialMessageScreenPresenter, void(std::string id, MessageShowParams params)>
    TutorialMessageScreen;
inline constexpr ScreenOf<screens::NoInternetScreenPresenter, void(NoInternetScreenType type)> NoInternetScreen;
inline constexpr ScreenOf<screens::InfoScreenPresenter, void(ScreenType page)> InfoScreen;

}   // namespace meta

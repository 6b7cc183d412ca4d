#pragma once
// The screens of the start and of the lobby, as their flows open them.
#include "meta/Enums.h"
#include "meta/Screens.h"

namespace screens {
class CanUpdatePopupPresenter;
class ChangeDeckPopupPresenter;
class CompleteScreenPresenter;
class HeroPreviewScreenPresenter;
class InfoScreenPresenter;
class LoadingScreenPresenter;
class MetaNavigationScreenPresenter;
class NoInternetScreenPresenter;
class PolicyScreenPresenter;
class UpdatePopupScreenPresenter;
class WikiScreenPresenter;
}   // namespace screens

namespace meta {

/// For what the network is missing.
enum class NoInternetScreenType { Standard = 0, Leaderboard = 1, Shop = 2 };
BOOST_DESCRIBE_ENUM(NoInternetScreenType, Standard, Leaderboard, Shop)

inline constexpr ScreenOf<screens::LoadingScreenPresenter, void()> LoadingScreen;
inline constexpr ScreenOf<screens::PolicyScreenPresenter, void()> PolicyScreen;
inline constexpr ScreenOf<screens::MetaNavigationScreenPresenter, void(MetaScreenType selected)> MetaNavigationScreen;
inline constexpr ScreenOf<screens::WikiScreenPresenter, void()> WikiScreen;
inline constexpr ScreenOf<screens::HeroPreviewScreenPresenter, void()> HeroPreviewScreen;
inline constexpr ScreenOf<screens::ChangeDeckPopupPresenter, void()> ChangeDeckPopup;
inline constexpr ScreenOf<screens::CompleteScreenPresenter, void()> CompleteScreen;   // the last dungeon is passed
inline constexpr ScreenOf<screens::UpdatePopupScreenPresenter, void()> UpdatePopup;   // what is new
inline constexpr ScreenOf<screens::CanUpdatePopupPresenter, void()> CanUpdatePopup;   // there is a newer version
inline constexpr ScreenOf<screens::NoInternetScreenPresenter, void(NoInternetScreenType type)> NoInternetScreen;
inline constexpr ScreenOf<screens::InfoScreenPresenter, void(ScreenType page)> InfoScreen;

}   // namespace meta

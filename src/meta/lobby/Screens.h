#pragma once
// The screens of the start and of the lobby, as their flows open them.
#include "engine/ui/ScreenUtils.h"
#include "meta/Enums.h"

namespace screens {
class ChangeDeckPopupPresenter;
class CompleteScreenPresenter;
class FadeScreenPresenter;
class HeroPreviewScreenPresenter;
class InfoScreenPresenter;
class LoadingScreenPresenter;
class MetaNavigationScreenPresenter;
class PolicyScreenPresenter;
class WikiScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::LoadingScreenPresenter, void()> LoadingScreen;
inline constexpr ScreenOf<screens::PolicyScreenPresenter, void()> PolicyScreen;
inline constexpr ScreenOf<screens::FadeScreenPresenter, void(engine::FadeScreenAnimation animation)> FadeScreen;
inline constexpr ScreenOf<screens::MetaNavigationScreenPresenter, void(MetaScreenType selected)> MetaNavigationScreen;
inline constexpr ScreenOf<screens::WikiScreenPresenter, void()> WikiScreen;
inline constexpr ScreenOf<screens::HeroPreviewScreenPresenter, void()> HeroPreviewScreen;
inline constexpr ScreenOf<screens::ChangeDeckPopupPresenter, void()> ChangeDeckPopup;
inline constexpr ScreenOf<screens::CompleteScreenPresenter, void()> CompleteScreen;
inline constexpr ScreenOf<screens::InfoScreenPresenter, void(ScreenType page)> InfoScreen;

}   // namespace meta

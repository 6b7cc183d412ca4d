/*
 * Names the shop's screens as constants that tie a presenter to its call signature, with the
 * presenters only declared, so users need not include them.
 */
#pragma once
#include "engine/ui/ScreenUtils.h"

namespace screens {
class CardPackPromotionScreenPresenter;
class DailyRewardScreenPresenter;
class ShopScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::ShopScreenPresenter, void()> ShopScreen;
inline constexpr ScreenOf<screens::DailyRewardScreenPresenter, void()> DailyRewardScreen;
inline constexpr ScreenOf<screens::CardPackPromotionScreenPresenter, void()> CardPackPromotionScreen;

}   // namespace meta

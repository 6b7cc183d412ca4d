#pragma once
// The deck's tab, and what shows cards that were won.
#include <vector>

#include "engine/ui/ScreenUtils.h"
#include "meta/cards/Collection.h"

namespace screens {
class CardDeckScreenPresenter;
class RewardScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::CardDeckScreenPresenter, void()> CardDeckScreen;
/// With `apply` the cards are given as the screen opens.
inline constexpr ScreenOf<screens::RewardScreenPresenter,
                          void(std::vector<CardReward> rewards, bool apply, CardObtaining obtaining)>
    RewardScreen;

}   // namespace meta

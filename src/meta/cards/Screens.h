#pragma once
// The deck's tab, and what shows cards that were won.
#include <vector>

#include "engine/ui/ScreenUtils.h"
#include "meta/cards/Collection.h"

namespace screens {
class CardDeckScreenPresenter;
class DecksEditorScreenPresenter;
class RewardScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::CardDeckScreenPresenter, void()> CardDeckScreen;
inline constexpr ScreenOf<screens::DecksEditorScreenPresenter, void()> DecksEditorScreen;
/// When the player gets the cards that he is shown.
enum class RewardGrant { Already, OnShow, Afterwards };
inline constexpr ScreenOf<screens::RewardScreenPresenter,
                          void(std::vector<CardReward> rewards, RewardGrant grant, CardObtaining obtaining)>
    RewardScreen;

}   // namespace meta

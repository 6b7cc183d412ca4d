#pragma once
#include <functional>
#include <variant>

#include "engine/ui/Screen.h"
#include "meta/worlds/Worlds.h"
#include "rules/CardType.h"

namespace platform {
class SceneObject;
}

namespace meta {

/// Where the shop begins.
enum class ShopAnchor { None = 0, CardPacks = 1, Daily = 2, Booster = 3, Hard = 4, Soft = 5 };

/// Where the world's tab begins after a run.
struct PassedDungeon {
    Ref<IDungeonModel> Dungeon;       // none: it was passed before, or lost
    std::function<Task<>()> Before;   // the dialog that comes before the map moves
};
using TabFocus = std::variant<std::monostate, PassedDungeon, Ref<IWorldModel>, ShopAnchor>;

/// One of the five tabs of the lobby.
class IMetaFocusableScreen : public virtual engine::IScreen {
public:
    virtual platform::SceneObject& UiRect() = 0;   // the lobby slides it
    virtual Task<> Focus(TabFocus focus) = 0;
    virtual void UnFocus() = 0;
    virtual Task<bool> TryUnFocus() { return Task<bool>::FromResult(true); }   // false: the player stays
};

class IWorldScreenPresenter : public virtual IMetaFocusableScreen {
public:
    virtual void UpdateOfferViews() = 0;
    virtual Task<> WaitForOpenFirstDungeon() = 0;     // its popup was opened and closed
    virtual Task<> WaitForOpenEndlessDungeon() = 0;   // the tower's page is on the screen
};

class IUpgradeCardPopup : public virtual engine::IScreen {
public:
    virtual Task<> WaitUntilUpgrade() = 0;
    virtual void ShowCloseHint() = 0;
};

/// What the lesson about the deck has the player take out, and what he puts in.
inline constexpr CardType kTutorialCardRemove = CardType::BasicAttack, kTutorialCardAdd = CardType::Healing;

/// The deck's tab as the lesson about the deck leads through it.
class IDeckScreenPresenter : public virtual IMetaFocusableScreen {
public:
    virtual engine::IUsingSyncGate& FilterGate() = 0;
    virtual engine::IUsingSyncGate& SortGate() = 0;
    virtual void ShowDeckHint() = 0;
    virtual void HideDeckHint() = 0;
    virtual void ShowCardsHint() = 0;
    virtual void HideCardsHint() = 0;
    virtual void ShowNewCardHint() = 0;
    virtual void HideNewCardHint() = 0;
    virtual void ShowTutorialMessage(std::string id) = 0;
    virtual Task<> ShowTutorialMessageWithWaitClick(std::string id) = 0;
    virtual void HideTutorialMessage() = 0;
    virtual Task<> WaitForSlotEmpty() = 0;
    virtual Task<> WaitForCardAddToSlot() = 0;
    virtual Task<Ref<IUpgradeCardPopup>> WaitOpenUpgradePopup() = 0;
    virtual void SetActiveTierButtons(bool active) = 0;
    virtual void FinishTutorial() = 0;
};

class IMetaNavigationScreenPresenter : public virtual engine::IScreen {
public:
    virtual void EnableInput() = 0;
    virtual void DisableInput() = 0;
    virtual void Select(MetaScreenType tab) = 0;   // after it has slid in
    virtual void Focus(MetaScreenType tab) = 0;    // when it begins to
    virtual void ShowDeckMarkerButton() = 0;
    virtual void HideMarker() = 0;
};

class IPlayerStatsScreenPresenter : public virtual engine::IScreen {
public:
    virtual bool Interactable() const = 0;
    virtual void SetInteractable(bool interactable) = 0;
};

/// The lobby as its screens see it.
class IMetaGameplay : public virtual Object {
public:
    virtual void StartDungeon(Ref<IDungeonModel> dungeon) = 0;   // takes the energy
    virtual void StartEndlessBattle() = 0;
    virtual void SwitchScreen(MetaScreenType tab, TabFocus focus = {}) = 0;
    void SwitchToShop(CurrencyType currency) {
        SwitchScreen(MetaScreenType::Shop, currency == CurrencyType::Soft ? ShopAnchor::Soft : ShopAnchor::Hard);
    }
    virtual bool PlayerStatsInteractable() const = 0;
    virtual void SetPlayerStatsInteractable(bool interactable) = 0;
    virtual bool HasDungeonComics(std::string_view dungeonId) const = 0;
    virtual Task<> TryShowComicsByDungeonId(std::string dungeonId, bool afterDungeonComplete) = 0;
    virtual Task<> ShowEndlessDungeonScreen() = 0;   // ends when it is shown
};

}   // namespace meta

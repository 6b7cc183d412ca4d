#pragma once
#include "engine/ui/Screen.h"
#include "looks/Questions.h"
#include "looks/UnitLooks.h"
#include "rules/view/IBattleScreen.h"
#include "stage/ui/BattleScreen.h"
#include "stage/ui/BattleUiModel.h"
#include "stage/ui/hand/HandSlotCollection.h"
#include "stage/ui/toasts/NotificationView.h"

namespace platform {
class Localization;
class PointerInput;
}   // namespace platform

namespace battle {

/// The battle's HUD: points, health, counters, buttons and the hand of cards. The battle opens it, binds it and, at its
/// end, disposes it; everybody else knows it as `IBattleScreen`.
class BattleScreenPresenter final : public engine::Screen<BattleScreen>,
                                    public virtual IBattleScreen,
                                    public virtual IHandSlotsObserver {
public:
    BattleScreenPresenter(platform::UserInterface& ui, platform::Localization& texts, platform::Audio& audio,
                          UnitLooks& looks, Frames& frames, const platform::PointerInput& pointer);

    /// From here on it shows this battle. The cards come with `TakeHandAsync`, and the buttons work as soon as somebody
    /// has used `TurnGate` and left it.
    void Bind(BattleUiModel model);
    void Unbind();

    void Show();
    void Hide();
    void Dispose() override;

    // For the lessons' hints: none while something covers the HUD
    BattleScreen* VisibleView() const { return HasView() ? &View() : nullptr; }
    HandSlotCollection* Hand() const { return _slotCollection.Get(); }

    IUsingSyncGate& TurnGate() override { return *_turnGate; }
    IUsingSyncGate& HandGate() override { return *_handGate; }
    IUsingSyncGate& DescriptionGate() override { return *_descriptionGate; }
    IUsingSyncGate& ShowingTurnEffectGate() override { return *_showingTurnEffectGate; }

    void SetButtonEnable(bool enable) override;

    Task<> TurnStartAsync() override;
    Task<> FirstTurnStartAsync() override;
    Task<> TurnEndAsync() override;

    Task<> ShowDeckAnimationAsync(CancellationToken ct) override;
    Task<> TakeHandAsync(CancellationToken ct) override;
    Task<> DropHandAsync(CancellationToken ct) override;
    Task<> DropCardAsync(Ref<IHandSlot> slot, CancellationToken ct) override;
    Task<> TakeNewCardAsync(Ref<IHandSlot> slot, CancellationToken ct) override;
    void OnSelectedSlotChange(IHandSlot* slot) override;
    bool CurrentCardInDeck() const override { return _slotCollection && _slotCollection->CurrentCardInDeck(); }

    void UpdatePossibleAp(int value) override;
    void UpdatePossibleHp(int value) override;
    Task<> ShowActionPointChanges(int value) override;

    Task<> ShowDescriptionAsync(Ref<ITileMapObject> object, CancellationToken ct) override;
    void ActivateInfoButton() override;
    void ShowHealthHint() override;
    void HideHealthHint() override;

    bool ShowPopupInfo(IAbilityCard& card) override;
    /// Over the fight; what it gives is for whoever asks.
    void ShowConsumablesScreen(ConsumablesScreenShowParam param);

protected:
    void AfterInitialize() override;

private:
    void BindView();
    void UnbindView();
    void ShowPoints();
    void ShowHealth();
    void ShowCounter();
    void LetCardsBePlayed(bool allowed);
    void ShowTurnStart();
    void ShowFoesTurn();
    void HideTurnToast();
    void Pause();
    void AskToDropHand();
    void EndTurn();
    Task<> RestEndTurnAsync();
    IBossNotification* BossNotification() const;

    Ref<TurnNotificationController> _turnNotification;
    platform::UserInterface& _ui;
    platform::Localization& _texts;
    platform::Audio& _audio;
    UnitLooks& _looks;
    Frames& _frames;
    const platform::PointerInput& _pointer;

    std::optional<BattleUiModel> _battleModel;   // from `Bind` to `Unbind`
    Ref<HandSlotCollection> _slotCollection;     // while the view shows the battle
    std::vector<Subscription> _subscriptions;
    CancellationSource _turnStart;   // of its sound
    double _foesBegan = 0;           // in unscaled time
    bool _endTurnRests = false;
    // What a screen that comes back has to show
    bool _buttonsWork = false, _heroTurn = true, _handTaken = false, _hasInfo = false, _autoBattleRuns = false;
    Subscription _onAutoBattle;

    // Tokens may outlive the HUD, so their actions hold nothing that ends with it.
    Ref<UsingSyncGate> _turnGate, _handGate, _descriptionGate, _showingTurnEffectGate;
};

}   // namespace battle

#include "stage/ui/BattleScreenPresenter.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "looks/UnitLooks.h"
#include "platform/audio/Audio.h"
#include "platform/input/PointerInput.h"
#include "platform/localization/Localization.h"
#include "platform/ui/UserInterface.h"
#include "rules/enemies/EnemyController.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMapObject.h"
#include "rules/run/BattleRun.h"
#include "stage/ui/DescriptionScreen.h"

namespace battle {
namespace {

/// The foes take a second at least: who ends his next turn so soon after the last one cannot have seen it.
constexpr double kUnseenSeconds = 1.2;

}   // namespace

BattleScreenPresenter::BattleScreenPresenter(platform::UserInterface& ui, platform::Localization& texts,
                                             platform::Audio& audio, UnitLooks& looks, Frames& frames,
                                             const platform::PointerInput& pointer)
    : _ui(ui), _texts(texts), _audio(audio), _looks(looks), _frames(frames), _pointer(pointer) {
    // Tokens of the gates may be given back while something covers the screen, and after it has gone.
    const auto whileShown = [self = WeakRef(this)](void (*act)(BattleScreenPresenter&)) {
        return [self, act] {
            if (BattleScreenPresenter* screen = self.Get(); screen && screen->_slotCollection) act(*screen);
        };
    };
    const auto openTurn = [self = WeakRef(this)] {
        BattleScreenPresenter* screen = self.Get();
        if (!screen) return;
        screen->_buttonsWork = true;
        if (screen->_slotCollection) screen->SetButtonEnable(true);
    };
    _turnGate = New<UsingSyncGate>(whileShown([](auto& screen) { screen.SetButtonEnable(false); }), openTurn);
    _handGate = New<UsingSyncGate>(whileShown([](auto& screen) { screen.LetCardsBePlayed(false); }),
                                   whileShown([](auto& screen) { screen.LetCardsBePlayed(true); }));
    _descriptionGate = New<UsingSyncGate>();
    _showingTurnEffectGate = New<UsingSyncGate>(whileShown([](auto& screen) { screen.View().EnemyTurnEffect->Hide(); }),
                                                whileShown([](auto& screen) {
                                                    if (!screen._heroTurn) screen.View().EnemyTurnEffect->Show();
                                                }));
}

// ---- Coming and going

void BattleScreenPresenter::AfterInitialize() {
    _turnNotification = New<TurnNotificationController>(Navigation(), Ct());
    Screen::AfterInitialize();
}

void BattleScreenPresenter::Show() {
    BattleScreen& view = View();
    view.Initialize();
    const auto onClick = [&](platform::Button& button, void (BattleScreenPresenter::*act)()) {
        engine::OnClickForeach(
            button, [this, act] { (this->*act)(); }, VisibilityCt());
    };
    engine::OnClickForeach(
        *view.InfoButton,
        [this] {
            if (auto* notice = BossNotification())
                ForgetCosmetic(notice->TryShowBossNotification(true), "the boss notice");
        },
        VisibilityCt());
    onClick(*view.EndTurnButton, &BattleScreenPresenter::EndTurn);
    onClick(*view.PauseButton, &BattleScreenPresenter::Pause);
    onClick(*view.DropHandButton, &BattleScreenPresenter::AskToDropHand);
    view.ActivateInfoButton(false);
    _endTurnRests = false;
    SetButtonEnable(false);
    if (_battleModel) BindView();
}

void BattleScreenPresenter::Hide() {
    HideTurnToast();
    if (auto* notice = BossNotification()) notice->TryHideBossNotification();
    UnbindView();
}

void BattleScreenPresenter::Dispose() {
    Screen::Dispose();   // hides it, which still wants to know the battle
    Unbind();
}

void BattleScreenPresenter::Bind(BattleUiModel model) {
    Unbind();
    _battleModel.emplace(std::move(model));
    _buttonsWork = _handTaken = _hasInfo = _autoBattleRuns = false;
    _heroTurn = true;
    _onAutoBattle =
        _battleModel->PlayerInput.EventAutoBattleStateChange().Subscribe([this](bool runs) { _autoBattleRuns = runs; });
    if (HasView()) BindView();
}

void BattleScreenPresenter::Unbind() {
    UnbindView();
    _onAutoBattle.Remove();
    _battleModel.reset();
}

void BattleScreenPresenter::BindView() {
    const BattleUiModel& model = *_battleModel;
    BattleScreen& view = View();
    _slotCollection = New<HandSlotCollection>(*view.HandSlotView, model.PlayerInput, *this, _ui, _audio, _frames);
    _slotCollection->Bind(model.CardHand);
    _slotCollection->SetUsable(_heroTurn);
    LetCardsBePlayed(!_handGate->IsUsed());

    _subscriptions.push_back(
        model.ActionPoints.EventPointsChange().Subscribe([this](const ActionPointsPack&) { ShowPoints(); }));
    _subscriptions.push_back(
        model.Health.HealthChangedEvent().Subscribe([this](const HealthPointsPack&) { ShowHealth(); }));
    _subscriptions.push_back(
        model.PlayerInput.EventInputWorkChange().Subscribe([&view](bool open) { view.ShowInputWork(open); }));
    view.ShowInputWork(model.PlayerInput.InputWork());
    if (model.ProgressCounter)
        _subscriptions.push_back(model.ProgressCounter->ChangedEvent().Subscribe([this] { ShowCounter(); }));

    view.SetPortrait("portrait:" + _looks.Hero(model.Look).Figure);
    view.SetTutorialLock(!_hasInfo);
    view.AutoBattleButtons->Show(model.PlayerInput, model.AutoBattleAvailable, _autoBattleRuns);
    view.Statuses->Follow(model.Statuses);
    ShowPoints();
    ShowHealth();
    ShowCounter();
    SetButtonEnable(_buttonsWork && !_turnGate->IsUsed());
    // It was covered for a while: the cards are simply there again.
    if (_handTaken) Forget(_slotCollection->TakeHandAsync(VisibilityCt()), "the hand that comes back");
    if (_heroTurn || _showingTurnEffectGate->IsUsed()) return;
    ShowFoesTurn();
    view.ShowEnemyTurnBadge();
}

void BattleScreenPresenter::UnbindView() {
    _subscriptions.clear();
    if (const auto hand = std::exchange(_slotCollection, nullptr)) hand->Dispose();
    if (!HasView()) return;
    View().AutoBattleButtons->Hide();
    View().Statuses->Follow(nullptr);
}

// ---- Numbers and buttons

void BattleScreenPresenter::ShowPoints() {
    const IActionPointsRead& points = _battleModel->ActionPoints;
    const bool canDropCard = _battleModel->CanDropCard();
    View().OnActionPointsChangedEvent(points.Point(), points.MaximumPoints());
    View().SetDropCost(_battleModel->DropCost, canDropCard);
    View().SetInteractableDropHandButton(canDropCard && !_turnGate->IsUsed());   // a lesson has opened others
    _slotCollection->UpdateCardsUsable();
}

void BattleScreenPresenter::ShowHealth() {
    const IHealthServiceReadOnly& health = _battleModel->Health;
    View().OnHealthServicePointsChangedEvent(health.CurrentHealth(), health.MaxHealth(), health.CurrentShield());
}

void BattleScreenPresenter::ShowCounter() {
    if (const IBattleProgressCounter* counter = _battleModel->ProgressCounter)
        View().SetCounter(counter->Current(), counter->Last(), counter->CountsTurns());
}

void BattleScreenPresenter::SetButtonEnable(bool enable) {
    if (!HasView()) return;
    View().SetButtonEnable(enable, _battleModel && _battleModel->CanDropCard());
    if (_endTurnRests) View().EndTurnButton->SetInteractable(false);
}

void BattleScreenPresenter::LetCardsBePlayed(bool allowed) {
    _slotCollection->SetInputEnable(allowed);
    View().AutoBattleButtons->SetEnable(allowed);   // nor does the hero play them while a lesson waits for a tap
}

void BattleScreenPresenter::Pause() {
    if (!_battleModel || !_battleModel->PlayerInput.InputWork()) return;
    _battleModel->Pause();   // nothing moves on while it is the player's turn
}

void BattleScreenPresenter::EndTurn() {
    if (_battleModel) _battleModel->PlayerInput.OnEndTurn();
}

/// Who goes on tapping on "Foes' turn" would end his own with all its points: the button stays closed until he stops or
/// touches something else. A first touch after their turn is one on purpose.
Task<> BattleScreenPresenter::RestEndTurnAsync() {
    const CancellationToken ct = VisibilityCt();
    const platform::SceneObject& button = View().EndTurnButton->Owner();
    const auto sinceFoesBegan = [&] { return _frames.Time(TimeKind::Unscaled) - _foesBegan; };
    const auto isTapped = [&] {
        using platform::PointerInput;
        // Neither the tap that has ended his own turn counts nor a second one right behind it.
        const double foesTurn = sinceFoesBegan() - PointerInput::kDoubleTapSeconds;
        // Its place tells, since the words of a lesson may have lain over the button.
        const glm::vec3 touch(_ui.ToWorld(_pointer.LastTouch()), 0);
        return _pointer.SecondsUntouched() < std::min(foesTurn, PointerInput::kTappingSeconds) &&
               button.Rect()->Area().Contains(button.Place().PointToLocal(touch));
    };
    _endTurnRests = true;
    while (sinceFoesBegan() < kUnseenSeconds || isTapped()) co_await _frames.NextAsync(ct);
    _endTurnRests = false;
    if (!_turnGate->IsUsed()) View().EndTurnButton->SetInteractable(true);
}

void BattleScreenPresenter::AskToDropHand() {
    if (!_battleModel || !_battleModel->PlayerInput.InputWork()) return;
    const auto drop = [self = Ref(this)] {
        if (self->_battleModel) Forget(self->_battleModel->PlayerInput.TryDropHand(), "a new hand");
    };
    DialogScreen.Open(Navigation(), Ct(),
                      {.Title = _texts.Text("KEY_BATTLE_DROP_HAND_TITLE"),
                       .Description = platform::FillNumbered(_texts.Text("KEY_BATTLE_DROP_HAND_TEXT"),
                                                             {std::to_string(_battleModel->DropCost)}),
                       .ButtonAText = _texts.Text("KEY_BATTLE_DROP_HAND_YES"),
                       .ButtonBText = _texts.Text("KEY_BATTLE_DROP_HAND_NO"),
                       .EventAButtonClick = drop});
}

void BattleScreenPresenter::ShowConsumablesScreen(ConsumablesScreenShowParam param) {
    ConsumablesScreen.Open(Navigation(), Ct(), std::move(param));
}

IBossNotification* BattleScreenPresenter::BossNotification() const {
    return _battleModel && _battleModel->BossNotification ? _battleModel->BossNotification() : nullptr;
}

// ---- The turn

Task<> BattleScreenPresenter::TurnStartAsync() {
    const bool foesActed = !std::exchange(_heroTurn, true);
    HideTurnToast();
    ShowTurnStart();
    if (foesActed && HasView()) Forget(RestEndTurnAsync(), "the rest of the button that ends the turn");
    if (_slotCollection) _slotCollection->SetUsable(true);
    return Task<>::Done();
}

Task<> BattleScreenPresenter::FirstTurnStartAsync() {
    ShowTurnStart();
    return Task<>::Done();
}

void BattleScreenPresenter::ShowTurnStart() {
    if (!_slotCollection) return;
    _turnStart = CancellationSource();
    _audio.Play(View().TurnStartEvent, _turnStart.Token());
    View().ShowTurnStartIndicator(VisibilityCt());
}

Task<> BattleScreenPresenter::TurnEndAsync() {
    _heroTurn = false;
    _foesBegan = _frames.Time(TimeKind::Unscaled);
    _turnStart.Cancel();   // a stunned hero's turn ends where it begins
    if (_slotCollection) {
        _slotCollection->SetUsable(false);
        _turnNotification->ShowEnemyTurn();
        ShowFoesTurn();
    }
    return Task<>::Done();
}

void BattleScreenPresenter::ShowFoesTurn() {
    if (!_showingTurnEffectGate->IsUsed()) View().ShowTurnEndIndicator(VisibilityCt());
}

void BattleScreenPresenter::HideTurnToast() {
    Forget(_turnNotification->TryHideNotificationAsync(), "the toast of a turn");
}

// ---- The hand

Task<> BattleScreenPresenter::ShowDeckAnimationAsync(CancellationToken ct) {
    if (!_slotCollection) return Task<>::Done();
    _audio.Play(View().GiveHandEvent, ct);
    return _slotCollection->ShowDeckAnimationAsync(std::move(ct));
}

Task<> BattleScreenPresenter::TakeHandAsync(CancellationToken ct) {
    _handTaken = true;
    if (!_slotCollection) return Task<>::Done();
    _audio.Play(View().TakeHandEvent, ct);
    return _slotCollection->TakeHandAsync(std::move(ct));
}

Task<> BattleScreenPresenter::DropHandAsync(CancellationToken ct) {
    if (!_slotCollection) return Task<>::Done();
    if (!_heroTurn) {   // the fight is over, and the foes' turn with it
        HideTurnToast();
        View().ShowTurnStartIndicator(VisibilityCt());
    }
    _audio.Play(View().DropHandEvent, ct);
    return _slotCollection->DropHandAsync(std::move(ct));
}

Task<> BattleScreenPresenter::DropCardAsync(Ref<IHandSlot> slot, CancellationToken) {
    return _slotCollection ? _slotCollection->DropCardAsync(std::move(slot)) : Task<>::Done();
}

Task<> BattleScreenPresenter::TakeNewCardAsync(Ref<IHandSlot> slot, CancellationToken ct) {
    ct.ThrowIfCancelled();
    if (!_slotCollection) co_return;
    _audio.Play(View().AddCardEvent, ct);
    co_await _slotCollection->TakeNewCardAsync(std::move(slot), ct);
}

void BattleScreenPresenter::OnSelectedSlotChange(IHandSlot* slot) {
    if (_slotCollection) _slotCollection->OnSlotChanged(slot);
}

bool BattleScreenPresenter::ShowPopupInfo(IAbilityCard& card) {
    return _battleModel && _battleModel->PlayerInput.OnShowPopupInfo(card);
}

// ---- Previews and hints

void BattleScreenPresenter::UpdatePossibleAp(int value) {
    if (_slotCollection) View().UpdatePossibleAP(value);
}

void BattleScreenPresenter::UpdatePossibleHp(int value) {
    if (_slotCollection) View().UpdatePossibleHp(value);
}

Task<> BattleScreenPresenter::ShowActionPointChanges(int value) {
    return HasView() ? View().ShowActionPointChanges(value, VisibilityCt()) : Task<>::Done();
}

Task<> BattleScreenPresenter::ShowDescriptionAsync(Ref<ITileMapObject> object, CancellationToken) {
    if (_descriptionGate->IsUsed()) co_return;
    const auto about = GetDescriptionModel(*object, _looks);
    if (!about) co_return;
    // It is lit in the room as long as it is read about.
    struct Light {
        Ref<IEffectHandler> Effect;
        ~Light() {
            if (Effect) Effect->Dispose();
        }
    } light;
    if (auto* enemy = As<EnemyController>(object.Get()))
        light.Effect = enemy->EnemyView().PlayEffectAsync("possible_hp", Ct(), {{"hp", enemy->CurrentHp()}});
    co_await Description.AskAsync(Navigation(), Ct(), *about);
}

void BattleScreenPresenter::ActivateInfoButton() {
    _hasInfo = true;
    if (HasView()) View().ActivateInfoButton(true);
}

void BattleScreenPresenter::ShowHealthHint() {
    if (HasView()) View().ShowHealthHint();
}

void BattleScreenPresenter::HideHealthHint() {
    if (HasView()) View().HideHealthHint();
}

}   // namespace battle

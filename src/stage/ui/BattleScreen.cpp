/*
 * Puts the values it is given on the HUD and remembers little more than the health, its maximum
 * and the planned change. Health events and previews both go through one routine that divides the
 * bar between a solid slider and a second one for the difference. The second slider also plays the
 * trail of a hit, so a preview stops the trail. Later calls replace earlier ones: a new bonus
 * cancels the old wait, and a new tone kills the running tween.
 */
#include "stage/ui/BattleScreen.h"

#include "base/Numbers.h"
#include "engine/runtime/Cancel.h"
#include "engine/text/LocalizationService.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "stage/ui/BattleScreenPresenter.h"

namespace battle {
using engine::LocalizationParams;

namespace {
constexpr int kFewTurns = 3;   // from here on the counter warns
}

void BattleScreen::Initialize() {
    // A wait left from the last showing must not clear a bonus of this one.
    engine::TryCancelDisposeNull(_bonus);
    _healthMoves.Kill();
    EnemyTurnEffect->Hide();
    _enemyTurnButtonAnimation->Hide();
    HideHealthHint();
    _actionPoints->SetBonus(0);
    _endTurnButtonGlow->SetActive(false);
    // A maximum of 0 marks the next health event as the first, so the bar starts without a trail
    // from an old value.
    _maxHealth = _possibleChange = 0;
    _floorsStatsContainer->SetActive(false);
    _turnsStatsContainer->SetActive(false);
    _actionPoints->SetPlanned(0);
}

// ---- Numbers

void BattleScreen::SetCounter(int currentNumber, int count, bool isTurns) {
    _floorsStatsContainer->SetActive(!isTurns);
    _turnsStatsContainer->SetActive(isTurns);
    if (isTurns) {
        engine::SetParams(*_currentTurnNumber, {{LocalizationParams::MadeTurns, std::to_string(currentNumber)},
                                                {LocalizationParams::TotalTurns, std::to_string(count)},
                                                {"Colour", currentNumber > kFewTurns ? "white" : "coral"}});
    } else {
        engine::SetParams(*_currentLevelNumber, {{LocalizationParams::CurrentFloor, std::to_string(currentNumber)},
                                                 {LocalizationParams::TotalFloors, std::to_string(count)}});
    }
}

void BattleScreen::SetPortrait(const std::string& picture) { _portrait->SetSprite(picture); }
void BattleScreen::SetDropCost(int cost, bool canPay) {
    _dropCost->SetText(std::to_string(cost));
    _dropPrice->SetStyle(canPay ? "hexagon" : "hexagon-coral");   // as the cost of a card
}

void BattleScreen::OnActionPointsChangedEvent(int current, int max) {
    _actionPoints->SetPoints(current, max);
    _endTurnButtonGlow->SetActive(current < 1);
}

void BattleScreen::UpdatePossibleAP(int value) { _actionPoints->SetPlanned(value); }

void BattleScreen::OnHealthServicePointsChangedEvent(int current, int max, int shield) {
    const bool isFirst = _maxHealth == 0;
    _health = current;
    _maxHealth = max;
    _healthPointSlider->SetRange(0, float(max));
    _possibleHpSlider->SetRange(0, float(max));
    _shieldObject->SetActive(shield > 0);
    _shieldText->SetText(std::to_string(shield));

    // What a hit takes stays cream for a moment.
    _healthMoves.Kill();
    // Read before the slider moves. It is what the player sees, so damage already previewed leaves
    // no trail: with health 20 and a loss of 5 planned the slider stands at 15, and a hit down to
    // 15 takes nothing more from it.
    const float before = isFirst ? float(current) : _healthPointSlider->Value();
    _healthPointSlider->SetValue(float(current));
    ShowHealth();
    // Healing and the first event need no trail.
    if (before <= float(current)) return;
    _possibleHpSlider->SetValue(before);
    _possibleHpSlider->Owner().SetActive(true);
    _healthMoves = _tweens.Run(
        _healthDuration,
        [this, before](float share) {
            _possibleHpSlider->SetValue(before + (float(_health) - before) * share);
            if (share == 1) _possibleHpSlider->Owner().SetActive(false);
            return true;
        },
        DestroyToken());
}

void BattleScreen::UpdatePossibleHp(int value) {
    _possibleChange = value;
    ShowHealth();
}

void BattleScreen::ShowHealth() {
    // Summed in 64 bits, so that a huge change cannot overflow. With 8 points of 10, +5 shows 10
    // and -12 shows 0.
    const int planned = std::clamp(Saturate(std::int64_t{_health} + _possibleChange), 0, _maxHealth);
    const bool grows = planned > _health, shrinks = planned < _health;
    if (grows || shrinks) _healthMoves.Kill();   // it shows one thing at a time
    // Without a preview, a running trail keeps the second slider to itself.
    if (!_healthMoves.IsRunning()) {
        _possibleHpSlider->Owner().SetActive(grows || shrinks);
        // The larger value goes here, the smaller on the solid slider: from 8, a loss of 3 gives 8
        // here and 5 there, a gain of 2 gives 10 and 8.
        _possibleHpSlider->SetValue(float(std::max(planned, _health)));
    }
    _healthPointSlider->SetValue(float(std::min(planned, _health)));
    _healthPoints->SetText(std::to_string(planned));
    _healthPoints->SetColour(grows ? _possibleHpColor : shrinks ? _lostHpColor : _defaultHpColor);
}

Task<> BattleScreen::ShowActionPointChanges(int value, CancellationToken token) {
    // Cancelled before the new value goes up, so that the older call gives up and cannot wipe it
    // at the end of its own wait.
    engine::TryCancelDisposeNull(_bonus);
    _actionPoints->SetBonus(value);
    if (value == 0) co_return;
    // Kept in a local, as a later call replaces the source during the wait.
    const CancellationToken latest = _bonus.emplace(token).Token();
    try {
        co_await _frames.DelayAsync(_bonusPointsDisplayTime, latest);
    } catch (const OperationCancelled&) {
        co_return;   // the next change shows, or the screen has gone
    }
    _actionPoints->SetBonus(0);
}

// ---- Turns

void BattleScreen::ShowTurnStartIndicator(const CancellationToken& token) {
    Forget(EnemyTurnEffect->HideAsync(token), "the end of the enemies' turn");
    Forget(_enemyTurnButtonAnimation->HideAsync(token), "the end of the enemies' turn");
}

void BattleScreen::ShowTurnEndIndicator(const CancellationToken& token) {
    Forget(EnemyTurnEffect->ShowAsync(token), "the enemies' turn");
    Forget(_enemyTurnButtonAnimation->ShowAsync(token), "the enemies' turn");
    // The glow returns with the next points event that brings less than 1.
    _endTurnButtonGlow->SetActive(false);
}

void BattleScreen::ShowHealthHint() {
    Hints->HealthAreaMask->ShowUpdateFillerOnly();
    Hints->HealthArrow->SetActive(true);
}

void BattleScreen::HideHealthHint() {
    Hints->HealthAreaMask->HideMask();
    Hints->HealthArrow->SetActive(false);
}

// ---- Buttons

void BattleScreen::SetButtonEnable(bool enable, bool canDropCard) {
    PauseButton->SetInteractable(enable);
    EndTurnButton->SetInteractable(enable);
    InfoButton->SetInteractable(enable);
    // Dropping needs both open input and a hand that may be dropped. The price below follows the
    // input alone.
    SetInteractableDropHandButton(enable && canDropCard);
    _dropPrice->SetOff(!enable);
}

void BattleScreen::SetInteractableDropHandButton(bool enable) {
    DropHandButton->SetInteractable(enable);
    for (const auto& card : _deckCards) card->SetOff(!enable);
}

void BattleScreen::ShowInputWork(bool open) {
    // Starts from the tone on show, so that a reversal halfway does not make it jump.
    const glm::vec4 from = _endTurnTone->Tint(), to = open ? platform::Colour() : _closedColor;
    _gateMoves.Kill();
    _gateMoves = _tweens.Change(
        from, to, _gateDuration, [this](glm::vec4 tint) { _endTurnTone->SetTone(tint, 0); }, DestroyToken());
}

void BattleScreen::ActivateInfoButton(bool state) { InfoButton->Owner().SetActive(state); }

}   // namespace battle

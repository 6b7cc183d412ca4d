#pragma once
#include "engine/ui/ScreenView.h"
#include "looks/StatusRow.h"
#include "platform/templates/ContentName.h"
#include "stage/ui/ActionPointsView.h"
#include "stage/ui/AutoBattleButtons.h"
#include "stage/ui/BattleScreenHints.h"
#include "stage/ui/TurnIndicators.h"
#include "stage/ui/hand/HandSlotCollectionView.h"

namespace platform {
class Button;
class CanvasGroup;
class Image;
class LocalizedText;
class Panel;
class Slider;
class Text;
}   // namespace platform

namespace battle {

class BattleScreenPresenter;

/// The HUD's view. It computes nothing of the game: it shows what it is given.
class BattleScreen final : public engine::ScreenView<BattleScreenPresenter> {
public:
    explicit BattleScreen(platform::Tweens& tweens, Frames& frames) : _tweens(tweens), _frames(frames) {}

    /// Each time it comes: everything that only shows at times is hidden.
    void Initialize();

    /// Floors, or turns.
    void SetCounter(int currentNumber, int count, bool isTurns);
    void SetPortrait(const std::string& picture);
    void SetDropCost(int cost, bool canPay);

    void OnActionPointsChangedEvent(int current, int max);
    void OnHealthServicePointsChangedEvent(int current, int max, int shield);
    /// What a planned action would cost or heal; 0 ends the preview.
    void UpdatePossibleAP(int value);
    void UpdatePossibleHp(int value);
    /// "+ 2" beside the points, for a while. The points themselves follow their own event.
    Task<> ShowActionPointChanges(int value, CancellationToken token);

    void ShowTurnStartIndicator(const CancellationToken& token);
    void ShowTurnEndIndicator(const CancellationToken& token);
    /// The badge of the foes' turn has been in its place for a while.
    void ShowEnemyTurnBadge() { _enemyTurnButtonAnimation->Show(); }

    /// Everything but the health goes dark, and an arrow points at it.
    void ShowHealthHint();
    void HideHealthHint();

    void SetButtonEnable(bool enable, bool canDropCard);
    void SetInteractableDropHandButton(bool enable);
    /// While an action plays, the button that ends the turn is dark: a touch on it would mean nothing.
    void ShowInputWork(bool open);
    void ActivateInfoButton(bool state);
    void SetTutorialLock(bool locked) { ActivateInfoButton(!locked); }

    platform::Handle<platform::Button> EndTurnButton, PauseButton, DropHandButton, InfoButton;
    platform::Handle<battle::AutoBattleButtons> AutoBattleButtons;
    platform::Handle<StatusRow> Statuses;
    platform::Handle<battle::EnemyTurnEffect> EnemyTurnEffect;
    platform::Handle<HandSlotCollectionView> HandSlotView;
    platform::Handle<BattleHintsView> Hints;
    platform::SoundName TurnStartEvent, GiveHandEvent, TakeHandEvent, AddCardEvent, DropHandEvent;

private:
    void ShowHealth();

    platform::Tweens& _tweens;
    Frames& _frames;
    platform::Handle<platform::SceneObject> _endTurnButtonGlow, _shieldObject, _floorsStatsContainer,
        _turnsStatsContainer;
    platform::Handle<platform::CanvasGroup> _endTurnTone;
    platform::Handle<ActionPointsView> _actionPoints;
    std::vector<platform::Handle<platform::Panel>> _deckCards;   // below the one that is the button's
    platform::Handle<platform::Panel> _dropPrice;
    platform::Handle<platform::Slider> _healthPointSlider, _possibleHpSlider;
    platform::Handle<platform::Text> _healthPoints, _shieldText, _dropCost;
    platform::Handle<platform::LocalizedText> _currentLevelNumber, _currentTurnNumber;
    platform::Handle<platform::Image> _portrait;
    platform::Handle<ShowFromViewportAnimation> _enemyTurnButtonAnimation;
    platform::Colour _defaultHpColor, _possibleHpColor, _lostHpColor, _closedColor;
    float _bonusPointsDisplayTime = 2, _healthDuration = 0, _gateDuration = 0;   // seconds

    int _health = 0, _maxHealth = 0, _possibleChange = 0;
    platform::Tween _healthMoves, _gateMoves;
    std::optional<CancellationSource> _bonus;

    BOOST_DESCRIBE_CLASS(BattleScreen, (),
                         (EndTurnButton, PauseButton, DropHandButton, InfoButton, AutoBattleButtons, Statuses,
                          EnemyTurnEffect, HandSlotView, Hints, TurnStartEvent, GiveHandEvent, TakeHandEvent,
                          AddCardEvent, DropHandEvent),
                         (),
                         (_endTurnButtonGlow, _shieldObject, _floorsStatsContainer, _turnsStatsContainer, _endTurnTone,
                          _actionPoints, _deckCards, _dropPrice, _healthPointSlider, _possibleHpSlider, _healthPoints,
                          _shieldText, _dropCost, _currentLevelNumber, _currentTurnNumber, _portrait,
                          _enemyTurnButtonAnimation, _defaultHpColor, _possibleHpColor, _lostHpColor, _closedColor,
                          _bonusPointsDisplayTime, _healthDuration, _gateDuration))
};

}   // namespace battle

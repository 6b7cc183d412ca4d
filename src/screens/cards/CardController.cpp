/*
 * Draws one card of the library and one slot of the deck. Show takes a card and, if it is new,
 * starts the shake; UpdateProgress redraws from the held card; SetSeen and Hide end the new state.
 * The flag _isNewShown is read from the model once in Show and then decides whether the glow or
 * the upgrade widgets are visible. The slot keeps no card and fills its widgets from the pointer
 * it is given.
 */
#include "screens/cards/CardController.h"

#include "looks/CardView.h"
#include "looks/CardViewConfig.h"
#include "meta/player/Currency.h"
#include "platform/localization/Localization.h"
#include "rules/CardType.h"

namespace screens {

void CardController::Show(Ref<CardInLibrary> card) {
    _card = std::move(card);
    Owner().SetActive(true);
    // Has to be set before UpdateProgress, which chooses between the glow and the upgrade widgets
    // by it.
    _isNewShown = _card->Model().IsNew();
    UpdateProgress();
    if (!_isNewShown) return;
    _newEffect = CancellationSource();
    ForgetCosmetic(StartNewCardEffect(_newEffect.Token()), "a new card");
}

void CardController::Hide() {
    // Has to come before _card is emptied: without a card SetSeen returns at once and the model
    // would stay new.
    SetSeen();
    _gestures->ForgetTap();
    _card = {};
    Owner().SetActive(false);
}

void CardController::SetSeen() {
    if (!_card) return;
    _newEffect.Cancel();
    // The cancelled shake may have stopped in mid swing, so the card is turned back to no
    // rotation.
    Owner().Place().SetLocalRotation(glm::quat(1, 0, 0, 0));
    if (_isNewShown) _card->Model().SetIsNew(false);   // not one that he has won since
    _isNewShown = false;
    UpdateProgress();
}

void CardController::UpdateProgress() {
    if (!_card) return;
    const CardStatsModel stats = _card->Stats();
    const meta::CardUpgradeInfo info = _card->Model().UpgradeInfo();
    const bool isOwned = _card->Model().IsInPlayerLibrary(), isSpecial = stats.RarityValue == RarityValue::Special;
    const int count = _card->CardInLibraryCount();

    _cardView->SetAllData(stats);
    _cardView->SetCardColor(isOwned ? platform::Colour(0xFFFFFF) : _deactiveColor);
    // For an owned card a count of 3 shows the number, 1 shows neither mark, and 0 shows the
    // in-deck mark instead.
    _countBack->SetActive(isOwned && count > 1);
    _count->SetText(platform::FillNumbered(_texts.Text(_countFormat), {std::to_string(count)}));
    _inDeckIndicator->SetActive(isOwned && count <= 0);
    _level->Owner().SetActive(isOwned);
    _level->SetText(platform::FillNumbered(_texts.Text(_levelFormat), {std::to_string(stats.Level)}));

    // One of four, and none of them beside the glow of a new card.
    const bool isTold = isOwned && !_isNewShown, canUpgrade = info.CanUpgrade();
    // Price matters here for special cards alone; another card keeps its upgrade mark even when
    // the player cannot pay.
    const bool isTooDear = canUpgrade && isSpecial && !_currency.CanPay(info.CurrencyType, info.Price);
    _maxIndicator->SetActive(isTold && info.MaxLevel);
    _upgradeIndicator->SetActive(isTold && canUpgrade && !isTooDear);
    _upgradeTone->SetTone(platform::Colour(0xFFFFFF), _card->Model().LevelLimitReached() ? 1.f : 0.f);
    _specialCardCostBack->SetActive(isTold && isTooDear);
    _specialCardCost->SetText(platform::FillNumbered(_specialCardCostFormat, {std::to_string(info.Price)}));
    _progressSlider->Owner().SetActive(isTold && !info.MaxLevel && !canUpgrade && !isSpecial);
    // 3 copies of 4 needed fill the bar to 0.75. A need of 0 gives an empty bar and avoids the
    // division.
    _progressSlider->SetValue(info.CardToUpgrade > 0 ? float(info.CurrentCount) / float(info.CardToUpgrade) : 0);
    _progress->SetText(platform::FillNumbered(_progressFormat,
                                              {std::to_string(info.CurrentCount), std::to_string(info.CardToUpgrade)}));
    SetActiveNewEffect(_isNewShown);
}

void CardController::SetActiveNewEffect(bool shown) {
    _newEffectObject->SetActive(shown);
    _particles->SetActive(shown);
    _description->SetActive(!shown);
    _newWords->SetTerm(_gestures->BlockClick ? "KEY_REWARD_NEW" : "KEY_CARD_NEW");   // which asks for a tap
}

Task<> CardController::StartNewCardEffect(CancellationToken ct) {
    _audio.Play(_newCardEffectId, ct);
    co_await _tweens.ShakeRotation(Owner(), _newEffectDuration,
                                   {.Strength = _shakeStrength, .SwingsPerSecond = _shakeSwings}, ct,
                                   {.Clock = TimeKind::Unscaled});
}

// A null card means an empty place: the two roots are swapped and the old card's widgets stay as
// they were, hidden.
void DeckSlotController::SetCard(const CardInLibrary* card) {
    _cardViewRoot->SetActive(card);
    _withoutCardParent->SetActive(!card);
    if (!card) return;
    const CardStatsModel stats = card->Stats();
    const auto& look = _looks.GetTypeConfig(stats.Type);
    _cardBackground->SetStyle(_looks.GetRarityConfig(stats.RarityValue).SlotBackground);
    _cardType->SetSprite(look.SlotCardTypePreview);
    _effectPreview->Owner().SetActive(!look.Effect.empty());
    if (!look.Effect.empty()) _effectPreview->SetSprite(look.Effect);
    _name->SetTerm(stats.Name);
    _baseValue->SetText(std::to_string(battle::ValueInDeck(stats)));
    _cost->SetText(std::to_string(stats.Cost));
}

}   // namespace screens

/*
 * Fills the popup of one card and the popup of a new hero level. SetLevelViews draws the common
 * part and then branches to ShowUpgrade for an owned card or ShowAvailability for one that is not.
 * A click on the upgrade button either pays and redraws in place or asks whether to go to the
 * shop. Currency changes redraw the popup while it is shown, and a level gained opens the second
 * popup from this one's context. The lesson waits through _upgraded, which the upgrade click
 * completes.
 */
#include "screens/cards/CardDeckInfoPopup.h"

#include <algorithm>

#include "engine/text/LocalizationService.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "looks/CardView.h"
#include "looks/CardViewConfig.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "meta/worlds/Worlds.h"
#include "platform/localization/Localization.h"
#include "platform/ui/Canvas.h"
#include "screens/shop/Paying.h"

namespace screens {

using engine::LocalizationParams;

constexpr int kOverTheDark = 64;   // which the template gives 63

void CardDeckInfoPopupScreenPresenter::Show(Ref<CardInLibrary> card) {
    _card = std::move(card);
    // Drops what an earlier showing subscribed, or one currency change would redraw the popup
    // twice.
    _subscriptions.clear();
    _subscriptions.push_back(
        _currency.EventCurrencyChanged().Subscribe([this](const meta::CurrencyChangeParams&) { SetLevelViews(); }));
    _subscriptions.push_back(_level.LevelUpEvent().Subscribe([this] { LevelUp(); }));

    // The click handlers are bound to the visibility token, so they need no place in
    // _subscriptions.
    engine::OnClickForeach(
        *View().UpgradeButton, [this] { return OnUpgradeClick(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().HideSelfButton, [this] { Answer(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().ToShopButton,
        [this] {
            // This popup is answered first, and then the page beneath it changes.
            Answer();
            _gameplay.SwitchScreen(meta::MetaScreenType::Shop);
        },
        VisibilityCt());
    SetLevelViews();
}

// Reads everything anew from _card, so it can be called at any time after Show: on a currency
// change as well as after an upgrade.
void CardDeckInfoPopupScreenPresenter::SetLevelViews() {
    const CardStatsModel stats = _card->Stats();
    const bool isOwned = _card->Model().IsInPlayerLibrary();
    View().CardView->SetAllData(stats);
    View().AttributesView->SetData(stats.EffectAttributes, stats.RarityValue);
    View().CardInfoView->SetData(stats);
    View().CardsInDeck->SetText(
        platform::FillNumbered(_texts.Text(View().CardsInDeckFormat),
                               {std::to_string(_card->CardsInDeck()), std::to_string(_card->CardLimit())}));
    // An owned card keeps its colours; another is tinted light grey with a tone of 0.85.
    View().CardTone->SetTone(platform::Colour(isOwned ? 0xFFFFFF : 0xD2D2DA), isOwned ? 0.f : 0.85f);
    View().AvailableCardPanel->SetActive(isOwned);
    View().UnavailableCardPanel->SetActive(!isOwned);
    if (isOwned) ShowUpgrade(stats);
    else ShowAvailability(stats);
}

void CardDeckInfoPopupScreenPresenter::ShowUpgrade(const CardStatsModel& stats) {
    auto& view = View();
    const meta::CardUpgradeInfo info = _card->Model().UpgradeInfo();
    const bool isSpecial = stats.RarityValue == RarityValue::Special;

    view.CurrentLevelText->SetText(std::to_string(info.CurrentLevel));
    view.NextLevelText->SetText(std::to_string(info.NextLevel));
    view.NextLevel->SetActive(!info.MaxLevel);
    view.MaxLevelPanel->SetActive(info.MaxLevel);
    view.Copies->Owner().SetActive(!info.MaxLevel && !isSpecial);
    view.CopiesWord->SetActive(!info.MaxLevel && !isSpecial);
    view.Copies->SetText(std::to_string(info.CurrentCount) + "/" + std::to_string(info.CardToUpgrade));
    // The last level shows a full bar. Below it, 3 copies of 4 give 0.75, and a need of 0 gives an
    // empty bar rather than a division by zero.
    view.CardLevelSlider->SetValue(info.MaxLevel            ? 1.f
                                   : info.CardToUpgrade > 0 ? float(info.CurrentCount) / float(info.CardToUpgrade)
                                                            : 0.f);

    view.MainStatIcon->SetSprite(_looks.GetTypeConfig(stats.Type).MainValueIcon());
    view.MainStatUnits->SetTerm(stats.Units);
    view.MainStatValue->SetText(std::to_string(stats.MainValue));
    view.MainStatValueUpgrade->Owner().SetActive(!info.MaxLevel);
    // The next level's stats are asked for only below the last level. A value of 12 now and 15
    // next shows as +3.
    const int gain = info.MaxLevel ? 0 : _card->Model().GetStats(info.NextLevel).MainValue - stats.MainValue;
    view.MainStatValueUpgrade->SetText("+" + std::to_string(gain));

    const int experience = _level.LevelExperienceCurrent(), most = _level.LevelExperienceMax();
    view.HeroLevel->SetText(std::to_string(_level.CurrentLevel()));
    view.HeroExperience->SetText(std::to_string(experience) + "/" + std::to_string(most));
    // Without a maximum the bar is drawn full, which also avoids dividing by zero.
    view.HeroExperienceSlider->SetValue(most > 0 ? float(experience) / float(most) : 1);
    view.HeroExperienceUpgrade->Owner().SetActive(!info.MaxLevel);
    view.HeroExperienceUpgrade->SetText("+" + std::to_string(info.UpgradeExperience));

    // Money is no condition here: whoever lacks it is led to the shop.
    const bool isHeldBack = info.CanUpgrade() && _card->Model().LevelLimitReached();
    // A card held back by the hero's level shows the limit text in place of the button. At the
    // last level the button is hidden as well. Otherwise it is visible, but can be pressed only if
    // CanUpgrade holds.
    view.UpgradeButton->Owner().SetActive(!isHeldBack && !info.MaxLevel);
    view.UpgradeButton->SetInteractable(info.CanUpgrade());
    const bool isSoft = info.CurrencyType == meta::CurrencyType::Soft;
    engine::SetParams(*view.UpgradeButtonText, {{LocalizationParams::SpriteName, isSoft ? "soft_icon" : "hard_icon"},
                                                {LocalizationParams::UpgradePrice, std::to_string(info.Price)}});
    view.LevelLimitInfo->Owner().SetActive(isHeldBack);
    engine::SetParams(*view.LevelLimitInfo,
                      {{LocalizationParams::Level, std::to_string(_limits.GetNextLimits().HeroLevel)}});
}

/// Where a card that he does not have is to be found.
void CardDeckInfoPopupScreenPresenter::ShowAvailability(const CardStatsModel& stats) {
    auto& text = *View().AvailabilityText;
    const bool isSpecial = stats.RarityValue == RarityValue::Special;
    // No pack has a legendary one, and the gift has it only once its dungeon is cleared.
    const bool isInShop = !isSpecial && !(stats.RarityValue == RarityValue::Legendary && _card->CanGetFromDungeon());
    View().ToShopButton->Owner().SetActive(isInShop);   // there he would look for others in vain
    // Tested before the dungeon, so a card with a rating value tells of its rating even if a
    // dungeon gives it too.
    if (isSpecial || stats.SpecialCardRatingValue > 0) {
        text.SetTerm(stats.SpecialCardDescription);
        engine::SetParams(text, {{LocalizationParams::RatingValue, std::to_string(stats.SpecialCardRatingValue)}});
    } else if (_card->CanGetFromDungeon()) {
        // A legendary card from a dungeon has isInShop false and gets the dungeon-only text; a
        // rarer case aside, other dungeon cards get the text that goes with the shop button.
        text.SetTerm(isInShop ? View().DungeonText : View().DungeonOnlyText);
        const auto* dungeon = _interactor.Universe().GetDungeon(stats.OpenAfterDungeon);
        // The dungeon may not be found; its name is then left empty while the index is still
        // given.
        engine::SetParams(text, {{LocalizationParams::DungeonIndex, _card->Model().DungeonIndex()},
                                 {LocalizationParams::DungeonName, dungeon ? _texts.Text(dungeon->Def().Name) : ""}});
    } else {
        text.SetTerm(View().AnywhereText);
    }
}

Task<> CardDeckInfoPopupScreenPresenter::OnUpgradeClick() {
    // Read at the click and not taken from what was drawn, since each upgrade can change the price
    // and its currency.
    const meta::CardUpgradeInfo info = _card->Model().UpgradeInfo();
    if (_currency.CanPay(info.CurrencyType, info.Price)) {
        _audio.Play(View().CardUpgradeEvent);
        _interactor.UpgradeCard(*_card);
        SetLevelViews();
        for (const auto& raised : View().Raised) raised->Play("Beat");
        View().Sparks->Play();
        // Wakes WaitUntilUpgrade, if the lesson is waiting there. Without a lesson the optional is
        // empty.
        if (_upgraded) _upgraded->TrySetResult();
        // The task of the click ends only after this rest, measured in unscaled time so that a
        // slowed or paused game does not stretch it.
        co_await _frames.DelayAsync(kRestAfterPaying, VisibilityCt(), TimeKind::Unscaled);
    } else if (co_await meta::LackOfCurrencyScreen.AskAsync(Context(), {})) {
        // Reached only after a yes to the question; a no leaves the popup open as it was. The shop
        // is opened for the currency that was lacking.
        Answer();
        _gameplay.SwitchToShop(info.CurrencyType);
    }
}

// Looks for the held card in the deck as it is now instead of remembering an index. Found third,
// it clears slot 2; not found, nothing happens.
void CardDeckInfoPopupScreenPresenter::ClearSlot() {
    const auto& slots = _interactor.DeckSlots();
    const auto slot = std::ranges::find(slots, _card);
    if (slot != slots.end()) _interactor.ClearSlot(int(slot - slots.begin()));
}
void CardDeckInfoPopupScreenPresenter::AddCard() { _interactor.TryAddCardToEmptySlot(_card); }

void CardDeckInfoPopupScreenPresenter::LevelUp() {
    // The limit is compared with that of the level before: if level 4 allows 5 and level 5 allows
    // 6, the popup for level 5 shows the new limit.
    const int level = _level.CurrentLevel(), limit = _limits.GetCardLevelLimit(level);
    LevelUpInfoPopup.Open(Context(), {},
                          {.CurrentLevel = level,
                           .PrevHp = _level.PrevLevelHp(),
                           .CurrentHp = _level.CurrentLevelHp(),
                           .HardValue = _level.CurrentHardRewardValue(),
                           .CurrentCardLevelLimit = limit,
                           .LevelLimitChanged = _limits.GetCardLevelLimit(level - 1) != limit});
}

Task<> CardDeckInfoPopupScreenPresenter::WaitUntilUpgrade() {
    ShowUpgradeHint(true);
    // The member is what OnUpgradeClick completes, and the local copy is what is awaited, so the
    // wait does not depend on the optional's storage.
    const base::CompletionSource<> upgraded = _upgraded.emplace();
    co_await upgraded.WaitAsync(Ct());
    _upgraded.reset();
    // The wait runs on Ct and not on the visibility token, so the view may be gone by the time it
    // ends.
    if (HasView()) ShowUpgradeHint(false);
}

void CardDeckInfoPopupScreenPresenter::ShowUpgradeHint(bool shown) {
    View().TutorialBack->SetActive(shown);
    View().UpgradeHint->SetActive(shown);
    // The button is lifted for the hint only; DropOrder gives up that order again.
    if (shown) View().UpgradeButtonCanvas->SetOrder(kOverTheDark);
    else View().UpgradeButtonCanvas->DropOrder();
}

// All values come ready in info, so nothing is looked up here and the popup does not change if the
// level rises again meanwhile.
void LevelUpInfoPopupScreenPresenter::Show(LevelUpInfo info) {
    engine::OnClickForeach(
        *View().HideSelfButton, [this] { Answer(); }, VisibilityCt());
    View().Level->SetText(std::to_string(info.CurrentLevel));
    engine::SetParams(*View().UpgradeLevelInfo,
                      {{LocalizationParams::CurrentLevel, std::to_string(info.CurrentLevel)}});
    View().OldHp->SetText(std::to_string(info.PrevHp));
    View().NewHp->SetText(std::to_string(info.CurrentHp));
    View().HardReward->SetText(platform::FillNumbered(View().HardFormat, {std::to_string(info.HardValue)}));
    // The text below is filled even when this hides it, which does no harm and spares a branch.
    View().LevelLimit->Owner().SetActive(info.LevelLimitChanged);
    engine::SetParams(*View().LevelLimit,
                      {{LocalizationParams::CurrentCardLevelLimit, std::to_string(info.CurrentCardLevelLimit)}});
}

}   // namespace screens

/*
 * Builds the samples around the card deck, each a name with a function that prepares a
 * SamplePlayer and returns an open screen. GiveCards lays down the collection that the deck and
 * card samples share. OpenDeck opens the tab on top of it, and OpenDecks and TeachDeck carry on
 * from there to the list of decks or a step of the lesson. Lesson steps may wait for the player,
 * so they are started and left running while the screen is returned.
 */
#pragma once
#include "meta/cards/Screens.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "platform/ui/TextField.h"
#include "rules/CardType.h"
#include "samples/SamplePlayer.h"
#include "screens/cards/CardDeckInfoPopup.h"
#include "screens/cards/CardDeckScreen.h"

namespace samples {

/// Some cards to upgrade, one at its limit, one that only gems upgrade, two new ones.
inline void GiveCards(SamplePlayer& player) {
    using enum battle::CardType;
    auto& cards = player.Services->Get<meta::IPlayerCardsService>();
    const auto add = [&](std::initializer_list<std::pair<battle::CardType, int>> won) {
        for (const auto& [type, count] : won) cards.AddCard(type, count, meta::CardObtaining::Battle);
    };
    add({{Kick, 2}, {FireBall, 2}, {Pray, 1}, {SpearsLightning, 1}, {Blink, 5}, {Stun, 1}});
    // Has to stand between the two additions: it clears the mark on everything won so far, so that
    // just the two cards added next still count as new.
    for (const auto& card : cards.AvailableCards()) card->SetIsNew(false);
    add({{Healing, 1}, {TitansWrath, 1}});
    player.Services->Get<meta::IDeckMetaService>().SetCurrentDeckCards(
        {BasicAttack, BasicAttack, Kick, Stun, StrongAttack, Blink, Shield, Shield, Grenade, FireBall});
}

// The cards and the current deck are set before the tab opens, so it finds them in place from the
// start.
inline Ref<engine::IScreen> OpenDeck(SamplePlayer& player) {
    GiveCards(player);
    return Tab("", meta::CardDeckScreen, meta::MetaScreenType::Deck).Open(player);
}

/// The tab with the list of its decks.
inline Ref<engine::IScreen> OpenDecks(SamplePlayer& player, int more) {
    const auto tab = OpenDeck(player);
    // The screen is looked up in the UI tree below and used without a null check, so it must be
    // there by then. The new decks are added before the click that opens their list.
    player.Frames.RunFrame(0);
    for (int i = 0; i < more; ++i) player.Services->Get<meta::IDeckMetaService>().AddDeck();
    player.Ui().Root().GetInChildren<screens::CardDeckScreen>()->DecksButton->OnPointerClick({});
    player.Frames.RunFrame(0);
    return tab;
}

// Waits for the answer and drops it, which turns a Task<bool> into the plain Task<> that a lesson
// step must return.
inline Task<> AnswerOf(Task<bool> question) { co_await question; }
/// A step of the lesson about the deck.
inline Ref<engine::IScreen> TeachDeck(SamplePlayer& player, std::function<Task<>(meta::IDeckScreenPresenter&)> step) {
    const Ref<engine::IScreen> tab = OpenDeck(player);
    player.Frames.RunFrame(0);
    auto& deck = dynamic_cast<meta::IDeckScreenPresenter&>(*tab);
    deck.ShowDeckHint();
    deck.HideDeckHint();
    Forget(step(deck), "the lesson about the deck");
    return tab;
}

inline std::vector<Sample> CardsSamples() {
    using enum battle::CardType;
    // Returns a function that holds its card type by copy, since it is called long after this list
    // has been built.
    const auto card = [](battle::CardType type) {
        return [type](SamplePlayer& player) -> Ref<engine::IScreen> {
            GiveCards(player);
            const auto model = player.Services->Get<meta::IPlayerCardsService>().GetCardOrDefault(type);
            return screens::CardDeckInfoPopup.Open(
                player.Module(), {},
                New<screens::CardInLibrary>(model, player.Services->Get<screens::CardDeckScreenInteractor>()));
        };
    };
    return {{"Reward",
             [](SamplePlayer& player) {
                 // The cards come from this list alone; GiveCards is not called. Soft stands in
                 // the same list as the cards, with 240 as its count.
                 return meta::RewardScreen.Open(
                     player.Module(), {}, {{BasicAttack, 2}, {SpearsLightning, 3}, {Shield, 1}, {Pray, 1}, {Soft, 240}},
                     meta::RewardGrant::Afterwards, meta::CardObtaining::Battle);
             }},
            {"Deck", OpenDeck},
            {"Decks", [](SamplePlayer& player) { return OpenDecks(player, 3); }},
            {"Deck without a name",
             [](SamplePlayer& player) {
                 // Twelve more decks make a far longer list than the three of the sample before.
                 const auto tab = OpenDecks(player, 12);
                 auto& field = *player.Ui().Root().GetInChildren<platform::TextField>();
                 // The text is erased as a player would do it, through the focused field. The loop
                 // ends only when the field is empty. Taking the focus away afterwards leaves the
                 // field as it looks once editing is over.
                 field.Focus();
                 while (!field.GetText().empty()) field.EraseBefore();
                 player.Services->Get<platform::TextFocus>().Set(nullptr);
                 return tab;
             }},
            {"Deck unfinished",
             [](SamplePlayer& player) {
                 return TeachDeck(player, [&player](meta::IDeckScreenPresenter& deck) {
                     // The slot is emptied first, so that the attempt to leave meets a deck with a
                     // gap.
                     player.Services->Get<screens::CardDeckScreenInteractor>().ClearSlot(4);
                     return AnswerOf(deck.TryUnFocus());
                 });
             }},
            {"Deck taught",
             [](SamplePlayer& player) {
                 return TeachDeck(player, [](meta::IDeckScreenPresenter& deck) {
                     deck.ShowDeckHint();
                     return deck.ShowTutorialMessageWithWaitClick("AboutDeck");
                 });
             }},
            {"Cards taught",
             [](SamplePlayer& player) {
                 return TeachDeck(player, [](meta::IDeckScreenPresenter& deck) {
                     deck.ShowCardsHint();
                     return deck.ShowTutorialMessageWithWaitClick("AboutCard");
                 });
             }},
            {"New card taught",
             [](SamplePlayer& player) {
                 return TeachDeck(player, [](meta::IDeckScreenPresenter& deck) {
                     deck.ShowNewCardHint();
                     return deck.ShowTutorialMessageWithWaitClick("ThisIsNewCard");
                 });
             }},
            {"Drag taught",
             [](SamplePlayer& player) {
                 return TeachDeck(player, [](meta::IDeckScreenPresenter& deck) {
                     deck.ShowTutorialMessage("NeedFreeDeckSlot");
                     return deck.WaitForSlotEmpty();
                 });
             }},
            {"Card", card(Blink)},
            {"Card taught",
             [card](SamplePlayer& player) {
                 const auto popup = card(Blink)(player);
                 // The wait ends only with an upgrade, so it is left running and the popup is
                 // returned at once.
                 Forget(dynamic_cast<meta::IUpgradeCardPopup&>(*popup).WaitUntilUpgrade(), "the lesson about upgrades");
                 return popup;
             }},
            {"Card special", card(Pray)},
            {"Card highest",
             [card](SamplePlayer& player) {
                 // Experience and hard currency come first because the loop below stops only at
                 // the highest level, and each upgrade has to be possible until then. Pray is
                 // added here since GiveCards has not run yet; it runs in the last line and adds
                 // one more to the finished card.
                 player.Services->Get<meta::IExperienceLevelService>().ExperienceUp(100000);
                 player.Services->Get<meta::ICurrencyService>().ChangeCurrencyValue(meta::CurrencyType::Hard, 5000, "");
                 auto& cards = player.Services->Get<meta::IPlayerCardsService>();
                 cards.AddCard(Pray, 1, meta::CardObtaining::Shop);
                 const auto special = cards.GetCardOrDefault(Pray);
                 while (!special->UpgradeInfo().MaxLevel) cards.UpgradeCard(*special);
                 return card(Pray)(player);
             }},
            {"Card missing", card(Bomb)},
            {"LevelUp", [](SamplePlayer& player) {
                 // All numbers are handed over directly, so the player's real level does not
                 // matter; health rises from 52 to 56.
                 return screens::LevelUpInfoPopup.Open(player.Module(), {},
                                                       {.CurrentLevel = 8,
                                                        .PrevHp = 52,
                                                        .CurrentHp = 56,
                                                        .HardValue = 25,
                                                        .CurrentCardLevelLimit = 5,
                                                        .LevelLimitChanged = true});
             }}};
}

}   // namespace samples

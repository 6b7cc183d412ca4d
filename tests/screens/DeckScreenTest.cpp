/*
 * Drives the deck tab of a running program with simulated fingers and checks what the player then
 * sees. The fixture starts the program, stores a known deck of ten cards, adds a Healing outside
 * it and focuses the tab. The tests act by Tap, Drag or a direct call, let time run with Pass, and
 * read the outcome as short strings from Slots and Page. Slots reads the widgets and Stored asks
 * the deck service, which tells a change that is merely shown from one that is kept.
 */
#include "CardsSketch.h"
#include "meta/cards/Screens.h"
#include "meta/lobby/ScrollUtils.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/worlds/Worlds.h"
#include "platform/localization/Localization.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Text.h"
#include "rules/EnumText.h"
#include "samples/SampleLobby.h"
#include "screens/cards/CardDeckInfoPopup.h"
#include "screens/cards/CardDeckScreen.h"
#include "screens/cards/DecksEditorScreen.h"

using namespace screens;
using battle::CardType;
using meta::CardObtaining;
using enum battle::CardType;

namespace {

class Deck : public testing::Test, public CardsSketch {
protected:
    // CardsSketch has started the program by now, and the members below are ready. The deck and
    // the extra card come before the tab is built, so its first focus already shows them.
    Deck() {
        Program.Services->Borrow<samples::Lobby, meta::IMetaGameplay>(Lobby);
        Get<meta::IDeckMetaService>().SetCurrentDeckCards(kCards);
        Get<meta::IPlayerCardsService>().AddCard(Healing, 1, CardObtaining::Battle);
        Tab = engine::Entry<meta::IDeckScreenPresenter>(*meta::CardDeckScreen.Build(Program.Module(), {}));
        Pass(0.1f);
        // Focus is a task that nobody awaits here; the time passed after it lets the tab settle.
        Forget(Tab->Focus({}), "the tab");
        Pass(0.1f);
    }

    CardDeckScreen& View() { return *Program.Ui().Root().GetInChildren<CardDeckScreen>(); }
    std::vector<CardType> Stored() { return Get<meta::IDeckMetaService>().CurrentDeck().Cards; }
    /// What the ten places show, from left to right: "StPi...-", whatever the cards are called now.
    std::string Slots() {
        std::map<std::string, std::string> signs;
        // A slot shows a name in the current language and not its type, so the signs are keyed by
        // the localized names. A card outside these five adds nothing to the text, which then
        // comes out shorter than ten places.
        const std::pair<CardType, const char*> cards[] = {
            {BasicAttack, "St"}, {StrongAttack, "Pi"}, {Healing, "He"}, {Shield, "Sh"}, {Grenade, "Gr"}};
        for (const auto& [type, sign] : cards)
            signs[Get<platform::Localization>().Text(Card(type).GetStats().Name)] = sign;
        std::string text;
        for (const auto& slot : View().Slots) {
            const platform::SceneObject& filled = *slot->Owner().Find("Slot/Filled");
            text += filled.IsActive() ? signs[filled.Find("Name")->Get<platform::Text>()->GetText()] : "-";
        }
        return text;
    }
    /// The widget of a card on the open page.
    CardController& Shown(CardType type) {
        // Widgets without a card are passed over, as a page need not be full.
        for (const auto& card : View().Library->Cards())
            if (card->Card() && card->Card()->Type() == type) return *card;
        // Ends the test with the name of the missing card, where a null would fail later and say
        // less.
        throw std::runtime_error("The page does not show " + battle::EnumText(type));
    }
    std::string Page() {
        std::string text;
        for (const auto& card : View().Library->Cards())
            if (card->Card()) text += battle::EnumText(card->Card()->Type()) + " ";
        return text;
    }
    void Drag(const platform::SceneObject& from, const platform::SceneObject& to) {
        // Both points are taken before the finger goes down, so cards that move up during the drag
        // don't shift its aim.
        const glm::vec2 start = PixelOf(from), end = PixelOf(to);
        Program.Pointer().Down(0, start);
        // Five moves at 0.2, 0.4 and so on up to 1.0 of the way; the last one is already on the
        // target when the finger is lifted.
        for (int step = 1; step <= 5; ++step) {
            Program.Pointer().Move(0, glm::mix(start, end, float(step) / 5));
            Pass(0.02f);
        }
        Program.Pointer().Up(0, end);
        Pass(0.5f);   // longer than a tap waits for a second one
    }
    // An index beyond the last slot throws.
    platform::SceneObject& Slot(int index) { return View().Slots.at(index)->Owner(); }
    bool IsPopupOpen() { return Program.Ui().Root().GetInChildren<CardDeckInfoPopupScreen>() != nullptr; }

    // Four, two, two and two, which Slots writes as "StStStStPiPiShShGrGr".
    const std::vector<CardType> kCards{BasicAttack,  BasicAttack, BasicAttack, BasicAttack, StrongAttack,
                                       StrongAttack, Shield,      Shield,      Grenade,     Grenade};
    samples::Lobby Lobby;
    Ref<meta::IDeckScreenPresenter> Tab;
};

TEST_F(Deck, slides_out_of_its_window_and_is_there_at_once_when_nobody_waits) {
    platform::SceneObject& page = Tab->UiRect();
    const auto slide = [&](float to, base::CancellationToken ct) {
        return meta::IMetaFocusableScreenUtils::ScrollAsync(Get<platform::Tweens>(), *Tab, *page.Parent(), 0.5f, to,
                                                            std::move(ct));
    };
    const auto place = [&] { return page.Place().LocalPosition().x; };
    const auto whole = slide(2, {});   // no farther than just outside
    Pass(0.6f);
    EXPECT_TRUE(whole.IsDone());
    EXPECT_EQ(place(), 1080);
    base::CancellationSource leaving;
    // The page stands at 1080 and is now sent to the other side. After 0.2 of the 0.5 seconds it
    // is still on its way, and cancelling must put it at -1080 within the call, without another
    // frame.
    const auto cut = slide(0, leaving.Token());
    Pass(0.2f);
    EXPECT_GT(place(), -1080);
    leaving.Cancel();
    EXPECT_EQ(place(), -1080);
}

TEST_F(Deck, a_card_that_is_dragged_out_leaves_the_last_place_free_and_the_stored_deck_alone) {
    EXPECT_EQ(Slots(), "StStStStPiPiShShGrGr");
    // Takes the third strike. The cards after it close up, so the gap shows at the end, and the
    // service keeps the full deck because nine cards are not stored.
    Drag(Slot(2), *View().Library->Owner().Find("Cards"));
    EXPECT_EQ(Slots(), "StStStPiPiShShGrGr-");
    EXPECT_EQ(Stored(), kCards);

    // Dropped on the first place, the card still ends up fourth: the deck's own order decides
    // where it stands.
    Drag(Shown(Healing).Owner(), Slot(0));   // anywhere on the deck
    EXPECT_EQ(Slots(), "StStStHePiPiShShGrGr");
    EXPECT_EQ(std::ranges::count(Stored(), Healing), 1);   // stored as soon as it is full
    EXPECT_FALSE(IsPopupOpen());
}

/// They differ for a stunning blow alone: it counts its turns in the library and its damage in the deck.
TEST_F(Deck, a_card_has_its_main_number_in_the_library_and_in_its_slot_what_it_deals) {
    Get<meta::IPlayerCardsService>().AddCard(Stun, 1, CardObtaining::Battle);
    Get<meta::IDeckMetaService>().SetCurrentDeckCards({Stun, Grenade, Shield, Healing});
    // The deck was changed in the service behind the tab's back, so the tab is left and focused
    // again to show it.
    Tab->UnFocus();
    Forget(Tab->Focus({}), "the tab");
    const auto& cards = Get<CardDeckScreenInteractor>().DeckSlots();
    // The deck holds just four cards, and their places are read from the interactor instead of
    // being assumed. Shown throws if one of them is not on the open page.
    for (int i = 0; i < 4; ++i) {
        const auto number = [](const platform::SceneObject& card) {
            return card.Find("Value")->Get<platform::Text>()->GetText();
        };
        const bool isStun = cards[i]->Type() == Stun;
        const std::string inDeck = number(*Slot(i).Find("Slot/Filled"));
        const std::string inLibrary = number(*Shown(cards[i]->Type()).Owner().Find("Card"));
        // For the stun the slot must have the addition value; the other three cards show the same
        // number in both places.
        EXPECT_EQ(inDeck, isStun ? std::to_string(cards[i]->Stats().AdditionValue) : inLibrary);
        EXPECT_EQ(inLibrary, std::to_string(cards[i]->Stats().MainValue));
    }
}

TEST_F(Deck, can_be_changed_without_a_finger_and_tells_once_what_it_is_for) {
    // The calls below are made on the concrete presenter, where a test can reach them without a
    // pointer.
    auto& tab = dynamic_cast<CardDeckScreenPresenter&>(*Tab);
    for (int i = 0; i < 2; ++i) {
        tab.ShowInfoScreen(true);
        Pass(0.4f);
        const auto* info = Program.Ui().Root().Find("InfoScreen");
        // In the second round the info may be missing or merely hidden; either counts as not
        // shown.
        EXPECT_EQ(info && info->IsActiveInHierarchy(), i == 0);
        if (i == 0) Tap("InfoScreen/Close"), Pass(0.4f);
    }
    // The fifth slot holds the first of the two Pi cards, and the popup is built for exactly that
    // one.
    const auto popup = engine::Entry<CardDeckInfoPopupScreenPresenter>(
        *CardDeckInfoPopup.Build(Program.Module(), {}, Get<CardDeckScreenInteractor>().DeckSlots()[4]));
    popup->ClearSlot();
    EXPECT_EQ(Slots(), "StStStStPiShShGrGr-");
    popup->ClearSlot();   // it is empty
    // The popup still knows its card after the slot was cleared, and puts the same one back.
    popup->AddCard();
    EXPECT_EQ(Slots(), "StStStStPiPiShShGrGr");
    popup->ClearSlot();
    // Fills the gap that the third ClearSlot has made, with another card: one Pi is gone and
    // Healing stands before the other.
    tab.AddCardToSlot(Shown(Healing));
    EXPECT_EQ(Slots(), "StStStStHePiShShGrGr");
}

TEST_F(Deck, a_card_that_is_lifted_and_put_back_changes_nothing) {
    // A drop on another slot is still a drop on the deck, so the card returns to its own place.
    Drag(Slot(8), Slot(1));
    EXPECT_EQ(Slots(), "StStStStPiPiShShGrGr");
    EXPECT_FALSE(IsPopupOpen());

    // Nor does a finger that the system takes away.
    Program.Pointer().Down(0, PixelOf(Slot(8)));
    // One move is enough to lift the card, and its place is shown free while the finger holds it.
    // No time passes up to the Cancel, which must restore the deck by itself.
    Program.Pointer().Move(0, PixelOf(Slot(1)));
    EXPECT_EQ(Slots(), "StStStStPiPiShShGr-");
    Program.Pointer().Cancel();
    EXPECT_EQ(Slots(), "StStStStPiPiShShGrGr");
}

TEST_F(Deck, two_quick_taps_move_a_card_and_one_opens_it) {
    Tap(Slot(0));
    Tap(Slot(0));
    // Waits until a third tap could no longer belong to the two before.
    Pass(0.5f);
    EXPECT_EQ(Slots(), "StStStPiPiShShGrGr-");
    Tap(Shown(Healing).Owner());
    Tap(Shown(Healing).Owner());
    Pass(0.5f);
    EXPECT_EQ(Slots(), "StStStHePiPiShShGrGr");
    EXPECT_FALSE(IsPopupOpen());

    // Equally quick, but on different cards, so they don't make a pair and a popup opens instead.
    Tap(Slot(3));
    Tap(Slot(4));
    Pass(0.5f);
    EXPECT_TRUE(IsPopupOpen());
    // The popup locks the player's statistics through the lobby, and closing it must free them
    // again.
    EXPECT_FALSE(Lobby.Interactable);
    Tap(*Program.Ui().Root().GetInChildren<CardDeckInfoPopupScreen>()->Owner().Find("Popup/Page/Sheet/Close"));
    Pass(0.5f);
    EXPECT_TRUE(Lobby.Interactable);
}

TEST_F(Deck, leaving_with_nine_cards_asks) {
    // Leaves nine cards, which is the state that makes the tab ask before it lets go.
    const auto takeOut = [&] { Drag(Slot(0), *View().Library->Owner().Find("Cards")); };
    takeOut();
    auto leaving = Tab->TryUnFocus();
    // An assert, since the rest makes sense only while the question is open; the same goes for the
    // asserts ahead of GetResult, which needs a finished task.
    ASSERT_FALSE(leaving.IsDone());
    Pass(0.3f);
    Tap(View().ContinueChangesButton->Owner());
    ASSERT_TRUE(leaving.IsDone());
    // False means that the tab stays. The nine cards are still there, with the edit not undone.
    EXPECT_FALSE(leaving.GetResult());
    EXPECT_EQ(Slots(), "StStStPiPiShShGrGr-");

    leaving = Tab->TryUnFocus();
    Pass(0.3f);
    Tap(View().CancelChangesButton->Owner());
    ASSERT_TRUE(leaving.IsDone());
    // True means that the tab may be left. The caller does so, and the next focus shows the stored
    // ten cards again.
    EXPECT_TRUE(leaving.GetResult());
    Tab->UnFocus();
    Forget(Tab->Focus({}), "the tab");
    EXPECT_EQ(Slots(), "StStStStPiPiShShGrGr");

    // A new deck has nothing to go back to.
    auto& decks = Get<meta::IDeckMetaService>();
    // The new deck is empty and becomes the current one at once.
    decks.TryChangeDeck(decks.AddDeck());
    EXPECT_EQ(Slots(), "----------");
    leaving = Tab->TryUnFocus();
    Pass(0.3f);
    // Giving up the changes is no way out here, so the question stays open until the player
    // chooses to go on.
    Tap(View().CancelChangesButton->Owner());
    EXPECT_FALSE(leaving.IsDone());
    Tap(View().ContinueChangesButton->Owner());
    ASSERT_TRUE(leaving.IsDone());
    EXPECT_FALSE(leaving.GetResult());
}

TEST_F(Deck, a_new_name_keeps_what_was_changed) {
    Drag(Slot(0), *View().Library->Owner().Find("Cards"));
    auto& decks = Get<meta::IDeckMetaService>();
    // The rename reaches the tab while nine cards are shown and unsaved. It must update the name
    // without loading the stored ten again.
    ASSERT_TRUE(decks.TryChangeDeckName(decks.CurrentDeck().Name, "Ash"));
    EXPECT_EQ(Slots(), "StStStPiPiShShGrGr-");
    EXPECT_EQ(View().CurrentDeckName->GetText(), "Ash");
}

TEST_F(Deck, the_list_names_chooses_adds_and_removes_decks) {
    auto& decks = Get<meta::IDeckMetaService>();
    const std::string first = decks.CurrentDeck().Name;
    Tap(View().DecksButton->Owner());
    Pass(0.4f);
    auto& list = *Program.Ui().Root().GetInChildren<DecksEditorScreen>();
    // Looks the row up at each call, because rows move up when a deck is removed. The index counts
    // hidden children too, unlike the text made by shown.
    const auto row = [&](int index) { return list.ContentRect->Children()[index]->Get<DeckEditor>(); };
    const auto shown = [&] {   // "My deck*|My deck 1|"
        std::string text;
        for (const auto& child : list.ContentRect->Children()) {
            if (!child->IsActive()) continue;
            text += child->Get<DeckEditor>()->Field().GetText();
            text += child->Find("Choose/Check")->IsActive() ? "*|" : "|";
        }
        return text;
    };
    const auto rename = [&](int index, std::string_view name) {
        Tap(row(index)->Field().Owner());
        // Puts the caret behind the last letter, as EraseBefore deletes what stands before it.
        row(index)->Field().MoveCaret(100);
        while (!row(index)->Field().GetText().empty()) row(index)->Field().EraseBefore();
        row(index)->Field().Type(name);
        // Taking the focus away ends the edit, and with it the name is accepted or refused.
        Get<platform::TextFocus>().Set(nullptr);
    };
    EXPECT_EQ(shown(), first + "*|");
    Tap(row(0)->RemoveButton().Owner());   // the last one stays
    EXPECT_EQ(shown(), first + "*|");

    Tap(list.AddButton->Owner());
    Tap(list.AddButton->Owner());
    // New decks are named after the first with a number behind, and adding them does not change
    // which one is chosen.
    EXPECT_EQ(shown(), first + "*|" + first + " 1|" + first + " 2|");
    rename(1, "Ash");
    // The name is taken by now, so the warning appears. The empty name after it is refused as
    // well, and the third row goes back to the name it had.
    rename(2, "Ash");
    EXPECT_TRUE(list.WarningPanel->IsActive());
    rename(2, "");
    EXPECT_EQ(shown(), first + "*|Ash|" + first + " 2|");
    Pass(0.4f);
    Tap(list.CloseWarningButton->Owner());
    EXPECT_FALSE(list.WarningPanel->IsActive());

    // The choice reaches the tab below the list: its slots are empty, as the new deck is, and it
    // has the new name.
    Tap(row(1)->ChooseButton().Owner());
    EXPECT_EQ(shown(), first + "|Ash*|" + first + " 2|");
    EXPECT_EQ(Slots(), "----------");
    EXPECT_EQ(View().CurrentDeckName->GetText(), "Ash");
    // The first tap removes Ash, without a question as it has no cards, and the choice falls back
    // to the first deck. The second meets the row that has just moved up and must do nothing.
    Tap(row(1)->RemoveButton().Owner());
    Tap(row(1)->RemoveButton().Owner());   // too quick for the next deck, which now stands there
    EXPECT_EQ(shown(), first + "*|" + first + " 2|");
    EXPECT_EQ(Stored(), kCards);

    // Answers No and then Yes. The check at the head of the second round shows that No has removed
    // nothing.
    for (const char* answer : {"ConfirmationScreen/No", "ConfirmationScreen/Yes"}) {   // this one has cards
        EXPECT_EQ(shown(), first + "*|" + first + " 2|");
        // Lets enough time go by for the tap not to count as too quick after the last removal.
        Pass(0.5f);
        Tap(row(0)->RemoveButton().Owner());
        Pass(0.5f);
        Tap(*Program.Ui().Root().Find(answer));
        Pass(0.5f);
    }
    // With the chosen deck gone, the one that is left becomes the chosen one.
    EXPECT_EQ(shown(), first + " 2*|");

    Tap(list.CloseButton->Owner());
    Pass(0.4f);
    EXPECT_EQ(Program.Ui().Root().GetInChildren<DecksEditorScreen>(), nullptr);
}

TEST_F(Deck, the_library_is_sorted_and_filtered_with_the_players_own_cards_first) {
    // The fixture adds Healing after the deck's cards.
    EXPECT_THAT(Page(), testing::StartsWith("Healing "));   // the newest
    auto& rules = Get<CardDeckScreenInteractor>();
    const auto types = [&] {
        std::string text;
        for (const auto& card : rules.CardsInLibrary()) text += battle::EnumText(card->Type()) + " ";
        return text;
    };
    const auto all = rules.CardsInLibrary().size();
    // Reverses that: the deck's four kinds come first and Healing last among the player's own.
    // Sorting must not lose a card, hence the check of the size.
    rules.Sort(CardsSortMode::OldCardFirst);
    EXPECT_EQ(rules.CardsInLibrary().size(), all);
    EXPECT_THAT(types(), testing::StartsWith("BasicAttack StrongAttack Grenade Shield Healing "));
    // Goes by the names the player reads and not by the types: StrongAttack stands under P and
    // BasicAttack under S.
    rules.Sort(CardsSortMode::Alphabet);   // Grenade, Healing, Piercing Blow, Shield, Strike
    EXPECT_THAT(types(), testing::StartsWith("Grenade Healing StrongAttack Shield BasicAttack "));
    rules.Sort(CardsSortMode::ApCostDecrease);
    EXPECT_THAT(types(), testing::Not(testing::StartsWith("BasicAttack")));

    rules.HandleFilterAndApply(CardsFilterMode::AttributeFire);
    EXPECT_THAT(types(), testing::StartsWith("Grenade "));
    // Joins the fire filter instead of replacing it, so Grenade, which is not epic, drops out.
    rules.HandleFilterAndApply(CardsFilterMode::RarityEpic);
    using testing::HasSubstr, testing::Not;
    EXPECT_THAT(types(), testing::AllOf(HasSubstr("Bomb "), HasSubstr("FireBall "), Not(HasSubstr("Grenade "))));
    // A second rarity widens the choice while fire still holds: Grenade is back beside the epic
    // Bomb, and BasicAttack, which has no fire, stays out.
    rules.HandleFilterAndApply(CardsFilterMode::RarityCommon);
    EXPECT_THAT(types(), testing::AllOf(HasSubstr("Bomb "), HasSubstr("Grenade "), Not(HasSubstr("BasicAttack "))));
    // Handling an active filter again switches it off. The loop runs over a copy, because the list
    // of active filters changes with each call.
    for (const auto filter : std::vector(rules.ActiveFilters())) rules.HandleFilterAndApply(filter);
    EXPECT_EQ(rules.CardsInLibrary().size(), all);
}

TEST_F(Deck, the_library_shows_the_order_and_filter_that_were_touched) {
    // Goes through the buttons of the panels, where the test before called the interactor, so it
    // fails if a button is tied to the wrong order or filter.
    Tap("Sorts");
    Tap("SortsPanel/OldCardFirst");
    EXPECT_THAT(Page(), testing::StartsWith("BasicAttack StrongAttack "));
    Tap("Filters");
    Tap("FiltersPanel/Fire");
    EXPECT_THAT(Page(), testing::StartsWith("Grenade "));
}

TEST_F(Deck, the_orders_and_filters_have_their_names_on_every_visit) {
    // Opens both panels in turn and joins the words found in them, so that two visits can be
    // compared as one string.
    const auto names = [&] {
        std::string text;
        for (const std::string list : {"Sorts", "Filters"}) {
            Tap(list);
            std::vector<platform::Text*> words;
            Find(list + "Panel").CollectInChildren(words);
            for (const auto* word : words) text += word->GetText() + " ";
            Tap(list);   // closes it
        }
        return text;
    };
    const std::string first = names();
    EXPECT_THAT(first, testing::HasSubstr("Newest"));
    EXPECT_THAT(first, testing::HasSubstr("Legendary"));
    // A second visit means a new tab: the old one is disposed first, so the names that Tap and
    // Find look for belong to the new one.
    Tab->Dispose();
    Tab = engine::Entry<meta::IDeckScreenPresenter>(*meta::CardDeckScreen.Build(Program.Module(), {}));
    Pass(0.1f);
    EXPECT_EQ(names(), first);
}

TEST_F(Deck, pages_end_where_the_cards_end) {
    EXPECT_FALSE(View().Owner().Find("Controls/Previous")->IsActive());
    // One tap is held back for a moment in case a second follows. The page turns meanwhile, and
    // the late tap must not open whatever card lies there now.
    Tap(Shown(Healing).Owner());
    Tap("Controls/Next");
    Pass(0.5f);
    EXPECT_FALSE(IsPopupOpen());   // of the card that now lies where he tapped
    // What is left after the first page, as Next has been tapped once already. With 20 cards this
    // is 12; the loop turns one more page and ends with 4, the number on the last page. The
    // library must hold more than eight cards.
    auto left = std::ssize(Get<CardDeckScreenInteractor>().CardsInLibrary()) - 8;
    for (; left > 8; left -= 8) {   // eight on a page
        EXPECT_TRUE(View().Owner().Find("Controls/Next")->IsActive());
        Tap("Controls/Next");
        Pass(0.5f);
    }
    // Page writes one space after each card, so the spaces count the cards.
    EXPECT_EQ(std::ranges::count(Page(), ' '), left);
    EXPECT_FALSE(View().Owner().Find("Controls/Next")->IsActive());
    // Seen cards are new no more.
    EXPECT_FALSE(Card(Healing).IsNew());
}

TEST_F(Deck, a_special_card_tells_its_price_as_soon_as_that_is_too_high) {
    auto& purse = Get<meta::ICurrencyService>();
    Get<meta::IPlayerCardsService>().AddCard(Pray, 1, CardObtaining::Battle);
    // Brings the hard currency to exactly the price, whatever it was: with a price of 50 and 20 in
    // the purse it adds 30. An exact sum is still enough, so the price stays hidden.
    purse.ChangeCurrencyValue(meta::CurrencyType::Hard, Card(Pray).UpgradeInfo().Price - purse.Hard().Value(), "test");
    Tab->UnFocus();
    Forget(Tab->Focus({}), "the tab");
    const auto& price = *Shown(Pray).Owner().Find("Face/Price");
    EXPECT_FALSE(price.IsActive());
    // One coin less is too little, and the price must appear with the change itself, without time
    // passing or a new focus.
    purse.ChangeCurrencyValue(meta::CurrencyType::Hard, -1, "for torches");
    EXPECT_TRUE(price.IsActive());
}

/// The upgrade sorts the library anew below the popup, which goes on with its card.
TEST_F(Deck, a_card_is_upgraded_until_the_players_level_holds_it_back) {
    // Plenty of copies and coins, so that the player's level is the one thing that can stop the
    // next upgrade.
    Get<meta::IPlayerCardsService>().AddCard(Grenade, 30, CardObtaining::Battle);
    Get<meta::ICurrencyService>().ChangeCurrencyValue(meta::CurrencyType::Soft, 5000, "test");
    Tap(Slot(9));
    Pass(0.6f);
    auto& popup = *Program.Ui().Root().GetInChildren<CardDeckInfoPopupScreen>();
    // Stored as a number, because the stats change with the upgrade.
    const int before = Card(Grenade).GetStats().MainValue;
    Tap(popup.UpgradeButton->Owner());
    Pass(0.3f);
    EXPECT_EQ(Card(Grenade).GetStats().Level, 2);
    EXPECT_EQ(popup.MainStatValue->GetText(), std::to_string(Card(Grenade).GetStats().MainValue));
    EXPECT_GT(Card(Grenade).GetStats().MainValue, before);
    // The slot under the popup must follow as well, not just the popup.
    EXPECT_EQ(Slot(9).Find("Slot/Filled/Line/Value")->Get<platform::Text>()->GetText(), popup.MainStatValue->GetText());

    // Level 2 is as far as a new player may go, so the button gives way to the note about the
    // limit.
    ASSERT_TRUE(Card(Grenade).LevelLimitReached());
    EXPECT_FALSE(popup.UpgradeButton->Owner().IsActive());
    EXPECT_TRUE(popup.LevelLimitInfo->Owner().IsActive());
}

TEST_F(Deck, who_taps_an_upgrade_twice_pays_once) {
    Get<meta::IPlayerCardsService>().AddCard(Grenade, 30, CardObtaining::Battle);
    Get<meta::ICurrencyService>().ChangeCurrencyValue(meta::CurrencyType::Soft, 5000, "test");
    // Raises the player's level, as otherwise the limit would stop the second upgrade and the last
    // check could not be met.
    Get<meta::IExperienceLevelService>().ExperienceUp(1000);
    Tap(Slot(9));
    Pass(0.6f);
    auto& button = Program.Ui().Root().GetInChildren<CardDeckInfoPopupScreen>()->UpgradeButton->Owner();
    // Three taps within half a second are to count as one, so the card goes from level 1 to 2 and
    // no farther.
    for (int i = 0; i < 3; ++i) {
        Tap(button);
        Pass(0.15f);
    }
    EXPECT_EQ(Card(Grenade).GetStats().Level, 2);
    // After this rest a tap counts again and brings level 3, which shows that the button was held
    // back for a while and not for good.
    Pass(0.7f);
    Tap(button);
    EXPECT_EQ(Card(Grenade).GetStats().Level, 3);
}

TEST_F(Deck, a_missing_card_says_where_it_is_found) {
    auto& rules = Get<CardDeckScreenInteractor>();
    const auto read = [&](CardType type) {
        // The library entry is made by hand, so the popup opens whether or not the missing card is
        // on the open page.
        const auto popup =
            CardDeckInfoPopup.Open(Program.Module(), {}, New<CardInLibrary>(Ref<meta::ICardModel>(&Card(type)), rules));
        Pass(0.3f);
        const std::string text = Find("Missing/Where").Get<platform::Text>()->GetText();
        EXPECT_EQ(Find("Missing/ToShop").IsActive(), type != Pray && type != SpearsLightning);   // no pack has those
        // The old popup has to be gone before the next one opens, or Find could meet its texts.
        popup->Dispose();
        Pass(0.3f);
        return text;
    };
    const auto& texts = Get<platform::Localization>();
    const std::string dungeon = read(FireBall);
    EXPECT_THAT(dungeon, testing::HasSubstr(Card(FireBall).DungeonIndex()));
    // Pray is not found in a dungeon, so its text must differ. Reading FireBall once more
    // afterwards shows that the text is set anew for each card.
    EXPECT_NE(read(Pray), dungeon);
    EXPECT_EQ(read(FireBall), dungeon);   // nothing of the special card is left in it
    EXPECT_EQ(read(Kick), texts.Text("KEY_CARD_WHERE_ANYWHERE"));
    EXPECT_THAT(read(SpearsLightning), testing::Not(testing::HasSubstr("shop")));
}

/// The steps of the lesson, each done by a finger.
TEST_F(Deck, the_lesson_leads_through_the_tab) {
    for (const CardType type : {Kick, Stun, Charge, MagicArrow})   // before the lesson's, which begins the second line
        Get<meta::IPlayerCardsService>().AddCard(type, 1, CardObtaining::Battle);
    // Thirty copies make Grenade the card that can be upgraded later in the lesson.
    Get<meta::IPlayerCardsService>().AddCard(Grenade, 30, CardObtaining::Battle);
    Tab->UnFocus();
    Forget(Tab->Focus({}), "the tab");
    Pass(0.1f);
    const auto newWords = [this] {
        return Shown(Healing).Owner().Find("Face/New/Words")->Get<platform::Text>()->GetText();
    };
    EXPECT_EQ(newWords(), "New! Tap it to read.");
    // Not awaited, as it waits for a click that this test does not give; the message is hidden by
    // the next but one call.
    Forget(Tab->ShowTutorialMessageWithWaitClick("AboutDeckScreen"), "the first words");
    EXPECT_EQ(newWords(), "New");
    Tab->HideTutorialMessage();
    Tab->ShowDeckHint();
    Tab->HideDeckHint();
    Drag(Slot(9), *View().Library->Owner().Find("Cards"));   // nothing but the asked for can be moved
    Tap(Slot(9));
    Tap(View().DecksButton->Owner());
    Pass(0.5f);
    EXPECT_EQ(Slots(), "StStStStPiPiShShGrGr");
    EXPECT_FALSE(IsPopupOpen());
    EXPECT_EQ(Program.Ui().Root().GetInChildren<DecksEditorScreen>(), nullptr);

    // From here on the lesson asks for one thing, to free a slot, and allows the drag that was
    // refused above.
    const auto emptied = Tab->WaitForSlotEmpty();
    Pass(0.3f);
    // Changes the size while the arrow is shown: it must still point at the fourth slot, within 70
    // pixels. The old size is restored before the drag.
    Program.Ui().SetScreen({1080, 1920});
    EXPECT_LT(glm::distance(PixelOf(Find("Arrow/Finger")), PixelOf(Slot(3))), 70);
    Program.Ui().SetScreen({1080, 2340});
    // Takes the first strike although the finger points at the fourth; the step is done all the
    // same.
    Drag(Slot(0), *View().Library->Owner().Find("Cards"));   // any of the four
    EXPECT_TRUE(emptied.IsDone());
    Tab->ShowTutorialMessage("NeedDragToFreeSlot");
    const auto added = Tab->WaitForCardAddToSlot();
    // Aimed at the last slot, the card is still sorted in as the fourth.
    Drag(Shown(Healing).Owner(), Slot(9));   // from where the arrow begins, under the words
    EXPECT_TRUE(added.IsDone());
    EXPECT_EQ(Slots(), "StStStHePiPiShShGrGr");

    auto& purse = Get<meta::ICurrencyService>();
    // The coins are taken away before the wait begins and given back after it, so the lesson has
    // to notice a card that becomes affordable while it is already waiting.
    const int coins = purse.Soft().Value();
    purse.ChangeCurrencyValue(meta::CurrencyType::Soft, -coins, "");
    purse.ChangeCurrencyValue(meta::CurrencyType::Hard, 1000, "");   // enough for cards that are not the player's
    const auto opened = Tab->WaitOpenUpgradePopup();
    purse.ChangeCurrencyValue(meta::CurrencyType::Soft, coins, "");
    const auto& word = *Shown(Grenade).Owner().Find("Face/Upgrade");
    Tap(word);
    Tap(word);   // two quick taps are one
    Pass(0.6f);
    // The popup is the result of the step, so it can't be read before the task is done.
    ASSERT_TRUE(opened.IsDone());
    const auto upgraded = opened.GetResult()->WaitUntilUpgrade();
    Tap(Program.Ui().Root().GetInChildren<CardDeckInfoPopupScreen>()->UpgradeButton->Owner());
    EXPECT_TRUE(upgraded.IsDone());
    opened.GetResult()->ShowCloseHint();
    // The lesson ends while its popup is still open; the popup is disposed afterwards, so that the
    // last drag meets the bare tab.
    Tab->FinishTutorial();
    opened.GetResult()->Dispose();
    Pass(0.3f);
    Drag(Slot(9), Slot(0));
    EXPECT_EQ(Slots(), "StStStHePiPiShShGrGr");
}

/// With what the first two dungeons give, whatever the dice say, the lesson has its cards on the first page.
TEST_F(Deck, the_first_page_has_what_the_lesson_needs) {
    // Rewards are drawn by chance, so six separate games are tried, each with a program and a
    // player of its own.
    for (int game = 0; game < 6; ++game) {
        CardsSketch player;
        auto& cards = player.Get<meta::IPlayerCardsService>();
        for (const char* id : {"TutorialDungeon0", "Dungeon0.1"}) {
            const auto& dungeon = *player.Get<meta::IUniverseService>().GetDungeon(id);
            // Adds the reward of each dungeon as if it came from a battle, which is where a player
            // at this point would have his cards from.
            cards.AddCards(player.Get<meta::ICardRewardService>().GetDungeonReward(dungeon, 4, true, false),
                           CardObtaining::Battle);
        }
        auto& rules = player.Get<CardDeckScreenInteractor>();
        // The fixture's own tab lends its default order and the size of its page; the cards are
        // those of the new player.
        rules.Initialize(View().DefaultCardsSortMode);
        // The first page as a view into the library, with nothing copied. There must be at least
        // as many cards as places.
        const std::span page(rules.CardsInLibrary().data(), View().Library->Cards().size());
        const auto count = [&](auto fits) { return std::ranges::count_if(page, fits); };
        EXPECT_EQ(count([](const auto& card) { return card->Type() == Healing; }), 1);
        EXPECT_GE(count([](const auto& card) { return card->Model().UpgradeInfo().CanUpgrade(); }), 1);
    }
}

}   // namespace

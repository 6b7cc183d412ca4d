/*
 * Answers which lessons and messages are behind the player, records new ones, and prepares the
 * deck that the deck lesson needs. Reading and setting a single flag both go through one switch
 * over the saved state, while skipping writes several flags at once. The order matters: the deck
 * is prepared while BattleTutorialPassed is still unset, because StartDeckTutorial reads that flag
 * to tell the first fight from a later return to the lesson.
 */
#include "meta/lobby/TutorialService.h"

#include <algorithm>
#include <stdexcept>

#include "meta/cards/Collection.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/lobby/State.h"
#include "meta/worlds/Worlds.h"
#include "platform/services/Analytics.h"

namespace meta {
namespace {

// Gives a reference into the state, so that IsSet and Set share one mapping and cannot disagree.
// There is no default case, which lets a compiler warn about a flag without a field; a value
// outside the enum ends in the exception below.
bool& FlagIn(TutorialState& state, TutorialFlag flag) {
    switch (flag) {
        case TutorialFlag::BattleTutorialPassed:
            return state.BattleTutorialPassed;
        case TutorialFlag::DungeonTutorialPassed:
            return state.DungeonTutorialPassed;
        case TutorialFlag::EndlessDungeonTutorialPassed:
            return state.EndlessDungeonTutorialPassed;
        case TutorialFlag::EnemyInfoTutorialPassed:
            return state.EnemyInfoTutorialPassed;
        case TutorialFlag::StunCardTutorialPassed:
            return state.StunCardTutorialPassed;
        case TutorialFlag::WatchYourHealthMessageShown:
            return state.WatchYourHealthMessageShown;
        case TutorialFlag::DebuffMessageShown:
            return state.DebuffMessageShown;
        case TutorialFlag::GhoulBattleMessageShown:
            return state.GhoulBattleMessageShown;
        case TutorialFlag::EndlessDungeonBattleMessageShown:
            return state.EndlessDungeonBattleMessageShown;
        case TutorialFlag::DeckTutorialPassed:
            return state.DeckTutorialPassed;
        case TutorialFlag::EndlessDungeonRewardReceived:
            return state.EndlessDungeonRewardReceived;
        case TutorialFlag::FinishMessageShown:
            return state.FinishMessageShown;
        case TutorialFlag::PriestBecomeUndeadMessageShown:
            return state.PriestBecomeUndeadMessageShown;
        // The flag says Entry and the field says Enter; both mean the same mark.
        case TutorialFlag::EntryDungeonForkMessageShown:
            return state.EnterDungeonForkMessageShown;
        case TutorialFlag::FirstChoiceTutorialMessageShown:
            return state.FirstChoiceTutorialMessageShown;
        case TutorialFlag::FirstEnergyShortageMessageShown:
            return state.FirstEnergyShortageMessageShown;
        case TutorialFlag::HeroesPreviewShown:
            return state.HeroesPreviewShown;
    }
    throw std::out_of_range("There is no such tutorial flag");
}

}   // namespace

bool TutorialService::IsSet(TutorialFlag flag) const { return FlagIn(_save.State, flag); }

void TutorialService::Set(TutorialFlag flag) {
    // A flag that is already set costs nothing: no save, no second analytics event, and above all
    // no new deck over the one the player has built since.
    if (IsSet(flag)) return;
    // Has to come before the flag is written. With the flag already set, StartDeckTutorial would
    // take this for a later visit and could leave the current deck in place.
    if (flag == TutorialFlag::BattleTutorialPassed) StartDeckTutorial();
    FlagIn(_save.State, flag) = true;
    _save.Save();
    if (flag == TutorialFlag::BattleTutorialPassed) _analytics.LogEvent("tutorial_level_end_25");
    if (flag == TutorialFlag::DungeonTutorialPassed) _analytics.LogEvent("tutorial_complete_dungeon");
}

void TutorialService::StartDeckTutorial() {
    const bool isOfFirstFight = !IsSet(TutorialFlag::BattleTutorialPassed);   // the player has not had a say in it yet
    // A copy, so the swap below reaches the deck only through SetCurrentDeckCards.
    auto cards = _decks->CurrentDeck().Cards;
    const auto added = std::ranges::find(cards, kTutorialCardAdd);
    // A lesson broken off after its swap leaves the added card where the removed one was. Putting
    // the old card back can make the deck fit for the lesson again without losing the player's
    // other cards.
    if (!isOfFirstFight && !CanTeachDeck() && added != cards.end()) {
        *added = kTutorialCardRemove;   // the game was closed in the middle of the lesson
        _decks->SetCurrentDeckCards(cards);
    }
    // CanTeachDeck is asked again here, after the possible repair. The default deck replaces the
    // current one for the first fight, and later only if the repair was not enough.
    if (isOfFirstFight || !CanTeachDeck()) _decks->SetCurrentDeckCards(_constants.Values().DefaultDeck);
}

// The lesson swaps one card for another, so it needs a full deck, at least one copy of the card to
// take out, and room for one more copy of the card to put in. With a limit of 2, a deck holding
// one copy passes and a deck holding two does not.
bool TutorialService::CanTeachDeck() const {
    const auto& deck = _decks->CurrentDeck().Cards;
    return int(deck.size()) == _constants.Values().CardInDeckCount &&
           std::ranges::count(deck, kTutorialCardRemove) > 0 &&
           std::ranges::count(deck, kTutorialCardAdd) < _cards->GetDef(kTutorialCardAdd).MaxCardInDeck;
}

bool TutorialService::TrySkipTutorial() {
    auto& state = _save.State;
    // With both tutorials passed there is nothing to skip, and the caller learns it from false.
    // One of them still open is enough to go on.
    if (state.DungeonTutorialPassed && state.BattleTutorialPassed) return false;
    if (!state.BattleTutorialPassed) StartDeckTutorial();   // else the deck is the player's, and no lesson follows
    // Written directly and not through Set, so there is one save for all three and the events for
    // finishing a fight or a dungeon are not sent for a player who skipped them.
    state.DungeonTutorialPassed = state.BattleTutorialPassed = state.DeckTutorialPassed = true;
    _save.Save();
    auto* dungeon = _universe.GetDungeon("TutorialDungeon0");
    // A missing dungeon is passed over, and one already passed is not marked twice.
    if (dungeon && !dungeon->Passed()) _universe.MarkDungeonPass(*dungeon);
    _analytics.LogEvent("tutorial_skip");
    return true;
}

}   // namespace meta

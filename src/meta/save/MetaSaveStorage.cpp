/*
 * Loads and keeps the player's save, and brings older saves up to date. ConvertVersion takes the
 * number of an old version and makes the changes of that one step, mostly by filling in state that
 * the version did not have yet. Some steps read what others write, so their order matters: step 2
 * looks at a tutorial flag that step 1 sets, and step 4 saves data from the run before dropping
 * it. What the player must have seen already is derived from the dungeons he has passed.
 */
#include "meta/save/MetaSaveStorage.h"

#include <algorithm>

#include "base/Json.h"
#include "meta/worlds/Dialogs.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

/// What each version of the game had to change in the saves of the one before.
class MetaSaveConverter final : public engine::DefaultConverter<MetaState> {
public:
    // Both are kept by reference and must outlive the converter.
    MetaSaveConverter(const SaveDefaults& defaults, const DialogGlobalConfig& dialogs)
        : _defaults(defaults), _dialogs(dialogs) {}

protected:
    void ConvertVersion(MetaState& player, int saveVersion) override;

private:
    void MarkComicsOfPassedDungeons(MetaState& player) const;
    void MarkDialogsOfPassedDungeons(MetaState& player) const;

    const SaveDefaults& _defaults;
    const DialogGlobalConfig& _dialogs;
};

// Ids in the order of the saved states; empty when nothing was passed.
std::vector<std::string> PassedDungeons(const WorldState& world) {
    std::vector<std::string> ids;
    for (const auto& dungeon : world.DungeonStates) {
        if (dungeon.Pass) ids.push_back(dungeon.Id);
    }
    return ids;
}

// The pointer leads into the player's own list, so it is good only until that list changes. Null
// when the save has no such world.
const WorldState* FindFirstWorld(const MetaState& player) {
    const auto found = std::ranges::find(player.UniverseState.States, "World1", &WorldState::Id);
    return found == player.UniverseState.States.end() ? nullptr : &*found;
}

// Rebuilds the list from progress, so that comics of dungeons already passed do not count as new.
// With Dungeon0.2 and Dungeon0.3 passed, but not the world's last dungeon, RedBook and
// KingOfUndead join the two of the tutorial.
void MetaSaveConverter::MarkComicsOfPassedDungeons(MetaState& player) const {
    auto& watched = player.ComicsState.WatchedComicsIds;
    watched.clear();
    // An assignment that replaces the whole list, so it has to come before anything is appended.
    if (player.TutorialState.FinishMessageShown) watched = {"Intro", "SkeletonsRevival"};
    const auto* world = FindFirstWorld(player);
    if (!world) return;
    // The test for an empty list must come first, as back() on one is undefined.
    if (!world->DungeonStates.empty() && world->DungeonStates.back().Pass) watched.push_back("KillingTheKing");
    for (const auto& id : PassedDungeons(*world)) {
        if (id == "Dungeon0.2") watched.push_back("RedBook");
        if (id == "Dungeon0.3") watched.push_back("KingOfUndead");
    }
}

// Starts from an empty state and goes through all worlds, not just the first as the comics do.
// Dungeons without a dialog are passed over.
void MetaSaveConverter::MarkDialogsOfPassedDungeons(MetaState& player) const {
    player.DialogState = {};
    for (const auto& world : player.UniverseState.States) {
        for (const auto& id : PassedDungeons(world)) {
            if (const auto* dialog = _dialogs.TryGetDialogByDungeonId(id))
                player.DialogState.WatchedDialogIds.push_back(dialog->Id);
        }
    }
}

// Each case returns instead of falling through, so one call makes one step.
void MetaSaveConverter::ConvertVersion(MetaState& player, int saveVersion) {
    auto& tutorials = player.TutorialState;
    auto& offers = player.OffersState;
    switch (saveVersion) {
        case 0:
            player.NotificationState = {};
            return;
        case 1:
            // A save this old counts as that of a player who needs no lessons. The flag set next
            // also makes step 2 mark the tutorial's comics as watched.
            tutorials.BattleTutorialPassed = tutorials.DungeonTutorialPassed = tutorials.DeckTutorialPassed = true;
            tutorials.FinishMessageShown = true;
            return;
        case 2:
            player.AdvertisementState = _defaults.Advertisement();
            MarkComicsOfPassedDungeons(player);
            return;
        case 3:
            player.UpdateState = {};
            player.UpdateState.WasUpdate = true;
            // Drops the run under way; the player keeps his other progress.
            player.UniverseState.CurrentInProgress = nullptr;
            return;
        case 4:
            player.UserState = _defaults.User();
            player.EndlessBattleState = {};
            player.EndlessRewardState = {};
            player.ResurrectionState = {};
            // Revivals used to be counted in the run itself. They must be copied before the run is
            // dropped below: a count of 2 then still gives four times the first price.
            if (const auto& run = player.UniverseState.CurrentInProgress) {
                player.ResurrectionState.Resurrected = run->Resurrected;
                player.ResurrectionState.ResurrectionCount = run->ResurrectionCount;
            }
            player.UpdateState = {};
            player.UpdateState.WasUpdate = true;
            player.UniverseState.CurrentInProgress = nullptr;
            return;
        case 5:
            player.SoundStates = _defaults.Sounds();
            return;
        case 6:
            // A default DateTime means that no first session was recorded; a real one is kept.
            if (player.SessionTimeState.FirstSessionStart == DateTime())
                player.SessionTimeState = _defaults.SessionTimes();
            return;
        case 7:
            tutorials.EnemyInfoTutorialPassed = tutorials.StunCardTutorialPassed = tutorials.DebuffMessageShown = true;
            // Only who has seen the message of the endless dungeon is spared its tutorial, and its
            // reward then counts as received.
            if (tutorials.EndlessDungeonBattleMessageShown)
                tutorials.EndlessDungeonTutorialPassed = tutorials.EndlessDungeonRewardReceived = true;
            if (const auto* world = FindFirstWorld(player);
                world && std::ranges::count(PassedDungeons(*world), "Dungeon0.3") > 0)
                tutorials.PriestBecomeUndeadMessageShown = true;
            return;
        case 8:
            if (offers.UniqueOfferState) offers.UniqueOfferState->ResetCardRewardTime = 0;
            return;
        case 9:
            MarkDialogsOfPassedDungeons(player);
            // Assigned from right to left, so both later times become that of the first session.
            player.SessionTimeState.PreviousDaysLastSessionStart = player.SessionTimeState.LastSessionStart =
                player.SessionTimeState.FirstSessionStart;
            player.DailyRewardState = {};
            tutorials.FirstChoiceTutorialMessageShown = tutorials.FirstEnergyShortageMessageShown = false;
            player.UpdateState.CurrentVersion = "1.07";
            player.PersonalOfferState = {};
            // The single offer moves into a list, as a copy: the old field keeps its value.
            // Without an offer the list stays as it was.
            if (offers.UniqueOfferState) {
                offers.UniqueOfferStates.push_back(*offers.UniqueOfferState);
                if (const auto& reward = offers.UniqueOfferState->CurrentReward)
                    offers.DailyOfferCardPersistentState.LockedCards.push_back({.Type = reward->CardType});
            }
            return;
        case 10:
            // Empties the whole list, including the card that step 9 may have put there.
            offers.DailyOfferCardPersistentState.LockedCards.clear();
            return;
        case 11:
            player.HeroesState = _defaults.Heroes();
            player.DailySpecialOfferState = {};
            player.AnalyticsTempState = {};
            // Fills the state that was just reset, so the reset has to come first. Cards are noted
            // by the text of their type.
            for (const auto& card : player.DecksState.CardStates)
                player.AnalyticsTempState.CardAnalyticsState.AcquiredCards.push_back(EnumText(card.Type));
            player.UpdateState.WasUpdate = true;
            return;
        case 12:
            player.MiniSpecialOfferState = {};
            return;
        default:
            // A new save version needs its own case above, or converting such a save ends here.
            throw std::logic_error("Converter for version " + std::to_string(saveVersion));
    }
}

}   // namespace

MetaSaveStorage::MetaSaveStorage(IStorage& storage, const SaveDefaults& defaults, const DialogGlobalConfig& dialogs)
    : SaveStorage("%%%MetaSaveStorage%%%", storage, std::make_unique<MetaSaveConverter>(defaults, dialogs)),
      _defaults(defaults) {
    // Called in the body, when the base class with its converter and _defaults are already in
    // place.
    Initialize();
}

}   // namespace meta

/*
 * Writes a player's state as JSON, reads it into a second state and writes that one too, so that
 * the two texts can be compared.
 */
#include "base/Json.h"
#include "meta/save/SaveDocument.h"
#include "meta/worlds/State.h"
#include "rules/CardType.h"
#include "rules/records/Units.h"

using namespace meta;

TEST(SaveDocument, reads_back_what_it_wrote) {
    MetaState player;
    player.DecksState.CardStates.push_back(
        {.Type = CardType::Healing, .CardAll = 3, .Obtaining = CardObtaining::Battle});
    player.SoundStates.States = {{engine::SoundType::Music, {.Value = 0.5f}}};
    player.PersonalOfferState.OffersToWait.push_back({"StarterOffer", DateTime()});
    player.UniverseState.States.push_back({"World1", {{"Dungeon0.1"}}});
    player.UniverseState.CurrentInProgress = New<DungeonInProgressState>();
    player.UniverseState.CurrentInProgress->CardRewards = {{CardType::Stun, 2}};
    player.UniverseState.CurrentInProgress->Statuses = {New<FlyStatus>()};

    const auto text = WriteJson(player);
    const auto again = ReadJson<MetaState>(text, "the saved game");

    // A member that the writer leaves out would be missing from both texts and they would still be
    // equal. So the next check looks into the state that was read.
    EXPECT_EQ(WriteJson(again), text);
    EXPECT_EQ(again.UniverseState.CurrentInProgress->CardRewards->at(0).Count, 2);
}

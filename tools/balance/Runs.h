#pragma once
// Whole runs through the game's dungeons, fought without a picture and saved like the player's own.
#include <functional>

#include "careful/Careful.h"
#include "meta/Quartermaster.h"
#include "meta/run/SomeRun.h"

namespace balance {

using meta::DeckDef;
using meta::ReadDecks;

/// Asked for what there is not. Only this gets the help for an answer: the game's own exceptions end in a crash report.
struct WrongWords : std::invalid_argument {
    using std::invalid_argument::invalid_argument;
};

enum class PlayerKind { Careful, Average, Headlong, Auto };
/// A careful player forgets the danger in every third turn and misjudges what things are worth; a headlong one thinks
/// of nothing but his blow.
battle::Temper TemperOf(PlayerKind player);
/// Gives the hero of the next fight this deck.
void Equip(battle::Fights& fights, const DeckDef& deck, battle::HealthPointsPack health);

struct RoomOutcome {
    int Floor = 0, Rounds = 0, Health = 0;   // health in percent; 0: lost
};
struct RunOutcome {
    bool Won = false;
    std::vector<RoomOutcome> Fights;
};

/// A run that has begun, and the services that it goes on with.
struct OpenRun {
    meta::IDungeonProgressService& Progress;
    const meta::LevelTemplates& Rooms;
    const meta::IConstantBalanceService& Constants;
    meta::IRewardService& Rewards;
    base::Random& Chance;
};
/// Plays it to its end; the player has not left it then.
RunOutcome PlayRooms(const OpenRun& run, const std::vector<DeckDef>& decks, PlayerKind player,
                     const std::function<void(const std::string&)>& tell);

/// Plays one run of the dungeon with these decks. `tell` hears each step as a line of text. `again`: the dungeon was
/// passed before, so its rooms are drawn.
RunOutcome Play(const std::string& dungeon, const std::vector<DeckDef>& decks, PlayerKind player, std::uint32_t seed,
                bool again, const std::function<void(const std::string&)>& tell);

}   // namespace balance

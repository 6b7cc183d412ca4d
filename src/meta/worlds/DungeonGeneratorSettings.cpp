/*
 * Looks up authored dungeon data by id and turns a structure into the rooms of a new run. The
 * getters share `Find`, which scans a list and throws with the kind and the id in its message.
 * `Generate` gives each level a room type, and chance decides just where the special rooms fall.
 */
#include "meta/worlds/DungeonGeneratorSettings.h"

#include <algorithm>

#include "base/Json.h"
#include "base/RandomUtils.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/worlds/State.h"
#include "rules/EnemyType.h"

namespace meta {
namespace {

// Returns a reference into the list it was given, so the result lasts as long as that list stays
// unchanged.
template <class T>
const T& Find(const std::vector<T>& all, std::string_view id, const char* what) {
    const auto found = std::ranges::find(all, id, &T::Id);
    if (found == all.end())
        throw std::out_of_range("There is no " + std::string(what) + " \"" + std::string(id) + "\"");
    return *found;
}

}   // namespace

const DungeonTemplate& DungeonGeneratorSettings::GetDungeonTemplate(std::string_view id) const {
    return Find(DungeonTemplates, id, "dungeon template");
}
const DungeonStructure& DungeonGeneratorSettings::GetDungeonStructure(std::string_view id) const {
    return Find(DungeonStructures, id, "dungeon structure");
}
DungeonVisual DungeonGeneratorSettings::GetVisual(std::string_view id, Random& random) const {
    const auto& def = Find(DungeonVisuals, id, "dungeon visual");
    DungeonVisual visual;
    visual.Background = RandomUtils::GetRandomElement(random, def.Backgrounds);
    visual.ObstacleViewsConfig = def.ObstacleViewsConfig;
    visual.EnemyTemplatesOverride = def.EnemyTemplatesOverride;
    visual.SpawnVisualSettings = def.SpawnVisualSettings;
    return visual;
}

LevelTemplates::LevelTemplates(engine::IJsonSettingLoader& loader) : _rooms(loader.GetData<LevelTemplate>()) {}
const LevelTemplate& LevelTemplates::Get(std::string_view id) const { return Find(_rooms, id, "room"); }

std::list<DungeonLevelState> DungeonStructureUtils::Generate(const DungeonStructure& structure,
                                                             const DungeonTemplate& dungeon, bool isBattleTutorial,
                                                             Random& random) {
    std::list<DungeonLevelState> rooms;
    for (const auto& level : structure.Levels) {
        rooms.push_back(
            {.LevelId = level.Id,
             .DungeonLevelType = isBattleTutorial ? DungeonLevelType::Tutorial : DungeonLevelType::Default});
    }
    // A tutorial keeps all its rooms as `Tutorial`, without a boss. The check for no rooms must
    // come before `back()`.
    if (isBattleTutorial || rooms.empty()) return rooms;
    rooms.back().DungeonLevelType = DungeonLevelType::Boss;

    // The first room is the one with the lowest id, wherever it stands in the list, and it stays a
    // plain fight.
    const int first = std::ranges::min(rooms, {}, &DungeonLevelState::LevelId).LevelId;
    // Points into `rooms`, which gets no more elements from here on.
    std::vector<DungeonLevelState*> plain;
    for (auto& room : rooms) {
        if (room.LevelId != first && room.DungeonLevelType == DungeonLevelType::Default) plain.push_back(&room);
    }
    random.Shuffle(plain);
    // Each special room takes one from the shuffled rest, so none gets two types. Six levels leave
    // four to choose from; with 1 peaceful, 2 hard and 0 random, one stays `Default`.
    for (const auto& [type, count] : {std::pair{DungeonLevelType::Peaceful, dungeon.PeacefulRoomCount},
                                      {DungeonLevelType::Hard, dungeon.HardRoomCount},
                                      {DungeonLevelType::Random, dungeon.RandomRoomCount}}) {
        for (int i = 0; i < count; ++i) {
            if (plain.empty()) {
                throw std::out_of_range("The dungeon " + dungeon.Id + " wants more special rooms than the structure " +
                                        structure.Id + " has");
            }
            plain.back()->DungeonLevelType = type;
            plain.pop_back();
        }
    }
    return rooms;
}

}   // namespace meta

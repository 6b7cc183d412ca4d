#pragma once
// What is authored of a dungeon: its rows in the tables, and its floors and rooms in content/config/Dungeons.json.
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/ContentName.h"
#include "meta/Enums.h"
#include "meta/Fwd.h"
#include "rules/Enums.h"

namespace meta {

struct WorldDef {
    std::string Id;
    TextName Name;
    std::vector<DungeonName> DungeonsIds;
    bool Hiding = false;   // not on the map, and its fights pay nothing
    bool InDevelopment = false;
    BOOST_DESCRIBE_CLASS(WorldDef, (), (Id, Name, DungeonsIds, Hiding, InDevelopment), (), ())
};
struct DungeonDef {
    std::string Id;
    int FirstPassCardDrop = 0, OtherPassCardDrop = 0, FirstPassSoftDrop = 0, OtherPassSoftDrop = 0, ChestCardDrop = 0;
    float HardToSoft = 1;
    std::vector<CardType> FirstPassCard;
    TextName Name, Description1, Description2;
    std::string TemplateId;
    DungeonDifficult Difficult = DungeonDifficult::Easy;
    std::string Status;   // a JSON list
    float CardDropChanceInPassDungeon = 0, CardDropChanceInNotPassDungeon = 0;
    BOOST_DESCRIBE_CLASS(DungeonDef, (),
                         (Id, FirstPassCardDrop, OtherPassCardDrop, FirstPassSoftDrop, OtherPassSoftDrop, ChestCardDrop,
                          HardToSoft, FirstPassCard, Name, Description1, Description2, TemplateId, Difficult, Status,
                          CardDropChanceInPassDungeon, CardDropChanceInNotPassDungeon),
                         (), ())
};

struct DungeonFloor {
    int DefaultEnemyLevel = 0;
    RoomName FirstLevelTemplate;            // a room of the table LevelTemplate, or none
    std::vector<RoomName> LevelTemplates;   // one is drawn
    std::vector<EnemyType> EnemyTypes;      // of the random enemies; each kind once
    int RandomEnemyCount = 0;
    bool HasChoice = false;
    BOOST_DESCRIBE_CLASS(DungeonFloor, (),
                         (DefaultEnemyLevel, FirstLevelTemplate, LevelTemplates, EnemyTypes, RandomEnemyCount,
                          HasChoice),
                         (), ())
};
struct DungeonTemplate {
    std::string Id;
    std::vector<std::string> Structures;   // one is drawn
    int PeacefulRoomCount = 0, HardRoomCount = 0, RandomRoomCount = 0;
    std::string Visual;
    std::vector<DungeonFloor> Floors;
    BOOST_DESCRIBE_CLASS(DungeonTemplate, (),
                         (Id, Structures, PeacefulRoomCount, HardRoomCount, RandomRoomCount, Visual, Floors), (), ())
};
struct DungeonLevelDef {
    int Id = 0, Floor = 0;
    std::vector<int> NextLevels;
    BOOST_DESCRIBE_CLASS(DungeonLevelDef, (), (Id, Floor, NextLevels), (), ())
};
struct DungeonStructure {
    std::string Id;
    std::vector<DungeonLevelDef> Levels;   // the first is the way in, the last the boss
    BOOST_DESCRIBE_CLASS(DungeonStructure, (), (Id, Levels), (), ())
};

}   // namespace meta

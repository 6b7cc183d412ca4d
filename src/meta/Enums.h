#pragma once
// The numbers stand in saves and tables: never change or reuse one.
#include <boost/describe/enum.hpp>

namespace meta {

enum class CurrencyType { Soft = 0, Hard = 1 };
BOOST_DESCRIBE_ENUM(CurrencyType, Soft, Hard)

enum class CostType { Hard = 1, InApp = 2, Free = 3, Soft = 4 };
BOOST_DESCRIBE_ENUM(CostType, Hard, InApp, Free, Soft)

/// How the player came to a card.
enum class CardObtaining { None = 0, Default = 1, Shop = 2, Battle = 3, DailyReward = 4, EndlessDungeonReward = 5 };
BOOST_DESCRIBE_ENUM(CardObtaining, None, Default, Shop, Battle, DailyReward, EndlessDungeonReward)

enum class DungeonDifficult { Easy = 1, Medium = 2, Hard = 3, Boss = 4 };
BOOST_DESCRIBE_ENUM(DungeonDifficult, Easy, Medium, Hard, Boss)

/// The tabs of the lobby, from left to right.
enum class MetaScreenType { Shop = 0, Deck = 1, World = 2, Hero = 3, Wiki = 4 };
BOOST_DESCRIBE_ENUM(MetaScreenType, Shop, Deck, World, Hero, Wiki)

/// Pages that explain a screen.
enum class ScreenType { BattleScreen = 0, CardDeckScreen = 1, LegendScreen = 2 };
BOOST_DESCRIBE_ENUM(ScreenType, BattleScreen, CardDeckScreen, LegendScreen)

enum class EnergyScreenResult { None = 0, GoToStore = 1, StartBattle = 2 };
BOOST_DESCRIBE_ENUM(EnergyScreenResult, None, GoToStore, StartBattle)

}   // namespace meta

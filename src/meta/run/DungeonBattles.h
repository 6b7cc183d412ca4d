#pragma once
#include "base/Random.h"
#include "meta/run/Run.h"

namespace base {
class Container;
}

namespace meta {

class IDeckMetaService;
class ILevelGeneratorService;
class ITutorialService;
class DungeonGeneratorSettings;
class PlayersFight;

/// The fights of a run: the room with its foes, the hero as the run has left him, his deck, and the lesson if there is
/// one. Each gets services of its own.
class DungeonBattles final : public virtual Object {
public:
    DungeonBattles(Container& services, PlayersFight& fight, IDungeonProgressService& progressService,
                   ILevelGeneratorService& levelGenerators, const DungeonGeneratorSettings& dungeons,
                   IDeckMetaService& deckMetaService, ITutorialService& tutorialService, Random& random)
        : _services(services),
          _fight(fight),
          _progressService(progressService),
          _levelGenerators(levelGenerators),
          _dungeons(dungeons),
          _deckMetaService(deckMetaService),
          _tutorialService(tutorialService),
          _random(random) {}

    /// Covers the picture until the battle stands.
    Task<BattleResult> Fight(Ref<IDungeonLevelModel> room, bool hardLevel, CancellationToken ct);

private:
    Ref<battle::BattleModel> BattleOf(const IDungeonLevelModel& room, bool hardLevel) const;
    Ref<Container> ServicesOf(Ref<IDungeonLevelModel> room) const;
    void AddLesson(Container& battle, const IDungeonLevelModel& room) const;
    bool HasLessonsCards() const;

    Container& _services;
    PlayersFight& _fight;
    IDungeonProgressService& _progressService;
    ILevelGeneratorService& _levelGenerators;
    const DungeonGeneratorSettings& _dungeons;
    IDeckMetaService& _deckMetaService;
    ITutorialService& _tutorialService;
    Random& _random;
};

}   // namespace meta

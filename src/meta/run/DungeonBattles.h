#pragma once
#include "base/Random.h"
#include "engine/precedents/IPrecedent.h"
#include "meta/run/Run.h"
#include "rules/flow/BattleGameplayConfig.h"

namespace base {
class Container;
}

namespace meta {

class IConstantBalanceService;
class IDeckMetaService;
class IHeroService;
class ILevelGeneratorService;
class ITutorialService;
class DungeonGeneratorSettings;

/// The fights of a run: the room with its foes, the hero as the run has left him, his deck, and the lesson if there is
/// one. Each gets services of its own.
class DungeonBattles final : public virtual Object {
public:
    DungeonBattles(Container& services, engine::IPrecedentNavigation& navigation,
                   IDungeonProgressService& progressService, ILevelGeneratorService& levelGenerators,
                   const DungeonGeneratorSettings& dungeons, const IConstantBalanceService& constants,
                   const battle::BattleGameplayConfig& pace, IDeckMetaService& deckMetaService,
                   IHeroService& heroService, ITutorialService& tutorialService, Random& random)
        : _services(services),
          _navigation(navigation),
          _progressService(progressService),
          _levelGenerators(levelGenerators),
          _dungeons(dungeons),
          _constants(constants),
          _pace(pace),
          _deckMetaService(deckMetaService),
          _heroService(heroService),
          _tutorialService(tutorialService),
          _random(random) {}

    /// Covers the picture until the battle stands.
    Task<BattleResult> Fight(Ref<IDungeonLevelModel> room, bool hardLevel, CancellationToken ct);

private:
    Ref<battle::BattleModel> BattleOf(const IDungeonLevelModel& room, bool hardLevel) const;
    Ref<battle::HeroModel> HeroOf(const IDungeonInProgressModel& run) const;
    Ref<Container> ServicesOf(Ref<IDungeonLevelModel> room) const;
    void AddLesson(Container& battle, const IDungeonLevelModel& room) const;
    bool HasLessonsCards() const;

    Container& _services;
    engine::IPrecedentNavigation& _navigation;
    IDungeonProgressService& _progressService;
    ILevelGeneratorService& _levelGenerators;
    const DungeonGeneratorSettings& _dungeons;
    const IConstantBalanceService& _constants;
    const battle::BattleGameplayConfig& _pace;
    IDeckMetaService& _deckMetaService;
    IHeroService& _heroService;
    ITutorialService& _tutorialService;
    Random& _random;
};

}   // namespace meta

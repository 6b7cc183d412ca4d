/*
 * Declares the precedent that plays a single endless battle. It keeps no state of the battle
 * itself: Play creates the model, the battle and the services as locals, and the members are
 * references to services that must outlive it.
 */
#pragma once
#include "engine/precedents/Precedent.h"
#include "meta/endless/Endless.h"

namespace battle {
struct BattleModel;
}

namespace meta {

class EndlessBattleModel;
class EndlessBattleProgressService;
class IExperienceLevelService;
class IHeroService;
class ILevelGeneratorService;
class ITutorialService;
class DungeonGeneratorSettings;

/// One battle of the endless mode, in a room made for the player's rating. Ends with an `EndlessBattleResult`.
class EndlessDungeonGameplay final : public engine::Precedent {
public:
    EndlessDungeonGameplay(ILevelGeneratorService& levelGenerators, const DungeonGeneratorSettings& dungeons,
                           EndlessBattleProgressService& progress, ITutorialService& tutorialService,
                           IHeroService& heroService, const IExperienceLevelService& level, Random& random)
        : _levelGenerators(levelGenerators),
          _dungeons(dungeons),
          _progress(progress),
          _tutorialService(tutorialService),
          _heroService(heroService),
          _level(level),
          _random(random) {}
    void Entry();

private:
    // Catches what derives from std::exception and passes it to the completion source, so whoever
    // waits for the precedent learns of it.
    Task<> Play();
    Ref<battle::BattleModel> MakeBattle() const;
    // Makes a container on top of the precedent's own, so what is registered for this battle does
    // not stay for the next one.
    Ref<base::Container> ServicesOf(const Ref<EndlessBattleModel>& model);

    ILevelGeneratorService& _levelGenerators;
    const DungeonGeneratorSettings& _dungeons;
    EndlessBattleProgressService& _progress;
    ITutorialService& _tutorialService;
    IHeroService& _heroService;
    const IExperienceLevelService& _level;
    Random& _random;
};

}   // namespace meta

#pragma once
#include "engine/precedents/Precedent.h"
#include "meta/Fwd.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class IComicsService;
class IDungeonProgressService;
class IPolicyService;
class ITutorialService;
class IUniverseService;
class IUpdateHandleService;
class SaveNotices;

/// Where a player goes who has just started the program: through the policy and the first comic once, then into the
/// first lesson, back into the run that he left, or into the lobby. Its entry ends when there is something to see.
class LaunchGameplay final : public engine::Precedent {
public:
    LaunchGameplay(ITutorialService& tutorialService, IUniverseService& universeService,
                   IDungeonProgressService& dungeonProgressService, IPolicyService& policyService,
                   IComicsService& comicsService, IUpdateHandleService& updateHandleService, SaveNotices& saveNotices,
                   platform::IAnalytics& analytics)
        : _tutorialService(tutorialService),
          _universeService(universeService),
          _dungeonProgressService(dungeonProgressService),
          _policyService(policyService),
          _comicsService(comicsService),
          _updateHandleService(updateHandleService),
          _saveNotices(saveNotices),
          _analytics(analytics) {}

    Task<> EntryAsync();

private:
    void StartFirstLesson();
    bool IsRunOver() const;
    Task<> ResumeOrDropRun();

    ITutorialService& _tutorialService;
    IUniverseService& _universeService;
    IDungeonProgressService& _dungeonProgressService;
    IPolicyService& _policyService;
    IComicsService& _comicsService;
    IUpdateHandleService& _updateHandleService;
    SaveNotices& _saveNotices;
    platform::IAnalytics& _analytics;
};

}   // namespace meta

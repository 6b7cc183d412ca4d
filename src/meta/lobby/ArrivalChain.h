#pragma once
#include <functional>
#include <string>

#include "meta/lobby/Arrival.h"

namespace engine {
class IUiInteractableGate;
}
namespace platform {
class IAnalytics;
}

namespace meta {

class DialogNavigation;
class IDailyRewardService;
class IDeckMetaService;
class IOfferMetaService;
class ITutorialService;
class MetaGameplay;
class MetaTutorials;
class MetaUiNavigation;
class UncompletedEndlessBattleHandler;
class SaveNotices;

/// What the player has to see when he comes into the lobby, one after the other: news, results, story, lessons, then
/// the day's reward and the offers, or good advice after two lost runs. What fails is logged and left out; whatever
/// happens, the player can use the lobby in the end. It stays with him, in case that nothing can be saved any more.
class ArrivalChain final : public virtual Object {
public:
    ArrivalChain(MetaGameplay& lobby, MetaUiNavigation& ui, Ref<MetaTutorials> tutorials,
                 engine::IPrecedentNavigation& navigation, DialogNavigation& dialogs, ITutorialService& tutorialService,
                 IUniverseService& universeService, IDungeonProgressService& dungeonProgressService,
                 IDeckMetaService& deckMetaService, IOfferMetaService& offerMetaService,
                 IDailyRewardService& dailyRewardService, IEndlessDungeonService& endlessDungeonService,
                 UncompletedEndlessBattleHandler& uncompletedBattle, SaveNotices& saveNotices,
                 platform::IAnalytics& analytics, engine::IUiInteractableGate& gate);

    /// Ends quietly when the lobby is left.
    Task<> Play(Arrival arrival, CancellationToken ct);

private:
    Task<> ShowResult(const Arrival& arrival);
    Task<> TryShowTutorialBeforeStory();
    Task<> TryShowStoryAfterDungeon();
    Task<> TryShowTutorialAfterStory();
    void OpenDeckIfEmpty();
    Task<> ShowAdviceOrOffers(bool fromDungeon);
    Task<> TryOpenDailyRewardScreen();
    Task<bool> Step(std::function<Task<>()> step, std::string what);

    MetaGameplay& _lobby;
    MetaUiNavigation& _ui;
    Ref<MetaTutorials> _tutorials;
    engine::IPrecedentNavigation& _navigation;
    DialogNavigation& _dialogs;
    ITutorialService& _tutorialService;
    IUniverseService& _universeService;
    IDungeonProgressService& _dungeonProgressService;
    IDeckMetaService& _deckMetaService;
    IOfferMetaService& _offerMetaService;
    IDailyRewardService& _dailyRewardService;
    IEndlessDungeonService& _endlessDungeonService;
    UncompletedEndlessBattleHandler& _uncompletedBattle;
    SaveNotices& _saveNotices;
    platform::IAnalytics& _analytics;
    engine::IUiInteractableGate& _gate;
    CancellationToken _ct;
    bool _hasLeft = false;   // a lesson has led the player into a battle
};

}   // namespace meta

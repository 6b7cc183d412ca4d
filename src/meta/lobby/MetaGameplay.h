#pragma once
#include "engine/precedents/Precedent.h"
#include "meta/lobby/Arrival.h"
#include "meta/lobby/MetaUiNavigation.h"

namespace platform {
class Audio;
}

namespace meta {

class IComicsService;
class IEnergyService;

/// The lobby, and the one place from which runs and endless battles start. There is one for the whole program: it ends
/// its pages when the player leaves, and builds them again around what he brings back.
class MetaGameplay final : public engine::Precedent, public virtual IMetaGameplay {
public:
    MetaGameplay(IEnergyService& energyService, IUniverseService& universeService, IComicsService& comicsService,
                 platform::Audio& audio)
        : _energyService(energyService),
          _universeService(universeService),
          _comicsService(comicsService),
          _audio(audio) {}

    /// Opens the lobby. Its entry ends when the pages stand; what greets the player comes after that.
    static Ref<engine::IPrecedent> Start(engine::IPrecedentNavigation& navigation, Arrival arrival = {});
    /// Opens it when a run that has begun already is over.
    static Ref<engine::IPrecedent> StartAfter(engine::IPrecedentNavigation& navigation, Ref<engine::IPrecedent> run);

    Task<> EntryAsync(Arrival arrival);
    void Entry(Ref<engine::IPrecedent> run);
    void Dispose() override;

    void StartDungeon(Ref<IDungeonModel> dungeon) override;
    void StartEndlessBattle() override;
    void SwitchScreen(MetaScreenType tab, TabFocus focus) override;
    Task<> SwitchScreenAsync(MetaScreenType tab, TabFocus focus);
    bool PlayerStatsInteractable() const override;
    void SetPlayerStatsInteractable(bool interactable) override;
    bool HasDungeonComics(std::string_view dungeonId) const override;
    Task<> TryShowComicsByDungeonId(std::string dungeonId, bool afterDungeonComplete) override;
    Task<> ShowComics(std::string id);
    Task<> ShowEndlessDungeonScreen() override;

    Event<> ScreenSwitched;   // another tab has slid in

protected:
    void AfterInitialize() override;

private:
    void Leave();
    Task<> ReturnFrom(Ref<engine::IPrecedent> run);
    void PlayMusic();

    IEnergyService& _energyService;
    IUniverseService& _universeService;
    IComicsService& _comicsService;
    platform::Audio& _audio;
    Ref<MetaUiNavigation> _ui;
    Ref<IDisposable> _debugRows;   // or none: a player's game
    CancellationSource _stay;      // from one arrival to the next departure
    CancellationSource _music;
};

}   // namespace meta

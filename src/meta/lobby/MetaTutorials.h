#pragma once
#include <stdexcept>
#include <string>

#include "base/tasks/Task.h"
#include "meta/Fwd.h"

namespace engine {
class IUiInteractableGate;
}   // namespace engine
namespace platform {
class ISocialNetwork;
}

namespace meta {

/// The player has gone from the lobby into a battle: nothing that was to greet him comes any more.
struct LeftCurrentGameplayException : std::runtime_error {
    LeftCurrentGameplayException() : runtime_error("Left Current Gameplay") {}
};

class IComicsService;
class IEndlessDungeonService;
class IPlayerCardsService;
class ITutorialService;
class IUniverseService;
class MetaGameplay;
class MetaUiNavigation;

/// The lessons of the lobby. Each has a condition and a flag in the saved game, and comes once.
class MetaTutorials final : public virtual Object {
public:
    MetaTutorials(MetaGameplay& lobby, MetaUiNavigation& ui, ITutorialService& tutorialService,
                  IUniverseService& universeService, IComicsService& comicsService,
                  IPlayerCardsService& playerCardsService, IEndlessDungeonService& endlessDungeonService,
                  platform::ISocialNetwork& socialNetwork, engine::IUiInteractableGate& gate)
        : _lobby(lobby),
          _ui(ui),
          _tutorialService(tutorialService),
          _universeService(universeService),
          _comicsService(comicsService),
          _playerCardsService(playerCardsService),
          _endlessDungeonService(endlessDungeonService),
          _socialNetwork(socialNetwork),
          _gate(gate) {}

    /// Raises LeftCurrentGameplayException when a lesson ends in a battle.
    Task<> TryShowTutorialAfterStory(CancellationToken ct);
    /// After the first dungeon: its comic, and once the deck is learnt the way ahead.
    Task<> TryShowClearNextDungeonsMessageAsync(CancellationToken ct);

private:
    Task<> ShowMessage(std::string id, CancellationToken ct);   // until it has been read
    Task<> TeachDeck(CancellationToken ct);
    Task<> LeadToDeck(CancellationToken ct);
    Task<> TeachInDeck(CancellationToken ct);
    Task<> TeachUpgrade();
    Task<> TeachEndlessDungeon(CancellationToken ct);
    Task<> ShowEndlessReward(CancellationToken ct);

    MetaGameplay& _lobby;
    MetaUiNavigation& _ui;
    ITutorialService& _tutorialService;
    IUniverseService& _universeService;
    IComicsService& _comicsService;
    IPlayerCardsService& _playerCardsService;
    IEndlessDungeonService& _endlessDungeonService;
    platform::ISocialNetwork& _socialNetwork;
    engine::IUiInteractableGate& _gate;
};

}   // namespace meta

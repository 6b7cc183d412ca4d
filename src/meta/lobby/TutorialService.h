/*
 * Declares the service that remembers tutorial progress and sets up the deck lesson. It keeps its
 * progress in the save and nothing in itself, so each answer follows from the saved flags and the
 * current deck.
 */
#pragma once
#include "base/Container.h"
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class ICardsService;
class IConstantBalanceService;
class IDeckMetaService;
class IUniverseService;
struct TutorialState;

class TutorialService final : public virtual ITutorialService {
public:
    // Only stores what it is given. The references are not owned and have to outlive the service;
    // cards and decks are held as Lazy and first used when a deck is examined or changed.
    TutorialService(engine::SaveProvider<TutorialState>& save, const IConstantBalanceService& constants,
                    IUniverseService& universe, Lazy<ICardsService> cards, Lazy<IDeckMetaService> decks,
                    platform::IAnalytics& analytics)
        : _save(save),
          _constants(constants),
          _universe(universe),
          _cards(cards),
          _decks(decks),
          _analytics(analytics) {}

    bool IsSet(TutorialFlag flag) const override;
    void Set(TutorialFlag flag) override;
    bool TrySkipTutorial() override;
    // What it does depends on whether BattleTutorialPassed is set at the time of the call.
    void StartDeckTutorial() override;

private:
    // Looks at the current deck only and changes nothing, so it can be asked before and after a
    // repair.
    bool CanTeachDeck() const;

    engine::SaveProvider<TutorialState>& _save;
    const IConstantBalanceService& _constants;
    IUniverseService& _universe;
    Lazy<ICardsService> _cards;
    Lazy<IDeckMetaService> _decks;
    platform::IAnalytics& _analytics;
};

}   // namespace meta

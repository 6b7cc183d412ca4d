/*
 * Takes the place of the lobby for a screen that is shown alone, and writes down its requests
 * instead of carrying them out. Tests and samples read the fields afterwards, and the comic and
 * endless tasks are finished at once, so nobody waits for them.
 */
#pragma once
#include "meta/lobby/IMetaGameplay.h"

namespace samples {
using namespace base;

/// The lobby for screens that stand alone: it remembers where they wanted to go.
struct Lobby final : virtual meta::IMetaGameplay {
    void StartDungeon(Ref<meta::IDungeonModel> dungeon) override { Started = dungeon->Def().Id; }
    // Shares the field with StartDungeon, so the latest start is the one that is remembered.
    void StartEndlessBattle() override { Started = "endless"; }
    void SwitchScreen(meta::MetaScreenType tab, meta::TabFocus) override { Tab = tab; }
    bool PlayerStatsInteractable() const override { return Interactable; }
    void SetPlayerStatsInteractable(bool interactable) override { Interactable = interactable; }
    bool HasDungeonComics(std::string_view id) const override { return id == "Dungeon0.2"; }
    Task<> TryShowComicsByDungeonId(std::string, bool) override { return Task<>::Done(); }
    Task<> ShowEndlessDungeonScreen() override { return Task<>::Done(); }

    std::string Started;
    meta::MetaScreenType Tab = meta::MetaScreenType::World;
    bool Interactable = true;
};

}   // namespace samples

/*
 * Stands in for the lobby where a screen needs one but no game should start. Requests to start a
 * battle do nothing, and those that return a task return a finished one, so a waiting screen goes
 * on at once.
 */
#pragma once
#include "meta/lobby/IMetaGameplay.h"

namespace screens {

/// A lobby in which only one screen is open: it remembers what that screen asks for.
class SampleLobby final : public virtual meta::IMetaGameplay {
public:
    void StartDungeon(base::Ref<meta::IDungeonModel>) override {}
    void StartEndlessBattle() override {}
    void SwitchScreen(meta::MetaScreenType tab, meta::TabFocus focus) override { Tab = tab, Focus = std::move(focus); }
    bool PlayerStatsInteractable() const override { return IsStatsBarOpen; }
    void SetPlayerStatsInteractable(bool interactable) override { IsStatsBarOpen = interactable; }
    bool HasDungeonComics(std::string_view) const override { return false; }
    base::Task<> TryShowComicsByDungeonId(std::string, bool) override { return base::Task<>::Done(); }
    base::Task<> ShowEndlessDungeonScreen() override { return base::Task<>::Done(); }

    // Empty until a screen first asks for a switch; a later request replaces it together with
    // Focus.
    std::optional<meta::MetaScreenType> Tab;
    meta::TabFocus Focus;
    bool IsStatsBarOpen = true;
};

}   // namespace screens

/*
 * Sets up a whole game with a device, clock and lobby under the caller's control, and gives the
 * means to describe a screen as a named Sample. SamplePlayer registers its services, fills the
 * saved state and starts the host, in that order. Plain and Tab then turn a screen into a Sample,
 * whose Open function is called later with such a player. Tab also opens the two lobby bars and
 * ties their end to that of the tab.
 */
#pragma once
// The game of somebody who has played for some days: what every screen is looked at and tried with.
#include "ScriptedServices.h"
#include "TestContent.h"
#include "app/Modules.h"
#include "base/Clock.h"
#include "engine/Host.h"
#include "engine/ui/Screen.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Screens.h"
#include "meta/save/MetaSaveStorage.h"
#include "platform/ui/UserInterface.h"
#include "samples/SampleLobby.h"

namespace samples {
using namespace base;

class SamplePlayer : public engine::Host {
public:
    /// `addMore` adds what the game itself does not have.
    explicit SamplePlayer(const TestContent& content, std::string_view language = "en",
                          glm::ivec2 screen = {1080, 2340}, const std::function<void(engine::Host&)>& addMore = {})
        : Host(content.Paths(), content.Preferences(), language) {
        // These are members of this object and the container merely borrows them, so a test can
        // change the device or the time through the player and the services see it.
        Services->Borrow<scripted::Device, platform::IDevice>(Device);
        Services->Borrow<ManualClock, Clock>(Time);
        app::AddModules(*this);
        // Runs after the modules are added and before Start, so what it registers is there when
        // the services begin.
        if (addMore) addMore(*this);
        Services->Borrow<samples::Lobby, meta::IMetaGameplay>(Lobby);
        Play(Services->Get<meta::MetaSaveStorage>().Data());   // before the services read it
        Start();
        Ui().SetScreen(screen);
    }

    scripted::Device Device;
    ManualClock Time{DateTime::From(2026, 5, 1, 10)};
    samples::Lobby Lobby;

private:
    static void Play(meta::MetaState& state) {
        // Soft currency gets 12480, and whatever other purse there is gets 236.
        for (auto& purse : state.CurrencyState.Currencies)
            purse.Value = purse.CurrencyType == meta::CurrencyType::Soft ? 12480 : 236;
        state.EnergyState.Energy = 18;
        auto& lessons = state.TutorialState;
        lessons.BattleTutorialPassed = lessons.DungeonTutorialPassed = lessons.DeckTutorialPassed = true;
        lessons.FirstEnergyShortageMessageShown = lessons.FinishMessageShown = true;
        state.NotificationState.PolicyApplied = true;
        for (const auto& [world, dungeons] : {std::pair{"TutorialWorld", std::vector{"TutorialDungeon0"}},
                                              std::pair{"World1", std::vector{"Dungeon0.1", "Dungeon0.2"}}}) {
            auto& known = state.UniverseState.States;
            auto found = std::ranges::find(known, world, &meta::WorldState::Id);
            // A world that is already in the state is used as it is, so it does not appear twice.
            // For a new one the iterator is taken from insert, because growing the vector may
            // invalidate the old one.
            if (found == known.end()) found = known.insert(known.end(), meta::WorldState{.Id = world});
            for (const char* id : dungeons) found->DungeonStates.push_back({.Id = id, .Pass = true, .MinTurnsMade = 9});
        }
        state.DecksState.HasNotDefaultChange = true;
        int copies = 3;
        // Gives the cards uneven numbers of unspent copies that are the same on each run: 3 * 5 %
        // 17 is 15, then come 7, 1, 5 and 8. As 17 is prime the series does not reach 0, so each
        // card has at least one copy to spare.
        for (auto& card : state.DecksState.CardStates) card.CardAll = card.CardSpend + (copies = copies * 5 % 17);
    }
};

/// A screen as it may be opened, under the name by which the viewer finds it.
struct Sample {
    std::string Name;
    std::function<Ref<engine::IScreen>(SamplePlayer& player)> Open;
};

/// For screens that are shown without arguments.
template <class Screen>
Sample Plain(std::string name, const Screen& screen) {
    // The screen is captured by reference and must outlive the sample.
    return {std::move(name), [&screen](SamplePlayer& player) { return screen.Open(player.Module(), {}); }};
}

/// As it stands in the lobby, between the two bars.
inline Task<> FocusTab(Ref<meta::IMetaFocusableScreen> tab, Ref<engine::IScreen> stats, Ref<engine::IScreen> tabs) {
    // The order matters: the tab is focused once it is shown, and the bars stay until it has
    // ended.
    co_await engine::WaitShowAsync(tab);
    co_await tab->Focus({});
    co_await tab->ResultTask().EndAsync();
    stats->Dispose();
    tabs->Dispose();
}

template <class Screen>
Sample Tab(std::string name, const Screen& screen, meta::MetaScreenType place) {
    // Returns at once, while FocusTab goes on by itself. The bars are opened here and handed over
    // to it, since the caller learns only of the tab.
    return {std::move(name), [&screen, place](SamplePlayer& player) {
                const auto tab = engine::Entry<meta::IMetaFocusableScreen>(*screen.Build(player.Module(), {}));
                Forget(FocusTab(tab, meta::PlayerStatsScreen.Open(player.Module(), {}),
                                meta::MetaNavigationScreen.Open(player.Module(), {}, place)),
                       "a tab");
                return Ref<engine::IScreen>(tab);
            }};
}

}   // namespace samples

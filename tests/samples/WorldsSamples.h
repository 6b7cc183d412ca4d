/*
 * Opens the world tab in the states a player can meet, along with the dungeon's info and the
 * comic. Most world samples build the tab, return it at once and leave a small coroutine to wait
 * until it is shown, focus it and do what the sample is about. Changes to offers or passed
 * dungeons are made before the tab is built.
 */
#pragma once
#include "meta/lobby/Screens.h"
#include "meta/worlds/Screens.h"
#include "samples/SamplePlayer.h"
#include "samples/ShopSamples.h"

namespace samples {

inline std::vector<Sample> WorldsSamples() {
    const auto world = [](const char* id) {
        return [id](SamplePlayer& player) {
            const auto screen =
                engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(player.Module(), {}));
            // The coroutine takes what it needs as parameters and captures nothing. The lambda is
            // a temporary that is gone after this statement, while parameters live on in the
            // coroutine until it ends.
            Forget(
                [](Ref<meta::IWorldScreenPresenter> tab, Ref<meta::IWorldModel> shown) -> Task<> {
                    co_await engine::WaitShowAsync(tab);
                    // The world is looked up by its id and dereferenced at once, so the id must be
                    // one that the universe has.
                    co_await tab->Focus(shown);
                }(screen, *std::ranges::find(player.Services->Get<meta::IUniverseService>().Worlds(), id,
                                             [](const auto& one) { return one->Def().Id; })),
                "a tab");
            return Ref<engine::IScreen>(screen);
        };
    };
    const auto offers = [](SamplePlayer& player) {
        const auto screen = engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(player.Module(), {}));
        Forget(
            [](Ref<meta::IWorldScreenPresenter> tab) -> Task<> {
                co_await engine::WaitShowAsync(tab);
                co_await tab->Focus({});
                // Comes after the focus has finished, so the offers are refreshed on a tab that is
                // already in place.
                tab->UpdateOfferViews();
            }(screen),
            "offers");
        return Ref<engine::IScreen>(screen);
    };
    const auto dungeon = [](const char* id, bool mustOpen) {
        return [=](SamplePlayer& player) {
            // GetDungeon gives a plain pointer, which is wrapped because the screen takes a Ref.
            auto* model = player.Services->Get<meta::IUniverseService>().GetDungeon(id);
            return meta::DungeonInfoScreen.Open(player.Module(), {}, Ref(model), mustOpen);
        };
    };
    return {Tab("World", meta::WorldScreen, meta::MetaScreenType::World),
            {"World2", world("World2")},
            {"World4", world("World4")},
            {"World offers", offers},
            {"World casket",
             [offers](SamplePlayer& player) {
                 // Must come first: the opener below builds the tab from what is saved by then.
                 OfferCasket(player);
                 return offers(player);
             }},
            {"World lesson",
             [](SamplePlayer& player) {
                 const auto screen =
                     engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(player.Module(), {}));
                 Forget(
                     [](Ref<meta::IWorldScreenPresenter> tab, engine::IPrecedentNavigation& navigation) -> Task<> {
                         co_await engine::WaitShowAsync(tab);
                         co_await tab->Focus({});
                         // The message is opened with the tab's own token, which ties it to the
                         // tab, and is not awaited. The task goes straight on to wait until the
                         // first dungeon is opened.
                         meta::TutorialMessageScreen.Open(navigation, tab->Ct(), "YouNeedClearFirstDungeon", {});
                         co_await tab->WaitForOpenFirstDungeon();
                     }(screen, player.Module()),
                     "a lesson");
                 return Ref<engine::IScreen>(screen);
             }},
            {"World tower",
             [](SamplePlayer& player) {
                 auto& universe = player.Services->Get<meta::IUniverseService>();
                 // SamplePlayer has passed Dungeon0.1 and Dungeon0.2 already. These two follow
                 // before the tab is built, so it opens with four of them behind the player.
                 for (const char* id : {"Dungeon0.3", "Dungeon0.4"}) universe.MarkDungeonPass(*universe.GetDungeon(id));
                 return Tab("", meta::WorldScreen, meta::MetaScreenType::World).Open(player);
             }},
            {"DungeonInfo", dungeon("Dungeon0.3", false)},
            {"DungeonInfo first", dungeon("Dungeon0.1", true)},
            {"DungeonInfo ghouls", dungeon("Dungeon1.1", false)},
            {"Comic", [](SamplePlayer& player) { return meta::ComicsScreen.Open(player.Module(), {}, "Intro"); }}};
}

}   // namespace samples

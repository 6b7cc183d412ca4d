/*
 * Registers the services, state handling and gameplay of the endless mode with the host, then adds
 * a content check for its levels. AddEndless fills the container first; the check runs later, when
 * the host calls the stored function, and fetches from the container what it needs. For each
 * league it builds a generator that knows this league alone and draws a fixed number of rooms from
 * it. An invalid template is thrown as an exception inside report.Try, an empty league list is
 * reported directly.
 */
#include "meta/Register.h"
#include "base/Random.h"
#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/Collection.h"
#include "meta/endless/EndlessBattle.h"
#include "meta/endless/EndlessBattleBoosterService.h"
#include "meta/endless/EndlessDungeonGameplay.h"
#include "meta/endless/EndlessDungeonService.h"
#include "meta/endless/Leaderboard.h"
#include "meta/endless/UncompletedEndlessBattleHandler.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/LevelGenerators.h"
#include "meta/shop/Offers.h"
#include "platform/content/ContentCheck.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"

namespace meta {
namespace {

// Rooms are drawn at random, so one room would say little about a league; a higher number finds
// rarer faults and makes the check slower.
constexpr int kRoomsOfEachLeague = 20;

}   // namespace

void AddEndless(engine::Host& host) {
    Container& services = *host.Services;
    engine::AddSettings<LeaderboardSettings>(services, services.Get<engine::SettingsAssets>(), "LeaderboardSettings");
    services.Single<LeaderboardService, ILeaderboardService>();
    services.Single<EndlessBattleProgressService>();
    services.Single<EndlessBattleBoosterService, IEndlessBattleBoosterService>();
    services.Single<EndlessDungeonService, IEndlessDungeonService, EndlessDungeonService>();
    services.Single<UncompletedEndlessBattleHandler>();
    host.Registry.Add<EndlessDungeonGameplay>();

    // The function keeps a reference to the container, which must therefore still exist whenever
    // the checks run.
    host.Checks.Add("the endless mode", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<IEndlessBattleBoosterService>(); });
        const auto& settings = services.Get<LevelGeneratorSettingsContainer>();
        if (settings.RatingFights.empty()) report.Tell("config/EndlessLevels.json has no RatingFights");
        for (const auto& league : settings.RatingFights) {
            // With a single league in the settings, the generator cannot pick another one, and a
            // fault belongs to the league at hand.
            LevelGeneratorSettingsContainer alone;
            alone.RatingFights = {league};
            report.Try([&] {
                // The fixed seed makes each run draw the same rooms from the same settings, so a
                // reported fault can be found again.
                Random random(1);
                RatingFightLevelGenerator generator(services.Get<IUserService>(), alone, random);
                for (int i = 0; i < kRoomsOfEachLeague; ++i) {
                    const std::string fault = LevelGeneratorUtils::FindFault(generator.GetTemplate());
                    // The throw leaves the function given to Try, so the remaining rooms of this
                    // league are not drawn.
                    if (!fault.empty()) throw std::invalid_argument("config/EndlessLevels.json: " + fault);
                    services.Get<DungeonGeneratorSettings>().GetVisual(generator.GetVisual(), random);
                }
            });
        }
    });
}

}   // namespace meta

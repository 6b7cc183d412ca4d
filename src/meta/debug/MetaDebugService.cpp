/*
 * Offers rows for trying out popups, the daily reward, comics and a test run while the lobby is
 * open. The constructor builds the rows and registers them; their actions hold this object and
 * read the chosen ids and day from the debug service when they are pressed. Screens are started
 * with Forget, so nobody awaits them, and carry the token of _life instead. Dispose is the
 * counterpart of the constructor: it takes the rows away and cancels that token.
 */
#include "meta/debug/MetaDebugService.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "engine/game/EnumUtils.h"
#include "meta/DebugService.h"
#include "meta/lobby/MetaUiNavigation.h"
#include "meta/lobby/Screens.h"
#include "meta/run/Screens.h"
#include "meta/shop/DailyRewardService.h"
#include "meta/worlds/ComicsUtils.h"
#include "meta/worlds/DungeonGeneratorSettings.h"
#include "meta/worlds/UniverseService.h"
#include "meta/worlds/WorldSettingsService.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

// For models that are held by pointer and have their id in Def(). The ids keep the order of the
// models, on which the choice of the second entry in the constructor relies.
template <class Models>
std::vector<std::string> IdsOf(const Models& models) {
    std::vector<std::string> ids;
    for (const auto& model : models) ids.push_back(model->Def().Id);
    return ids;
}

// An unknown id raises an error instead of giving null, so callers need no test of their own. The
// result refers into defs and holds only as long as that vector lives and keeps its elements in
// place.
template <class Def>
const Def& FindById(const std::vector<Def>& defs, const std::string& id, const char* what) {
    const auto found = std::ranges::find(defs, id, &Def::Id);
    if (found == defs.end())
        throw std::invalid_argument("There is no " + std::string(what) + " \"" + id + "\" to test");
    return *found;
}

}   // namespace

MetaDebugService::MetaDebugService(engine::DebugOptions& options, IDebugService& debugService,
                                   IMetaGameplay& metaGameplay, UniverseService& universeService,
                                   const WorldSettingsService& worldSettingsService,
                                   const TestBattleConfig& testBattleConfig,
                                   const DungeonGeneratorSettings& generatorSettings,
                                   engine::IPrecedentNavigation& navigation, DailyRewardService& dailyRewardService,
                                   Lazy<MetaUiNavigation> ui)
    : _debugService(debugService),
      _metaGameplay(metaGameplay),
      _universeService(universeService),
      _worldSettingsService(worldSettingsService),
      _testBattleConfig(testBattleConfig),
      _generatorSettings(generatorSettings),
      _navigation(navigation),
      _dailyRewardService(dailyRewardService),
      _ui(ui) {
    const auto worlds = IdsOf(universeService.Worlds()), dungeons = IdsOf(universeService.Dungeons());
    // The second dungeon and the second world become the preset of a test run. Index 1 needs two
    // entries in each list: with one world and five dungeons nothing is preset. The dungeon is the
    // first argument.
    if (worlds.size() > 1 && dungeons.size() > 1) debugService.SetTestParams(dungeons[1], worlds[1]);
    std::vector<std::string> days;
    // The choices are the day numbers as text, in the order of the models.
    for (const auto& day : dailyRewardService.Models()) days.push_back(std::to_string(day.DayNumber));

    using engine::DebugAction;
    std::vector<engine::DebugOption> rows{
        DebugAction("Screens", "Show Update Popup", [this] { Forget(ShowUpdatePopup(), "a popup on trial"); }),
        DebugAction(
            "Screens", "Show Fade",
            [this] { Forget(_ui->FadeAsync(engine::FadeScreenAnimation::FastIn, _life.Token()), "a fade on trial"); }),
        debugService.GetPrivateProperty("DayNumber", "Daily Reward", "DayNumber", days),
        DebugAction("Daily Reward", "Try Show Daily Reward",
                    [this] { Forget(TryShowDailyReward(), "a daily reward on trial"); }),
        debugService.GetPrivateProperty("DungeonId", "Test Mode", "TestDungeonId", dungeons),
        debugService.GetPrivateProperty("WorldId", "Test Mode", "TestWorldId", worlds),
        DebugAction("Test Mode", "Start Test", [this] { StartTest(); }),
        DebugAction("Test Mode", "ShowFakeEndlessResultScreenWin", [this] { ShowFakeEndlessResultScreen(true); }),
        DebugAction("Test Mode", "ShowFakeEndlessResultScreenLoose", [this] { ShowFakeEndlessResultScreen(false); })};
    // One row for each value of the enum, so a new comic gets its button without a change here.
    // The lambda copies the value, because the loop variable is gone by the time the button is
    // pressed.
    for (const ComicsEnum comics : engine::EnumUtils::GetValues<ComicsEnum>())
        rows.push_back(DebugAction("Comics Test", "Start " + EnumText(comics) + " Comics", [this, comics] {
            Forget(ComicsUtils::ShowComics(_navigation, EnumText(comics), _life.Token()), "a comic on trial");
        }));
    // The subscription is kept because Dispose needs it to take these rows out of the menu again.
    _rows = options.Add(std::move(rows));
}

void MetaDebugService::Dispose() {
    // The rows go first, so that no button can start a screen with a token that is already
    // cancelled.
    _rows.Remove();
    _life.Cancel();
}

Task<> MetaDebugService::ShowUpdatePopup() {
    EngineLog::Info("Start update popup show");
    // The answer to the popup is not used. The second log line is written only if the wait ends
    // without an exception, so a cancelled popup leaves the first line alone in the log.
    co_await UpdatePopup.AskAsync(_navigation, _life.Token());
    EngineLog::Info("End update popup show");
}

Task<> MetaDebugService::TryShowDailyReward() {
    const int last = static_cast<int>(_dailyRewardService.Models().size());
    // The day is forced into the range of the models: with 7 days, 0 becomes 1 and 9 becomes 7.
    // The state is reset before the screen opens, so that the screen finds the chosen day.
    _dailyRewardService.ResetState(std::clamp(_debugService.DayNumber(), 1, last));
    co_await _ui->ShowDailyRewardScreenWaitHideAsync(_life.Token());
}

void MetaDebugService::StartTest() {
    // World and dungeon are looked up in separate lists. An unknown id in either of them throws
    // out of this method while test mode is still off and no dungeon has been started.
    const auto& world = FindById(_worldSettingsService.WorldDefs(), _debugService.TestWorldId(), "world");
    const auto& dungeon = FindById(_worldSettingsService.DungeonDefs(), _debugService.TestDungeonId(), "dungeon");
    // A name in the config wins over the dungeon's own: with "A" there, a dungeon whose TemplateId
    // is "B" is generated from "A".
    const std::string& authored = _testBattleConfig.TestDungeonTemplate;
    const auto test = _universeService.MakeTestDungeon(
        world, dungeon, _generatorSettings.GetDungeonTemplate(authored.empty() ? dungeon.TemplateId : authored));
    _debugService.TestModeEnable();   // the last thing: from here on no run is kept
    _metaGameplay.StartDungeon(test);
}

// Shows the result screen with fixed figures and asks no battle for them: a rating of 34 with a
// change of +100 for a victory or -100 for a defeat.
void MetaDebugService::ShowFakeEndlessResultScreen(bool win) {
    DungeonResultScreen.Open(
        _navigation, _life.Token(),
        {.Name = "KEY_ENDLESS_DUNGEON", .Win = win, .Rating = 34, .RatingToAdd = win ? 100 : -100});
}

}   // namespace meta

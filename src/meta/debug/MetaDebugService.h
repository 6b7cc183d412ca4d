#pragma once
#include <boost/describe/class.hpp>
#include <string>

#include "base/Container.h"
#include "engine/diagnostics/DebugOptions.h"
#include "engine/precedents/IPrecedent.h"
#include "meta/Fwd.h"
#include "rules/Disposable.h"

namespace meta {

class DailyRewardService;
class DungeonGeneratorSettings;
class IDebugService;
class IMetaGameplay;
class MetaUiNavigation;
class UniverseService;
class WorldSettingsService;

/// content/config/TestBattleConfig.json
struct TestBattleConfig final : public virtual Object {
    std::string TestDungeonTemplate;   // of Dungeons.json, for every test run; or empty: the dungeon's own
    BOOST_DESCRIBE_CLASS(TestBattleConfig, (), (TestDungeonTemplate), (), ())
};

/// What can be tried while the lobby is open: screens, the daily reward, a run that is not kept.
class MetaDebugService final : public virtual IDisposable {
public:
    MetaDebugService(engine::DebugOptions& options, IDebugService& debugService, IMetaGameplay& metaGameplay,
                     UniverseService& universeService, const WorldSettingsService& worldSettingsService,
                     const TestBattleConfig& testBattleConfig, const DungeonGeneratorSettings& generatorSettings,
                     engine::IPrecedentNavigation& navigation, DailyRewardService& dailyRewardService,
                     Lazy<MetaUiNavigation> ui);

    /// Raises an error, and leaves the game as it was, if there is no such dungeon in that world.
    void StartTest();

    /// Closes what it has opened.
    void Dispose() override;

private:
    Task<> ShowUpdatePopup();
    Task<> TryShowDailyReward();
    void ShowFakeEndlessResultScreen(bool win);

    IDebugService& _debugService;
    IMetaGameplay& _metaGameplay;
    UniverseService& _universeService;
    const WorldSettingsService& _worldSettingsService;
    const TestBattleConfig& _testBattleConfig;
    const DungeonGeneratorSettings& _generatorSettings;
    engine::IPrecedentNavigation& _navigation;
    DailyRewardService& _dailyRewardService;
    Lazy<MetaUiNavigation> _ui;
    CancellationSource _life;
    Subscription _rows;
};

}   // namespace meta

#pragma once
#include <list>

#include "engine/save/SaveProvider.h"
#include "meta/worlds/Worlds.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class DungeonGeneratorSettings;
class DungeonModel;
class WorldModel;
class WorldSettingsService;
struct UniverseState;

/// The campaign as the player has played it. Only what was passed is saved; what is open follows from it.
class UniverseService final : public virtual IUniverseService {
public:
    static constexpr bool kIsRegistered = true;

    UniverseService(engine::SaveProvider<UniverseState>& save, const WorldSettingsService& settings,
                    const DungeonGeneratorSettings& authored, platform::IAnalytics& analytics);
    ~UniverseService() override;

    const std::vector<Ref<IWorldModel>>& Worlds() const override { return _worlds; }
    const std::vector<Ref<IDungeonModel>>& Dungeons() const override { return _dungeons; }
    IWorldModel& LastOpenWorld() const override;
    IWorldModel* LastSelectedWorld() const override { return _lastSelectedWorld; }
    void SetLastSelectedWorld(IWorldModel& world) override { _lastSelectedWorld = &world; }
    IDungeonModel* LastPassedDungeon() const override;
    IDungeonModel* GetDungeon(std::string_view id) const override;

    void MarkDungeonPass(IDungeonModel& dungeon) override;
    void UpdateStats(IDungeonModel& dungeon, int floors, int turns, bool passed) override;

    // For developers. Nothing is reported, and the next save keeps it.
    void OpenAllDungeon();
    void OpenDungeon(std::string_view dungeonId);   // the ones before it count as passed
    /// One that stands in no world of the player, so that nothing of it is kept. Raises an error if it does not belong
    /// to that world.
    Ref<IDungeonModel> MakeTestDungeon(const WorldDef& world, const DungeonDef& dungeon,
                                       const DungeonTemplate& authored);

private:
    struct TestWorld;
    std::vector<std::string> UpdateProgress();   // the ids of what has opened
    void LogOpened(const std::vector<std::string>& ids) const;

    engine::SaveProvider<UniverseState>& _save;
    platform::IAnalytics& _analytics;
    std::vector<Ref<IWorldModel>> _worlds;
    std::vector<Ref<IDungeonModel>> _dungeons;
    std::vector<WorldModel*> _models, _onTheMap;
    std::list<TestWorld> _testWorlds;
    WorldModel* _lastOpenWorld = nullptr;
    IWorldModel* _lastSelectedWorld = nullptr;
};

}   // namespace meta

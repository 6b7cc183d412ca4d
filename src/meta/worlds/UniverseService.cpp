/*
 * Builds models of worlds and dungeons over the authored tables and the saved state, and works out
 * from the passed flags what is open. Dungeon models write straight into the save's rows, while
 * `IsOpen` is kept in memory and computed anew at each start. Hidden worlds get models but no
 * place in `_onTheMap`, so progress does not open them. After a pass, `MarkDungeonPass` sets the
 * flag, saves and reports what `UpdateProgress` newly opened.
 */
#include "meta/worlds/UniverseService.h"

#include <algorithm>
#include <stdexcept>

#include "base/text/StringExtensions.h"
#include "meta/worlds/DungeonGeneratorSettings.h"
#include "meta/worlds/State.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/services/Analytics.h"

namespace meta {
namespace {

// Appending to a `std::list` leaves its other elements in place, which matters because the models
// hold references to them.
DungeonState& GetOrCreate(std::list<DungeonState>& states, const std::string& id) {
    const auto found = std::ranges::find(states, id, &DungeonState::Id);
    return found != states.end() ? *found : states.emplace_back(DungeonState{.Id = id});
}

/// How many of a row are open: up to the first one behind the last that was passed.
template <class Row, class Passed>
std::size_t CountOpen(const Row& row, Passed isPassed) {
    // With rows 1 and 3 of five passed, `count` ends at 3 and four are open: the gap at row 2 does
    // not hold back row 4. With none passed one is open, and an empty row gives 0.
    std::size_t count = 0;
    for (std::size_t i = 0; i < row.size(); ++i) {
        if (isPassed(*row[i])) count = i + 1;
    }
    return std::min(count + 1, row.size());
}

}   // namespace

// A view of one dungeon: its authored parts and its world by reference, and its progress in a
// `DungeonState` that it does not own. The world holds the dungeons through `Ref`, so a plain
// reference back avoids a cycle of owners.
class DungeonModel final : public virtual IDungeonModel {
public:
    DungeonModel(const DungeonDef& def, DungeonState& state, IWorldModel& world, int throughNumber,
                 const DungeonTemplate& authored)
        : State(state), _def(def), _template(authored), _world(world), _throughNumber(throughNumber) {}

    const DungeonDef& Def() const override { return _def; }
    const DungeonTemplate& Template() const override { return _template; }
    IWorldModel& World() const override { return _world; }
    bool Open() const override { return IsOpen; }
    bool Passed() const override { return State.Pass; }
    int ThroughNumber() const override { return _throughNumber; }
    std::optional<int> MinTurnsMade() const override {
        // Both 0 and the maximum of int stand for no record, so callers get an empty value for
        // either.
        if (State.MinTurnsMade == 0 || State.MinTurnsMade == std::numeric_limits<int>::max()) return {};
        return State.MinTurnsMade;
    }
    int MaxLevelsCompleted() const override { return State.MaxLevelsCompleted; }

    DungeonState& State;
    bool IsOpen = false;

private:
    const DungeonDef& _def;
    const DungeonTemplate& _template;
    IWorldModel& _world;
    int _throughNumber;
};

class WorldModel final : public virtual IWorldModel {
public:
    explicit WorldModel(const WorldDef& def) : _def(def) {}

    const WorldDef& Def() const override { return _def; }
    const std::vector<Ref<IDungeonModel>>& Dungeons() const override { return _dungeons; }
    bool Open() const override { return IsOpen; }
    IWorldModel* Next() const override { return NextOnMap; }
    IWorldModel* Prev() const override { return PrevOnMap; }

    // Keeps the same dungeons twice in the same order: as interfaces for callers, and as plain
    // pointers that give access to `State` and `IsOpen`. The `Ref` keeps them alive.
    void Add(const Ref<DungeonModel>& dungeon) {
        _dungeons.push_back(dungeon);
        Models.push_back(dungeon.Get());
    }
    void UpdateProgress(std::vector<std::string>& opened) {
        // A closed world opens no dungeons, so its own `IsOpen` has to be set first.
        if (!IsOpen) return;
        const std::size_t count = CountOpen(Models, [](const DungeonModel& dungeon) { return dungeon.Passed(); });
        for (std::size_t i = 0; i < count; ++i) {
            auto& dungeon = *Models[i];
            // Lists a dungeon just at its change from closed to open, and not if it was already
            // passed. A second call with the same progress therefore adds nothing.
            if (!dungeon.IsOpen && !dungeon.Passed()) opened.push_back(dungeon.Def().Id);
            dungeon.IsOpen = true;
        }
    }

    std::vector<DungeonModel*> Models;
    WorldModel *NextOnMap = nullptr, *PrevOnMap = nullptr;
    bool IsOpen = false;

private:
    const WorldDef& _def;
    std::vector<Ref<IDungeonModel>> _dungeons;
};

// Holds the state of a test dungeon next to its model. The model refers to `State`, so an element
// must stay where it was built.
struct UniverseService::TestWorld {
    DungeonState State;
    Ref<WorldModel> Model;
};

std::vector<Ref<IWorldModel>> IUniverseService::VisiblyWorlds() const {
    // Works on a copy, so the hidden worlds vanish from the result and not from the service.
    auto worlds = Worlds();
    std::erase_if(worlds, [](const auto& world) { return world->Def().Hiding; });
    return worlds;
}
std::vector<Ref<IDungeonModel>> IUniverseService::VisiblyDungeons() const {
    auto dungeons = Dungeons();
    std::erase_if(dungeons, [](const auto& dungeon) { return dungeon->World().Def().Hiding; });
    return dungeons;
}

UniverseService::UniverseService(engine::SaveProvider<UniverseState>& save, const WorldSettingsService& settings,
                                 const DungeonGeneratorSettings& authored, platform::IAnalytics& analytics)
    : _save(save), _analytics(analytics) {
    int throughNumber = 0;
    for (const auto& def : settings.WorldDefs()) {
        auto& state = save.State.GetOrCreate(def.Id);
        const auto world = New<WorldModel>(def);
        for (const auto& id : def.DungeonsIds) {
            const auto& row = settings.GetDungeonDef(id);
            // Numbers run on across the visible worlds: with three and two dungeons they are 0 to
            // 2 and 3 to 4. Hidden worlds give their dungeons 0 and use up no number.
            const auto dungeon =
                New<DungeonModel>(row, GetOrCreate(state.DungeonStates, id), *world, def.Hiding ? 0 : throughNumber++,
                                  authored.GetDungeonTemplate(row.TemplateId));
            world->Add(dungeon);
            _dungeons.push_back(dungeon);
        }
        _worlds.push_back(world);
        _models.push_back(world.Get());
        // Hidden worlds are skipped before the linking, so `Next` and `Prev` join visible
        // neighbours across them.
        if (def.Hiding) continue;
        if (!_onTheMap.empty()) {
            world->PrevOnMap = _onTheMap.back();
            _onTheMap.back()->NextOnMap = world.Get();
        }
        _onTheMap.push_back(world.Get());
    }
    // `UpdateProgress` takes the front of this list, so it must not be empty.
    if (_onTheMap.empty()) throw std::invalid_argument("The table WorldDef hides all worlds; show at least one");
    // Writes the rows that were just created for worlds and dungeons new to the save.
    _save.Save();
    // The result is dropped on purpose: what is open at the start is not news, and later calls
    // will not list it again.
    UpdateProgress();
}
// Stands here because `TestWorld` is a complete type in this file.
UniverseService::~UniverseService() = default;

IWorldModel& UniverseService::LastOpenWorld() const { return *_lastOpenWorld; }

// The last in authored order, not the one passed most recently; hidden worlds count too.
IDungeonModel* UniverseService::LastPassedDungeon() const {
    const auto found =
        std::find_if(_dungeons.rbegin(), _dungeons.rend(), [](const auto& dungeon) { return dungeon->Passed(); });
    return found == _dungeons.rend() ? nullptr : found->Get();
}

IDungeonModel* UniverseService::GetDungeon(std::string_view id) const {
    const auto found = std::ranges::find_if(_dungeons, [&](const auto& dungeon) { return dungeon->Def().Id == id; });
    return found == _dungeons.end() ? nullptr : found->Get();
}

std::vector<std::string> UniverseService::UpdateProgress() {
    std::vector<std::string> opened;
    const std::size_t count = CountOpen(_onTheMap, [](const WorldModel& world) { return world.Passed(); });
    for (std::size_t i = 0; i < count; ++i) {
        auto& world = *_onTheMap[i];
        if (!world.IsOpen && !world.Passed()) opened.push_back(world.Def().Id);
        world.IsOpen = true;
    }
    // Falls back to the first world on the map. Otherwise the last open world that has dungeons
    // wins, so an open but empty one is passed over.
    _lastOpenWorld = _onTheMap.front();
    for (auto* world : _onTheMap) {
        if (world->IsOpen && !world->Models.empty()) _lastOpenWorld = world;
    }
    // Comes after the worlds were opened, so that a world opened just now also opens its first
    // dungeon in the same call.
    for (auto* world : _models) world->UpdateProgress(opened);
    return opened;
}

void UniverseService::LogOpened(const std::vector<std::string>& ids) const {
    // Copies each id, because the dots are erased from it.
    for (std::string id : ids) {
        std::erase(id, '.');   // "Dungeon0.1" is reported as "dungeon_01"
        _analytics.LogEvent("player_unlock_location_" + ToLowerWithUnderscores(id));
    }
}

void UniverseService::MarkDungeonPass(IDungeonModel& dungeon) {
    // Casting a reference throws `std::bad_cast` for any other kind of dungeon model.
    auto& passed = dynamic_cast<DungeonModel&>(dungeon);
    passed.State.Pass = true;
    std::vector<std::string> opened;
    // The dungeon's own world goes first, so its new dungeons are reported and saved before the
    // full update. They are open by then, so the second report leaves them out.
    dynamic_cast<WorldModel&>(passed.World()).UpdateProgress(opened);
    LogOpened(opened);
    _save.Save();
    LogOpened(UpdateProgress());
}

void UniverseService::UpdateStats(IDungeonModel& dungeon, int floors, int turns, bool passed) {
    auto& state = dynamic_cast<DungeonModel&>(dungeon).State;
    state.MaxLevelsCompleted = std::max(state.MaxLevelsCompleted, floors);
    // A lost run can raise the number of floors but not set a record of turns. With 0 saved, a win
    // in 12 turns stores 12, and a later one in 15 leaves it.
    if (passed && turns > 0) {
        // Files from before there was a record hold 0.
        const int record = state.MinTurnsMade == 0 ? std::numeric_limits<int>::max() : state.MinTurnsMade;
        state.MinTurnsMade = std::min(record, turns);
    }
    _save.Save();
}

// Passes all dungeons on the map in the state in memory. It reports nothing and does not save by
// itself, so the flags reach the file with the next `Save`.
void UniverseService::OpenAllDungeon() {
    for (auto* world : _onTheMap) {
        for (auto* dungeon : world->Models) dungeon->State.Pass = true;
    }
    UpdateProgress();
}

void UniverseService::OpenDungeon(std::string_view dungeonId) {
    DungeonModel* before = nullptr;
    for (auto* world : _onTheMap) {
        for (auto* dungeon : world->Models) {
            // Passes the dungeon before this one, also across the border between worlds. Asking
            // for the third passes the first two and leaves the third open but not passed.
            if (before) before->State.Pass = true;
            before = dungeon;
            if (dungeon->Def().Id != dungeonId) continue;
            UpdateProgress();
            return;
        }
    }
}

Ref<IDungeonModel> UniverseService::MakeTestDungeon(const WorldDef& world, const DungeonDef& dungeon,
                                                    const DungeonTemplate& authored) {
    if (std::ranges::count(world.DungeonsIds, dungeon.Id) == 0)
        throw std::invalid_argument("The world " + world.Id + " has no dungeon " + dungeon.Id);
    auto& test = _testWorlds.emplace_back(TestWorld{{.Id = dungeon.Id}, New<WorldModel>(world)});
    // The state belongs to the test world and not to the save, so passing this dungeon changes no
    // saved row. It gets number 0, like those of hidden worlds.
    test.Model->Add(New<DungeonModel>(dungeon, test.State, *test.Model, 0, authored));
    return test.Model->Dungeons().front();
}

}   // namespace meta

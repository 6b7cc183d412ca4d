/*
 * Registers what runs through dungeons need, together with the checks of their content. AddRun
 * puts the lasting services into the host's container, ties DungeonGameplay to its installer, and
 * adds checks that fetch their services when they are run. The installer sets up a child container
 * for what belongs to a single run. CheckDungeon tests the structures of a dungeon first and then
 * makes sample rooms for each floor, raising an exception at the first fault.
 */
#include <algorithm>

#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "meta/DebugService.h"
#include "meta/Register.h"
#include "meta/cards/Collection.h"
#include "meta/fight/PlayersFight.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/player/SaveNotices.h"
#include "meta/run/Choices.h"
#include "meta/run/DungeonBattles.h"
#include "meta/run/DungeonGameplay.h"
#include "meta/run/DungeonProgressService.h"
#include "meta/run/LevelGenerators.h"
#include "meta/shop/Offers.h"
#include "platform/content/ContentCheck.h"
#include "platform/services/Analytics.h"
#include "rules/EnemyType.h"

namespace meta {
namespace {

constexpr int kRoomsOfEachFloor = 20;

void CheckDungeon(const DungeonTemplate& dungeon, const DungeonGeneratorSettings& all, const LevelTemplates& rooms,
                  const IConstantBalanceService& constants) {
    // The fixed seed repeats the same draws for each dungeon, so a fault found once shows up again
    // until the content changes.
    Random random(1);
    all.GetVisual(dungeon.Visual, random);
    for (const auto& id : dungeon.Structures) {
        const auto& structure = all.GetDungeonStructure(id);
        // The test for an empty list has to come first, since `front()` on an empty vector is
        // undefined.
        if (structure.Levels.empty() || structure.Levels.front().Id != 0 || structure.Levels.front().Floor != 0)
            throw std::invalid_argument("The first room of the structure " + id +
                                        " must have the id 0 and the floor 0");
        for (const auto& level : structure.Levels) {
            // Floors count from 0, so a dungeon with 5 floors allows 0 to 4.
            if (level.Floor >= static_cast<int>(dungeon.Floors.size()))
                throw std::invalid_argument("The structure " + id + " has more floors than the dungeon " + dungeon.Id);
            // The floor of the last room in the list is taken as the final one, where rooms may
            // lead nowhere. If that is 4, a room on floor 2 without next rooms is a dead end. The
            // list must therefore end with a room of the final floor.
            if (level.NextLevels.empty() && level.Floor < structure.Levels.back().Floor)
                throw std::invalid_argument("The structure " + id + " has a dead end, room " +
                                            std::to_string(level.Id));
            for (const int next : level.NextLevels) {
                // Looks for the id and not the position in the list. A missing id and a room on
                // the wrong floor give the same message.
                const auto found = std::ranges::find(structure.Levels, next, &DungeonLevelDef::Id);
                if (found == structure.Levels.end() || found->Floor != level.Floor + 1) {
                    throw std::invalid_argument("The structure " + id + " must lead from room " +
                                                std::to_string(level.Id) + " to rooms of the next floor");
                }
            }
        }
        // The result is dropped; this tries out the generation once the links above are known to
        // hold.
        DungeonStructureUtils::Generate(structure, dungeon, dungeon.Id == "TutorialDungeon0", random);
    }
    for (const auto& floor : dungeon.Floors) {
        // Runs from 0 to 20, so 21 rooms: number 0 is the floor's own, and the 20 others are
        // drawn, the ten odd ones as hard rooms.
        for (int i = 0; i <= kRoomsOfEachFloor; ++i) {
            const auto room = CampaignLevelGenerator(i == 0, floor, i % 2 == 1, rooms, constants, random).GetTemplate();
            const std::string fault = LevelGeneratorUtils::FindFault(room);
            if (!fault.empty())
                throw std::invalid_argument("The dungeon " + dungeon.Id + ", room " + room.Id + ": " + fault);
        }
    }
}

/// Each run has services of its own; its screens are built among them.
class DungeonGameplayInstaller final : public virtual Object {
public:
    explicit DungeonGameplayInstaller(engine::PrecedentContext& context) : _context(context) {}
    void Install() {
        // The present container becomes the parent, so it has to be read before SetContainer puts
        // the new one in its place.
        const auto run = New<Container>(Ref(&_context.Container()));
        _context.SetContainer(run);
        // Lends the context under both types, so that DungeonUiNavigation can be given its
        // navigation. The context must outlive the run's services.
        run->Borrow<engine::PrecedentContext, engine::IPrecedentNavigation>(_context);
        run->Single<ChoiceService, IChoiceService>();
        run->Single<DungeonUiNavigation>();
        run->Single<PlayersFight>();
        run->Single<DungeonBattles>();
    }

private:
    engine::PrecedentContext& _context;
};

}   // namespace

void AddRun(engine::Host& host) {
    Container& services = *host.Services;
    // The settings assets must be in the container before AddRun is called.
    auto& assets = services.Get<engine::SettingsAssets>();
    engine::AddSettings<DungeonGeneratorSettings>(services, assets, "Dungeons");
    engine::AddSettings<LevelGeneratorSettingsContainer>(services, assets, "EndlessLevels");
    services.Single<LevelTemplates>();
    services.Single<RewardService, IRewardService>();
    services.Single<ResurrectionService, IResurrectionService>();
    services.Single<DungeonProgressService, IDungeonProgressService>();
    services.Single<LevelGeneratorService, ILevelGeneratorService>();
    services.Single<ChoiceFactory>();
    host.Registry.Add<DungeonGameplay, engine::InstalledBy<DungeonGameplayInstaller>>();

    // This and the check below hold a reference to the container, which must still exist when the
    // checks are run.
    host.Checks.AddNames(ContentKind::Room, [&services](const std::string& name) {
        return std::ranges::count(services.Get<LevelTemplates>().All(), name, &LevelTemplate::Id) > 0;
    });
    host.Checks.Add("dungeons", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] {
            const auto& all = services.Get<DungeonGeneratorSettings>();
            const auto& rooms = services.Get<LevelTemplates>();
            const auto& constants = services.Get<IConstantBalanceService>();
            // Each dungeon gets a Try of its own, so that a fault is reported for that dungeon and
            // the others still have their turn.
            for (const auto& dungeon : all.DungeonTemplates)
                report.Try([&] { CheckDungeon(dungeon, all, rooms, constants); });
            // Nothing uses the result: loading the choices is itself the check.
            services.Get<engine::IJsonSettingLoader>().GetData<ChoiceDef>();
        });
    });
}

}   // namespace meta

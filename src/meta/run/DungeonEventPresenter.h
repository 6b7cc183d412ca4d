#pragma once
#include "meta/run/DungeonUiNavigation.h"

namespace base {
class Random;
}

namespace meta {

enum class PeacefulRoomEvent { Empty = 0, Chest = 1, Altar = 2 };
BOOST_DESCRIBE_ENUM(PeacefulRoomEvent, Empty, Chest, Altar)
enum class PeacefulChestEvent { Damage = 0, ChestReward = 1 };
BOOST_DESCRIBE_ENUM(PeacefulChestEvent, Damage, ChestReward)
enum class AltarRoomEvent { Heal = 0, Buff = 1, Debuff = 2, Fight = 3 };
BOOST_DESCRIBE_ENUM(AltarRoomEvent, Heal, Buff, Debuff, Fight)

/// The run as its rooms see it.
class IDungeonEventPresenterObserver {
public:
    virtual Task<> StartBattle(Ref<IDungeonLevelModel> room, bool hardLevel) = 0;
    virtual Task<> PassLevel(Ref<IDungeonLevelModel> room) = 0;   // without a fight

protected:
    ~IDungeonEventPresenterObserver() = default;
};

/// What waits in a room of the map: a fight, a chest, an altar or nothing. Peaceful rooms draw their event as they are
/// entered.
class DungeonEventPresenter final : public virtual Object {
public:
    DungeonEventPresenter(DungeonUiNavigation& uiNavigation, IDungeonProgressService& progressService, Random& random,
                          IDungeonEventPresenterObserver& observer, CancellationToken ct)
        : _uiNavigation(uiNavigation),
          _progressService(progressService),
          _random(random),
          _observer(observer),
          _ct(std::move(ct)) {}

    /// The hero walks there on the map; then it happens. Ends with the room.
    Task<> StartLevel(Ref<IDungeonLevelModel> room);

private:
    Task<> PlayRandomRoom(Ref<IDungeonLevelModel> room);
    Task<> PeacefulRoomEntry(Ref<IDungeonLevelModel> room);
    Task<> PlayChest(const IDungeonLevelModel& room);
    Task<bool> PlayAltar();   // false: it woke something, which must be fought

    DungeonUiNavigation& _uiNavigation;
    IDungeonProgressService& _progressService;
    Random& _random;
    IDungeonEventPresenterObserver& _observer;
    CancellationToken _ct;
};

}   // namespace meta

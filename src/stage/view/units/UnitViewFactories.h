#pragma once
#include <map>

#include "base/Event.h"
#include "rules/view/IBattleScene.h"
#include "stage/view/units/UnitStage.h"

namespace battle {

class EnemyView;
class HeroView;
struct ObstacleLook;
class UnitLooks;

/// The views of all that stands on the map. Between two battles there is no stage, and they make none.
class UnitViewFactories final : public virtual IHeroViewFactory,
                                public virtual IEnemyViewFactory,
                                public virtual IObstacleViewFactory {
public:
    explicit UnitViewFactories(UnitLooks& looks) : _looks(looks) {}

    void Initialize(const SceneParts& parts);
    void Dispose();   // harmless when there is nothing

    Ref<IHeroView> GetView(const HeroLook& look) override;
    Ref<IEnemyView> GetView(EnemyType type, EnemyMode mode) override;
    Ref<IObstacleView> GetView(const ObstacleSpawnInfo& spawnInfo) override;
    GridSize GetSize(ObstacleType type) override;   // also between two battles
    void DestroyView(IObstacleView& view) override;
    /// Between two battles: what `GetSize` picks from now on stands in another room.
    void BeginRoom() noexcept { ++_room; }

    const Ref<UnitStage>& CurrentStage() const noexcept { return _stage; }   // or none
    HeroView* Hero() const noexcept;                                         // none before he has come

private:
    struct Rented {
        std::string Template;
        platform::Handle<platform::SceneObject> Object;
        Subscription OnDispose;
    };
    UnitStage& Stage() const;
    const ObstacleLook& Pick(ObstacleType type);
    template <class View>
    View& Rent(const std::string& templateName);
    void Return(const Object& view);

    UnitLooks& _looks;
    // Where there is no stage
    Random _chance;
    std::uint64_t _room = 0;   // in the place of the frame in which a room is built
    Ref<UnitStage> _stage;
    platform::Handle<HeroView> _hero;
    std::map<const Object*, Rented> _rented;
};

}   // namespace battle

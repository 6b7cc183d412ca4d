#pragma once
#include "base/Random.h"
#include "platform/scene/Handle.h"
#include "stage/view/scene/SceneParts.h"

namespace platform {
class RoomView;
}

namespace battle {

class DamageAreaMarkersController;

/// What the views of one battle share. They keep it, so a late call into a closed scene finds all it needs.
class UnitStage final : public virtual Object {
public:
    explicit UnitStage(const SceneParts& parts);
    ~UnitStage() override;

    const SceneParts Parts;
    const Ref<DamageAreaMarkersController> EnemyMarkers, ObstacleMarkers;

    Random Chance;   // its own: what is only seen must not change how a seeded battle goes

    /// Somebody strikes in that direction.
    void Strike(const WorldPoint& direction) noexcept { _blow = direction; }
    /// The blow has landed: the picture gives way along it.
    void Land(int damage);
    platform::RoomView* Room() const;   // or none

private:
    const Ref<IBattleSounds> _sounds;   // one of the parts: a ball in the air may land after the battle
    platform::Handle<platform::SceneObject> _scene;
    platform::Handle<BoardCamera> _camera;
    WorldPoint _blow{0, 0, 1};
};

/// Something from the pool for as long as this lives, such as an arrow on its way.
class RentedObject {
public:
    RentedObject(UnitStage& stage, std::string templateName);
    RentedObject(const RentedObject&) = delete;
    ~RentedObject();
    const platform::Handle<platform::SceneObject>& Object() const noexcept { return _object; }
    platform::SceneObject* operator->() const noexcept { return _object.Get(); }

private:
    Ref<UnitStage> _stage;
    std::string _template;
    platform::Handle<platform::SceneObject> _object;
};

/// What is heard while a unit moves. An empty path is silent.
class LoopSound {
public:
    void Start(IBattleSounds& sounds, const std::string& eventPath);
    void Stop();

private:
    Ref<IDisposable> _sound;
};

}   // namespace battle

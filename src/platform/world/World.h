#pragma once
#include <vector>

#include "base/Event.h"
#include "platform/render/SceneFrame.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneCamera.h"

namespace platform {

class FigureView;
class LampView;
class RoomView;
struct Effects;

/// What of the scene can be seen in three dimensions, and from where. Figures, rooms and lamps join by themselves while
/// they are active; a `WorldPainter` draws it all. Needs no graphics card, so a battle runs without one.
class World final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Without a camera nothing is drawn.
    void SetCamera(Handle<SceneCamera> camera) noexcept { _camera = std::move(camera), _sight = Sight::Nothing; }
    SceneCamera* GetCamera() const noexcept { return _camera.Get(); }
    /// Its first picture is being drawn. Where pages open in steps that takes several frames, which are black. False
    /// while a page hides it: then nothing is drawn.
    bool Opens() const noexcept { return _camera && _sight == Sight::Begun; }

    /// For what is no figure: marks on the ground, particles, flying lights. Raised for each picture, before the
    /// figures are taken, so a handler may also tint one. What it adds counts in the picture's own space, see
    /// `ToPicture`.
    base::Event<SceneFrame&, const Camera&> Collecting;

    /// Whose solid pieces `SceneFrame::Effects` means. They must outlive the world's last picture.
    void SetEffects(const Effects* effects) noexcept { _effects = effects; }

private:
    friend class FigureView;
    friend class LampView;
    friend class RoomView;
    friend class WorldPainter;
    Handle<SceneCamera> _camera;
    enum class Sight { Nothing, Begun, All } _sight = Sight::Nothing;   // what the painter has drawn
    const Effects* _effects = nullptr;
    std::vector<FigureView*> _figures;
    std::vector<LampView*> _lamps;
    std::vector<RoomView*> _rooms;   // the last one lights the scene
};

}   // namespace platform

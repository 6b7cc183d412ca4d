#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/tasks/Frames.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// All objects that exist. It calls the components' start and tick callbacks in each frame, in the order in which they
/// were enabled; what is enabled or disabled during a pass takes effect in that pass. A running scene allocates
/// nothing.
class Scene final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit Scene(base::FrameLoop& frames);
    ~Scene() override;

    base::Frames& GetFrames() const noexcept { return _frames; }
    /// For what has its own step in the frame, such as animators.
    base::FrameLoop& Loop() const noexcept { return _frames; }

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    /// An object whose place is a rectangle.
    SceneObject& CreateRectangle(std::string name, SceneObject* parent = nullptr);

    std::span<const base::Ref<SceneObject>> Roots() const noexcept { return _roots; }
    SceneObject* FindRoot(std::string_view name) const noexcept;   // "/name" and "name" both serve

    /// Tells every component that was created that the program ends. Call it while all services still work.
    void Quit();
    /// Destroys everything, last made first.
    void Clear();

private:
    friend class SceneObject;
    friend class Component;
    SceneObject& Place(std::string name, SceneObject* parent, bool isRectangle);
    void Tick();
    void Enter(Component& component);
    void Leave(Component& component) noexcept;

    base::FrameLoop& _frames;
    std::vector<base::Ref<SceneObject>> _roots;
    std::vector<base::Ref<Component>> _starting;   // enabled, and not started yet
    std::vector<base::Ref<Component>> _ticked;
    std::size_t _tickIndex = 0;   // of the pass under way
    base::Subscription _onTick;
};

}   // namespace platform

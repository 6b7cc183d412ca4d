#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/tasks/Frames.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// All objects that exist. It calls the components' start and tick callbacks in each frame, in the order in which they
/// were enabled; what is enabled or disabled during a pass takes effect in that pass.
class Scene final : public virtual base::Object {
public:
    explicit Scene(base::FrameLoop& frames);
    ~Scene() override;

    base::Frames& GetFrames() const noexcept { return _frames; }

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    /// An object whose place is a rectangle.
    SceneObject& CreateRectangle(std::string name, SceneObject* parent = nullptr);

    std::span<const base::Ref<SceneObject>> Roots() const noexcept { return _roots; }
    SceneObject* FindRoot(std::string_view name) const noexcept;   // "/name" and "name" both serve

    /// Destroys everything, last made first.
    void Clear();

private:
    friend class SceneObject;
    friend class Component;
    void Tick();

    base::FrameLoop& _frames;
    std::vector<base::Ref<SceneObject>> _roots;
    std::vector<base::Ref<Component>> _ticked;
    base::Subscription _onTick;
};

}  // namespace platform

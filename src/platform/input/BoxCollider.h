#pragma once
#include <boost/describe/class.hpp>
#include <glm/glm.hpp>
#include <optional>
#include <vector>

#include "platform/input/IPointerSurface.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneCamera.h"

namespace platform {

class BoxCollider;

/// The boxes of the scene, as the pointer meets them: the nearest one wins.
class SceneSurface final : public virtual base::Object, public IPointerSurface {
public:
    static constexpr bool kIsRegistered = true;

    /// Without a camera nothing is hit.
    void SetCamera(Handle<SceneCamera> camera) noexcept { _camera = std::move(camera); }
    PointerHit HitTest(glm::vec2 pixel) const override;

private:
    friend class BoxCollider;
    Handle<SceneCamera> _camera;
    std::vector<BoxCollider*> _boxes;   // those that work
};

/// A box that can be touched. It follows its object at once.
class BoxCollider final : public Component {
public:
    explicit BoxCollider(SceneSurface& surface) : _surface(&surface) {}

    /// Where a ray enters this box, however far away; none if it passes by or begins inside.
    std::optional<glm::vec3> Hit(const SceneRay& ray) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    base::Ref<SceneSurface> _surface;   // the scene may end after it
    glm::vec3 _centre{0}, _size{1};

    BOOST_DESCRIBE_CLASS(BoxCollider, (), (), (), (_centre, _size))
};

}   // namespace platform

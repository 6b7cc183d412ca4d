#pragma once
#include <boost/describe/class.hpp>
#include <glm/glm.hpp>

#include "platform/render/Camera.h"
#include "platform/scene/Component.h"

namespace platform {

// Two ways to count depth meet here, and only here. In the scene z grows away from the viewer, as the rows of the board
// do; in the picture it grows towards him. A figure looks along +z in both.
inline glm::vec3 ToPicture(const glm::vec3& point) noexcept { return {point.x, point.y, -point.z}; }
/// The place for a `DrawnFigure`, from `Transform::ToWorld()`.
glm::mat4 ToPicture(const glm::mat4& place) noexcept;

struct SceneRay {
    glm::vec3 From{0}, Direction{0, 0, 1};
};

/// The eye of the scene: tells where its points are seen and what lies behind a pixel. Pixels count from the upper left
/// corner, y down.
class SceneCamera final : public Component {
public:
    /// What the renderer draws with. Moves the object to the eye, so that its place and angles are the camera's.
    void SetPicture(const Camera& picture);
    const Camera& Picture() const noexcept { return _picture; }

    /// x and y are the pixel, z the distance in front of the camera (below 0: behind it).
    glm::vec3 ToPixel(const glm::vec3& point) const;
    SceneRay Through(glm::vec2 pixel) const;

private:
    Camera _picture;
    BOOST_DESCRIBE_CLASS(SceneCamera, (), (), (), ())
};

}   // namespace platform

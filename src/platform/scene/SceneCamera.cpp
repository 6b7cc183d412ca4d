#include "platform/scene/SceneCamera.h"

#include "platform/scene/SceneObject.h"

namespace platform {

glm::mat4 ToPicture(const glm::mat4& place) noexcept {
    // Mirrored before and after, the figure keeps its sword in the right hand; turned half round, it still looks ahead.
    glm::mat4 result = place;
    for (int column = 0; column < 4; ++column) result[column].z = -result[column].z;
    result[0] = -result[0];
    return result;
}

static glm::vec3 Forward(const glm::mat4& view) { return ToPicture(-glm::vec3(view[0][2], view[1][2], view[2][2])); }

void SceneCamera::SetPicture(const Camera& picture) {
    _picture = picture;
    Owner().Place().SetPosition(ToPicture(picture.Eye));
    Owner().Place().LookAlong(Forward(picture.View));
}

glm::vec3 SceneCamera::ToPixel(const glm::vec3& point) const {
    return {_picture.ToPixel(ToPicture(point)), glm::dot(point - ToPicture(_picture.Eye), Forward(_picture.View))};
}

SceneRay SceneCamera::Through(glm::vec2 pixel) const {
    const Camera::Ray ray = _picture.Through(pixel);
    return {ToPicture(ray.From), ToPicture(ray.Direction)};
}

}   // namespace platform

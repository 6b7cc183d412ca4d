#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "platform/render/Camera.h"

namespace platform {

/// Finds the parts of a picture on which the shadows of moving things may fall, so that only these are searched for
/// shadows pixel by pixel.
class ShadowCells {
public:
    static constexpr int kSide = 32;   // pixels

    void Begin(const Camera& camera, const glm::vec3& towardsLight);
    /// A thing within these bounds of its own, placed by `place`; `loose` is how far it may reach beyond them.
    void Add(const glm::vec3& low, const glm::vec3& high, const glm::mat4& place, float loose);

    /// The lower left corners, in cells, from the lower left corner of the picture.
    const std::vector<glm::vec2>& Found() const { return _found; }

private:
    void Take(const glm::vec3& low, const glm::vec3& high);

    const Camera* _camera = nullptr;
    glm::vec3 _away{0, -1, 0};
    glm::ivec2 _count{0};
    std::vector<char> _taken;
    std::vector<glm::vec2> _found;
};

}   // namespace platform

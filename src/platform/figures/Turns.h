#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

// Matrices in the units of the content files: tiles and degrees.
namespace platform {

inline glm::mat4 Moved(glm::vec3 by) { return glm::translate(glm::mat4(1), by); }
inline glm::mat4 Scaled(glm::vec3 by) { return glm::scale(glm::mat4(1), by); }
inline glm::mat4 TurnedX(float degrees) { return glm::rotate(glm::mat4(1), glm::radians(degrees), glm::vec3(1, 0, 0)); }
inline glm::mat4 TurnedY(float degrees) { return glm::rotate(glm::mat4(1), glm::radians(degrees), glm::vec3(0, 1, 0)); }
inline glm::mat4 TurnedZ(float degrees) { return glm::rotate(glm::mat4(1), glm::radians(degrees), glm::vec3(0, 0, 1)); }

/// The order of every turn in content/: about y, then x, then z. Costs three sines and three cosines and no products of
/// matrices, since each joint of each figure needs two of these in every frame.
glm::mat4 Placed(glm::vec3 at, glm::vec3 turn) noexcept;

}   // namespace platform

#pragma once
#include <span>

#include "platform/figures/Figure.h"

namespace platform {

// Poses can be blended number by number.
inline JointPose operator+(const JointPose& a, const JointPose& b) noexcept {
    return {a.Turn + b.Turn, a.Shift + b.Shift};
}
inline JointPose operator*(const JointPose& a, float by) noexcept { return {a.Turn * by, a.Shift * by}; }

/// What each joint of a figure adds to its rest, in the order of the joints.
using FigurePose = std::array<JointPose, kMostJoints>;

/// The joints' places in the figure's own space. Joints beyond the pose rest; matrices beyond the joints stay as they
/// are.
void PlaceJoints(std::span<const Joint> joints, std::span<const JointPose> pose, JointMatrices& matrices) noexcept;

/// A pose by its name in the figure's text; a figure without it rests.
FigurePose PoseOf(const Figure& figure, std::string_view name);
JointMatrices JointsOf(const Figure& figure, std::string_view pose);

}   // namespace platform

/*
 * Finds joints by name and turns a figure's rest and a named pose into one matrix per joint.
 * JointsOf does it in one go: PoseOf sorts the named changes by joint index, and PlaceJoints
 * chains them from parent to child.
 */
#include "platform/figures/Figure.h"

#include "platform/figures/Posing.h"
#include "platform/figures/Turns.h"

namespace platform {

int Figure::JointIndex(std::string_view name) const noexcept {
    for (std::size_t i = 0; i < Joints.size(); i++)
        if (Joints[i].Name == name) return static_cast<int>(i);
    return -1;
}

// One pass is enough because a parent comes before its children. Joints beyond the end of `pose`
// stay at rest, so an empty pose gives the rest itself.
void PlaceJoints(std::span<const Joint> joints, std::span<const JointPose> pose, JointMatrices& matrices) noexcept {
    for (std::size_t i = 0; i < joints.size(); i++) {
        const Joint& joint = joints[i];
        glm::mat4 own = Placed(joint.Place, joint.Turn);
        // The change is applied inside the joint's rest, so it turns about the joint's own axes.
        if (i < pose.size() && (pose[i].Turn != glm::vec3(0) || pose[i].Shift != glm::vec3(0)))
            own = own * Placed(pose[i].Shift, pose[i].Turn);
        matrices[i] = joint.Parent < 0 ? own : matrices[static_cast<std::size_t>(joint.Parent)] * own;
    }
}

FigurePose PoseOf(const Figure& figure, std::string_view name) {
    FigurePose pose{};
    // An unknown pose gives the rest, and changes to unknown joints are dropped.
    if (const auto found = figure.Poses.find(name); found != figure.Poses.end())
        for (const auto& [joint, change] : found->second)
            if (const int index = figure.JointIndex(joint); index >= 0) pose[static_cast<std::size_t>(index)] = change;
    return pose;
}

JointMatrices JointsOf(const Figure& figure, std::string_view pose) {
    JointMatrices matrices;
    // Entries beyond the figure's own joints are not written by PlaceJoints and stay identity.
    matrices.fill(glm::mat4(1));
    PlaceJoints(figure.Joints, PoseOf(figure, pose), matrices);
    return matrices;
}

}   // namespace platform

/*
 * Stores a figure as a plain run of values and builds it again from them. The block holds no field
 * names, so both functions must go through the same fields in the same order and with the same
 * types; lists carry their count in front.
 */
#include "platform/figures/FigureBlock.h"

#include "platform/assets/Bytes.h"

namespace platform {

std::string WriteFigureBlock(const Figure& figure) {
    ByteWriter out;
    out.Put(std::string_view(figure.Name));
    out.Put(figure.Vertices);
    out.Put(figure.Standing);
    out.Put(static_cast<std::uint32_t>(figure.Joints.size()));
    // The order matters, since `Parent` is an index into this list. A joint's own bounds are not
    // stored, so after reading they say "none".
    for (const Joint& joint : figure.Joints) {
        out.Put(std::string_view(joint.Name));
        out.Put(static_cast<std::int32_t>(joint.Parent));
        out.Put(joint.Place);
        out.Put(joint.Turn);
    }
    out.Put(static_cast<std::uint32_t>(figure.Poses.size()));
    for (const auto& [name, pose] : figure.Poses) {
        out.Put(std::string_view(name));
        out.Put(static_cast<std::uint32_t>(pose.size()));
        for (const auto& [joint, change] : pose) {
            out.Put(std::string_view(joint));
            out.Put(change);
        }
    }
    out.Put(static_cast<std::uint32_t>(figure.Lights.size()));
    for (const auto& [kind, numbers] : figure.Lights) {
        out.Put(std::string_view(kind));
        out.Put(numbers);
    }
    out.Put(figure.Tiles);
    out.Put(figure.Stand);
    out.Put(figure.Low);
    out.Put(figure.High);
    // `Bytes` is a member, which a plain return would copy.
    return std::move(out.Bytes);
}

Figure ReadFigureBlock(std::string_view bytes) {
    ByteReader in(bytes);
    Figure figure;
    figure.Name = in.TakeText();
    figure.Vertices = in.TakeMany<FigureVertex>();
    figure.Standing = in.Take<std::uint32_t>();
    for (auto left = in.Take<std::uint32_t>(); left; left--) {
        Joint& joint = figure.Joints.emplace_back();
        joint.Name = in.TakeText();
        joint.Parent = in.Take<std::int32_t>();
        joint.Place = in.Take<glm::vec3>();
        joint.Turn = in.Take<glm::vec3>();
    }
    for (auto left = in.Take<std::uint32_t>(); left; left--) {
        // Creates the pose even if no joint follows, so empty poses survive.
        auto& pose = figure.Poses[in.TakeText()];
        for (auto joints = in.Take<std::uint32_t>(); joints; joints--) {
            // The name has to be taken in a statement of its own: an assignment evaluates its
            // right side first and would read the change before the name.
            std::string joint = in.TakeText();
            pose[std::move(joint)] = in.Take<JointPose>();
        }
    }
    for (auto left = in.Take<std::uint32_t>(); left; left--) {
        // Taken first for the same reason: the order of a call's arguments is not fixed.
        std::string kind = in.TakeText();
        figure.Lights.emplace_back(std::move(kind), in.TakeMany<float>());
    }
    figure.Tiles = in.Take<float>();
    figure.Stand = in.Take<float>();
    figure.Low = in.Take<glm::vec3>();
    figure.High = in.Take<glm::vec3>();
    return figure;
}

}   // namespace platform

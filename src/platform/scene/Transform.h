#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace platform {

class SceneObject;

/// Where an object is, relative to its parent and in the world. World values are computed when they are read, and again
/// only after something above has changed.
class Transform {
public:
    explicit Transform(SceneObject& owner) noexcept : _owner(owner) {}
    virtual ~Transform() = default;

    glm::vec3 LocalPosition() const;
    void SetLocalPosition(glm::vec3 position);
    const glm::quat& LocalRotation() const noexcept { return _rotation; }
    void SetLocalRotation(const glm::quat& rotation);   // an all-zero rotation reads as none
    const glm::vec3& LocalScale() const noexcept { return _scale; }
    void SetLocalScale(glm::vec3 scale);

    glm::vec3 Position() const;
    void SetPosition(glm::vec3 position);
    glm::quat Rotation() const;
    void SetRotation(const glm::quat& rotation);
    glm::vec3 EulerAngles() const;   // degrees, 0 to 360, turned about y, then x, then z
    void SetEulerAngles(glm::vec3 degrees);
    glm::vec3 LossyScale() const;   // of all parents together

    glm::vec3 Forward() const;   // +z, turned
    /// A zero direction leaves the object as it is.
    void LookAlong(glm::vec3 direction, glm::vec3 up = {0, 1, 0});
    void RotateAround(glm::vec3 point, glm::vec3 axis, float degrees);
    void PlaceInWorld(const glm::vec3& position, const glm::quat& rotation, const glm::vec3& scale);

    const glm::mat4& ToWorld() const;
    glm::vec3 PointToWorld(glm::vec3 local) const;
    glm::vec3 PointToLocal(glm::vec3 world) const;

    /// Marks this object and all below it as moved. Costs the same for one object and for a thousand.
    void Changed() noexcept;
    /// Grows with each change here or above; whoever keeps something computed compares it.
    std::uint64_t Version() const noexcept;

protected:
    virtual glm::vec3 ComputeLocalPosition() const { return _position; }
    virtual void StoreLocalPosition(glm::vec3 position) { _position = position; }
    /// What a movement adds to the place, for as long as it lasts.
    virtual glm::vec3 Shifted() const { return glm::vec3(0); }

    SceneObject& _owner;
    glm::vec3 _position{0};
    glm::quat _rotation{1, 0, 0, 0};
    glm::vec3 _scale{1};
    mutable glm::mat4 _toWorld{1};
    mutable std::uint64_t _computedFor = 0;   // the version of `_toWorld`
    std::uint64_t _version = 1;

private:
    Transform* Above() const noexcept;
};

struct RectArea {
    glm::vec2 Min{0}, Max{0};
    glm::vec2 Size() const noexcept { return Max - Min; }
    glm::vec2 Middle() const noexcept { return (Min + Max) * 0.5f; }
    bool Contains(glm::vec2 point) const noexcept {
        return point.x >= Min.x && point.y >= Min.y && point.x < Max.x && point.y < Max.y;
    }
};

/// A rectangle of the user interface: y is up, the reference width is 1080. Its anchors are shares of the parent's
/// rectangle, its pivot a share of its own. Size and place are computed when they are read, so a component may rely on
/// them in its first callback.
class RectTransform final : public Transform {
public:
    using Transform::Transform;

    glm::vec2 AnchorMin{0.5f}, AnchorMax{0.5f}, Pivot{0.5f};   // call Changed() after writing them
    glm::vec2 SizeDelta{100};                                  // size beyond the anchors' distance
    glm::vec2 AnchoredPosition{0};                             // the pivot, seen from its place between the anchors
    glm::vec2 Shift{0};   // where it is seen and touched beside its place: layouts know nothing of it

    /// In local space, around the pivot. A parent that is no rectangle counts as one without size.
    RectArea Area() const;
    glm::vec2 Size() const { return Area().Size(); }
    /// Changes one side and keeps the anchors.
    void SetWidth(float width);
    void SetHeight(float height);
    void SetSize(glm::vec2 size);
    /// Fills the parent, `inset` away from its sides.
    void Stretch(float inset = 0);

private:
    glm::vec2 AnchorPoint() const;   // the pivot's place between the anchors, in the parent's space
    glm::vec3 ComputeLocalPosition() const override;
    void StoreLocalPosition(glm::vec3 position) override;
    glm::vec3 Shifted() const override { return {Shift, 0}; }
};

}   // namespace platform

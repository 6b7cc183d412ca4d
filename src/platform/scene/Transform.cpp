/*
 * Works out where objects and user interface rectangles stand, relative to their parents and in
 * the world. The setters store local values and draw a new number from a shared counter. ToWorld()
 * takes the highest number from the object up to its root and rebuilds its matrix when that
 * differs from the one it was made for. World setters first bring their value into the parent's
 * space, then use the local setters. A rectangle derives its size and place from its parent's
 * rectangle whenever they are read.
 */
#include "platform/scene/Transform.h"

#include <glm/gtc/matrix_transform.hpp>

#include "platform/scene/SceneObject.h"

namespace platform {
namespace {

// One counter serves all transforms, so a later change has the higher number wherever it happens.
// With a counter per object, a child going from 3 to 4 under a parent at 9 would leave the maximum
// at 9 and its old matrix in use.
std::uint64_t lastVersion = 1;

float Degrees(float radians) {
    const float degrees = glm::degrees(radians);
    if (std::abs(degrees) < 1e-4f) return 0;   // or a hair below 0 would read as 359.9999
    return degrees < 0 ? degrees + 360 : degrees;
}

glm::vec3 Divide(glm::vec3 a, glm::vec3 b) {
    // An axis that the divisor has flattened to 0 keeps its value instead of becoming infinite.
    for (int i = 0; i < 3; ++i) a[i] = b[i] == 0 ? a[i] : a[i] / b[i];
    return a;
}

}   // namespace

Transform* Transform::Above() const noexcept {
    SceneObject* parent = _owner.Parent();
    return parent ? &parent->Place() : nullptr;
}

void Transform::Changed() noexcept { _version = ++lastVersion; }

std::uint64_t Transform::Version() const noexcept {
    std::uint64_t version = _version;
    for (const SceneObject* at = _owner.Parent(); at; at = at->Parent())
        version = std::max(version, at->Place()._version);
    return version;
}

glm::vec3 Transform::LocalPosition() const { return ComputeLocalPosition(); }
void Transform::SetLocalPosition(glm::vec3 position) {
    StoreLocalPosition(position);
    Changed();
}
void Transform::SetLocalRotation(const glm::quat& rotation) {
    const float length = glm::length(rotation);
    _rotation = length > 0 ? rotation / length : glm::quat(1, 0, 0, 0);
    Changed();
}
void Transform::SetLocalScale(glm::vec3 scale) {
    _scale = scale;
    Changed();
}

const glm::mat4& Transform::ToWorld() const {
    const std::uint64_t version = Version();
    // `_computedFor` starts at 0 and versions at 1, so the first read computes. Callers get a
    // reference to the stored matrix, which a later rebuild overwrites.
    if (_computedFor == version) return _toWorld;
    const glm::mat3 turned = glm::mat3_cast(_rotation);
    // The columns are the turned axes times their scale, then the place: a point is scaled first,
    // then turned, then moved.
    const glm::mat4 local(glm::vec4(turned[0] * _scale.x, 0), glm::vec4(turned[1] * _scale.y, 0),
                          glm::vec4(turned[2] * _scale.z, 0), glm::vec4(LocalPosition() + Shifted(), 1));
    const Transform* above = Above();
    _toWorld = above ? above->ToWorld() * local : local;
    _computedFor = version;
    return _toWorld;
}

glm::vec3 Transform::PointToWorld(glm::vec3 local) const { return glm::vec3(ToWorld() * glm::vec4(local, 1)); }
glm::vec3 Transform::PointToLocal(glm::vec3 world) const {
    const glm::mat4& toWorld = ToWorld();
    // Something scaled to nothing has no inside; a popup that grows from 0 must not fill its children with infinities.
    if (glm::determinant(glm::mat3(toWorld)) == 0) return glm::inverse(Rotation()) * (world - Position());
    return glm::vec3(glm::inverse(toWorld) * glm::vec4(world, 1));
}

glm::vec3 Transform::Position() const { return glm::vec3(ToWorld()[3]); }
void Transform::SetPosition(glm::vec3 position) {
    const Transform* above = Above();
    SetLocalPosition(above ? above->PointToLocal(position) : position);
}

glm::quat Transform::Rotation() const {
    const Transform* above = Above();
    return above ? above->Rotation() * _rotation : _rotation;
}
void Transform::SetRotation(const glm::quat& rotation) {
    const Transform* above = Above();
    const bool isNone = glm::length(rotation) == 0;
    // An all-zero rotation has to become none here. Passed on, it would be read as no turn against
    // the parent instead of against the world.
    const glm::quat wanted = isNone ? glm::quat(1, 0, 0, 0) : rotation;
    SetLocalRotation(above ? glm::inverse(above->Rotation()) * wanted : wanted);
}

glm::vec3 Transform::EulerAngles() const {
    const glm::mat3 m = glm::mat3_cast(Rotation());
    // Rounding can push the sine just past 1, where asin has no result.
    const float x = std::asin(std::clamp(-m[2][1], -1.f, 1.f));
    if (std::abs(m[2][1]) > 0.99999f)   // straight up or down: the turns about y and z are one
        return {Degrees(x), Degrees(std::atan2(-m[0][2], m[0][0])), 0};
    return {Degrees(x), Degrees(std::atan2(m[2][0], m[2][2])), Degrees(std::atan2(m[0][1], m[1][1]))};
}
void Transform::SetEulerAngles(glm::vec3 degrees) {
    const glm::vec3 angle = glm::radians(degrees);
    SetRotation(glm::angleAxis(angle.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angle.x, glm::vec3(1, 0, 0)) *
                glm::angleAxis(angle.z, glm::vec3(0, 0, 1)));
}

glm::vec3 Transform::LossyScale() const {
    const Transform* above = Above();
    return above ? above->LossyScale() * _scale : _scale;
}

glm::vec3 Transform::Forward() const { return Rotation() * glm::vec3(0, 0, 1); }

void Transform::LookAlong(glm::vec3 direction, glm::vec3 up) {
    if (glm::length(direction) < 1e-6f) return;
    const glm::vec3 forward = glm::normalize(direction);
    glm::vec3 right = glm::cross(up, forward);
    // With `up` along the view, -z or +z stands in for it: looking straight up, (0, 0, -1) x (0,
    // 1, 0) gives (1, 0, 0), and straight down gives the same. If the view lies along z as well, x
    // is taken.
    if (glm::length(right) < 1e-4f)
        right = glm::cross(glm::vec3(0, 0, forward.y > 0 ? -1 : 1), forward);   // along `up`
    if (glm::length(right) < 1e-4f) right = glm::vec3(1, 0, 0);
    right = glm::normalize(right);
    SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

void Transform::RotateAround(glm::vec3 point, glm::vec3 axis, float degrees) {
    const glm::quat turn = glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
    const glm::vec3 position = point + turn * (Position() - point);
    // The turn stands on the left because its axis is one of the world, not of the object.
    const glm::quat rotation = turn * Rotation();
    SetPosition(position);
    SetRotation(rotation);
}

void Transform::PlaceInWorld(const glm::vec3& position, const glm::quat& rotation, const glm::vec3& scale) {
    const Transform* above = Above();
    // World scale is divided axis by axis: 3 wanted under a parent of 2 is stored as 1.5.
    SetLocalScale(above ? Divide(scale, above->LossyScale()) : scale);
    SetRotation(rotation);
    SetPosition(position);
}

namespace {
RectArea AreaAbove(const SceneObject& owner) {
    const SceneObject* parent = owner.Parent();
    return parent && parent->Rect() ? parent->Rect()->Area() : RectArea{};
}
}   // namespace

RectArea RectTransform::Area() const {
    // Under a parent 1080 wide, anchors 0 and 1 with a SizeDelta of -40 give a width of 1040; a
    // pivot of .5 lays it from -520 to 520.
    const glm::vec2 size = AreaAbove(_owner).Size() * (AnchorMax - AnchorMin) + SizeDelta;
    return {-Pivot * size, (glm::vec2(1) - Pivot) * size};
}

void RectTransform::SetSize(glm::vec2 size) {
    SizeDelta = size - AreaAbove(_owner).Size() * (AnchorMax - AnchorMin);
    Changed();
}
void RectTransform::SetWidth(float width) { SetSize({width, Size().y}); }
void RectTransform::SetHeight(float height) { SetSize({Size().x, height}); }

void RectTransform::Stretch(float inset) {
    AnchorMin = glm::vec2(0);
    AnchorMax = glm::vec2(1);
    // An inset of 20 takes 40 off the size. With a pivot of 0 the place becomes -.5 * -40 = 20,
    // one inset in from the lower left corner.
    SizeDelta = glm::vec2(-2 * inset);
    // The pivot's place between the anchors moves with the size, so that the rectangle stays in the middle.
    AnchoredPosition = (Pivot - glm::vec2(0.5f)) * SizeDelta;
    Changed();
}

glm::vec2 RectTransform::AnchorPoint() const {
    const RectArea above = AreaAbove(_owner);
    return above.Min + above.Size() * glm::mix(AnchorMin, AnchorMax, Pivot);
}
glm::vec3 RectTransform::ComputeLocalPosition() const { return {AnchorPoint() + AnchoredPosition, _position.z}; }
// The reverse of ComputeLocalPosition(): x and y are kept as a distance from the anchors, so the
// rectangle follows when its parent changes size. Of `_position` a rectangle uses z alone.
void RectTransform::StoreLocalPosition(glm::vec3 position) {
    AnchoredPosition = glm::vec2(position) - AnchorPoint();
    _position.z = position.z;
}

}   // namespace platform

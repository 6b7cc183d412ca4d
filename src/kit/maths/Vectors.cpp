/*
 * Does the part of the vector and rotation arithmetic that needs roots, angles or tolerances,
 * along with hashing, text and storage. Directions pass through the normalizing methods, which
 * replace what is too short by a fixed value instead of dividing by zero. Angles come from the dot
 * product of such directions, held within the range of a cosine. `LookRotation` builds on
 * `OrthoNormalize`, and `RotateTowards` and `SLerp` both end in `SLerpUnclamped`.
 */
#include "kit/maths/Vectors.h"

#include <fmt/format.h>

#include <bit>
#include <cmath>
#include <numbers>

#include "base/serialization/BinaryReader.h"
#include "base/serialization/BinaryWriter.h"
#include "kit/maths/Mathf.h"

namespace base {
namespace {

constexpr float kShortest = 1e-5f;                      // of what still has a direction
// Squared, so that `==` can compare without taking a root.
constexpr float kNearSquared = kShortest * kShortest;   // between equal vectors

float LengthOf(float squared) { return std::sqrt(squared); }

/// The angle whose cosine this is, taken in double precision.
float ArcCosine(float cosine) { return static_cast<float>(std::acos(double{cosine})); }
float Sine(float angle) { return static_cast<float>(std::sin(double{angle})); }
// Rounding can lift the dot product of two unit vectors slightly above 1, where the arc cosine is
// not a number. A cosine that is itself not a number ends as -1, because `Max` then gives its
// second argument.
float HeldCosine(float cosine) { return cosine >= 1 ? 1 : Mathf::Max(cosine, -1.0f); }

template <class... Numbers>
std::string Listed(std::string_view format, Numbers... numbers) {
    std::string text;
    for (const auto number : {numbers...})
        text += (text.empty() ? "(" : ", ") + fmt::format(fmt::runtime("{:" + std::string(format) + "}"), number);
    return text + ")";
}

bool AreSame(float a, float b) { return a == b || (std::isnan(a) && std::isnan(b)); }

std::int32_t HashOf(std::int32_t value) { return value; }
std::int32_t HashOf(float value) {
    // Values that `AreSame` calls equal must hash alike. Not-a-numbers come in many bit patterns,
    // and 0 and -0 differ in the sign bit, so each group gets one fixed result.
    if (std::isnan(value)) return 0x7F800000;
    return value == 0 ? 0 : std::bit_cast<std::int32_t>(value);
}
template <class T>
std::int32_t Combined(T x, T y, T z = 0, T w = 0) {
    // The shift is done without a sign, so high bits simply drop off. Shifting each part
    // differently makes the order count: (1, 2) gives 1 ^ 8 = 9, but (2, 1) gives 2 ^ 4 = 6.
    const auto left = static_cast<std::int32_t>(static_cast<std::uint32_t>(HashOf(y)) << 2);
    return HashOf(x) ^ left ^ (HashOf(z) >> 2) ^ (HashOf(w) >> 1);
}

}   // namespace

std::int32_t Vector2i::GetHashCode() const { return Combined(X, Y); }
std::string Vector2i::ToString() const { return Listed("", X, Y); }
// The order must stay the same as in `ReadFrom`, or stored data comes back with its numbers
// swapped.
void Vector2i::WriteTo(BinaryWriter& writer) const { writer.WriteAll(X, Y); }
void Vector2i::ReadFrom(BinaryReader& reader) { reader.ReadAll(X, Y); }

float Vector2f::Magnitude() const { return LengthOf(SqrMagnitude()); }
Vector2f Vector2f::normalized() const {
    const float length = Magnitude();
    return length > kShortest ? *this / length : Zero;
}
float Vector2f::Angle(Vector2f from, Vector2f to) {
    // A vector too short for a direction becomes zero here, which makes the cosine 0 and the angle
    // 90 degrees.
    const double cosine = HeldCosine(Dot(from.normalized(), to.normalized()));
    return static_cast<float>(std::acos(cosine) * 180 / std::numbers::pi);
}
Vector2f Vector2f::ClampMagnitude(Vector2f vector, float maxLength) {
    // Comparing squares spares the root for vectors that are short enough. With a limit of 2, (3,
    // 4) has 25 > 4 and becomes (1.2, 1.6).
    return vector.SqrMagnitude() > maxLength * maxLength ? vector.normalized() * maxLength : vector;
}
Vector2f Vector2f::Lerp(Vector2f from, Vector2f to, float k) { return from + (to - from) * Mathf::Clamp01(k); }
// Not transitive: a may equal b and b equal c while a and c differ. Equal vectors may also have
// different hash codes, so hashed keys need `Equals`. A vector with an infinite part does not even
// equal itself, as the difference is not a number.
bool operator==(Vector2f a, Vector2f b) { return (a - b).SqrMagnitude() < kNearSquared; }
bool Vector2f::Equals(Vector2f other) const { return AreSame(X, other.X) && AreSame(Y, other.Y); }
std::int32_t Vector2f::GetHashCode() const { return Combined(X, Y); }
std::string Vector2f::ToString(std::string_view format) const { return Listed(format, X, Y); }
void Vector2f::WriteTo(BinaryWriter& writer) const { writer.WriteAll(X, Y); }
void Vector2f::ReadFrom(BinaryReader& reader) { reader.ReadAll(X, Y); }

std::int32_t Vector3i::GetHashCode() const { return Combined(X, Y, Z); }
std::string Vector3i::ToString() const { return Listed("", X, Y, Z); }
void Vector3i::WriteTo(BinaryWriter& writer) const { writer.WriteAll(X, Y, Z); }
void Vector3i::ReadFrom(BinaryReader& reader) { reader.ReadAll(X, Y, Z); }

float Vector3f::magnitude() const { return LengthOf(sqrMagnitude()); }
Vector3f Vector3f::normalized() const { return Normalize(*this, 1); }
Vector3f Vector3f::Normalize(const Vector3f& value, float len) {
    const float length = value.magnitude();
    // One division does both steps: (0, 3, 4) with `len` 10 is divided by 5 / 10 and gives (0, 6,
    // 8).
    return length > kShortest ? value / (length / len) : zero;
}
float Vector3f::Angle(const Vector3f& from, const Vector3f& to) {
    return ArcCosine(HeldCosine(Dot(from.normalized(), to.normalized()))) * Mathf::Rad2Deg;
}
Vector3f Vector3f::Lerp(const Vector3f& from, const Vector3f& to, float t) {
    return from + (to - from) * Mathf::Clamp01(t);
}
void Vector3f::OrthoNormalize(Vector3f& normal, Vector3f& tangent) {
    normal.Normalize();
    // The normal must have the length 1 by now, or the part taken away would have the wrong size.
    // With the normal (0, 0, 1), the tangent (0, 3, 4) loses (0, 0, 4) and ends as (0, 1, 0). A
    // tangent along the normal ends as zero.
    tangent = tangent - normal * Dot(normal, tangent);
    tangent.Normalize();
}
bool operator==(const Vector3f& a, const Vector3f& b) { return (a - b).sqrMagnitude() < kNearSquared; }
bool Vector3f::Equals(const Vector3f& other) const {
    return AreSame(X, other.X) && AreSame(Y, other.Y) && AreSame(Z, other.Z);
}
std::int32_t Vector3f::GetHashCode() const { return Combined(X, Y, Z); }
std::string Vector3f::ToString(std::string_view format) const { return Listed(format, X, Y, Z); }
void Vector3f::WriteTo(BinaryWriter& writer) const { writer.WriteAll(X, Y, Z); }
void Vector3f::ReadFrom(BinaryReader& reader) { reader.ReadAll(X, Y, Z); }

float Quaternion::Length() const { return LengthOf(LengthSqr()); }
Quaternion Quaternion::Normalize(const Quaternion& q) {
    if (q.LengthSqr() == 0) return identity;
    const float by = 1 / q.Length();
    return {q.X * by, q.Y * by, q.Z * by, q.W * by, true};
}
float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
    // The dot product is the cosine of half the angle, hence the doubling. Its sign is dropped
    // because a quaternion and its negation are the same rotation, so the result lies between 0
    // and 180.
    return ArcCosine(std::min(std::abs(Dot(a, b)), 1.0f)) * 2 * Mathf::Rad2Deg;
}
Quaternion Quaternion::AngleAxis(float angle, const Vector3f& axis) {
    // A quaternion holds half the angle: 90 degrees about (0, 1, 0) give about (0, 0.707, 0,
    // 0.707).
    const double half = angle * std::numbers::pi / 180 * 0.5;
    const Vector3f part = axis * static_cast<float>(std::sin(half));
    return {part.X, part.Y, part.Z, static_cast<float>(std::cos(half)), true};
}

Quaternion Quaternion::LookRotation(const Vector3f& forwardGiven, const Vector3f& upGiven) {
    Vector3f forward = forwardGiven, up = upGiven;
    // Works on copies, as both arguments are changed in place. Forward keeps its direction, and up
    // gives way until it is at a right angle.
    Vector3f::OrthoNormalize(forward, up);
    const Vector3f right = Vector3f::Cross(up, forward);
    const float trace = 1 + right.X + up.Y + forward.Z;
    if (trace < Mathf::Epsilon) {
        // A half turn has no scalar part to divide by. Each direction plus its turned one then lies along the axis;
        // the longest such sum tells it best.
        Vector3f axis = right + Vector3f::right;
        // Looking straight back, right is (-1, 0, 0) and forward (0, 0, -1), so their sums vanish;
        // up gives (0, 2, 0), and the half turn goes about the vertical axis.
        for (const Vector3f& sum : {up + Vector3f::up, forward + Vector3f::forward})
            if (sum.sqrMagnitude() > axis.sqrMagnitude()) axis = sum;
        axis.Normalize();
        return {axis.X, axis.Y, axis.Z, 0, true};
    }
    // The trace with its 1 is four times the square of W, and each difference below is 4 * W times
    // one part of the axis. Looking along (1, 0, 0), the trace is 2, W about 0.707 and Y = 2 * r,
    // also 0.707.
    const float w = 0.5f * static_cast<float>(std::sqrt(double{trace})), r = 1 / (4 * w);
    return {(up.Z - forward.Y) * r, (forward.X - right.Z) * r, (right.Y - up.X) * r, w, true};
}

Quaternion Quaternion::RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegreesDelta) {
    const float angle = Angle(from, to);
    // Also keeps the division below from dividing by zero.
    if (Mathf::IsNear(angle, 0)) return to;
    // The limit of 1 prevents turning past the goal. With 90 degrees to go and 30 allowed, the
    // share is a third.
    return SLerpUnclamped(from, to, std::min(1.0f, maxDegreesDelta / angle));
}
Quaternion Quaternion::SLerp(const Quaternion& a, const Quaternion& b, float t) {
    return SLerpUnclamped(a, b, Mathf::Clamp01(t));
}
Quaternion Quaternion::SLerpUnclamped(const Quaternion& a, const Quaternion& b, float t) {
    constexpr float kNearlyStraight = 0.99f;   // beyond this cosine, a line is as good as the arc
    float cosine = Dot(a, b);
    // Both are the same rotation then, so `a` answers for every `t`.
    if (cosine >= 1 || cosine <= -1) return a;
    const float side = cosine < 0 ? -1.0f : 1.0f;   // the shorter way round
    cosine *= side;
    float ofA = 1 - t, ofB = t;
    // Near a cosine of 1 the sine comes close to 0 and its inverse grows without bound, so the
    // plain shares 1 - t and t stay in use there.
    if (cosine < kNearlyStraight) {
        const float angle = ArcCosine(cosine), inverse = 1 / Sine(angle);
        ofA = inverse * Sine((1 - t) * angle);
        ofB = inverse * Sine(angle * t);
    }
    ofB *= side;
    // The straight line cuts inside the arc and yields less than length 1, which this restores.
    return Normalize(
        {a.X * ofA + b.X * ofB, a.Y * ofA + b.Y * ofB, a.Z * ofA + b.Z * ofB, a.W * ofA + b.W * ofB, true});
}

Quaternion operator*(const Quaternion& l, const Quaternion& r) {
    // The order matters: the product turns by `r` first and then by `l`.
    return {l.X * r.W + l.W * r.X + l.Y * r.Z - l.Z * r.Y, l.Y * r.W + l.W * r.Y + l.Z * r.X - l.X * r.Z,
            l.Z * r.W + l.W * r.Z + l.X * r.Y - l.Y * r.X, l.W * r.W - l.X * r.X - l.Y * r.Y - l.Z * r.Z, true};
}
Vector3f operator*(const Quaternion& q, const Vector3f& point) {
    // These are the entries of the rotation matrix, which hold only for a quaternion of length 1.
    // A quarter turn about (0, 1, 0) has wy = 1 and yy = 1, and so takes (0, 0, 1) to (1, 0, 0).
    const Vector3f twice = q.XYZ() * 2;
    const float xx = twice.X * q.X, xy = twice.X * q.Y, xz = twice.X * q.Z, yy = twice.Y * q.Y, yz = twice.Y * q.Z;
    const float zz = twice.Z * q.Z, wx = twice.X * q.W, wy = twice.Y * q.W, wz = twice.Z * q.W;
    return {Vector3f::Dot({1 - (yy + zz), xy - wz, xz + wy}, point),
            Vector3f::Dot({xy + wz, 1 - (xx + zz), yz - wx}, point),
            Vector3f::Dot({xz - wy, yz + wx, 1 - (xx + yy)}, point)};
}
bool Quaternion::Equals(const Quaternion& other) const { return XYZ().Equals(other.XYZ()) && AreSame(W, other.W); }
std::int32_t Quaternion::GetHashCode() const { return Combined(X, Y, Z, W); }
void Quaternion::WriteTo(BinaryWriter& writer) const { writer.WriteAll(X, Y, Z, W); }
// The numbers are taken as stored, without normalizing them.
void Quaternion::ReadFrom(BinaryReader& reader) { reader.ReadAll(X, Y, Z, W); }

}   // namespace base

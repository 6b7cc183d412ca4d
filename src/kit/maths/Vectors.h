#pragma once
// Small vectors and a rotation for stored data. They have a fixed form in bytes and no alignment of their own; scenes
// and the rules compute with their own types.
//
// `==` of floats is near equality, which hides rounding; `Equals` compares exactly, and any not-a-number equals any
// other. `GetHashCode` goes with `Equals`.
#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>
#include <string_view>

#include "kit/serialization/StoredMember.h"

namespace base {

class BinaryReader;
class BinaryWriter;

struct Vector2i {
    std::int32_t X = 0, Y = 0;

    static const Vector2i Zero, One, OneX, OneY;

    void Set(std::int32_t x, std::int32_t y) { X = x, Y = y; }
    void Scale(Vector2i scale) { *this = Scale(*this, scale); }
    // Whole numbers wrap around, as the squared length does.
    static constexpr Vector2i Scale(Vector2i a, Vector2i b) { return Wrapped(Bits(a.X) * b.X, Bits(a.Y) * b.Y); }
    constexpr std::int32_t SqrMagnitude() const { return static_cast<std::int32_t>(Bits(X) * X + Bits(Y) * Y); }
    struct Vector2f ToVector2f() const;

    friend constexpr Vector2i operator+(Vector2i a, Vector2i b) { return Wrapped(Bits(a.X) + b.X, Bits(a.Y) + b.Y); }
    friend constexpr Vector2i operator-(Vector2i a, Vector2i b) { return Wrapped(Bits(a.X) - b.X, Bits(a.Y) - b.Y); }
    friend constexpr Vector2i operator-(Vector2i a) { return Vector2i() - a; }
    friend constexpr Vector2i operator*(Vector2i a, std::int32_t by) { return Scale(a, {by, by}); }
    friend constexpr Vector2i operator*(std::int32_t by, Vector2i a) { return a * by; }
    /// Toward zero; `by` must not be 0.
    friend constexpr Vector2i operator/(Vector2i a, std::int32_t by) {
        return by == -1 ? -a : Vector2i{a.X / by, a.Y / by};
    }
    friend constexpr bool operator==(Vector2i, Vector2i) = default;
    bool Equals(Vector2i other) const { return *this == other; }
    std::int32_t GetHashCode() const;
    std::string ToString() const;

    void WriteTo(BinaryWriter& writer) const;
    void ReadFrom(BinaryReader& reader);

    BOOST_DESCRIBE_CLASS(Vector2i, (), (X, Y), (), ())
    using StoredMembers = StoredMember<&Vector2i::X, &Vector2i::Y>;

private:
    using Bits = std::uint32_t;
    static constexpr Vector2i Wrapped(Bits x, Bits y) {
        return {static_cast<std::int32_t>(x), static_cast<std::int32_t>(y)};
    }
};
inline constexpr Vector2i Vector2i::Zero{}, Vector2i::One{1, 1}, Vector2i::OneX{1, 0}, Vector2i::OneY{0, 1};

struct Vector2f {
    float X = 0, Y = 0;

    constexpr Vector2f() = default;
    constexpr Vector2f(float x, float y) : X(x), Y(y) {}
    constexpr Vector2f(Vector2i other) : X(static_cast<float>(other.X)), Y(static_cast<float>(other.Y)) {}
    static const Vector2f Zero, One, OneX, OneY;

    float Magnitude() const;
    constexpr float SqrMagnitude() const { return Dot(*this, *this); }
    /// Of length 1; a vector no longer than 1e-5 gives (0, 0).
    Vector2f normalized() const;
    void Normalize() { *this = normalized(); }
    void Set(float x, float y) { X = x, Y = y; }
    void Scale(Vector2f scale) { *this = Scale(*this, scale); }
    static constexpr Vector2f Scale(Vector2f a, Vector2f b) { return {a.X * b.X, a.Y * b.Y}; }
    static constexpr float Dot(Vector2f lhs, Vector2f rhs) { return lhs.X * rhs.X + lhs.Y * rhs.Y; }
    static float Distance(Vector2f a, Vector2f b) { return (a - b).Magnitude(); }
    /// In degrees, from 0 to 180.
    static float Angle(Vector2f from, Vector2f to);
    static Vector2f ClampMagnitude(Vector2f vector, float maxLength);
    /// `k` is held between 0 and 1.
    static Vector2f Lerp(Vector2f from, Vector2f to, float k);

    friend constexpr Vector2f operator+(Vector2f a, Vector2f b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Vector2f operator-(Vector2f a, Vector2f b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Vector2f operator-(Vector2f a) { return {-a.X, -a.Y}; }
    friend constexpr Vector2f operator*(Vector2f a, float by) { return {a.X * by, a.Y * by}; }
    friend constexpr Vector2f operator*(float by, Vector2f a) { return a * by; }
    friend constexpr Vector2f operator/(Vector2f a, float by) { return {a.X / by, a.Y / by}; }
    friend bool operator==(Vector2f a, Vector2f b);
    bool Equals(Vector2f other) const;
    std::int32_t GetHashCode() const;
    /// "(1.2, 2.0)"; the format is that of one number, ".1f".
    std::string ToString(std::string_view format = ".1f") const;

    void WriteTo(BinaryWriter& writer) const;
    void ReadFrom(BinaryReader& reader);

    BOOST_DESCRIBE_CLASS(Vector2f, (), (X, Y), (), ())
    using StoredMembers = StoredMember<&Vector2f::X, &Vector2f::Y>;
};
inline constexpr Vector2f Vector2f::Zero{}, Vector2f::One{1, 1}, Vector2f::OneX{1, 0}, Vector2f::OneY{0, 1};
inline Vector2f Vector2i::ToVector2f() const { return *this; }

/// Holds three whole numbers, and does not compute.
struct Vector3i {
    std::int32_t X = 0, Y = 0, Z = 0;

    void Set(std::int32_t x, std::int32_t y, std::int32_t z) { X = x, Y = y, Z = z; }
    void Set(const Vector3i& vector) { *this = vector; }
    bool Equals(const Vector3i& other) const { return X == other.X && Y == other.Y && Z == other.Z; }
    std::int32_t GetHashCode() const;
    std::string ToString() const;

    void WriteTo(BinaryWriter& writer) const;
    void ReadFrom(BinaryReader& reader);

    BOOST_DESCRIBE_CLASS(Vector3i, (), (X, Y, Z), (), ())
    using StoredMembers = StoredMember<&Vector3i::X, &Vector3i::Y, &Vector3i::Z>;
};

struct Vector3f {
    float X = 0, Y = 0, Z = 0;

    static const Vector3f zero, one, forward, back, up, down, left, right;

    float magnitude() const;
    constexpr float sqrMagnitude() const { return Dot(*this, *this); }
    static float Magnitude(const Vector3f& a) { return a.magnitude(); }
    static constexpr float SqrMagnitude(const Vector3f& a) { return a.sqrMagnitude(); }
    /// Of length 1; a vector no longer than 1e-5 gives (0, 0, 0).
    Vector3f normalized() const;
    void Normalize() { *this = normalized(); }
    static Vector3f Normalize(const Vector3f& value) { return value.normalized(); }
    static Vector3f Normalize(const Vector3f& value, float len);
    void Set(float x, float y, float z) { X = x, Y = y, Z = z; }
    void Set(const Vector3f& vector) { *this = vector; }
    static constexpr float Dot(const Vector3f& lhs, const Vector3f& rhs) {
        return lhs.X * rhs.X + lhs.Y * rhs.Y + lhs.Z * rhs.Z;
    }
    static constexpr Vector3f Cross(const Vector3f& lhs, const Vector3f& rhs) {
        return {lhs.Y * rhs.Z - lhs.Z * rhs.Y, lhs.Z * rhs.X - lhs.X * rhs.Z, lhs.X * rhs.Y - lhs.Y * rhs.X};
    }
    static float Distance(const Vector3f& a, const Vector3f& b) { return (a - b).magnitude(); }
    /// In degrees, from 0 to 180.
    static float Angle(const Vector3f& from, const Vector3f& to);
    /// `t` is held between 0 and 1.
    static Vector3f Lerp(const Vector3f& from, const Vector3f& to, float t);
    /// Gives both the length 1, and turns the tangent until it stands upright on the normal.
    static void OrthoNormalize(Vector3f& normal, Vector3f& tangent);

    friend constexpr Vector3f operator+(const Vector3f& a, const Vector3f& b) {
        return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
    }
    friend constexpr Vector3f operator-(const Vector3f& a, const Vector3f& b) {
        return {a.X - b.X, a.Y - b.Y, a.Z - b.Z};
    }
    friend constexpr Vector3f operator-(const Vector3f& a) { return {-a.X, -a.Y, -a.Z}; }
    friend constexpr Vector3f operator*(const Vector3f& a, float by) { return {a.X * by, a.Y * by, a.Z * by}; }
    friend constexpr Vector3f operator*(float by, const Vector3f& a) { return a * by; }
    friend constexpr Vector3f operator/(const Vector3f& a, float by) { return {a.X / by, a.Y / by, a.Z / by}; }
    friend bool operator==(const Vector3f& a, const Vector3f& b);
    bool Equals(const Vector3f& other) const;
    std::int32_t GetHashCode() const;
    /// "(1.2, 2.0, 0.0)"; the format is that of one number, ".1f".
    std::string ToString(std::string_view format = ".1f") const;

    void WriteTo(BinaryWriter& writer) const;
    void ReadFrom(BinaryReader& reader);

    BOOST_DESCRIBE_CLASS(Vector3f, (), (X, Y, Z), (), ())
    using StoredMembers = StoredMember<&Vector3f::X, &Vector3f::Y, &Vector3f::Z>;
};
inline constexpr Vector3f Vector3f::zero{}, Vector3f::one{1, 1, 1}, Vector3f::forward{0, 0, 1},
    Vector3f::back{0, 0, -1}, Vector3f::up{0, 1, 0}, Vector3f::down{0, -1, 0}, Vector3f::left{-1, 0, 0},
    Vector3f::right{1, 0, 0};

/// A rotation: (X, Y, Z) is the vector part, W the scalar. Angles are in degrees.
struct Quaternion {
    float X = 0, Y = 0, Z = 0, W = 0;

    constexpr Quaternion() = default;
    /// The flag has no meaning but to remind the caller that W comes last.
    constexpr Quaternion(float x, float y, float z, float w, [[maybe_unused]] bool pleaseSetWAsLast)
        : X(x), Y(y), Z(z), W(w) {}
    static const Quaternion identity;

    void Set(float x, float y, float z, float w, bool pleaseSetWasLast) { *this = {x, y, z, w, pleaseSetWasLast}; }
    void Set(const Quaternion& q) { *this = q; }
    constexpr Vector3f XYZ() const { return {X, Y, Z}; }
    void SetXYZ(const Vector3f& xyz) { X = xyz.X, Y = xyz.Y, Z = xyz.Z; }

    float Length() const;
    constexpr float LengthSqr() const { return Dot(*this, *this); }
    /// A quaternion of zeros becomes the identity.
    void Normalize() { *this = Normalize(*this); }
    static Quaternion Normalize(const Quaternion& q);
    static constexpr float Dot(const Quaternion& a, const Quaternion& b) {
        return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
    }
    static float Angle(const Quaternion& a, const Quaternion& b);
    /// The axis is taken as it is: it should have the length 1.
    static Quaternion AngleAxis(float angle, const Vector3f& axis);
    /// Of a rotation of length 1.
    static constexpr Quaternion Inverse(const Quaternion& q) { return {-q.X, -q.Y, -q.Z, q.W, true}; }
    static Quaternion LookRotation(const Vector3f& forward, const Vector3f& up = Vector3f::up);
    /// At most by that angle; a negative one turns away.
    static Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegreesDelta);
    static Quaternion SLerp(const Quaternion& a, const Quaternion& b, float t);
    static Quaternion SLerpUnclamped(const Quaternion& a, const Quaternion& b, float t);

    friend Quaternion operator*(const Quaternion& l, const Quaternion& r);
    /// The point, rotated.
    friend Vector3f operator*(const Quaternion& rotation, const Vector3f& point);
    /// Nearly the same numbers; the negated ones are the same rotation, but not equal.
    friend constexpr bool operator==(const Quaternion& a, const Quaternion& b) { return Dot(a, b) > 0.999999f; }
    bool Equals(const Quaternion& other) const;
    std::int32_t GetHashCode() const;

    void WriteTo(BinaryWriter& writer) const;
    void ReadFrom(BinaryReader& reader);

    BOOST_DESCRIBE_CLASS(Quaternion, (), (X, Y, Z, W), (), ())
    using StoredMembers = StoredMember<&Quaternion::X, &Quaternion::Y, &Quaternion::Z, &Quaternion::W>;
};
inline constexpr Quaternion Quaternion::identity{0, 0, 0, 1, true};

}   // namespace base

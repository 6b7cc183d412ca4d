/*
 * Checks the arithmetic of vectors and quaternions and the bytes they are written as. Vectors come
 * first: lengths, angles, overflow and the two kinds of equality. The rotations are judged by
 * where they take the unit vectors, which keeps the tests free of component values. The last test
 * writes three values in a row and reads them back in the same order.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "base/serialization/BinaryReader.h"
#include "kit/maths/Vectors.h"

namespace base {
namespace {

// Rotations gather rounding errors, so positions are compared by distance; the text of a shows
// what came out.
void ExpectNear(const Vector3f& a, const Vector3f& b) { EXPECT_LT(Vector3f::Distance(a, b), 1e-4f) << a.ToString(); }

TEST(Vectors, keep_their_length_and_direction) {
    EXPECT_EQ(Vector2f(3, 4).normalized(), Vector2f(0.6f, 0.8f));
    // A vector this short has no usable direction and gives zero instead of a division by almost
    // nothing.
    EXPECT_EQ(Vector2f(0.000001f, 0).normalized(), Vector2f::Zero);
    // The length is 5, so both parts are scaled by 2 / 5; a limit of 10 leaves the vector alone.
    EXPECT_EQ(Vector2f::ClampMagnitude({3, 4}, 2), Vector2f(1.2f, 1.6f));
    EXPECT_EQ(Vector2f::ClampMagnitude({3, 4}, 10), Vector2f(3, 4));
    // The factor is held to the range 0 to 1, so 2 stops at the end point.
    EXPECT_EQ(Vector2f::Lerp({1, 1}, {3, 5}, 2), Vector2f(3, 5));
    EXPECT_EQ(Vector3f::Normalize({0, 3, 4}, 10), (Vector3f{0, 6, 8}));
    EXPECT_FLOAT_EQ(Vector2f::Angle({1, 0}, {-1, 0}), 180);
    // A zero vector has no direction; the answer is a right angle and not NaN.
    EXPECT_FLOAT_EQ(Vector3f::Angle({1, 0, 0}, {}), 90);
    EXPECT_EQ(Vector2i(7, -7) / 2, Vector2i(3, -3));
    // The true quotient does not fit, and plain int division would be undefined here; the result
    // wraps to INT32_MIN.
    EXPECT_EQ(Vector2i(INT32_MIN, 1) / -1, Vector2i(INT32_MIN, -1));
    EXPECT_EQ(Vector2i(INT32_MAX, 0) + Vector2i::OneX, Vector2i(INT32_MIN, 0));
}

TEST(Vectors, are_equal_when_near_and_the_same_when_exact) {
    // The operator allows a small difference, while Equals wants the same numbers.
    EXPECT_EQ(Vector2f(1, 2), Vector2f(1.000001f, 2));
    EXPECT_FALSE(Vector2f(1, 2).Equals({1.000001f, 2}));
    // Equals takes NaN as equal to NaN and 0 as equal to -0, so the hashes must agree for such
    // pairs too.
    EXPECT_TRUE(Vector2f(NAN, 0.0f).Equals({-NAN, -0.0f}));
    EXPECT_EQ(Vector2f(NAN, 0.0f).GetHashCode(), Vector2f(-NAN, -0.0f).GetHashCode());
    // The parts are mixed as X ^ Y << 2 ^ Z >> 2: 2 << 2 is 8, and -5 >> 2 rounds down to -2.
    EXPECT_EQ((Vector3i{1, 2, -5}.GetHashCode()), 1 ^ 8 ^ -2);
    EXPECT_EQ(Vector2f(1.24f, 2).ToString(), "(1.2, 2.0)");
    EXPECT_EQ((Vector3i{1, -2, 3}.ToString()), "(1, -2, 3)");
}

TEST(Quaternions, turn) {
    const Quaternion quarter = Quaternion::AngleAxis(90, Vector3f::up), none = Quaternion::identity;
    ExpectNear(quarter * Vector3f::right, Vector3f::back);
    ExpectNear(quarter * quarter * Vector3f::right, Vector3f::left);
    EXPECT_EQ(none * quarter, quarter);
    Quaternion copy = quarter;
    // Replaces three parts and keeps W, without bringing the length back to 1.
    copy.SetXYZ(none.XYZ());
    EXPECT_TRUE(copy.Equals({0, 0, 0, quarter.W, true}));
    EXPECT_EQ(Quaternion::Inverse(quarter) * quarter, none);
    // All signs turned give the same rotation, so the angle is about 0, yet the operator calls the
    // two different.
    const Quaternion negated{-quarter.X, -quarter.Y, -quarter.Z, -quarter.W, true};
    EXPECT_LT(Quaternion::Angle(quarter, negated), 0.1f);
    EXPECT_FALSE(quarter == negated);

    for (const float t : {0.25f, 0.5f, 1.0f}) {
        EXPECT_NEAR(Quaternion::Angle(none, Quaternion::SLerp(none, quarter, t)), 90 * t, 0.05f);
        // From the negated form the short way must be taken as well: t = 0.25 gives 22.5 degrees,
        // not a part of the long way round.
        EXPECT_NEAR(Quaternion::Angle(none, Quaternion::SLerp(none, negated, t)), 90 * t, 0.05f);
    }
    EXPECT_NEAR(Quaternion::Angle(none, Quaternion::RotateTowards(none, quarter, 30)), 30, 0.05f);
    // A step larger than the angle left stops at the target, and an angle of zero must not lead to
    // a division by zero.
    EXPECT_EQ(Quaternion::RotateTowards(none, quarter, 1000), quarter);
    EXPECT_EQ(Quaternion::RotateTowards(quarter, quarter, 5), quarter);
}

TEST(Quaternions, look_in_any_direction) {
    // A half turn among them, where the plain formula divides by zero.
    for (const Vector3f& forward : {Vector3f::forward, Vector3f::back, Vector3f::left, Vector3f{1, 2, -3}}) {
        const Quaternion rotation = Quaternion::LookRotation(forward);
        ExpectNear(rotation * Vector3f::forward, forward.normalized());
        // Whatever the direction, the head stays up unless another up is given, as in the last
        // check.
        EXPECT_GT((rotation * Vector3f::up).Y, 0);
    }
    ExpectNear(Quaternion::LookRotation(Vector3f::forward, Vector3f::down) * Vector3f::up, Vector3f::down);
}

TEST(Vectors, have_a_fixed_form_in_bytes) {
    BinaryWriter writer;
    writer.WriteAll(Vector3i{1, -1, 256}, Quaternion::identity, Vector2f::OneY);
    // Numbers are little-endian, so 256 is 00010000 and 1.0f is 0000803f. The quaternion is
    // written as X, Y, Z, W.
    EXPECT_EQ(ToHexString(writer.Data()),
              "01000000ffffffff00010000"
              "0000000000000000000000000000803f"
              "000000000000803f");
    BinaryReader reader(writer.Data());
    EXPECT_TRUE(reader.Read<Vector3i>().Equals({1, -1, 256}));
    EXPECT_TRUE(reader.Read<Quaternion>().Equals(Quaternion::identity));
    EXPECT_TRUE(reader.Read<Vector2f>().Equals(Vector2f::OneY));
    EXPECT_TRUE(reader.IsAtEnd());
}

}   // namespace
}   // namespace base

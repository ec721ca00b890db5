/*
 * Checks the conventions of the matrices and quaternions by sending the point (1, 2, 3) through
 * them, then the depth range of the projection and the results for numbers out of range. Vectors
 * are rows and stand on the left, so in a product the left factor acts first.
 */
#include "base/Math.h"

#include <gtest/gtest.h>

TEST(Math, TransformsAreLeftHandedAndApplyLeftToRight)
{
    constexpr float kQuarter = kPi / 2;
    // The axis has length 2 to show that it need not be normalized.
    const Quaternion yaw = Quaternion::RotationAxis({0, 2, 0}, kQuarter);
    const Quaternion pitch = Quaternion::RotationAxis({1, 0, 0}, kQuarter);
    const Matrix44 placed = Matrix44::Compose({2, 2, 2}, yaw, {10, 0, 0});

    struct Case
    {
        const char* name;
        Matrix44 matrix;
        Vector3 expected;  // where (1, 2, 3) goes
    };
    // Scale, turn, move goes from (2, 4, 6) to (6, 4, -2) to (16, 4, -2). Slerp at 2 goes on past
    // its end: from a quarter turn back, over none, to a quarter turn forward. A matrix without an
    // inverse gives one that leaves the point where it is. Seen from x = -4, the point's x of 1
    // becomes a depth of 5.
    const Case cases[] = {
        {"about x", Matrix44::RotationX(kQuarter), {1, -3, 2}},
        {"about y", Matrix44::RotationY(kQuarter), {3, 2, -1}},
        {"about z", Matrix44::RotationZ(kQuarter), {-2, 1, 3}},
        {"x, then z", Matrix44::RotationXYZ({kQuarter, 0, kQuarter}), {3, 1, 2}},
        {"yaw, then pitch", Matrix44::Rotation(yaw * pitch), {3, 1, 2}},
        {"pitch, then yaw", Matrix44::RotationYawPitchRoll(kQuarter, kQuarter, 0), {2, -3, -1}},
        {"half way", Matrix44::Rotation(Quaternion::Slerp(yaw.Conjugate(), {}, 2)), {3, 2, -1}},
        {"facing +x", Matrix44::RotationFromDirection({5, 0, 0}), {3, 2, -1}},
        {"facing straight up", Matrix44::RotationFromDirection({0, 1, 0}), {1, 3, -2}},
        {"scale, turn, move", placed, {16, 4, -2}},
        {"and back", placed * placed.Inverse(), {1, 2, 3}},
        {"no inverse", Matrix44::Scaling({}).Inverse(), {1, 2, 3}},
        {"seen along +x", Matrix44::LookAt({-4, 0, 0}, {}, {0, 1, 0}), {-3, 2, 5}},
    };
    for (const Case& c : cases)
    {
        const Vector3 got = Vector3{1, 2, 3} * c.matrix;
        EXPECT_TRUE(got.IsNear(c.expected, 1e-4f)) << c.name << ": " << got.x << " " << got.y << " " << got.z;
    }
}

TEST(Math, DepthRunsFromZeroToOne)
{
    // With a right angle of view, half the height at depth 1 is 1, and the aspect of 2 makes half
    // the width 2. So (2, 1, 1) is the corner of the near plane.
    const Matrix44 projection = Matrix44::Perspective(kPi / 2, 2, 1, 100);
    const Vector4 nearCorner = Vector4{2, 1, 1, 1} * projection;
    const Vector4 farCentre = Vector4{0, 0, 100, 1} * projection;
    EXPECT_TRUE((Vector3{nearCorner.x, nearCorner.y, nearCorner.z} / nearCorner.w).IsNear({1, 1, 0}));
    EXPECT_NEAR(farCentre.z / farCentre.w, 1, 1e-5);
}

TEST(Math, WildNumbersStayHarmless)
{
    // Not a number becomes 0, numbers too large or too small stop at the type's limits, and
    // fractions are cut off towards zero.
    EXPECT_EQ(ToInt(NAN), 0);
    EXPECT_EQ(ToInt(1e30), INT32_MAX);
    EXPECT_EQ(ToInt<uint8_t>(-5), 0);
    EXPECT_EQ(ToInt(-2.9), -2);
    EXPECT_EQ(WrapAngle(INFINITY), 0);
    EXPECT_LE(std::abs(WrapAngle(1e30f)), kPi);
    EXPECT_EQ(Vector3{}.Normalized(), Vector3{});
}

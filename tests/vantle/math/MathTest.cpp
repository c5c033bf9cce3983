/*
 * Checks vectors, quaternions, matrices and bounds against results that can be worked out by hand.
 * Angles are in degrees, and a quarter turn about Y leads from Forward to Right, which the later
 * cases build on. Results that pass through trigonometry or roots are compared with a tolerance,
 * simple sums exactly.
 */
#include <gtest/gtest.h>

#include "vantle/math/Bounds.h"
#include "vantle/math/Matrix4.h"

namespace Vantle {
namespace {

void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_TRUE(Approx(actual, expected, 1e-3f)) << actual.ToString() << " is not " << expected.ToString();
}

TEST(VectorTest, TurnsAndLengths) {
    ExpectNear((Vector2{1, 0}.Rotated(90)).AddZ(0), {0, 1, 0});
    // The second component of a Vector2 becomes Z when a Y is added.
    EXPECT_EQ((Vector2{1, 2}.AddY(5)), (Vector3{1, 5, 2}));
    // A zero vector has no direction, and normalizing it must not divide by its length.
    EXPECT_EQ(Vector3::Zero.Normalized(), Vector3::Zero);
    EXPECT_EQ(MoveTowards({0, 0, 0}, {0, 4, 0}, 1), (Vector3{0, 1, 0}));
    // A step of 5 over a distance of 4 stops at the target instead of passing it.
    EXPECT_EQ(MoveTowards({0, 0, 0}, {0, 4, 0}, 5), (Vector3{0, 4, 0}));
    EXPECT_FALSE(Approx({0, 0, 0}, {1, 0, 0}, 1)) << "the tolerance itself is too far";
}

TEST(QuaternionTest, EulerAnglesTurnAboutZThenXThenY) {
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Up, Vector3::Forward);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Right, Vector3::Up);
    // Z takes Right to Up, X takes Up to Forward and Y takes Forward back to Right. In the reverse
    // order the vector would end up opposite to Right.
    ExpectNear(Quaternion::Euler(90, 90, 90) * Vector3::Right, Vector3::Right);
    // Angles come back between 0 and 360, so 350 isn't returned as -10. With X at 90 or 270, Y and
    // Z turn about the same line and many triples fit; the one with Z at 0 is expected.
    for (const Vector3 angles : {Vector3{10, 200, 300}, {350, 20, 0}, {90, 30, 0}, {270, 30, 0}})
        ExpectNear(Quaternion::Euler(angles).EulerAngles(), angles);
}

TEST(QuaternionTest, LeadsFromOneDirectionToAnother) {
    // The list holds the awkward cases: the exact opposite of the target, where no single turning
    // axis is given, straight up and down, and a vector that isn't of unit length.
    const Vector3 directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {1, 2, 3}};
    for (const Vector3& direction : directions) {
        ExpectNear(Quaternion::LookRotation(direction) * Vector3::Forward, direction.Normalized());
        ExpectNear(Quaternion::FromToRotation(direction, {1, 0, 0}) * direction.Normalized(), {1, 0, 0});
    }
    const Quaternion quarter = Quaternion::Euler(0, 90, 0);
    EXPECT_NEAR(Angle(Quaternion::Identity, quarter), 90, 0.01);
    EXPECT_NEAR(Angle(Slerp(Quaternion::Identity, quarter, 0.5f), Quaternion::Euler(0, 45, 0)), 0, 0.1);
    // The pivot comes first. The point lies one unit Forward of it, the quarter turn makes that
    // one unit to the Right, and 1 + 1 gives 2.
    ExpectNear(RotateAroundPoint({1, 0, 0}, {1, 0, 1}, quarter), {2, 0, 0});
}

TEST(MatrixTest, GivesBackWhatItWasMadeOf) {
    // Half turns are included because the real part of their quaternion is 0, so it can't serve as
    // a divisor when the rotation is read from the matrix.
    for (const Vector3 angles : {Vector3{10, 20, 30}, {0, 180, 0}, {180, 0, 0}, {0, 0, 180}}) {
        const Quaternion rotation = Quaternion::Euler(angles);
        const Matrix4 matrix = Matrix4::Transform({1, 2, 3}, rotation, {2, 3, 4});
        ExpectNear(matrix.Position(), {1, 2, 3});
        ExpectNear(matrix.Scale(), {2, 3, 4});
        EXPECT_NEAR(Angle(matrix.Rotation(), rotation), 0, 0.1);
        // A rotation keeps volume, so only the scale counts: 2 * 3 * 4 = 24.
        EXPECT_NEAR(matrix.Determinant(), 24, 1e-3);
        ExpectNear((matrix.Inverse() * matrix).TransformPoint({7, 8, 9}), {7, 8, 9});
    }
}

TEST(BoundsTest, MeetsRays) {
    // The corners are mixed on purpose of the test: the box must still reach from (1, -1, -1) to
    // (3, 1, 1). A ray from the origin meets it after 1, one that starts inside after 0.
    const Bounds box = Bounds::FromCorners({1, 1, 1}, {3, -1, -1});
    EXPECT_EQ(box.Intersect({{0, 0, 0}, {1, 0, 0}}), 1);
    EXPECT_EQ(box.Intersect({{2, 0, 0}, {1, 0, 0}}), 0);
    EXPECT_FALSE(box.Intersect({{0, 0, 0}, {-1, 0, 0}}));
    EXPECT_FALSE(box.Intersect({{0, 2, 0}, {1, 0, 0}}));
    EXPECT_TRUE(box.Including({5, 5, 5}).Contains({4, 4, 4}));
}

}  // namespace
}  // namespace Vantle

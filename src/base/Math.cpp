#include "base/Math.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include <bit>

// GLM keeps columns and multiplies column vectors. That is our matrices' layout byte for byte, with
// the factors of a product in the other order.
namespace
{
// clang-format off
glm::vec3 ToGlm(const Vector3& v) { return {v.x, v.y, v.z}; }
glm::quat ToGlm(const Quaternion& q) { return {q.w, q.x, q.y, q.z}; }
glm::mat4 ToGlm(const Matrix44& m) { return std::bit_cast<glm::mat4>(m); }
Quaternion FromGlm(const glm::quat& q) { return {q.x, q.y, q.z, q.w}; }
Matrix44 FromGlm(const glm::mat4& m) { return std::bit_cast<Matrix44>(m); }
// clang-format on

constexpr Vector3 kAxisX = {1, 0, 0};
constexpr Vector3 kAxisY = {0, 1, 0};
constexpr Vector3 kAxisZ = {0, 0, 1};

// Turns axis `a` towards axis `b`.
Matrix44 PlaneRotation(int a, int b, float radians)
{
    Matrix44 result;
    result.m[a][a] = result.m[b][b] = std::cos(radians);
    result.m[a][b] = std::sin(radians);
    result.m[b][a] = -result.m[a][b];
    return result;
}

// Axes whose z is `forward` and whose y leans towards `up`, even when the two are parallel.
Matrix44 Facing(const Vector3& forward, const Vector3& up)
{
    const Vector3 z = forward.Normalized();
    Matrix44 result;
    if (z == Vector3{})
        return result;

    Vector3 x = up.Cross(z).Normalized();
    if (x == Vector3{})
        x = std::abs(z.y) < 0.5f ? kAxisY.Cross(z).Normalized() : kAxisX;
    result.SetRow(0, x);
    result.SetRow(1, z.Cross(x));
    result.SetRow(2, z);
    return result;
}
}  // namespace

float WrapAngle(float radians)
{
    return std::isfinite(radians) ? std::remainder(radians, kTwoPi) : 0;
}

float AngleOfVector2(float x, float z)
{
    const float angle = std::atan2(x, z);
    return angle < 0 ? angle + kTwoPi : angle;
}

Quaternion Quaternion::RotationAxis(const Vector3& axis, float radians)
{
    return FromGlm(glm::angleAxis(radians, ToGlm(axis.Normalized())));
}

Quaternion Quaternion::RotationYawPitchRoll(float yaw, float pitch, float roll)
{
    return RotationAxis(kAxisZ, roll) * RotationAxis(kAxisX, pitch) * RotationAxis(kAxisY, yaw);
}

Quaternion Quaternion::FromMatrix(const Matrix44& rotation)
{
    return FromGlm(glm::quat_cast(ToGlm(rotation)));
}

Quaternion Quaternion::Slerp(const Quaternion& from, const Quaternion& to, float t)
{
    // This close, as the keys of a moving joint mostly are, chord and arc differ by less than a float can
    // tell.
    constexpr float kChordIsArc = 0.9995f;

    const float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    if (std::abs(cosine) < kChordIsArc)
        return FromGlm(glm::slerp(ToGlm(from), ToGlm(to), t));

    const float a = 1 - t;
    const float b = cosine < 0 ? -t : t;
    const Quaternion sum{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b,
                         from.w * a + to.w * b};
    const float scale = 1 / std::sqrt(sum.x * sum.x + sum.y * sum.y + sum.z * sum.z + sum.w * sum.w);
    return {sum.x * scale, sum.y * scale, sum.z * scale, sum.w * scale};
}

Quaternion Quaternion::operator*(const Quaternion& then) const
{
    return FromGlm(ToGlm(then) * ToGlm(*this));
}

Quaternion Quaternion::Normalized() const
{
    return FromGlm(glm::normalize(ToGlm(*this)));
}

Matrix44 Matrix44::Translation(const Vector3& offset)
{
    Matrix44 result;
    result.SetPos(offset);
    return result;
}

Matrix44 Matrix44::Scaling(const Vector3& factors)
{
    Matrix44 result;
    result.m[0][0] = factors.x;
    result.m[1][1] = factors.y;
    result.m[2][2] = factors.z;
    return result;
}

Matrix44 Matrix44::RotationX(float radians)
{
    return PlaneRotation(1, 2, radians);
}

Matrix44 Matrix44::RotationY(float radians)
{
    return PlaneRotation(2, 0, radians);
}

Matrix44 Matrix44::RotationZ(float radians)
{
    return PlaneRotation(0, 1, radians);
}

Matrix44 Matrix44::RotationXYZ(const Vector3& radians)
{
    return RotationX(radians.x) * RotationY(radians.y) * RotationZ(radians.z);
}

Matrix44 Matrix44::RotationYawPitchRoll(float yaw, float pitch, float roll)
{
    return Rotation(Quaternion::RotationYawPitchRoll(yaw, pitch, roll));
}

Matrix44 Matrix44::RotationAxis(const Vector3& axis, float radians)
{
    return Rotation(Quaternion::RotationAxis(axis, radians));
}

Matrix44 Matrix44::Rotation(const Quaternion& rotation)
{
    // Written out, so that the numbers go straight to where the matrix will be.
    const auto [x, y, z, w] = rotation;
    return {{{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y), 0},
             {2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x), 0},
             {2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y), 0},
             {0, 0, 0, 1}}};
}

Matrix44 Matrix44::RotationFromDirection(const Vector3& direction)
{
    return Facing(direction, kAxisY);
}

Matrix44 Matrix44::Compose(const Vector3& scale, const Quaternion& rotation, const Vector3& position)
{
    Matrix44 result = Rotation(rotation);
    result.SetRow(0, result.Row(0) * scale.x);
    result.SetRow(1, result.Row(1) * scale.y);
    result.SetRow(2, result.Row(2) * scale.z);
    result.SetPos(position);
    return result;
}

Matrix44 Matrix44::LookAt(const Vector3& eye, const Vector3& target, const Vector3& up)
{
    Matrix44 result = Facing(target - eye, up).Transposed();
    result.SetPos(-eye.TransformNormal(result));
    return result;
}

Matrix44 Matrix44::Perspective(float verticalFov, float aspect, float nearPlane, float farPlane)
{
    // GLM asserts on an aspect of zero, which a window without width would give.
    return FromGlm(glm::perspectiveLH_ZO(verticalFov, aspect > 0.001f ? aspect : 1, nearPlane, farPlane));
}

Matrix44 Matrix44::Orthographic(float width, float height, float nearPlane, float farPlane)
{
    return FromGlm(glm::orthoLH_ZO(-width / 2, width / 2, -height / 2, height / 2, nearPlane, farPlane));
}

Matrix44 Matrix44::operator*(const Matrix44& then) const
{
    // Written out so that the compiler does a row at a time: every joint of every character comes here.
    Matrix44 result;
    for (int row = 0; row < 4; ++row)
    {
        for (int column = 0; column < 4; ++column)
        {
            result.m[row][column] = m[row][0] * then.m[0][column] + m[row][1] * then.m[1][column] +
                                    m[row][2] * then.m[2][column] + m[row][3] * then.m[3][column];
        }
    }
    return result;
}

Matrix44 Matrix44::Inverse() const
{
    const glm::mat4 matrix = ToGlm(*this);
    return std::isnormal(glm::determinant(matrix)) ? FromGlm(glm::inverse(matrix)) : Identity();
}

Matrix44 Matrix44::Transposed() const
{
    return FromGlm(glm::transpose(ToGlm(*this)));
}

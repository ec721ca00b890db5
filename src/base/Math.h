#pragma once

#include <cmath>
#include <limits>

// Space is left-handed with y up. Vectors are rows, so `v * a * b` applies a first. Depth runs 0..1.

constexpr float kPi = 3.14159265f;
constexpr float kTwoPi = 2 * kPi;

constexpr float ToRadians(float degrees)
{
    return degrees * (kPi / 180);
}

constexpr float ToDegrees(float radians)
{
    return radians * (180 / kPi);
}

template <class T>
constexpr T Lerp(const T& from, const T& to, float t)
{
    return from + (to - from) * t;
}

// Truncates like a cast, but is defined for every value: it saturates, and NaN gives 0.
template <class Int = int>
constexpr Int ToInt(double value)
{
    using Limits = std::numeric_limits<Int>;
    if (value >= static_cast<double>(Limits::max()))
        return Limits::max();
    if (value <= static_cast<double>(Limits::min()))
        return Limits::min();
    return value == value ? static_cast<Int>(value) : 0;
}

// The same direction within -pi..pi; 0 for an angle that is not a number.
float WrapAngle(float radians);
// The yaw, 0..2 pi, that turns +z towards the ground direction (x, z).
float AngleOfVector2(float x, float z);

struct Matrix44;

struct Vector2
{
    float x = 0;
    float y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    bool operator==(const Vector2&) const = default;

    float Magnitude() const { return std::sqrt(x * x + y * y); }
};

struct Vector3
{
    float x = 0;
    float y = 0;
    float z = 0;

    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr Vector3& operator/=(float s) { return *this = *this / s; }
    bool operator==(const Vector3&) const = default;

    // As a point: the translation is included, and there is no division by w.
    constexpr Vector3 TransformCoord(const Matrix44& matrix) const;
    constexpr Vector3 operator*(const Matrix44& matrix) const { return TransformCoord(matrix); }
    constexpr Vector3& operator*=(const Matrix44& matrix) { return *this = TransformCoord(matrix); }
    // As a direction: without the translation.
    constexpr Vector3 TransformNormal(const Matrix44& matrix) const;

    constexpr float Dot(const Vector3& o) const { return x * o.x + y * o.y + z * o.z; }
    constexpr Vector3 Cross(const Vector3& o) const
    {
        return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
    }
    constexpr Vector3 Modulate(const Vector3& o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vector3 Min(const Vector3& o) const
    {
        return {o.x < x ? o.x : x, o.y < y ? o.y : y, o.z < z ? o.z : z};
    }
    constexpr Vector3 Max(const Vector3& o) const
    {
        return {o.x > x ? o.x : x, o.y > y ? o.y : y, o.z > z ? o.z : z};
    }
    // On the ground plane.
    constexpr Vector3 Flat() const { return {x, 0, z}; }

    constexpr float MagnitudeSquared() const { return Dot(*this); }
    float Magnitude() const { return std::sqrt(MagnitudeSquared()); }
    float Distance(const Vector3& o) const { return (*this - o).Magnitude(); }
    float FlatDistance(const Vector3& o) const { return (*this - o).Flat().Magnitude(); }

    // A zero vector stays zero.
    Vector3 Normalized() const
    {
        const float length = Magnitude();
        return length > 0 ? *this / length : *this;
    }
    void Normalize() { *this = Normalized(); }

    bool IsNear(const Vector3& o, float tolerance = 0.00001f) const
    {
        return std::abs(x - o.x) <= tolerance && std::abs(y - o.y) <= tolerance &&
               std::abs(z - o.z) <= tolerance;
    }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }
};

struct Vector4
{
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    constexpr Vector4 operator*(const Matrix44& matrix) const;
    bool operator==(const Vector4&) const = default;
};

struct Quaternion
{
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static Quaternion RotationAxis(const Vector3& axis, float radians);
    // Roll about z, then pitch about x, then yaw about y.
    static Quaternion RotationYawPitchRoll(float yaw, float pitch, float roll);
    static Quaternion FromMatrix(const Matrix44& rotation);
    // Along the shorter arc.
    static Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t);

    // This rotation, then the other: the same order as with matrices.
    Quaternion operator*(const Quaternion& then) const;
    constexpr Quaternion Conjugate() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;
    bool operator==(const Quaternion&) const = default;
};

// Row-major, with the translation in the fourth row. A new matrix is the identity.
struct Matrix44
{
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    static constexpr Matrix44 Identity() { return {}; }
    static Matrix44 Translation(const Vector3& offset);
    static Matrix44 Scaling(const Vector3& factors);
    static Matrix44 RotationX(float radians);
    static Matrix44 RotationY(float radians);
    static Matrix44 RotationZ(float radians);
    // About x, then y, then z.
    static Matrix44 RotationXYZ(const Vector3& radians);
    static Matrix44 RotationYawPitchRoll(float yaw, float pitch, float roll);
    static Matrix44 RotationAxis(const Vector3& axis, float radians);
    static Matrix44 Rotation(const Quaternion& rotation);
    // Turns +z into the direction, keeping +x level. The identity for a zero direction.
    static Matrix44 RotationFromDirection(const Vector3& direction);
    // Scale, then rotate, then move.
    static Matrix44 Compose(const Vector3& scale, const Quaternion& rotation, const Vector3& position);
    static Matrix44 LookAt(const Vector3& eye, const Vector3& target, const Vector3& up);
    static Matrix44 Perspective(float verticalFov, float aspect, float nearPlane, float farPlane);
    static Matrix44 Orthographic(float width, float height, float nearPlane, float farPlane);

    Matrix44 operator*(const Matrix44& then) const;
    Matrix44& operator*=(const Matrix44& then) { return *this = *this * then; }
    bool operator==(const Matrix44&) const = default;

    // The identity when there is no inverse.
    Matrix44 Inverse() const;
    Matrix44 Transposed() const;

    constexpr Vector3 Row(int row) const { return {m[row][0], m[row][1], m[row][2]}; }
    constexpr void SetRow(int row, const Vector3& v)
    {
        m[row][0] = v.x;
        m[row][1] = v.y;
        m[row][2] = v.z;
    }
    constexpr Vector3 GetPos() const { return Row(3); }
    constexpr void SetPos(const Vector3& position) { SetRow(3, position); }
};

constexpr Vector3 Vector3::TransformNormal(const Matrix44& matrix) const
{
    return matrix.Row(0) * x + matrix.Row(1) * y + matrix.Row(2) * z;
}

constexpr Vector3 Vector3::TransformCoord(const Matrix44& matrix) const
{
    return TransformNormal(matrix) + matrix.GetPos();
}

constexpr Vector4 Vector4::operator*(const Matrix44& matrix) const
{
    const auto column = [&](int c) {
        return x * matrix.m[0][c] + y * matrix.m[1][c] + z * matrix.m[2][c] + w * matrix.m[3][c];
    };
    return {column(0), column(1), column(2), column(3)};
}

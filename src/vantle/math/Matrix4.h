#pragma once

#include "vantle/math/Quaternion.h"

namespace Vantle {

// A transformation; the translation stands in column 3.
class Matrix4 {
public:
    // The identity.
    constexpr Matrix4() : _m{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}} {}
    // Scales first, then rotates, then moves.
    static Matrix4 Transform(const Vector3& position, const Quaternion& rotation,
                             const Vector3& scale = Vector3::One);

    constexpr float& operator()(int row, int column) { return _m[row][column]; }
    constexpr float operator()(int row, int column) const { return _m[row][column]; }
    Matrix4 operator*(const Matrix4& other) const;
    bool operator==(const Matrix4&) const = default;

    Vector3 TransformPoint(const Vector3& point) const;
    // Without the translation.
    Vector3 TransformVector(const Vector3& vector) const;

    Vector3 Position() const { return Column(3); }
    Quaternion Rotation() const;
    Vector3 Scale() const;
    float Determinant() const;
    // The identity when there is none.
    Matrix4 Inverse() const;

private:
    Vector3 Column(int column) const { return {_m[0][column], _m[1][column], _m[2][column]}; }
    float Cofactor(int row, int column) const;

    float _m[4][4];
};

}  // namespace Vantle

#include "vantle/math/Matrix4.h"

namespace Vantle {

Matrix4 Matrix4::Transform(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    const Vector3 columns[] = {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0},
                               rotation * Vector3{0, 0, scale.z}, position};
    Matrix4 result;
    for (int column = 0; column < 4; ++column) {
        result(0, column) = columns[column].x;
        result(1, column) = columns[column].y;
        result(2, column) = columns[column].z;
    }
    return result;
}

Matrix4 Matrix4::operator*(const Matrix4& other) const {
    Matrix4 result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += _m[row][i] * other._m[i][column];
            result(row, column) = sum;
        }
    return result;
}

Vector3 Matrix4::TransformPoint(const Vector3& point) const { return TransformVector(point) + Position(); }

Vector3 Matrix4::TransformVector(const Vector3& v) const {
    return {_m[0][0] * v.x + _m[0][1] * v.y + _m[0][2] * v.z,
            _m[1][0] * v.x + _m[1][1] * v.y + _m[1][2] * v.z,
            _m[2][0] * v.x + _m[2][1] * v.y + _m[2][2] * v.z};
}

Quaternion Matrix4::Rotation() const {
    return Quaternion::FromAxes(Column(0).Normalized(), Column(1).Normalized(), Column(2).Normalized());
}

Vector3 Matrix4::Scale() const { return {Column(0).Length(), Column(1).Length(), Column(2).Length()}; }

float Matrix4::Cofactor(int row, int column) const {
    const auto at = [&](int i, int j) { return _m[(row + i) % 4][(column + j) % 4]; };
    const float minor = at(1, 1) * (at(2, 2) * at(3, 3) - at(2, 3) * at(3, 2)) -
                        at(1, 2) * (at(2, 1) * at(3, 3) - at(2, 3) * at(3, 1)) +
                        at(1, 3) * (at(2, 1) * at(3, 2) - at(2, 2) * at(3, 1));
    return (row + column) % 2 == 0 ? minor : -minor;
}

float Matrix4::Determinant() const {
    float sum = 0;
    for (int column = 0; column < 4; ++column) sum += _m[0][column] * Cofactor(0, column);
    return sum;
}

Matrix4 Matrix4::Inverse() const {
    const float determinant = Determinant();
    Matrix4 result;
    if (determinant == 0) return result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) result(row, column) = Cofactor(column, row) / determinant;
    return result;
}

}  // namespace Vantle

#pragma once

namespace Vantle {

// Four numbers that travel together, mostly to a shader.
struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr bool operator==(const Vector4&) const = default;
};

}  // namespace Vantle

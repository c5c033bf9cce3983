#pragma once

namespace Vantle {

// Red, green, blue and opacity, each from 0 to 1.
struct Color {
    float r = 0, g = 0, b = 0, a = 1;

    static const Color White, Clear;

    constexpr bool operator==(const Color&) const = default;
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

}  // namespace Vantle

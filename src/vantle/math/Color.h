#pragma once

namespace Vantle {

// Red, green, blue and opacity, each from 0 to 1.
struct Color {
    float r = 0, g = 0, b = 0, a = 1;

    static const Color White, Black, Clear;

    constexpr Color operator+(const Color& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color operator-(const Color& c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr Color operator*(const Color& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator*(float factor) const { return {r * factor, g * factor, b * factor, a * factor}; }
    constexpr bool operator==(const Color&) const = default;

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

constexpr Color Lerp(const Color& from, const Color& to, float fraction) {
    return from + (to - from) * fraction;
}

}  // namespace Vantle

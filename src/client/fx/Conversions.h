#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

#include "stage/render/Image.h"
#include "vantle/math/Quaternion.h"

namespace Veskaran::QuorvelVantle {

// So many of a number's bits.
struct BitString {
    int len = 0, val = 0;
};

// 0xAARRGGBB.
constexpr uint32_t ToUInt32(Vantle::Color32 color) {
    return uint32_t(color.a) << 24 | uint32_t(color.r) << 16 | uint32_t(color.g) << 8 | color.b;
}

// Each channel is rounded down.
constexpr uint32_t ToUInt32(const Vantle::Color& color) {
    const auto byte = [](float channel) { return uint8_t(channel > 0 ? std::min(channel, 1.f) * 255 : 0); };
    return ToUInt32(Vantle::Color32(byte(color.r), byte(color.g), byte(color.b), byte(color.a)));
}

constexpr std::array<float, 4> ToArray(const Vantle::Quaternion& q) { return {q.x, q.y, q.z, q.w}; }

// As they are; the identity for fewer than four.
constexpr Vantle::Quaternion FromArray(std::span<const float> a) {
    return a.size() < 4 ? Vantle::Quaternion::Identity : Vantle::Quaternion{a[0], a[1], a[2], a[3]};
}

}  // namespace Veskaran::QuorvelVantle

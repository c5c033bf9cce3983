#pragma once

namespace Vantle {

inline constexpr float Pi = 3.1415927f;
inline constexpr float RadiansPerDegree = Pi / 180;
inline constexpr float DegreesPerRadian = 180 / Pi;

}  // namespace Vantle

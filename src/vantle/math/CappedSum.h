#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Vantle {

// For counters: what would go beyond the largest number, or below the least, stays there.
constexpr int CappedSum(int a, int b) {
    using Limits = std::numeric_limits<int>;
    return int(std::clamp(int64_t(a) + b, int64_t(Limits::min()), int64_t(Limits::max())));
}

}  // namespace Vantle

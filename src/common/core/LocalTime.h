#pragma once

#include <ctime>

namespace Veskaran::Common {

// The date and time of day on the user's clock.
inline std::tm LocalTimeNow() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return local;
}

}  // namespace Veskaran::Common

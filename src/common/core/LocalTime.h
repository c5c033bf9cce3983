#pragma once

#include <ctime>

namespace Veskaran::Common {

// The date and time of day on the user's clock.
inline std::tm LocalTime(std::time_t moment) {
    std::tm local{};
    localtime_r(&moment, &local);
    return local;
}

inline std::tm LocalTimeNow() { return LocalTime(std::time(nullptr)); }

}  // namespace Veskaran::Common

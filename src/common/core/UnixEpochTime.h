#pragma once

#include <chrono>
#include <cstdint>

namespace Veskaran::Common {

// A date and time of day in steps of 100 nanoseconds, without a time zone.
using DateTime = std::chrono::local_time<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>;

// A moment as seconds since 1970-01-01 00:00 together with its date and time of day.
class UnixEpochTime {
public:
    // Throws std::invalid_argument outside the years 1 to 9999.
    explicit UnixEpochTime(int64_t seconds);
    // Rounds to the nearest second, halves to the even one.
    explicit UnixEpochTime(Common::DateTime dateTime);

    int64_t Seconds() const { return _seconds; }
    Common::DateTime DateTime() const { return _dateTime; }

private:
    int64_t _seconds;
    Common::DateTime _dateTime;
};

}  // namespace Veskaran::Common

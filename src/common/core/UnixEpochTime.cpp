/*
 * Keeps whole seconds and calendar time side by side, each constructor deriving one from the
 * other.
 */
#include "common/core/UnixEpochTime.h"

#include <stdexcept>

namespace Veskaran::Common {
namespace {

using std::chrono::seconds;

constexpr int64_t FirstSecond = -62'135'596'800;  // 0001-01-01 00:00:00
constexpr int64_t LastSecond = 253'402'300'799;   // 9999-12-31 23:59:59

Common::DateTime DateTimeOf(int64_t secondsSinceEpoch) {
    // Checked before the conversion, since a count far outside would overflow the 64-bit steps of
    // 100 ns.
    if (secondsSinceEpoch < FirstSecond || secondsSinceEpoch > LastSecond)
        throw std::invalid_argument("seconds outside the calendar");
    return Common::DateTime(seconds(secondsSinceEpoch));
}

}  // namespace

UnixEpochTime::UnixEpochTime(int64_t seconds) : _seconds(seconds), _dateTime(DateTimeOf(seconds)) {}

// Only the seconds are rounded: 1.5 and 2.5 both give 2, while the date keeps its fraction.
UnixEpochTime::UnixEpochTime(Common::DateTime dateTime)
    : _seconds(std::chrono::round<seconds>(dateTime).time_since_epoch().count()), _dateTime(dateTime) {}

}  // namespace Veskaran::Common

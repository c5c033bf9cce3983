#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

// A moment, which JSON has as "2031-01-01T12:00:00Z".
struct UtcTime {
    int64_t Seconds = 0;  // since 1970

    static UtcTime Now();
    static std::optional<UtcTime> Parse(std::string_view text);
    std::string ToString() const;
    std::chrono::sys_seconds TimePoint() const {
        return std::chrono::sys_seconds(std::chrono::seconds(Seconds));
    }

    UtcTime operator+(int64_t seconds) const { return {Seconds + seconds}; }
    auto operator<=>(const UtcTime&) const = default;
};

}  // namespace Veskaran::VantleCommon

template <>
const Veskaran::Common::ValueType& Veskaran::Common::TypeOf<Veskaran::VantleCommon::UtcTime>();

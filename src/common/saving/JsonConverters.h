#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "common/core/UnixEpochTime.h"
#include "common/saving/JsonText.h"

// Members whose JSON form isn't the usual one. A record declares them with these types and lists them like
// any other.
namespace Veskaran::Common {

// A text of hexadecimal digits: 255 is "FF".
struct UInt64HexJsonConverter {
    uint64_t Value = 0;
};

// A number of seconds since 1970.
struct UnixTimeJsonConverter {
    int64_t Seconds = 0;

    // Throws std::invalid_argument outside the years 1 to 9999.
    DateTime Value() const { return UnixEpochTime(Seconds).DateTime(); }
};

// A text that holds JSON itself.
struct JsonStringDeserializeConverter {
    std::string Json;

    // None when it is no T.
    template <class T>
    std::optional<T> Value() const {
        T value{};
        ObjectRegion none;
        std::string error;
        return FromJson(Json, value, none, error) ? std::optional(std::move(value)) : std::nullopt;
    }
};

template <>
const ValueType& TypeOf<UInt64HexJsonConverter>();
template <>
const ValueType& TypeOf<UnixTimeJsonConverter>();
template <>
const ValueType& TypeOf<JsonStringDeserializeConverter>();

}  // namespace Veskaran::Common

#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/core/UnixEpochTime.h"
#include "common/saving/JsonText.h"

// Members whose JSON form is a text of its own kind. A record declares them with these types and lists them
// like any other.
namespace Veskaran::Common {

// Written in hexadecimal digits: 255 as "FF".
struct UInt64HexJsonConverter {
    uint64_t Value = 0;

    std::string ToStoredText() const;
    bool FromStoredText(std::string_view text);
};

// Seconds since 1970.
struct UnixTimeJsonConverter {
    DateTime Value{};

    std::string ToStoredText() const { return std::to_string(UnixEpochTime(Value).Seconds()); }
    bool FromStoredText(std::string_view text);
};

// JSON that is carried inside a JSON text.
template <class T>
struct JsonStringDeserializeConverter {
    T Value{};

    std::string ToStoredText() const { return ToJson(Value); }
    bool FromStoredText(std::string_view text) {
        ObjectRegion none;
        std::string error;
        return FromJson(text, Value, none, error);
    }
};

}  // namespace Veskaran::Common

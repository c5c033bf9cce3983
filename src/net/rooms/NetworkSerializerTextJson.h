#pragma once

#include <string>
#include "common/saving/ValueType.h"

namespace Veskaran::VantleCommon {

// The text in which a property's value is stored: a text as it is, a bool as "1" or "0", numbers and
// enumerations in digits, all else as JSON.
class NetworkSerializerTextJson {
public:
    static std::string Serialize(Common::MemberValue value);
    // False, with the reason in "error", for a text that isn't of the value's type. The empty text is no
    // value, but no error either.
    static bool Deserialize(std::string_view text, Common::MemberValue value, std::string& error);
};

}  // namespace Veskaran::VantleCommon

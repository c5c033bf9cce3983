#pragma once

#include <string_view>

// The names that stored documents use beside those of members.
namespace Veskaran::Common::StoredNames {

inline constexpr std::string_view Type = "$type";
inline constexpr std::string_view Entries = "SerializedKeyValueList";
inline constexpr std::string_view Key = "Key";
inline constexpr std::string_view Value = "Value";

}  // namespace Veskaran::Common::StoredNames

#include "common/saving/JsonConverters.h"

#include <charconv>

#include "common/text/Text.h"

namespace Veskaran::Common {
namespace {

constexpr TextAccess HexAccess{
    .Get =
        [](const void* value) {
            return Format("{0:X}", static_cast<const UInt64HexJsonConverter*>(value)->Value);
        },
    .Set =
        [](void* value, std::string_view text) {
            text = Trim(text);
            uint64_t& number = static_cast<UInt64HexJsonConverter*>(value)->Value;
            const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, 16);
            return error == std::errc() && end == text.data() + text.size();
        }};

}  // namespace

template <>
const ValueType& TypeOf<UInt64HexJsonConverter>() {
    static constexpr ValueType type{.Kind = ValueKind::Text,
                                    .Name = [] { return std::string("hexadecimal uint64"); },
                                    .Text = &HexAccess,
                                    .Create = &Detail::CreateValue<UInt64HexJsonConverter>};
    return type;
}

// These two are stored as their only member is.

template <>
const ValueType& TypeOf<UnixTimeJsonConverter>() {
    return TypeOf<int64_t>();
}

template <>
const ValueType& TypeOf<JsonStringDeserializeConverter>() {
    return TypeOf<std::string>();
}

}  // namespace Veskaran::Common

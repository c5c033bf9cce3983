#include "common/saving/JsonConverters.h"

#include <charconv>

#include "common/text/Text.h"

namespace Veskaran::Common {
namespace {

template <class Number, int Base>
bool ParseWholeText(void* number, std::string_view text) {
    text = Trim(text);
    const char* last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), last, *static_cast<Number*>(number), Base);
    return error == std::errc() && end == last;
}

constexpr TextAccess HexAccess{
    .Get = [](const void* value) { return Format("{0:X}", *static_cast<const uint64_t*>(value)); },
    .Set = &ParseWholeText<uint64_t, 16>};
constexpr TextAccess SecondsAccess{
    .Get = [](const void* value) { return std::to_string(*static_cast<const int64_t*>(value)); },
    .Set = &ParseWholeText<int64_t, 10>};

}  // namespace

template <>
const ValueType& TypeOf<UInt64HexJsonConverter>() {
    static constexpr ValueType type{.Kind = ValueKind::Text,
                                    .Name = [] { return std::string("hexadecimal uint64"); },
                                    .Text = &HexAccess,
                                    .Create = &Detail::CreateValue<UInt64HexJsonConverter>};
    return type;
}

// A number, which is also read from its digits in a text.
template <>
const ValueType& TypeOf<UnixTimeJsonConverter>() {
    static const ValueType type = [] {
        ValueType number = TypeOf<int64_t>();
        number.Text = &SecondsAccess;
        return number;
    }();
    return type;
}

// Stored as its only member is.
template <>
const ValueType& TypeOf<JsonStringDeserializeConverter>() {
    return TypeOf<std::string>();
}

}  // namespace Veskaran::Common

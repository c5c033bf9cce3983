#include "net/rooms/NetworkProperty.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include "common/util/Guid.h"
#include "net/rooms/NetworkSerializerTextJson.h"

namespace Veskaran::VantleCommon {

namespace {

std::optional<std::string> TextIn(Common::MemberValue value) {
    return value.Type->Text ? std::optional(value.Type->Text->Get(value.Address)) : std::nullopt;
}

bool PutText(std::string_view text, Common::MemberValue value) {
    return value.Type->Text && value.Type->Text->Set(value.Address, text);
}

}  // namespace

// Numbers pass from one type to another through their stored text.
template <class T>
std::optional<std::string> NetworkPropertyNumber<T>::ConvertToBytes(Common::MemberValue value) const {
    const std::string text = NetworkSerializerTextJson::Serialize(value);
    long double wide = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), wide).ec != std::errc()) return std::nullopt;
    if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
        wide = std::nearbyint(wide);
        if (!(wide >= std::numeric_limits<T>::min() && wide <= std::numeric_limits<T>::max()))
            return std::nullopt;
    }
    const auto number = T(wide);
    return std::string(reinterpret_cast<const char*>(&number), sizeof number);
}

template <class T>
bool NetworkPropertyNumber<T>::ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const {
    if (bytes.size() < sizeof(T)) return false;
    std::conditional_t<std::is_same_v<T, bool>, uint8_t, T> raw{};
    std::memcpy(&raw, bytes.data(), sizeof raw);
    const auto number = T(raw);
    std::string error;
    return NetworkSerializerTextJson::Deserialize(NetworkSerializerTextJson::Serialize(number), value, error);
}

template class NetworkPropertyNumber<bool>;
template class NetworkPropertyNumber<uint8_t>;
template class NetworkPropertyNumber<int16_t>;
template class NetworkPropertyNumber<int32_t>;
template class NetworkPropertyNumber<int64_t>;
template class NetworkPropertyNumber<float>;

std::optional<std::string> NetworkPropertyGuid::ConvertToBytes(Common::MemberValue value) const {
    const std::optional<Common::GuidBytes> bytes = Common::GuidToBytes(TextIn(value).value_or(""));
    return bytes ? std::optional(std::string(bytes->begin(), bytes->end())) : std::nullopt;
}

bool NetworkPropertyGuid::ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const {
    Common::GuidBytes guid{};
    if (bytes.size() == guid.size()) std::ranges::copy(bytes, guid.begin());
    return PutText(Common::GuidFromBytes(guid), value);
}

std::optional<std::string> NetworkPropertyBinary::ConvertToBytes(Common::MemberValue value) const {
    return TextIn(value);
}

bool NetworkPropertyBinary::ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const {
    return PutText(bytes, value);
}

std::optional<std::string> NetworkPropertyString::ConvertToBytes(Common::MemberValue value) const {
    std::optional<std::string> text = TextIn(value);
    if (!text) return text;
    const auto continuesCharacter = [](char byte) { return (byte & 0xc0) == 0x80; };
    std::erase_if(*text, continuesCharacter);
    std::ranges::replace_if(
        *text, [](char byte) { return (byte & 0x80) != 0; }, '?');
    return text;
}

}  // namespace Veskaran::VantleCommon

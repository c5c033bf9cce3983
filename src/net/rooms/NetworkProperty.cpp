#include "net/rooms/NetworkProperty.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "common/saving/StoredEnums.h"
#include "common/saving/ValueWriter.h"
#include "common/util/Guid.h"

namespace Veskaran::VantleCommon {

using Common::ValueKind;

namespace {

std::optional<std::string> TextIn(Common::MemberValue value) {
    return value.Type->Text ? std::optional(value.Type->Text->Get(value.Address)) : std::nullopt;
}

bool PutText(std::string_view text, Common::MemberValue value) {
    return value.Type->Text && value.Type->Text->Set(value.Address, text);
}

// The nearest value of T, or none where the number is out of its range.
template <class T, class Number>
std::optional<T> As(Number number) {
    if constexpr (std::is_same_v<T, bool>) {
        return number != 0;
    } else if constexpr (std::is_floating_point_v<T>) {
        return T(number);
    } else if constexpr (std::is_floating_point_v<Number>) {
        const double whole = std::nearbyint(double(number));
        const double end = std::ldexp(1., std::numeric_limits<T>::digits);  // the first beyond the highest
        const bool fits = whole >= double(std::numeric_limits<T>::min()) && whole < end;
        return fits ? std::optional(T(whole)) : std::nullopt;
    } else {
        return std::in_range<T>(number) ? std::optional(T(number)) : std::nullopt;
    }
}

template <class T>
std::optional<T> NumberIn(Common::MemberValue value) {
    const Common::ValueType& type = *value.Type;
    switch (type.Kind) {
        case ValueKind::Boolean:
        case ValueKind::Integer:
        case ValueKind::Enumeration: return As<T>(Common::ReadInteger(type, value.Address));
        case ValueKind::Real:
            return type.Size == 4 ? As<T>(*static_cast<const float*>(value.Address))
                                  : As<T>(*static_cast<const double*>(value.Address));
        default: return std::nullopt;
    }
}

template <class T>
bool PutNumber(T number, Common::MemberValue value) {
    const Common::ValueType& type = *value.Type;
    if (type.Kind == ValueKind::Boolean) {
        *static_cast<bool*>(value.Address) = number != 0;
    } else if (type.Kind == ValueKind::Real && type.Size == 4) {
        *static_cast<float*>(value.Address) = float(number);
    } else if (type.Kind == ValueKind::Real) {
        *static_cast<double*>(value.Address) = double(number);
    } else {
        const bool isWhole = type.Kind == ValueKind::Integer || type.Kind == ValueKind::Enumeration;
        const std::optional<int64_t> whole = isWhole ? As<int64_t>(number) : std::nullopt;
        if (!whole || (type.Enumeration && !Common::IsValueOf(type.Enumeration(), *whole))) return false;
        return Common::StoreInteger(*whole, type, value.Address);
    }
    return true;
}

}  // namespace

template <class T>
std::optional<std::string> NetworkPropertyNumber<T>::ConvertToBytes(Common::MemberValue value) const {
    const std::optional<T> number = NumberIn<T>(value);
    if (!number) return std::nullopt;
    return std::string(reinterpret_cast<const char*>(&*number), sizeof *number);
}

template <class T>
bool NetworkPropertyNumber<T>::ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const {
    if (bytes.size() < sizeof(T)) return false;
    std::conditional_t<std::is_same_v<T, bool>, uint8_t, T> raw{};
    std::memcpy(&raw, bytes.data(), sizeof raw);
    return PutNumber(raw, value);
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

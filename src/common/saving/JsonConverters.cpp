#include "common/saving/JsonConverters.h"

#include <stdexcept>

#include "common/text/ParseNumber.h"

namespace Veskaran::Common {

std::string UInt64HexJsonConverter::ToStoredText() const { return Format("{0:X}", Value); }

bool UInt64HexJsonConverter::FromStoredText(std::string_view text) {
    text = Trim(text);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), Value, 16);
    return error == std::errc() && end == text.data() + text.size();
}

bool UnixTimeJsonConverter::FromStoredText(std::string_view text) {
    const std::optional<int64_t> seconds = ParseNumber<int64_t>(text);
    try {
        if (seconds) Value = UnixEpochTime(*seconds).DateTime();
        return seconds.has_value();
    } catch (const std::invalid_argument&) {
        return false;
    }
}

}  // namespace Veskaran::Common

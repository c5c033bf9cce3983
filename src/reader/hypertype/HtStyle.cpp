#include "reader/hypertype/HtStyle.h"

#include <algorithm>

#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "common/text/ParseNumber.h"
#include "common/text/Utf.h"

namespace Hypertype {

using namespace Veskaran::Common;

std::string IHtStyle::ToString() const {
    return Format("{0}{1}{2}{3}", Face(), Size(), Bold() ? "b" : "", Italic() ? "i" : "");
}

std::optional<int> IHtStyle::SizeFrom(std::string_view attr, std::string_view value) {
    constexpr int LargestSize = 200;
    const std::optional<int> size = EqualsIgnoreCase(attr, "size") ? ParseNumber<int>(value) : std::nullopt;
    return size ? std::optional(std::clamp(*size, 0, LargestSize)) : std::nullopt;
}

void HtStyle::AttributeOverride(std::string_view attr, std::string_view value) {
    if (EqualsIgnoreCase(attr, "face")) _values.Face = value;
    _values.Size = SizeFrom(attr, value).value_or(_values.Size);
}

HtSize HtFont::Measure(std::string_view text) const {
    return {int(ToUtf16(text).size()) * WhiteSize(), _style.Size()};
}

}  // namespace Hypertype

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

// A size of "500" becomes 200 and "-3" becomes 0; one that isn't a number changes nothing.
void IHtStyle::AttributeOverride(std::string_view attr, std::string_view value) {
    constexpr int LargestSize = 200;  // that can be drawn
    if (EqualsIgnoreCase(attr, "face")) SetFace(value);
    if (const auto size = EqualsIgnoreCase(attr, "size") ? ParseNumber<int>(value) : std::nullopt)
        SetSize(std::clamp(*size, 0, LargestSize));
}

// Counts UTF-16 units: "abc" at size 16 is 24 wide and 16 high.
HtSize HtFont::Measure(std::string_view text) const {
    return {int(ToUtf16(text).size()) * WhiteSize(), _style.Size()};
}

}  // namespace Hypertype

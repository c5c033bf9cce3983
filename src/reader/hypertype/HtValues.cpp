/*
 * Turns the value types into text and colours back from text, and defines the named colours. Parse
 * tries the names first and then the "#" forms, which it brings to eight hex digits before reading
 * them as one number. Text that is neither gives the caller's onError.
 */
#include "reader/hypertype/HtValues.h"

#include <charconv>

#include "common/text/Format.h"

namespace Hypertype {

using Veskaran::Common::Format;

std::string HtRect::ToString() const {
    return Format("(X:{0} Y:{1} Width:{2} Height:{3})", X, Y, Width, Height);
}
std::string HtSize::ToString() const { return Format("(Width:{0} Height:{1})", Width, Height); }
std::string HtPoint::ToString() const { return Format("(X:{0} Y:{1})", X, Y); }
// Two capital hex digits for each part, with alpha in brackets: orange is "FFA500(FF)".
std::string HtColor::ToString() const { return Format("{0:X2}{1:X2}{2:X2}({3:X2})", R, G, B, A); }

// As constexpr they are ready before any start-up code runs, so other statics, such as the default
// colours of HtEngine, can copy them. Only transparent has an alpha of 0. The value of _error
// equals red, so a caller who must tell a failure from red has to pass an onError of its own.
constexpr HtColor HtColor::transparent{},
    HtColor::_error = RGBA(255, 0, 0), HtColor::maroon = RGBA(128, 0, 0), HtColor::red = RGBA(255, 0, 0),
    HtColor::orange = RGBA(255, 165, 0), HtColor::yellow = RGBA(255, 255, 0),
    HtColor::olive = RGBA(128, 128, 0), HtColor::purple = RGBA(128, 0, 128),
    HtColor::fuchsia = RGBA(255, 0, 255), HtColor::white = RGBA(255, 255, 255),
    HtColor::lime = RGBA(0, 255, 0), HtColor::green = RGBA(0, 128, 0), HtColor::navy = RGBA(0, 0, 128),
    HtColor::blue = RGBA(0, 0, 255), HtColor::aqua = RGBA(0, 255, 255), HtColor::teal = RGBA(0, 128, 128),
    HtColor::black = RGBA(0, 0, 0), HtColor::silver = RGBA(192, 192, 192),
    HtColor::gray = RGBA(128, 128, 128);

HtColor HtColor::Parse(std::string_view text, HtColor onError) {
    static constexpr std::pair<std::string_view, HtColor> Named[] = {{"transparent", transparent},
                                                                     {"maroon", maroon},
                                                                     {"red", red},
                                                                     {"orange", orange},
                                                                     {"yellow", yellow},
                                                                     {"olive", olive},
                                                                     {"purple", purple},
                                                                     {"fuchsia", fuchsia},
                                                                     {"white", white},
                                                                     {"lime", lime},
                                                                     {"green", green},
                                                                     {"navy", navy},
                                                                     {"blue", blue},
                                                                     {"aqua", aqua},
                                                                     {"teal", teal},
                                                                     {"black", black},
                                                                     {"silver", silver},
                                                                     {"gray", gray}};
    // The match is exact, so "Red" isn't found. _error isn't in the table and can't be asked for
    // by name.
    for (const auto& [name, color] : Named)
        if (name == text) return color;
    if (!text.starts_with('#')) return onError;

    std::string digits(text.substr(1));
    // The short form doubles each digit, and then full alpha is added: "F80" becomes "FF8800" and
    // then "FF8800FF".
    if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
    if (digits.size() == 6) digits += "FF";
    uint32_t value = 0;
    const char* end = digits.data() + digits.size();
    // Any other length fails, "#" alone included. Eight hex digits fit into 32 bits, so overflow
    // can't occur; a stop before the end means that a character wasn't a hex digit.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end) return onError;
    // Red is in the highest byte: FF8800FF gives 255, 136, 0 and alpha 255. RAW packs the parts
    // the other way round, with red lowest.
    return RGBA(uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value));
}

}  // namespace Hypertype

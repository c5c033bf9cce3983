#include "common/text/AlphabeticalOrder.h"

#include <cctype>
#include <string>

namespace Veskaran::Common {
namespace {

std::string PlainLetters(std::string_view text) {
    // From U+00C0 and again from U+00E0, which UTF-8 writes behind the byte C3.
    constexpr std::string_view Unmarked = "aaaaaaaceeeeiiiidnooooo*ouuuuyts";
    std::string plain;
    for (size_t at = 0; at < text.size(); ++at)
        if (text[at] == '\xC3' && at + 1 < text.size())
            plain += Unmarked[size_t(text[++at] & 31)];
        else
            plain += char(std::tolower(static_cast<unsigned char>(text[at])));
    return plain;
}

}  // namespace

bool AlphabeticalOrder::operator()(std::string_view a, std::string_view b) const {
    return std::pair(PlainLetters(a), a) < std::pair(PlainLetters(b), b);
}

}  // namespace Veskaran::Common

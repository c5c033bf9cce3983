/*
 * Escapes text byte by byte and builds query strings from the escaped pairs.
 */
#include "common/util/WebAddress.h"

#include "common/text/Format.h"

namespace Veskaran::Common {

std::string EscapeHttpURL(std::string_view text) {
    constexpr std::string_view Plain = "-._~*()";
    std::string escaped;
    for (const char letter : text) {
        const bool isAlphanumeric = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                                    (letter >= 'a' && letter <= 'z');
        // A space becomes "%20". The cast keeps bytes above 127 from turning negative where char
        // is signed.
        if (isAlphanumeric || Plain.find(letter) != Plain.npos)
            escaped += letter;
        else
            escaped += Format("%{0:x2}", static_cast<unsigned char>(letter));
    }
    return escaped;
}

// The url should have no query of its own, as the first pair follows a "?". An empty map returns
// it unchanged; a = "1 2" and b = "x" append "?a=1%202&b=x".
std::string UrlQueryString(std::string_view url, const OrderedMap<std::string, std::string>& query) {
    std::string address(url);
    char separator = '?';
    for (const auto& [key, value] : query) {
        address += separator + EscapeHttpURL(key) + "=" + EscapeHttpURL(value);
        separator = '&';
    }
    return address;
}

}  // namespace Veskaran::Common

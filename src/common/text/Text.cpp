/*
 * Trims, splits and replaces within texts; trimmed texts and parts are views into the caller's
 * text, which must outlive them.
 */
#include "common/text/Text.h"

#include <algorithm>

namespace Veskaran::Common {

std::string_view TrimStart(std::string_view text, std::string_view letters) {
    return text.substr(std::min(text.find_first_not_of(letters), text.size()));
}

std::string_view TrimEnd(std::string_view text, std::string_view letters) {
    // When nothing is left, npos + 1 wraps round to 0 and gives an empty text.
    return text.substr(0, text.find_last_not_of(letters) + 1);
}

std::string_view Trim(std::string_view text, std::string_view letters) {
    return TrimEnd(TrimStart(text, letters), letters);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end = text.find(separator); end != text.npos; end = text.find(separator)) {
        parts.push_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    // What stands behind the last separator, empty or not: "a,b," has three parts.
    parts.push_back(text);
    return parts;
}

std::string Replace(std::string text, std::string_view from, std::string_view to) {
    // An empty one would be found at the same place for ever.
    if (from.empty()) return text;
    std::string result;
    size_t start = 0;
    for (size_t at; (at = text.find(from, start)) != text.npos; start = at + from.size())
        result.append(text, start, at - start).append(to);
    return result.append(text, start);
}

}  // namespace Veskaran::Common

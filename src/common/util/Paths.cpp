/*
 * Joins resource paths with forward slashes and makes names fit for the file system.
 */
#include "common/util/Paths.h"

#include <algorithm>

#include "common/text/Text.h"

namespace Veskaran::Common {
namespace {

constexpr std::string_view PathSeparators = "/\\";

#ifdef _WIN32
// The length is given because the text begins with a zero character, which would otherwise end it.
constexpr std::string_view InvalidInFileNames(
    "\x00\x01\x02\x03\x04\x05\x06\x07\x08\x09\x0A\x0B\x0C\x0D\x0E\x0F\x10\x11\x12\x13\x14\x15\x16\x17\x18\x19"
    "\x1A\x1B\x1C\x1D\x1E\x1F\"<>|:*?\\/",
    41);
#else
constexpr std::string_view InvalidInFileNames("\0/", 2);
#endif

}  // namespace

std::string VantlePath::CombineTwo(std::string_view first, std::string_view second) {
    // A part that stands alone is returned as it is, backslashes included.
    if (first.empty() || second.empty()) return std::string(first.empty() ? second : first);
    return ChangeSlashes(std::string(TrimEnd(first, PathSeparators)) + "/" +
                         std::string(TrimStart(second, PathSeparators)));
}

std::string VantlePath::ChangeSlashes(std::string_view path) {
    std::string changed(path);
    std::replace(changed.begin(), changed.end(), '\\', '/');
    return changed;
}

std::string MakeValidFileName(std::string_view name) {
    std::string valid;
    while (!name.empty()) {
        const std::string_view rest = TrimStart(name, InvalidInFileNames);
        const bool onlyDotsFollow = rest.starts_with('.') && TrimStart(rest, ".").empty();
        if (onlyDotsFollow) return valid + "_";
        if (rest.size() < name.size()) valid += '_';
        valid += rest.substr(0, 1);
        // The rest is empty after invalid characters at the end, and substr(1) would then throw.
        name = rest.substr(std::min(rest.size(), size_t(1)));
    }
    return valid;
}

}  // namespace Veskaran::Common

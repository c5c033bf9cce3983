#include "common/core/CommandLine.h"

#include <algorithm>

#include "common/text/LetterCase.h"
#include "common/text/ParseNumber.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::Common {

void CommandLine::AddCommandLineArgs(const std::vector<std::string>& args) {
    _args.insert(_args.end(), args.begin(), args.end());
}

bool CommandLine::HasCommandLineArg(std::string_view arg) { return Contains(_args, arg); }

std::optional<std::string> CommandLine::GetCommandLineArgString(std::string_view arg) {
    const auto flag = std::find_if(_args.begin(), _args.end(), [&](const std::string& candidate) {
        return EqualsIgnoreCase(candidate, arg);
    });
    if (flag == _args.end() || std::next(flag) == _args.end()) return std::nullopt;
    return *std::next(flag);
}

std::optional<int> CommandLine::GetCommandLineArgInt(std::string_view arg) {
    const auto value = GetCommandLineArgString(arg);
    return value ? ParseNumber<int>(*value) : std::nullopt;
}

std::optional<float> CommandLine::GetCommandLineArgFloat(std::string_view arg) {
    const auto value = GetCommandLineArgString(arg);
    return value ? ParseNumber<float>(*value) : std::nullopt;
}

std::optional<bool> CommandLine::GetCommandLineArgBool(std::string_view arg) {
    const auto value = GetCommandLineArgString(arg);
    if (!value) return std::nullopt;
    const std::string_view word = Trim(*value);
    if (EqualsIgnoreCase(word, "true")) return true;
    if (EqualsIgnoreCase(word, "false")) return false;
    return std::nullopt;
}

}  // namespace Veskaran::Common

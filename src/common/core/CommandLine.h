#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Veskaran::Common {

// The program's arguments. They are added while it starts, on the main thread, and only read from then on.
class CommandLine {
public:
    static void AddCommandLineArgs(const std::vector<std::string>& args);
    static void AddCommandLineArgs(int count, const char* const* args) {
        AddCommandLineArgs(std::vector<std::string>(args, args + count));
    }
    static const std::vector<std::string>& GetCommandLineArgs() { return _args; }

    // Minds upper and lower case.
    static bool HasCommandLineArg(std::string_view arg);

    // The argument after the first one like this, whatever the case. None when the flag is absent, stands
    // last or, for the typed forms, has a value that can't be read.
    static std::optional<std::string> GetCommandLineArgString(std::string_view arg);
    static std::optional<int> GetCommandLineArgInt(std::string_view arg);
    static std::optional<float> GetCommandLineArgFloat(std::string_view arg);
    static std::optional<bool> GetCommandLineArgBool(std::string_view arg);

protected:
    inline static std::vector<std::string> _args;
};

}  // namespace Veskaran::Common

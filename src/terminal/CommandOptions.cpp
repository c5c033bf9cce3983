/*
 * Reads a command's arguments from left to right and writes each value straight through the
 * pointer that its option carries. The kind of pointer decides whether an argument is a switch or
 * takes the next one as its value. The first mistake ends the reading with 2 and a request for
 * help with 0, while no exit code means that the command may run.
 */
#include "terminal/CommandOptions.h"

#include <algorithm>
#include <charconv>
#include <iostream>

#include "common/text/Format.h"

namespace Veskaran::QuorvelEngine {
namespace {

void PrintUsage(std::string_view command, std::span<const CommandOption> options) {
    // Stands in the order of the variant's types, whose index picks the entry: an int is shown as
    // "--seed N". A new type needs its entry at the same place.
    constexpr std::string_view Placeholders[] = {"", " N", " FILE"};
    std::cout << Common::Format("usage: quorvel {0} [options]\n", command);
    for (const CommandOption& option : options)
        std::cout << Common::Format("  {0,-16} {1}\n",
                                    std::string(option.Name).append(Placeholders[option.Value.index()]),
                                    option.Help);
}

// Says what is wrong with the value, or nothing.
std::string ReadOptionValue(const CommandOption& option, const std::string& text) {
    if (std::string* const* file = std::get_if<std::string*>(&option.Value)) {
        **file = text;
        return {};
    }
    int& number = *std::get<int*>(option.Value);
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    // The number must fill the whole text and lie in range: "12x" stops early, and "+5" isn't read
    // at all.
    if (read.ec == std::errc() && read.ptr == end && number >= option.Lowest && number <= option.Highest)
        return {};
    return Common::Format("\"{0}\" is a bad value for {1}, which takes a number from {2} to {3}", text,
                          option.Name, option.Lowest, option.Highest);
}

}  // namespace

std::optional<int> ReadCommandOptions(std::string_view command, std::span<const CommandOption> options,
                                      const std::vector<std::string>& arguments) {
    for (size_t index = 0; index < arguments.size(); ++index) {
        const std::string& argument = arguments[index];
        if (argument == "--help") {
            PrintUsage(command, options);
            return 0;
        }
        // Only the exact name matches, so "--seed=5" isn't understood.
        const auto option = std::ranges::find(options, argument, &CommandOption::Name);
        std::string mistake;
        if (option == options.end())
            mistake = argument + " isn't understood";
        else if (bool* const* isOn = std::get_if<bool*>(&option->Value))
            **isOn = true;
        else if (++index == arguments.size())
            mistake = argument + " needs a value";
        else
            mistake = ReadOptionValue(*option, arguments[index]);
        if (mistake.empty()) continue;
        std::cerr << Common::Format("{0}: {1}\n", command, mistake);
        return 2;
    }
    return std::nullopt;
}

}  // namespace Veskaran::QuorvelEngine

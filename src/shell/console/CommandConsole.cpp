/*
 * Keeps one table of named commands for the whole program and runs typed lines against it. A line
 * is cut into tokens, the first is looked up in small letters, and the rest go to the command's
 * stored function, which parses them and calls the setter. What the user should see goes out
 * through the print event. The table has no lock, so registering and running belong on one thread.
 */
#include "shell/console/CommandConsole.h"

#include <cmath>
#include <map>

#include "common/logging/Log.h"
#include "common/text/LetterCase.h"

namespace Veskaran::VantleCommon {
namespace {

// A phrase in quotes has at least one character and stays on its line; any other token ends at a blank.
size_t EndOfToken(std::string_view line, size_t start) {
    if (line[start] == '"') {
        const size_t closing = line.find('"', start + 2);
        // In [say "a b" c] the quote at 4 finds its partner at 8 and the token ends at 9. Without
        // a line break the search gives npos, which is greater than any position, so the phrase
        // counts.
        if (closing != line.npos && line.find('\n', start) > closing) return closing + 1;
    }
    return std::min(line.find(' ', start), line.size());
}

// The tokens are views into the line, which must outlive them.
std::vector<std::string_view> Tokens(std::string_view line) {
    std::vector<std::string_view> tokens;
    for (size_t start = line.find_first_not_of(' '); start != line.npos;) {
        const size_t end = EndOfToken(line, start);
        tokens.push_back(line.substr(start, end - start));
        // A token has at least one character, so the loop moves on. No blank is needed after a
        // closing quote: ["a"b] gives two tokens.
        start = line.find_first_not_of(' ', end);
    }
    return tokens;
}

}  // namespace

struct CommandConsole::CommandInfo {
    std::string HelpDescription;
    size_t ParameterCount;
    CommandSetterParser SetterParser;
    CommandValueStringGetter ValueStringGetter;
};

// The transparent comparison lets a string_view be looked up without making a string.
struct CommandConsole::Registry : std::map<std::string, CommandInfo, std::less<>> {};

CommandConsole::Registry& CommandConsole::Commands() {
    // Made on first use, so commands can be registered while other static objects are still being
    // built.
    static Registry commands;
    return commands;
}

// The pointer holds until that command is removed; adding others doesn't move it.
const CommandConsole::CommandInfo* CommandConsole::Find(std::string_view command) {
    const auto found = Commands().find(command);
    return found == Commands().end() ? nullptr : &found->second;
}

void CommandConsole::AddCommand(std::string_view command, std::string_view helpDescription,
                                std::string_view parameterDescription, size_t parameterCount,
                                CommandSetterParser setterParser,
                                CommandValueStringGetter valueStringGetter) {
    const std::string name = Common::ToLower(command);
    CommandInfo info{Common::Format("{0} Usage: {1} {2}", helpDescription, command, parameterDescription),
                     parameterCount, std::move(setterParser), std::move(valueStringGetter)};
    // The first registration stays in force, and a second one under the same name is dropped.
    if (!Commands().emplace(name, std::move(info)).second)
        Log::Error("CommandConsole.AddCommand: command already exists: {0}", name);
}

void CommandConsole::RegisterSimpleBoolCommand(std::string_view command, std::string_view helpDescription,
                                               SimpleBoolCommandVar& variable) {
    RegisterCommand<bool>(
        command, helpDescription, "[true|false]",
        [&variable](bool value) { return variable.SetValue(value); },
        [&variable] { return variable.GetValue(); });
}

void CommandConsole::DeregisterCommand(std::string_view command) { Commands().erase(std::string(command)); }

std::vector<std::string> CommandConsole::CommandNames() {
    std::vector<std::string> names;
    for (const auto& [name, info] : Commands()) names.push_back(name);
    return names;
}

bool CommandConsole::IsCommandRegistered(std::string_view command) { return Find(command) != nullptr; }

std::optional<std::string> CommandConsole::GetHelpDescription(std::string_view command) {
    const CommandInfo* info = Find(command);
    return info ? std::optional(info->HelpDescription) : std::nullopt;
}

int CommandConsole::GetCommandParameterCount(std::string_view command) {
    const CommandInfo* info = Find(command);
    return info ? int(info->ParameterCount) : 0;
}

bool CommandConsole::Execute(std::string_view line, std::optional<Vantle::Routine>& routine) {
    routine.reset();
    const std::vector<std::string_view> tokens = Tokens(line);
    const CommandInfo* found = tokens.empty() ? nullptr : Find(Common::ToLower(tokens.front()));
    if (!found) {
        Print("Command not found");
        return false;
    }
    // Removal would destroy the stored function during its own call, so a copy is run.
    const CommandInfo command = *found;  // which may remove itself
    // A command was found, so there is a first token to cut off.
    const auto arguments = std::span(tokens).subspan(1);
    if (arguments.empty() && command.ParameterCount > 0) {
        Print(command.ValueStringGetter ? command.ValueStringGetter() : command.HelpDescription);
        return true;
    }
    // A wrong number of arguments is refused before the setter runs, and prints the help just as a
    // refused value does. An unreadable argument also gives false, but without the help.
    const Outcome outcome = arguments.size() == command.ParameterCount
                                ? command.SetterParser(arguments, routine)
                                : Outcome::Refused;
    if (outcome == Outcome::Refused) Print(command.HelpDescription);
    return outcome == Outcome::Done;
}

std::optional<bool> CommandConsole::ParseBool(std::string_view token) {
    if (Common::EqualsIgnoreCase(token, "true")) return true;
    if (Common::EqualsIgnoreCase(token, "false")) return false;
    return std::nullopt;
}

std::optional<float> CommandConsole::ParseFinite(std::string_view token) {
    // Infinity and NaN are turned away even if they parse, so a setter gets only finite numbers.
    const std::optional<float> number = Common::ParseNumber<float>(token);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

SAVED_MEMBERS(SimpleBoolCommandVar, Value)

bool SimpleBoolCommandVar::SetValue(bool value) {
    Value = value;
    CommandConsole::Print("Value set to {0}", value);
    return true;
}

}  // namespace Veskaran::VantleCommon

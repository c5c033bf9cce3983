#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/saving/Saved.h"
#include "common/text/ParseNumber.h"
#include "common/weak/WeakEvent.h"
#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

class SimpleBoolCommandVar;

// The developer's named commands, which read and change values while the game runs:
//
//     CommandConsole::RegisterCommand<float>("a_musicvolume", "", "[0-1]",
//         [this](float volume) { return SetMusicVolume(volume); },       // false refuses the value
//         [this] { return Format("{0}", MusicVolume()); });              // printed for the bare name
//
// The object that registers a command removes the command before its own end.
class CommandConsole {
public:
    using CommandValueStringGetter = std::function<std::string()>;

    inline static Common::WeakEvent<const std::string&> PrintEvent;

    // The arguments may be texts, numbers, bool and enumerations.
    template <class... T, class Setter>
    static void RegisterCommand(std::string_view command, std::string_view helpDescription,
                                std::string_view parameterDescription, Setter setter,
                                CommandValueStringGetter valueStringGetter = nullptr) {
        const auto run = [setter](std::optional<Vantle::Routine>&, T... values) { return setter(values...); };
        AddCommand(command, helpDescription, parameterDescription, sizeof...(T), Adapt<T...>(run),
                   std::move(valueStringGetter));
    }
    // The setter gives a routine, for work over several frames.
    template <class... T, class Setter>
    static void RegisterCoroutine(std::string_view command, std::string_view helpDescription,
                                  std::string_view parameterDescription, Setter setter,
                                  CommandValueStringGetter valueStringGetter = nullptr) {
        const auto run = [setter](std::optional<Vantle::Routine>& routine, T... values) {
            routine = setter(values...);
            return true;
        };
        AddCommand(command, helpDescription, parameterDescription, sizeof...(T), Adapt<T...>(run),
                   std::move(valueStringGetter));
    }
    static void RegisterSimpleBoolCommand(std::string_view command, std::string_view helpDescription,
                                          SimpleBoolCommandVar& variable);
    static void DeregisterCommand(std::string_view command);

    // Names are kept in small letters and asked for as they are kept.
    static std::vector<std::string> CommandNames();
    static bool IsCommandRegistered(std::string_view command);
    static std::optional<std::string> GetHelpDescription(std::string_view command);
    static int GetCommandParameterCount(std::string_view command);

    // Runs a typed line. The routine of a command that has one is the caller's to step.
    static bool Execute(std::string_view line, std::optional<Vantle::Routine>& routine);

    template <class M>
    static bool ParseCommandArgument(std::string_view token, M& value) {
        const std::optional<M> parsed = Parse<M>(token);
        value = parsed.value_or(M{});
        return parsed.has_value();
    }

    template <class... T>
    static void Print(std::string_view format, const T&... arguments) {
        PrintEvent.Raise(sizeof...(T) == 0 ? std::string(format) : Common::Format(format, arguments...));
    }

private:
    enum class Outcome { Done, Refused, Unreadable };
    // Gets as many tokens as the command has arguments.
    using CommandSetterParser =
        std::function<Outcome(std::span<const std::string_view>, std::optional<Vantle::Routine>&)>;
    struct CommandInfo;
    struct Registry;

    template <class M>
    static std::optional<M> Parse(std::string_view token) {
        if constexpr (std::is_same_v<M, std::string>)
            return std::string(Common::Trim(token, "\""));
        else if constexpr (std::is_same_v<M, bool>)
            return ParseBool(token);
        else if constexpr (std::is_enum_v<M>)
            return ParseIgnoringCase<M>(token);
        else if constexpr (std::is_floating_point_v<M>)
            return ParseFinite(token);
        else
            return Common::ParseNumber<M>(token);
    }
    static std::optional<bool> ParseBool(std::string_view token);
    static std::optional<float> ParseFinite(std::string_view token);

    template <class... T, class Run>
    static CommandSetterParser Adapt(Run run) {
        return [run](std::span<const std::string_view> tokens, std::optional<Vantle::Routine>& routine) {
            const auto parseAndRun = [&](T... values) {
                [[maybe_unused]] auto token = tokens.begin();
                if (!(ParseCommandArgument(*token++, values) && ...)) return Outcome::Unreadable;
                return run(routine, values...) ? Outcome::Done : Outcome::Refused;
            };
            return parseAndRun(T{}...);
        };
    }

    static Registry& Commands();
    static const CommandInfo* Find(std::string_view command);
    static void AddCommand(std::string_view command, std::string_view helpDescription,
                           std::string_view parameterDescription, size_t parameterCount,
                           CommandSetterParser setterParser, CommandValueStringGetter valueStringGetter);
};

// A switch that can be registered as a command.
class SimpleBoolCommandVar {
public:
    SimpleBoolCommandVar(bool value = false) : Value(value) {}
    operator bool() const { return Value; }

    bool SetValue(bool value);
    std::string GetValue() const { return Common::Format("{0}", Value); }

    bool Value;

    SAVED_RECORD(SimpleBoolCommandVar)
};

}  // namespace Veskaran::VantleCommon

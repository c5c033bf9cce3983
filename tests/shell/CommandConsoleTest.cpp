/*
 * Types lines into the command console and checks both whether Execute reports success and what is
 * heard. Hear collects the console's printed text in Heard, where the test commands write as well,
 * so one string shows the full effect of a line. Commands are registered statically and would
 * outlast a test, so the fixture's destructor removes them all.
 */
#include "shell/console/CommandConsole.h"

#include <gtest/gtest.h>

#include "common/core/Platform.h"

namespace Veskaran::VantleCommon {
namespace {

using Common::Format;

struct CommandConsoleTest : testing::Test, Vantle::Trackable {
    CommandConsoleTest() { CommandConsole::PrintEvent.Add(this, &CommandConsoleTest::Hear); }
    ~CommandConsoleTest() override {
        for (const std::string& name : CommandConsole::CommandNames())
            CommandConsole::DeregisterCommand(name);
    }
    void Hear(const std::string& text) { Heard += text; }

    std::string Heard;
    std::optional<Vantle::Routine> Routine;
};

TEST_F(CommandConsoleTest, RunsTypedLines) {
    const auto tell = [this](auto... values) {
        ((Heard += Format("<{0}>", values)), ...);
        return true;
    };
    SimpleBoolCommandVar fog;
    CommandConsole::RegisterSimpleBoolCommand("r_fog", "", fog);
    CommandConsole::RegisterCommand<float>(
        "A_Volume", "", "[0-1]", [&](float volume) { return volume <= 1 && tell(volume); },
        [] { return "0.8"; });
    CommandConsole::RegisterCommand<std::string, int, Common::DeviceScreen>("say", "Talks.", "<what>", tell);
    CommandConsole::RegisterCommand<>("ping", "", "", tell);
    // Usage is printed for a wrong number of arguments or when the handler returns false, as it
    // does for volume 3. A value that can't be read fails silently: "nan" never reaches the
    // handler, whose comparison would be false and bring up the usage. A quoted "1" is no int, an
    // enum wants its name and not a number, and an unclosed quote is dropped, its word ending at
    // the blank.
    const struct {
        const char* Line;
        bool Ran;
        const char* Heard;
    } cases[] = {
        {"  a_VOLUME   0.5 ", true, "<0.5>"},
        {"a_volume", true, "0.8"},
        {"a_volume 3", false, " Usage: A_Volume [0-1]"},
        {"a_volume 0 1", false, " Usage: A_Volume [0-1]"},
        {"a_volume 0,5", false, ""},
        {"a_volume nan", false, ""},
        {"r_fog TRUE", true, "Value set to True"},
        {"r_fog 1", false, ""},
        {"say", true, "Talks. Usage: say <what>"},
        {"say \"good day\" -2 tablet", true, "<good day><-2><Tablet>"},
        {"say \"\" +7 Phone", true, "<><7><Phone>"},
        {"say \"open 1 Phone", true, "<open><1><Phone>"},
        {"say x \"1\" Phone", false, ""},
        {"say x 1 0", false, ""},
        {"ping", true, ""},
        {"ping me", false, " Usage: ping "},
        {"   ", false, "Command not found"},
    };
    for (const auto& typed : cases) {
        Heard.clear();
        EXPECT_EQ(CommandConsole::Execute(typed.Line, Routine), typed.Ran) << typed.Line;
        EXPECT_EQ(Heard, typed.Heard) << typed.Line;
    }
}

// The co_return makes this a coroutine, and its body waits to be run: Execute prints nothing,
// RunToEnd prints 3, 2, 1.
Vantle::Routine CountDown(int from) {
    for (; from > 0; --from) CommandConsole::Print("{0}", from);
    co_return;
}

TEST_F(CommandConsoleTest, HandsARoutineToTheCallerAndKeepsTheFirstOfOneName) {
    CommandConsole::RegisterCoroutine<int>("Count", "", "", &CountDown);
    // Names differing only in case are the same. Had this one replaced the first, Execute would
    // return false.
    CommandConsole::RegisterCommand<>("count", "", "", [] { return false; });
    ASSERT_TRUE(CommandConsole::Execute("count 3", Routine));
    EXPECT_EQ(Heard, "");
    Routine->RunToEnd();
    EXPECT_EQ(Heard, "321");
}

}  // namespace
}  // namespace Veskaran::VantleCommon

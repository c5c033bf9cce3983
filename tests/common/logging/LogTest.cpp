#include "common/logging/Log.h"

#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <regex>
#include <sstream>
#include <thread>

#include "common/core/Platform.h"
#include "common/logging/LogService.h"
#include "common/logging/LoggerMemory.h"
#include "common/logging/LoggerScreen.h"
#include "common/logging/VantleLogListener.h"
#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::Common {
namespace fs = std::filesystem;
namespace {

class LogTest : public ServiceWorld, public Vantle::Trackable {
protected:
    LogTest() {
        RegisterService<LogService>("Log");
        LogService::EventError.Add(this, &LogTest::OnError);
    }

    void Start() { LogService::GenerateSingletonInstance(); }
    void Restart() {
        Vantle::World::Clear();
        Start();
    }
    static std::string ContentOf(const fs::path& file) {
        std::ostringstream content;
        content << std::ifstream(file).rdbuf();
        return content.str();
    }
    // Without the times of day and the stacks.
    static std::string Written() {
        Log::Flush();
        const std::string text = ContentOf(LogService::Instance()->OutputFilePath());
        return std::regex_replace(text, std::regex("(^|\n)\\d+:\\d\\d:\\d\\d: |\n  at [^\n]*"), "$1");
    }

    void OnError(LogTag tag, LogErrorType type, const std::string& text) {
        _announced += NameOf(tag) + " " + NameOf(type) + " " + text.substr(0, text.find('\n')) + ";";
        Log::Error("about an error");
    }

    std::string _announced;
};

TEST_F(LogTest, WritesWhatItsAreasAllow) {
    Start();
    Log::Warn(LogTag::Combat, "no target");
    Log::Warn(LogTag::Network, "area is off");
    Log::Warn("a {0} {1}", 5, "b");
    Log::Warn("as it is {0}");
    Log::Warn("{0}",
              "a\x1B[2J\xC2\x9B"
              "2J \xC2\xA7\tb");
    EXPECT_TRUE(Log::CheckWarn(LogTag::None, true, "fine"));
    EXPECT_THROW(Log::FatalError("over {0}", 1), FatalErrorException);
    LogService::SetEnableLogging(false);
    Log::Error("switched off");
    EXPECT_FALSE(Log::CheckError(LogTag::Network, false, "checked"));
    LogService::SetEnableLogging(true);
    EXPECT_EQ(Written(),
              "Warning: Combat: no target\nWarning: a 5 b\nWarning: as it is {0}\n"
              "Warning: a?[2J??2J \xC2\xA7\tb\nover 1\n"
              "ERROR: Network: checked\n");
}

TEST_F(LogTest, AnErrorIsCountedFlushedAndAnnouncedOnce) {
    Start();
    const int before = LogService::NumErrors();
    Log::Error(LogTag::Combat, "a {0}", 5);
    EXPECT_EQ(LogService::NumErrors(), before + 2) << "the subscriber's own is written too";
    EXPECT_EQ(_announced, "Combat None a 5;");
    const std::string written = ContentOf(LogService::Instance()->OutputFilePath());
    const size_t stack = written.find("ERROR: Combat: a 5\n  at ");
    ASSERT_NE(stack, std::string::npos);
    EXPECT_NE(written.find("AnErrorIsCountedFlushedAndAnnouncedOnce_Test::TestBody()\n", stack),
              std::string::npos);
    _announced.clear();
    Log::ErrorWithoutStack(LogErrorType::Exception, "x {y}");
    EXPECT_EQ(_announced, "None Exception x {y};");
}

TEST_F(LogTest, TellsOfDamagedPreferences) {
    fs::create_directories(Vantle::DataFolder());
    for (const char* file : {"preferences.json", "preferences.json.copy"})
        std::ofstream(Vantle::DataFolder() / file) << "{";
    Vantle::World::NewObject("listener").AddComponent<VantleLogListener>();
    Start();
    EXPECT_NE(Written().find("ERROR: "), std::string::npos);
}

TEST_F(LogTest, LosesNoLineOfOtherThreadsAndKeepsTheirOrder) {
    Start();
    constexpr int Threads = 4, Lines = 500;
    std::vector<std::thread> threads;
    for (int t = 0; t < Threads; ++t)
        threads.emplace_back([t] {
            for (int i = 0; i < Lines; ++i) Log::Warn("{0} {1}", t, i);
            Log::ErrorWithoutStack(LogErrorType::None, "end of {0}", t);
        });
    for (int i = 0; i < 20; ++i) {
        Log::Warn("main");
        Vantle::World::RunFrame();
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(_announced, "");

    const fs::path file = LogService::Instance()->OutputFilePath();
    Vantle::World::Clear();  // writes what is still waiting
    std::ifstream log(file);
    int next[Threads] = {}, ended = 0, ownLines = 0;
    for (std::string line; std::getline(log, line);) {
        int thread, number;
        const size_t text = line.find(": ", line.find(": ") + 2) + 2;
        if (std::sscanf(line.c_str() + text, "%d %d (thread: ", &thread, &number) == 2) {
            EXPECT_EQ(number, next[thread]++);
        }
        ended += line.find("end of") != std::string::npos;
        ownLines += line.ends_with("main");
    }
    for (const int lines : next) EXPECT_EQ(lines, Lines);
    EXPECT_EQ(ended, Threads);
    EXPECT_EQ(ownLines, 20);
}

TEST_F(LogTest, TheFileFollowsItsName) {
    Start();
    LogService& log = *LogService::Instance();
    const fs::path first = log.OutputFilePath();
    EXPECT_TRUE(std::regex_match(first.filename().string(),
                                 std::regex("log_\\d{4}-\\d\\d-\\d\\d_\\d\\d-\\d\\d-\\d\\d-[AP]M\\.txt")));
    std::ostringstream nothing;
    EXPECT_TRUE(log.CopyToStream(nothing, false)) << "before the first line";
    Log::Warn("early");
    log.SetName("p1/x");
    Log::Warn("late");
    EXPECT_EQ(log.OutputFilePath().filename(), "p1_x_" + first.filename().string());
    EXPECT_FALSE(fs::exists(first));
    EXPECT_EQ(Written(), "Warning: early\nWarning: late\n");
    EXPECT_EQ(Vantle::Preferences::GetString("LOG_LAST_FILE_PATH"), log.OutputFilePath().string());

    std::ostringstream tail;
    EXPECT_TRUE(log.CopyToStream(tail, false, 5));
    Log::Warn("after the copy");
    EXPECT_EQ(tail.str(), "late\n");
    EXPECT_TRUE(Written().ends_with("late\nWarning: after the copy\n"));
    bool isCopied = true;
    std::thread([&] { isCopied = log.CopyToStream(tail, false); }).join();
    EXPECT_FALSE(isCopied);
}

TEST_F(LogTest, APhoneKeepsNoLogOfThePreviousRun) {
    for (const PlatformType type : {PlatformType::DRMFree, PlatformType::Android}) {
        Platform::SetPlatform(type, ToResourcePlatform(type));
        Start();
        LogService::Instance()->SetName("previous");
        Log::Warn("kept");
        Restart();
        std::ostringstream copy;
        EXPECT_EQ(LogService::Instance()->CopyToStream(copy, true, 5), IsStandalone(type));
        EXPECT_EQ(copy.str(), IsStandalone(type) ? "kept\n" : "");
    }
}

TEST_F(LogTest, TheCommandLineGivesPathAndLimit) {
    const fs::path path = Vantle::DataFolder() / "chosen.txt";
    int raised = 0;
    struct Counter : Vantle::Trackable {
        int& Raised;
        explicit Counter(int& raised) : Raised(raised) {}
        void Count() {
            if (++Raised < 9) Log::Warn("counted");  // which mustn't call it again
        }
    } counter(raised);
    LogService::EventOnceMaxLogSizeExceeded.Add(&counter, &Counter::Count);

    Arguments::Set({"-log", path.string(), "-max_log_size", "many"});
    Start();
    LogService::Instance()->SetName("user");
    EXPECT_EQ(LogService::Instance()->OutputFilePath(), path);
    EXPECT_TRUE(LogService::IsPathOverridden());
    EXPECT_NE(Written().find("\"many\" is no number"), std::string::npos);

    Arguments::Set({"-log", path.string(), "-max_log_size", "40"});
    Restart();
    Log::Warn("short");
    EXPECT_EQ(raised, 0);
    for (int i = 0; i < 5; ++i) Log::Warn("growing beyond it");
    EXPECT_EQ(raised, 1);
    EXPECT_EQ(Written(), "The log was too long and begins anew\nWarning: growing beyond it\n");

    Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
    Restart();
    LogService::EventOnceMaxLogSizeExceeded.Add(&counter, &Counter::Count);
    Log::Warn("short");
    EXPECT_EQ(raised, 2) << "what the file held before counts";
    Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
}

TEST_F(LogTest, LinesWithoutEndDontFillTheDisk) {
    Start();
    for (int i = 0; i < 25; ++i) Log::Warn("{0}{1}", std::string(1'000'000, 'x'), i);
    std::ostringstream log;
    LogService::Instance()->CopyToStream(log, false);
    EXPECT_LT(log.view().size(), 12'000'000u);
    EXPECT_TRUE(log.view().ends_with("x24\n"));
}

TEST_F(LogTest, LeavesALinkAloneThatTookThePreviousLog) {
    const fs::path link = Vantle::DataFolder() / "nowhere";
    fs::create_directories(link.parent_path());
    fs::create_symlink("/dev/null", link);
    Arguments::Set({"-log", link.string()});
    Start();
    Restart();
    EXPECT_TRUE(fs::is_symlink(link));
}

TEST_F(LogTest, TakesNoOtherFileForThePreviousLog) {
    const fs::path letter = Vantle::DataFolder() / "letter.txt";
    Vantle::ReplaceFile(letter, "Dear King");
    Vantle::Preferences::SetString("LOG_LAST_FILE_PATH", letter.string());
    Start();
    std::ostringstream copy;
    EXPECT_FALSE(LogService::Instance()->CopyToStream(copy, true));
    EXPECT_EQ(copy.str(), "");
}

TEST_F(LogTest, AFileThatCannotBeOpenedIsReportedOnce) {
    Start();
    std::ofstream(Vantle::DataFolder() / "file");
    LogService::Instance()->SetPath(Vantle::DataFolder() / "file" / "log.txt");
    Log::Warn("lost"), Log::Warn("lost too");
    EXPECT_NE(_announced.find("Log log: failed to open log file: "), std::string::npos);
    EXPECT_EQ(_announced.find(';'), _announced.size() - 1);
    LogService::Instance()->SetPath(Vantle::DataFolder() / "good.txt");
    Log::Warn("back");
    EXPECT_TRUE(Written().ends_with("Warning: back\n"));
}

TEST_F(LogTest, AFullDiskLosesNoLines) {
    Start();
    Log::Warn("before");
    Log::Flush();
    const auto oldHandler = std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{1, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Log::Warn("meanwhile");
    Log::Flush();
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, oldHandler);
    Log::Warn("after");
    EXPECT_EQ(Written(), "Warning: before\nWarning: meanwhile\nWarning: after\n");
}

TEST_F(LogTest, TheEnginesErrorsReachIt) {
    Start();
    Vantle::World::NewObject("listener").AddComponent<VantleLogListener>();
    Vantle::EngineLog::Write(LogType::Exception, "a {0} broke");
    Vantle::EngineLog::Write(LogType::Error, "Cannot resolve facilitator address 5");
    Vantle::EngineLog::Write(LogType::Warning, "careful");
    Vantle::EngineLog::Write(LogType::Log, "nothing");
    EXPECT_EQ(_announced, "None Exception a {0} broke;");
    EXPECT_TRUE(Written().ends_with("Warning: careful\n"));
}

TEST(LoggerMemoryTest, DropsTheOldestLinesBeyondItsSize) {
    LoggerMemory memory;
    memory.WriteLine(LogType::Log, "first {0} \xC3\xA9");
    std::ostringstream all, rest;
    memory.CopyToStream(all);
    EXPECT_EQ(all.str(), "first {0} ?\n");
    memory.WriteLine(LogType::Log, std::string(LoggerMemory::MaxMemorySize, 'x'));
    memory.WriteLine(LogType::Log, "last");
    memory.CopyToStream(rest);
    EXPECT_EQ(rest.str(), "last\n");
}

struct DrawnGui : Vantle::ImmediateGui {
    void Label(const Vantle::GuiRect&, std::string_view text, const Vantle::Color& color) override {
        if (color != Vantle::Color::Black) Lines.emplace_back(text);
    }
    bool Button(const Vantle::GuiRect&, std::string_view text) override { return text == Pressed; }
    std::string TextField(const Vantle::GuiRect&, std::string_view) override { return Filter; }
    Vantle::Vector2 Measure(std::string_view) const override { return {}; }
    void Picture(const Vantle::GuiRect&, const std::shared_ptr<Vantle::Texture>&,
                 const Vantle::Color&) override {}
    void BeginGroup(const Vantle::GuiRect&) override {}
    void EndGroup() override {}
    void CopyToClipboard(std::string_view text) override { Clipboard = text; }

    std::vector<std::string> Lines;
    std::string Pressed, Filter, Clipboard;
};

TEST(LoggerScreenTest, ShowsTheLatestLinesThatPass) {
    Platform::SetPlatform(PlatformType::Android, ResourcePlatform::Android);  // only there it has controls
    LoggerScreen screen(1000);
    const auto draw = [&](std::string pressed, std::string filter) {
        DrawnGui gui;
        gui.Pressed = std::move(pressed), gui.Filter = std::move(filter);
        screen.Draw(gui);
        return gui;
    };
    for (int i = 0; i < 200; ++i) screen.WriteLine(LogType::Warning, "warning " + std::to_string(i));
    screen.WriteLine(LogType::Error, "Net failed\r\nwhere\nwhy");
    EXPECT_EQ(draw("", "").Lines, (std::vector<std::string>{"Net failed", "where", "why"}));
    EXPECT_EQ(draw("All", "").Lines.size(), 39u);
    EXPECT_EQ(draw("", "NET").Lines.size(), 3u);
    const std::string copied = draw("Copy to clipboard and hide", "").Clipboard;
    EXPECT_EQ(copied, "Net failed\nwhere\nwhy\n") << "what the filter of the last frame shows";
    Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
}

}  // namespace
}  // namespace Veskaran::Common

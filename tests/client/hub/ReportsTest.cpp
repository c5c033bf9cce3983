/*
 * Runs the game against a backend server that is started within the test, and checks what gets to
 * the other side: analytics events, news pages and mails with bug reports. The common fixture
 * writes the server's folder, starts the server and hands its address to the game as arguments,
 * which has to happen before the program starts. The fixtures for analytics, news and mail build
 * on it and read the outcome from the files in that folder or from the game's own objects. Many
 * tests start the program several times, since what they are after is what one run leaves behind
 * for the next. Mail goes to a small Python server in a process of its own.
 */
#include <unistd.h>

#include "client/creatures/HeroController.h"
#include "common/core/ServiceTemplates.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "common/text/Text.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PlayerSetup.h"
#include "persistence/SaveGame.h"
#include "server/BackendServer.h"
#include "services/account/Account.h"
#include "services/analytics/AnalyticsController.h"
#include "services/news/NewsFeedManager.h"
#include "services/reports/BugSender.h"
#include "services/web/WebRequest.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;
using Analytics::AnalyticsController;

namespace {

using Texts = std::initializer_list<std::string_view>;

// The parts may stand in any order, and the first one missing is named in the failure. A false
// result means that at least one part is missing, so to show that several are absent, ask for each
// by itself.
testing::AssertionResult HasAll(std::string_view text, Texts parts) {
    for (const std::string_view part : parts)
        if (text.find(part) == text.npos) return testing::AssertionFailure() << part << " isn't in " << text;
    return testing::AssertionSuccess();
}

class ReportsTest : public RunningGame {
protected:
    ReportsTest() {
        Common::RegisterServiceTemplates();
        // The settings are JSON within a JSON string, hence the escaped quotes. The user name
        // "told" is there for the mail test, which expects that the game doesn't take it over.
        Vantle::ReplaceFile(Folder() / "operator.json", R"({"TitleData": {
            "AnalyticsSettings": "{\"SampleRates\": {\"Game\": 1, \"Error\": 1, \"Account\": 1}}",
            "BugSenderSettings": "{\"DefaultAccount\": {\"Server\": \"far\", \"Username\": \"told\"}}"}})");
        StartServer();
    }

    static std::filesystem::path Folder() { return Vantle::DataFolder() / "server"; }
    // The port changes with each server, so an address from before a restart is of no use
    // afterwards.
    std::string Url(const std::string& path) const { return _server->Url() + path; }
    static bool Await(const std::function<bool()>& holds) {
        // After a check that fails, usleep waits a real millisecond and returns 0, which counts as
        // not yet. The servers need this real time, however fast the game's frames go by.
        return RunUntil([&] { return holds() || usleep(1000) != 0; }, 1000);
    }
    // The server reads the game's catalogue, which goes with the last program: it has answered that one
    // before.
    void StartSignedIn() {
        // The new server has another port, and StartServer puts it into the arguments. It must
        // therefore come before StartProgram, or the game would call the old address.
        _server.reset();
        StartServer();
        StartProgram();
        Common::LogService::Instance();
        Account::Current().Login(true);
        // The tests go on only when analytics has loaded, so that what they set off from here on
        // can be recorded.
        ASSERT_TRUE(Await([] { return AnalyticsController::Instance()->IsLoaded(); }));
    }

private:
    void StartServer() {
        // With port 0 the system picks a free one, so that tests which run side by side don't get
        // in each other's way. Url asks the server which one it was.
        _server.emplace(BackendServer::Options{.Port = 0}, BackendSettings{Folder()});
        Arguments::Set({"-backend", Url(""), "-analytics", Url("/Analytics"), "-news", Url("/News")});
    }

    std::optional<BackendServer> _server;
};

// Analytics.

class AnalyticsTest : public ReportsTest {
protected:
    // The frames after the quit let the last events go out before a test reads the server's file.
    static void Quit() {
        App::DispatchQuit(App::ExitReason::QuitInMainmenu);
        Frames();
    }
    // Plays until the match has ended or the turn is reached, whichever comes first, so 1000
    // serves to play a match to its end. Before the end it also waits until no save is being
    // written, because a later program may want to continue from it.
    static void PlayTurns(int turnIndex) {
        ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
        ASSERT_TRUE(RunUntil(
            [&] {
                const BaseGame& game = *BaseGame::Instance();
                return game.State() == QuorvelEngine::GameState::End ||
                       (game.TurnIndex() >= turnIndex && !SaveData().IsSaving());
            },
            3600));
    }
    // The lines of the server's file that are of this type.
    static std::vector<std::string> Arrived(const std::string& type) {
        // Before the first event there is no file, which counts as no lines.
        const std::string file = Vantle::ReadFile(Folder() / "analytics.jsonl").value_or("");
        std::vector<std::string> lines;
        // The closing quote belongs to the comparison. Without it "SessionGame" would also find
        // "SessionGameStart" and "SessionGameFirst".
        for (const std::string_view line : Common::Split(file, '\n'))
            if (line.starts_with(R"({"event":")" + type + '"')) lines.emplace_back(line);
        return lines;
    }
    // If there isn't exactly one line, the text tells the count instead, such as "0 of Error".
    // HasAll then fails with that count in its message, and a test can also compare with it to
    // show that nothing came.
    static std::string One(const std::string& type) {
        const std::vector<std::string> lines = Arrived(type);
        return lines.size() == 1 ? lines.front() : Common::Format("{0} of {1}", lines.size(), type);
    }
};

TEST_F(AnalyticsTest, AWholeMatchArrivesAndEndsAsItDoesUnwatched) {
    StartSignedIn();
    Hub().StartQuickMatch(7);
    PlayTurns(1000);
    // The turn and the next number of the shared random generator stand for the whole course of
    // the match. Had analytics drawn a single number from it, the two endings would differ. Next
    // moves the generator on, so this is asked once for each match.
    const auto ending = [] {
        return std::pair(BaseGame::Instance()->TurnIndex(), BaseGame::Instance()->SyncRandom().Next());
    };
    const auto watched = ending();
    // It is sent after the ending was taken, so it can't disturb the comparison, and it accounts
    // for the one HeroPowerActivation expected below.
    HeroController::Message::HeroPowerActivated::Send(BaseGame::Instance()->LocalPlayer()->Hero());
    Quit();

    EXPECT_TRUE(HasAll(One("SessionGameStart"), {R"("Weighting":1.0)", R"("CreatureType":")", "AccountId"}));
    EXPECT_TRUE(HasAll(One("SessionGameFirst"), {R"("Complete":true,"GameExitReason":"AppExit")", "$duration",
                                                 "GameActionsPerTurn", "GameModifier_", "Amulet"}));
    EXPECT_TRUE(HasAll(One("SessionApp"), {R"("AppExitReason":"QuitInMainmenu")"}));
    EXPECT_TRUE(HasAll(One("SessionLogin"), {R"("AccountOutcome":"Success")", R"("HasEmail":false)"}));
    for (const char* type : {"Turn", "CardObtained", "CombatResult", "CreatureSpawned", "Death",
                             "QuestSpawned", "SettlementVisit", "StatRoundEnd", "GameStateAchieved"})
        EXPECT_GT(Arrived(type).size(), 1u) << type;
    EXPECT_EQ(Arrived("HeroPowerActivation").size(), 1u);
    EXPECT_EQ(Arrived("UnlockableObtained").size(), 2u);  // of the ten rings and amulets that came nearer
    for (const std::string& turn : Arrived("Turn"))
        EXPECT_TRUE(HasAll(turn, {R"("IsLocalPlayer":true)", "StealthAtStart", "PoisonedAtEnd"}));
    EXPECT_EQ(One("Error"), "0 of Error");

    StartProgram();
    // Without its scene object analytics no longer watches. The same match is then played again,
    // and must end in the same turn with the same random number.
    Vantle::World::Destroy(AnalyticsController::Instance()->SceneObject());
    Hub().StartQuickMatch(7);
    PlayTurns(1000);
    EXPECT_EQ(ending(), watched);
}

TEST_F(AnalyticsTest, AKilledMatchIsReportedOnceAndCanBeContinued) {
    StartSignedIn();
    Hub().StartQuickMatch(7);
    PlayTurns(3);
    // There was no Quit before this start, so the first program counts as killed and its match as
    // crashed.
    StartSignedIn();
    ASSERT_TRUE(Hub().LoadSaveGame());
    Hub().ContinueSingleplayerGame();
    Hub().PlayerSetup().LaunchGame();
    PlayTurns(4);
    Quit();
    // A third run, in which nothing is played. It must not report the killed match a second time.
    StartSignedIn();
    Quit();

    const std::vector<std::string> runs = Arrived("SessionApp"), matches = Arrived("SessionGame");
    // Three programs ran: the first was killed, and the other two were quit. There are only two
    // matches, the crashed one and its continuation, which is marked as loaded.
    ASSERT_EQ(runs.size(), 3u);
    EXPECT_TRUE(HasAll(runs[0], {R"("AppExitReason":"Crash")", "$duration", "ProcessorCount"}));
    EXPECT_TRUE(HasAll(runs[2], {R"("AppExitReason":"QuitInMainmenu")"}));
    ASSERT_EQ(matches.size(), 2u);
    EXPECT_TRUE(HasAll(matches[0], {R"("GameExitReason":"Crashed")", "GameTurnCount"}));
    EXPECT_FALSE(HasAll(matches[0], {"AtStart"}));
    EXPECT_TRUE(HasAll(matches[1], {R"("Loaded":true)", R"("NumPlayersStart":1)", "CreatureType"}));
    EXPECT_EQ(Arrived("SessionAppFirst").size(), 1u);
}

TEST_F(AnalyticsTest, ErrorsAreLimitedAndASearchKeepsItsFirstOutcome) {
    StartSignedIn();
    // Halving the count logs each fault twice, from "Fault 0" to "Fault 14". Repeats don't count
    // and the number is limited, so eleven arrive and the last is "Fault 10". The empty line in
    // the text is skipped, which makes "below" the second line.
    for (int count = 0; count < 30; ++count) Log::Error("Fault {0}\r\n\nbelow", count / 2);
    using Search = MultiplayerController::Events;
    // The search first ends in a private room and is then cancelled by a kick. Only the first
    // outcome may be reported.
    Search::FindMatchStart.Raise(40, GameLobbyType::Public);
    Search::FindMatchChange.Raise(FindMatchChange::EnterPrivate);
    Search::FindMatchCancel.Raise(FindMatchChange::Kicked);
    // Each line of the crash text becomes a field: the spaces go from its name and from around its
    // value, so "Exception Type:  SIGSEGV" gives ExceptionType with SIGSEGV.
    App::EventCrash.Raise(0, "OS Version: 6\nException Type:  SIGSEGV");
    Quit();

    ASSERT_EQ(Arrived("Error").size(), 11u);
    EXPECT_TRUE(HasAll(Arrived("Error")[10], {R"("ErrorLine01":"Fault 10","ErrorLine02":"below")"}));
    EXPECT_TRUE(HasAll(One("SessionFindGame"), {R"("FindMatchOutcome":"EnterPrivate")"}));
    EXPECT_TRUE(HasAll(One("CrashReport"), {R"("OSVersion":"6","ExceptionType":"SIGSEGV")"}));
}

TEST_F(AnalyticsTest, WhatTheServerMissedComesLaterAndNamesNobodyWhoIsOffline) {
    // The first program sends to an address that takes no events, the second to the right one.
    // Both SessionApp events must be there in the end, so the first was kept and sent by the
    // second program.
    for (const std::string& url : {Url("/Nowhere"), Url("/Analytics")}) {
        Arguments::Set({"-analytics", url, "-analytics_priority", "High"});
        StartProgram();
        Account::Current().Logout();
        Frames(2);
        AnalyticsController::Instance()->Record(Analytics::EventType::SessionStoreStart);
        Quit();
    }
    ASSERT_EQ(Arrived("SessionApp").size(), 2u);
    EXPECT_FALSE(HasAll(Arrived("SessionApp")[0], {"DeviceId"}));
    EXPECT_TRUE(Arrived("SessionStoreStart").empty());
}

TEST_F(AnalyticsTest, TheServerTakesOnlyEventsAndGivesOnlyNews) {
    // The text is made up here so that the answer to the third request is known in full.
    Vantle::ReplaceFile(Folder() / "news/release/pages/a/text.csv", "abc");
    // The first request has a whole line and one that is cut off. It is refused altogether, so at
    // the end the file holds B and not A. In the last address %2F stands for a slash, and the path
    // would lead out of the news to operator.json, which must not be given out.
    const std::pair<WebRequest::Options, int> cases[] = {
        {{Url("/Analytics"), "{\"event\":\"A\"}\n{\"event\":"}, 400},
        {{Url("/Analytics"), "{\"event\":\"B\"}\n"}, 200},
        {{Url("/News/release/pages/a/text.csv")}, 200},
        {{Url("/News/release/..%2F..%2Foperator.json")}, 404}};
    for (const auto& [options, code] : cases) {
        WebRequest request(options);
        ASSERT_TRUE(Await([&] { return request.IsDone(); }));
        EXPECT_EQ(request.ResponseCode(), code) << options.Url;
        // Both sides are true or false together: this ETag comes with the answer "abc" and with no
        // other.
        EXPECT_EQ(request.ResponseHeader("ETag") == R"("900150983cd24fb0d6963f7d28e17f72")",
                  request.Text() == "abc");
    }
    EXPECT_EQ(Vantle::ReadFile(Folder() / "analytics.jsonl"), "{\"event\":\"B\"}\n");
}

// News.

class NewsTest : public ReportsTest {
protected:
    NewsTest() {
        // The path is relative, so the tests have to run from the root of the repository.
        std::filesystem::copy("docs/news", Folder() / "news", std::filesystem::copy_options::recursive);
    }

    // Each call is a new program, so whatever a test finds again in a later call has come from the
    // server or from the preferences. The flag is set right after the start, before the feed has
    // been waited for. A feed without pages must also end in Success, or the wait here fails.
    const NewsFeedManager& Load(bool isNewcomer = false) {
        StartSignedIn();
        SaveData().SetHasQuitOutOfPrologue(!isNewcomer);
        const NewsFeedManager& feed = *NewsFeedManager::Instance();
        EXPECT_TRUE(Await([&] { return feed.LoadState() == NewsFeedLoadState::Success; }));
        return feed;
    }
    static void Publish(const char* file, std::string_view content) {
        Vantle::ReplaceFile(Folder() / "news/release" / file, content);
    }
};

TEST_F(NewsTest, OnlyWhatHasChangedComesAgainAndAPopupComesUntilItWasSeen) {
    // The popup was not marked as seen, so it must come in the second program as well.
    for (int start = 0; start < 2; ++start) ASSERT_EQ(Load().NewsFeedPopupConfigs().size(), 1u);
    NewsFeedManager::MarkPopupAsSeen(NewsFeedManager::Instance()->NewsFeedPopupConfigs()[0].Name);
    // Gives the mark time to be saved before the next program starts.
    Frames(3);
    EXPECT_TRUE(HasAll(StringTable::Instance()->GetText("NEWSFEED_DICE"), {"[/c][url=news]See"}));

    // The link changes but the version doesn't, so the page must still show its old storeopen
    // link. The new one may come only after the version has been raised below.
    Publish("pages/dice/link.txt", "https://example.org");
    // Two bytes that make no picture take the place of what was kept for marsh. The third page
    // must have its picture of 256 lines all the same.
    SaveGame::DevicePrefs()->SetByteArray(
        SaveGameCategory::Newsfeed, "NewsFeedPage-marsh-image-Content-android", std::vector<uint8_t>{1, 2});
    const NewsFeedManager& again = Load();
    EXPECT_TRUE(again.NewsFeedPopupConfigs().empty());
    ASSERT_EQ(again.NewsFeedPageConfigs().size(), 3u);
    EXPECT_EQ(again.NewsFeedPageConfigs()[0].Link, "");
    EXPECT_TRUE(again.NewsFeedPageConfigs()[1].Link.starts_with("storeopen://"));
    EXPECT_EQ(again.NewsFeedPageConfigs()[2].DefaultImage.value().Height, 256u);

    // The spaces and the line break around the number must not matter.
    Publish("pages/dice/version.txt", " 2\n");
    EXPECT_EQ(Load().NewsFeedPageConfigs().at(1).Link, "https://example.org");
}

TEST_F(NewsTest, ANewcomerNeverSeesOldPopupsAndABrokenFeedEnds) {
    EXPECT_TRUE(Load(true).NewsFeedPopupConfigs().empty());
    // The second start is no longer that of a newcomer, and yet the old popup stays away: the
    // first start has passed over it for good.
    EXPECT_TRUE(Load().NewsFeedPopupConfigs().empty());
    // One definition is blank, the other begins like XML and names a real page after that. Neither
    // may yield a page, not even "fair".
    for (const char* definition : {" \n", "<?xml version?>\nfair"}) {
        Publish("android.definition", definition);
        EXPECT_TRUE(Load().NewsFeedPageConfigs().empty());
    }
}

TEST_F(NewsTest, ThePreferencesKeepOnlyWhatTheFeedListsAndNoLargePicture) {
    const auto isKept = [](const std::string& id) {
        return SaveGame::DevicePrefs()->KeyExists(SaveGameCategory::Newsfeed,
                                                  "NewsFeedPage-" + id + "-Content-android");
    };
    Load();
    EXPECT_TRUE(isKept("dice-text") && isKept("dice-image"));

    // Only decree is listed now, so the text and the picture of dice must go from the preferences.
    Publish("android.definition", "decree");
    // The length is given because the bytes contain zeros, at the first of which the text would
    // otherwise end. With the filling it is 700,011 bytes long.
    const std::string picture =
        std::string("\xFF\xD8\xFF\xC0\0\x11\x08\1\0\2\0", 11) + std::string(700'000, 'x');
    Publish("pages/decree/image.jpg", picture);
    // The large picture is shown but not kept. Only the text of its page goes into the
    // preferences.
    EXPECT_TRUE(Load().NewsFeedPageConfigs().at(0).DefaultImage);
    EXPECT_TRUE(isKept("decree-text"));
    EXPECT_FALSE(isKept("dice-text") || isKept("dice-image") || isKept("decree-image"));
}

TEST_F(NewsTest, TinyFilesCantFillTheMemoryWithLargePictures) {
    const std::string picture("\xFF\xD8\xFF\xC0\0\x11\x08\x08\0\x08\0", 11);  // 2048 by 2048
    Publish("android.definition", "dice\nfair\nmarsh");
    for (const std::string item : {"dice", "fair", "marsh"})
        for (const char* language :
             {"", "_english", "_russian", "_korean", "_simplifiedchinese", "_traditionalchinese"})
            Publish(("pages/" + item + "/image" + language + ".jpg").c_str(), picture);
    // Three pages with six pictures each make 18, of 11 bytes apiece. What counts is the size they
    // claim, 2048 * 2048 or 4,194,304 pixels, and no more of them may be accepted than fit into
    // MaxPixels.
    size_t count = 0;
    for (const NewsFeedItemConfig& page : Load().NewsFeedPageConfigs())
        count += page.DefaultImage.has_value() + page.LocalizedImages.size();
    EXPECT_EQ(count, NewsFeedManager::MaxPixels / (2048 * 2048)) << "of 18";
}

// Mail.

class BugSenderTest : public ReportsTest {
protected:
    BugSenderTest() { StartSignedIn(); }

    void StartMailServer() {
        const std::string command = "/usr/bin/python3 tests/client/hub/mail_server.py " + Folder().string();
        // The game holds the writing end of the pipe for as long as the fixture lives. pclose then
        // closes it and waits for the process to end.
        _mailServer.reset(popen(command.c_str(), "w"));
        // The port file is the sign that the server can be reached, and SetUpAccount reads the
        // number from it.
        ASSERT_TRUE(Await([] { return std::filesystem::exists(Folder() / "port"); }));
    }
    // Call StartMailServer first, as the port is read from its file and a missing one throws. The
    // settings go into the game's own data folder, where they are found when a report is sent.
    static void SetUpAccount(const std::string& password, bool trustsServer = true) {
        BugSenderSettings settings;
        settings.DefaultAccount = settings.AutomatedAccount = {
            "127.0.0.1",     std::stoi(Vantle::ReadFile(Folder() / "port").value()),
            "fox",           password,
            "game@den.test", trustsServer ? Folder() / "cert.pem" : ""};
        settings.BugEmailAddress = settings.AutomatedEmailAddress = "bugs@den.test";
        settings.ReportEmailAddress = "judge@den.test";
        settings.MailDomain = "den.test";
        Common::SerializeFile(Vantle::DataFolder() / "bug_sender.json", settings);
    }
    // The completion writes into the fixture, so it has to be called before the test is over.
    BugSender::Completion Noting() {
        return [this](const BugSender::Outcome& outcome) { Outcomes.push_back(outcome); };
    }
    // Runs the frames in which mails are sent, then takes the file away, so that each call returns
    // what has come since the last one. No mail gives an empty text.
    static std::string TakeMails() {
        Frames(2);
        const std::string mails = Vantle::ReadFile(Folder() / "mails.txt").value_or("");
        std::filesystem::remove(Folder() / "mails.txt");
        return mails;
    }

    std::vector<BugSender::Outcome> Outcomes;

private:
    // A null pointer isn't handed to pclose, so tests without a mail server have nothing to close.
    std::unique_ptr<FILE, decltype(&pclose)> _mailServer{nullptr, &pclose};
};

TEST_F(BugSenderTest, ReportsArriveWithTheLogAndNoFieldAddsAHeader) {
    StartMailServer();
    SetUpAccount("henhouse");
    // Must turn up in the attached log below.
    Log::Warn("The well is dry");
    // The line break in the subject would begin a header of its own. It is taken out, which leaves
    // "hinausBcc" within the subject. The single dot in the text is what ends a mail in SMTP, so
    // it has to be escaped on the way and arrive as it was.
    BugSender::SubmitBug("me@den.test", "TYPO", "Der König würfelt über die Tischkante hinaus\r\nBcc: x@y",
                         "Roll", "It fell\n.\noff", Noting());
    EXPECT_TRUE(
        HasAll(TakeMails(),
               {"Delivered to bugs@den.test\n", "Reply-To: me@den.test\n", "It fell\n.\noff\n\n\n---",
                "[BUGSENDER][TYPO][MP][Frontend][DRMFree] Der König würfelt über die Tischkante hinausBcc",
                "Attached application/zip zip\n", "The well is dry"}));

    BugSender::SubmitUserReport("me@other-den.test", "Rat\nTo: x@y", "Rude", Noting());
    EXPECT_TRUE(HasAll(TakeMails(), {"Delivered to judge@den.test\n", "Subject: [REPORTUSER] RatTo: x@y\n",
                                     "Attached text/plain zip.txt\n"}));

    // "nobody" is no address, so there must be no Reply-To, and the last argument turns the
    // attachments off.
    BugSender::SubmitBug("nobody", "", "Short", "", "", Noting(), false);
    const std::string bare = TakeMails();
    // The two parts are asked for one by one, as a single call would already fail if only one of
    // them were missing. An empty text would lack both, so the mail must have come.
    EXPECT_FALSE(bare.empty() || HasAll(bare, {"Reply-To"}) || HasAll(bare, {"Attached"}));
    ASSERT_EQ(Outcomes.size(), 3u);
    EXPECT_EQ(Outcomes[0].Error, "");

    Hub().StartQuickMatch(7);
    ASSERT_TRUE(Reach(Scenes::Board));
    // The same message is sent twice, and only the first may lead to a mail.
    for (const bool isFirst : {true, false}) {
        NetworkGameEventManager::Message::DetectedNMA::Send(NMAType::SyncNotSent, "Move", "It hangs");
        const std::string mails = TakeMails();
        EXPECT_EQ(bool(HasAll(mails, {"[AUTOMATED_BUGSENDER][DetectedNMA][[SP]][Main] GameId:", "It hangs"})),
                  isFirst)
            << mails;
    }
}

TEST_F(BugSenderTest, AWrongPasswordOrAStrangeCertificateIsAFailure) {
    StartMailServer();
    // In the first case the certificate is accepted and the password is wrong, in the second it is
    // the other way round. Neither may deliver a mail, and both must end with an error.
    for (const bool trustsServer : {true, false}) {
        SetUpAccount(trustsServer ? "wrong" : "henhouse", trustsServer);
        BugSender::SubmitBug("", "", "Subject", "", "", Noting());
        EXPECT_EQ(TakeMails(), "");
    }
    ASSERT_EQ(Outcomes.size(), 2u);
    EXPECT_FALSE(Outcomes[0].Error.empty() || Outcomes[1].Error.empty());
}

TEST_F(BugSenderTest, TitleDataGivesNoLoginAndWithoutAServerAFileIsWritten) {
    // The server's name is taken from the title data, but the user name that stands beside it is
    // not.
    EXPECT_EQ(BugSender::LoadSettings().DefaultAccount.Server, "far");
    EXPECT_EQ(BugSender::LoadSettings().DefaultAccount.Username, "");

    Vantle::ReplaceFile(Vantle::DataFolder() / "bug_sender.json", "{}");
    // An unusual scale shows whether a report gives the time back as it found it, both when it is
    // cancelled and when it is finished.
    Time::SetTimeScale(3);
    BugSender::SubmitBug("", "", "Cancelled", "", "", Noting());
    BugSender::Cancel();
    EXPECT_EQ(Time::RealTimeScale(), 3);
    BugSender::SubmitBug("", "", "Kept", "", "", Noting());
    BugSender::SubmitAutomatedBug("A_CRASH", "Beside it", "");
    Frames(2);
    EXPECT_EQ(Time::RealTimeScale(), 3);
    // The scale would otherwise stay at 3 for tests that run later in the same process.
    Time::SetTimeScale(1);
    // Three reports were begun, but the cancelled one doesn't call back and the automated one was
    // given no completion. The one outcome left is that of "Kept", which names the file written in
    // place of a mail.
    ASSERT_EQ(Outcomes.size(), 1u);
    EXPECT_TRUE(HasAll(Vantle::ReadFile(Outcomes[0].File).value(), {"] Kept\r\n"}));
}

TEST(SlackWebHookTest, TheBodyIsJsonWithoutMarkup) {
    // The carriage return goes, and the line break, quotes and backslash are escaped for JSON. The
    // ampersand must be replaced before the angle brackets or along with them, or "<" would end up
    // as "&amp;lt;".
    EXPECT_EQ(SlackWebHook::Body("\"a\"\r\n<b> & \\"), R"({"text": "\"a\"\n&lt;b&gt; &amp; \\"})");
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle

#include <fcntl.h>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <random>

#include "persistence/SaveGame.h"
#include "persistence/SaveGameService.h"
#include "persistence/SavedMatch.h"
#include "services/users/UserStatInt.h"
#include "tests/client/hub/RunningGame.h"
#include "tests/services/backend/StandInServer.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace VantleCommon;
namespace fs = std::filesystem;

// What a player does on a device, and what befalls him.
ENUM(Deed, int, Wins, SavesMatch, EndsMatch, SignsIn, SignsOut, Quits, PowerFails, FolderGoes, FolderIsEmpty,
     FolderComes, FoldersAreCopied, ServerGoes, AnswersGetLost, ServerComes)

struct Step {
    Deed What;
    int Device = 0;
};
using Story = std::vector<Step>;

std::string ToText(const Story& story) {
    std::string text;
    for (const Step& step : story) text += Common::Format("{{Deed::{0}, {1}}, ", step.What, step.Device);
    return text;
}

// One player has two devices. Whatever happens there, in the end each of his victories counts once on both,
// and no match is lost that is still open. The devices know of each other by a folder, by an account, or by
// both.
class KeptProgressTest : public RunningGame {
protected:
    bool HasFolder = true, HasServer = false, HasAddress = false;
    bool HasCopies = false;  // each device has the folder on a disk of its own, and a tool keeps them equal

    ~KeptProgressTest() override {
        QuitProgram();
        _server.reset();
        fs::remove_all(_root);
    }

    // The environment may ask for more.
    void TellRandomStories(const std::vector<Deed>& deeds) {
        const char* asked = std::getenv("STORIES");
        const int count = asked ? std::atoi(asked) : 2;
        for (int seed = 0; seed < count; ++seed) {
            std::mt19937 random{unsigned(seed)};
            Story story(12);
            for (Step& step : story) step = {deeds[random() % deeds.size()], int(random() % 2)};
            if (FaultsOf(story).empty()) continue;
            Shorten(story);
            ADD_FAILURE() << seed << ": " << ToText(story) << FaultsOf(story);
        }
    }

    std::string FaultsOf(const Story& story) {
        QuitProgram();
        _server.reset();
        fs::remove_all(_root);
        fs::create_directories(_root);
        _wins = 0;
        _open.clear();
        if (HasServer) _server = std::make_shared<StandInServer>(_root / "server");
        for (const Step& step : story) Do(step);
        QuitProgram();
        for (const Deed end : {Deed::FolderComes, Deed::ServerComes}) Do({end});
        std::string faults;
        for (int visit = 0; visit < 6; ++visit) {
            Run(visit % 2);
            SignIn();
            Seconds(6);
            if (visit >= 4) faults += FaultsHere();
            QuitProgram();
            CopyFolders();
        }
        return faults;
    }

private:
    static Account& Own() { return Account::Current(); }
    fs::path DeviceFolder(int device) const { return _root / std::to_string(device); }
    fs::path SharedFolder(int device) const { return _root / (HasCopies && device > 0 ? "copy" : "shared"); }

    void Shorten(Story& story) {
        for (size_t index = story.size(); index-- > 0;) {
            Story shorter = story;
            shorter.erase(shorter.begin() + ptrdiff_t(index));
            if (!FaultsOf(shorter).empty()) story = shorter;
        }
    }

    static void Settle() {
        for (int request = 0; request < 3; ++request) {
            Frames(5);
            RunUntil([] { return !Own().IsLoginInProgress() && PlayFabClient::Instance()->IsIdle(); });
        }
    }

    // Without the menus and the matches, which take long to start.
    void Run(int device) {
        if (_running == device) return;
        QuitProgram();
        Vantle::SetDataFolder(DeviceFolder(device));
        Arguments::Set({});
        if (HasFolder) Arguments::Set({"-cloud_folder", SharedFolder(device)});
        Vantle::World::LoadScene(Scenes::Frontend);
        Frames();
        App::GenerateSingletonInstance();
        SaveGameService::GenerateSingletonInstance();
        RunUntil([] { return !SaveGame::Instance()->IsLoading(); });
        if (_server) PlayFabClient::Instance()->SetLink(std::make_unique<StandInLink>(_server));
        _running = device;
        Own().IsPlayOnlineAccount() ? Own().Login(false) : Own().Logout();
        Settle();
    }

    void QuitProgram() {
        if (_running < 0) return;
        Vantle::World::Quit();
        Vantle::World::Clear();
        Vantle::Preferences::Save();
        Forget();
    }

    void Forget() {
        Vantle::Preferences::Forget();
        for (const SaveTrouble trouble : GetValues<SaveTrouble>()) SaveTroubles::End(trouble);
        _running = -1;
        _match.clear();
    }

    // What the program still does after it reaches no disk and no server.
    void CutPower() {
        if (_running < 0) return;
        Vantle::Preferences::Forget();
        const Line line = _server ? std::exchange(_server->Is, Line::Away) : Line::Away;
        const fs::path places[] = {Vantle::DataFolder(), SharedFolder(_running)};
        for (const fs::path& place : places)
            if (fs::exists(place)) fs::rename(place, place.string() + " kept");
        Vantle::World::Clear();
        Forget();
        for (const fs::path& place : places) {
            fs::remove_all(place);
            if (fs::exists(place.string() + " kept")) fs::rename(place.string() + " kept", place);
        }
        if (_server) _server->Is = line;
    }

    // An hour after the last time, since a server doesn't let anybody try passwords without a pause.
    void SignIn() const {
        if (_server) ++_server->HoursAhead;
        Account::IsPlayOnlineAccount.Set(true);
        if (!Own().IsLoggedIn()) Own().Login(!HasAddress);
        Settle();
        for (const bool isNew : {false, true}) {
            if (!HasAddress || Own().IsLoggedIn()) return;
            if (isNew) Own().CreateWithEmail("ann@example.org", "open sesame");
            Own().LoginWithEmail("ann@example.org", "open sesame", [] { Own().LinkWithDeviceId(true); });
            Settle();
        }
    }

    // At once, since the game may be writing there.
    void SwapFolder() const {
        ASSERT_EQ(renameat2(AT_FDCWD, SharedFolder(0).c_str(), AT_FDCWD, _away.c_str(), RENAME_EXCHANGE), 0);
    }

    void TakeFolder(bool leavesMountPoint) const {
        if (!HasFolder || fs::exists(_away)) return;
        fs::create_directories(SharedFolder(0));
        if (leavesMountPoint)
            fs::create_directories(_away);
        else
            std::ofstream(_away) << "in the way";
        SwapFolder();
    }

    void GiveFolder() const {
        if (!fs::exists(_away)) return;
        SwapFolder();
        fs::remove_all(_away);
    }

    // The later file of each name takes the other's place.
    void CopyFolders() const {
        for (int from = 0; from < 2 && HasCopies; ++from) {
            const fs::path source = SharedFolder(from), target = SharedFolder(1 - from);
            fs::create_directories(source);
            fs::create_directories(target);
            for (const fs::directory_entry& file : fs::directory_iterator(source)) {
                const fs::path other = target / file.path().filename();
                if (file.path().extension() != ".save") continue;
                const fs::file_time_type time = file.last_write_time();
                if (fs::exists(other) && fs::last_write_time(other) >= time) continue;
                fs::copy_file(file, other, fs::copy_options::overwrite_existing);
                fs::last_write_time(other, time);
            }
        }
    }

    // The one that runs, the saved one, or a new one.
    void EnterMatch() {
        if (!_match.empty()) return;
        const SavedMatch::Envelope saved = SavedMatch::OfMatch().ReadEnvelope();
        _match = SaveData().IsValidSaveGame() ? saved.GameId : "match" + std::to_string(++_clock);
        _lastSave = saved.Timestamp;
    }

    void SaveMatch() {
        EnterMatch();
        const SavedMatch place = SavedMatch::OfMatch();
        if (place.ReadEnvelope().Timestamp != _lastSave) place.PutAside();
        SavedMatch::Envelope envelope;
        envelope.Timestamp = _lastSave = std::time(nullptr) - 10'000 + ++_clock;
        envelope.GameId = _match;
        const std::string text = SavedMatch::ToText(std::to_string(_clock));
        place.Store(envelope, text, text);
        _open.emplace(_match, true);
    }

    void Do(const Step& step) {
        using enum Deed;
        if (step.What <= SignsOut) Run(step.Device);
        switch (step.What) {
            case Wins:
                SaveGame::Instance()->IncrementInt(SaveGameCategory::PlayerStats, "WinCount", 1);
                UserStatInt(UserStatKey::GamesCompleted).Increment();
                ++_wins;
                break;
            case SavesMatch: SaveMatch(); break;
            case EndsMatch:
                EnterMatch();
                SaveData().CloseMatch(_match);
                _open[std::exchange(_match, "")] = false;
                break;
            case SignsIn: return SignIn();
            case SignsOut:
                Account::IsPlayOnlineAccount.Set(false);
                Own().Logout();
                break;
            case Quits: return QuitProgram();
            case PowerFails: return CutPower();
            case FolderGoes: return TakeFolder(false);
            case FolderIsEmpty: return TakeFolder(true);
            case FolderComes: return GiveFolder();
            case FoldersAreCopied: return CopyFolders();
            default:
                if (_server)
                    _server->Is = step.What == ServerGoes       ? Line::Away
                                  : step.What == AnswersGetLost ? Line::Mute
                                                                : Line::Fine;
                return;
        }
        Frames(2);  // until it is on the disk
    }

    bool IsKept(const std::string& match) const {
        const fs::path aside = fs::path("aside") / ("SavedGameState-" + match + ".json");
        return SavedMatch::OfMatch().ReadEnvelope().GameId == match || fs::exists(DeviceFolder(0) / aside) ||
               fs::exists(DeviceFolder(1) / aside);
    }

    std::string FaultsHere() const {
        std::string faults;
        const auto expect = [&](int value, const char* what) {
            if (value != _wins)
                faults += Common::Format("Device {0} has {1} of {2} {3}. ", _running, value, _wins, what);
        };
        expect(UserStatInt(UserStatKey::GamesCompleted).Value(), "matches");
        if (!HasFolder) return faults;
        expect(SaveGame::Instance()->GetInt(SaveGameCategory::PlayerStats, "WinCount"), "victories");
        for (const auto& [match, isOpen] : _open)
            if (isOpen && !IsKept(match)) faults += match + " is lost. ";
        const std::string offered = SavedMatch::OfMatch().ReadEnvelope().GameId;
        if (SaveData().IsValidSaveGame() && !_open.at(offered)) faults += offered + " is offered again. ";
        return faults;
    }

    // In memory, since most of the time would go by with waiting for the disk.
    static constexpr const char* Memory = "/dev/shm";
    const fs::path _root = fs::exists(Memory) ? Memory / Home.filename() : Home;
    const fs::path _away = _root / "away";
    std::shared_ptr<StandInServer> _server;
    int _running = -1, _wins = 0, _clock = 0;
    std::map<std::string, bool> _open;  // the matches, and whether they are
    std::string _match;
    std::time_t _lastSave = 0;
};

using enum Deed;

TEST_F(KeptProgressTest, WithAFolder) {
    EXPECT_EQ(FaultsOf({{Wins}, {FolderIsEmpty}, {SignsIn, 1}, {SignsIn}}), "");
    EXPECT_EQ(FaultsOf({{SavesMatch}, {FolderGoes}, {EndsMatch}, {SavesMatch}, {EndsMatch}}), "");
    TellRandomStories(
        {Wins, Wins, SavesMatch, EndsMatch, SignsIn, SignsOut, Quits, PowerFails, FolderGoes, FolderComes});
}

TEST_F(KeptProgressTest, WithCopiesOfAFolder) {
    HasCopies = true;
    const Story apart{{SavesMatch},   {SignsOut, 1}, {FoldersAreCopied}, {EndsMatch, 1},
                      {EndsMatch, 0}, {Wins, 0},     {SavesMatch, 1}};
    EXPECT_EQ(FaultsOf(apart), "");
    TellRandomStories({Wins, Wins, SavesMatch, EndsMatch, SignsIn, SignsOut, Quits, PowerFails,
                       FoldersAreCopied, FoldersAreCopied});
}

TEST_F(KeptProgressTest, WithAnAccountOnAServer) {
    HasFolder = false, HasServer = HasAddress = true;
    EXPECT_EQ(FaultsOf({{SignsIn, 1}, {Wins, 1}, {Wins}}), "");
    TellRandomStories(
        {Wins, Wins, SignsIn, SignsOut, Quits, PowerFails, ServerGoes, AnswersGetLost, ServerComes});
}

TEST_F(KeptProgressTest, WithAFolderAndAnAccountForEachDevice) {
    HasServer = true;
    EXPECT_EQ(FaultsOf({{FolderGoes}, {Wins}, {SignsIn, 1}, {Wins, 1}}), "");
    TellRandomStories(
        {Wins, Wins, SignsIn, SignsOut, Quits, PowerFails, FolderGoes, FolderComes, ServerGoes, ServerComes});
}

TEST_F(KeptProgressTest, WithAFolderAndAnAccountOnAServer) {
    HasServer = HasAddress = true;
    EXPECT_EQ(FaultsOf({{Wins, 1}, {Quits}, {FolderGoes}, {SignsIn, 1}}), "");
    TellRandomStories(
        {Wins, Wins, SignsIn, SignsOut, Quits, PowerFails, FolderGoes, FolderComes, ServerGoes, ServerComes});
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

#include <cstdlib>
#include <fstream>
#include <random>

#include "common/saving/Bson.h"
#include "common/text/Format.h"
#include "persistence/DeviceName.h"
#include "persistence/SaveGame.h"
#include "persistence/SaveGameService.h"
#include "persistence/SaveTroubles.h"
#include "persistence/SavedMatch.h"
#include "persistence/cloud/FolderSavedGames.h"
#include "tests/common/core/FrameWorld.h"
#include "tests/common/core/ThreadShortage.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr auto Stats = SaveGameCategory::PlayerStats;

struct MoodyService : FolderSavedGames {
    using FolderSavedGames::FolderSavedGames;

    bool IsInitialized() const override { return IsReady; }
    std::string Place() const override { return IsOnOtherDisk ? "other" : FolderSavedGames::Place(); }
    void Update() override {
        if (!IsSilent) FolderSavedGames::Update();
    }
    void ReadBinaryData(const SavedGame& game, Answer<std::string> answer) override {
        if (FailsReading) return answer(SavedGameRequestStatus::TimeoutError, "");
        FolderSavedGames::ReadBinaryData(game, answer);
    }
    void CommitUpdate(const SavedGame& game, const std::string& description, std::string bytes,
                      Answer<SavedGame> answer) override {
        ++Commits;
        if (FailsWriting) return answer(SavedGameRequestStatus::InternalError, nullptr);
        if (LosesAnswers)
            answer = [answer](auto, const auto&) { answer(SavedGameRequestStatus::TimeoutError, nullptr); };
        FolderSavedGames::CommitUpdate(game, description, bytes, answer);
    }

    bool IsSilent = false, FailsReading = false, FailsWriting = false, LosesAnswers = false;
    bool IsReady = true, IsOnOtherDisk = false;
    int Commits = 0;
};

// What a saved game holds.
struct Content {
    std::vector<std::string> Keys, Values;
    SAVED_RECORD(Content)
};
SAVED_MEMBERS(Content, Keys, Values)

class CloudSavesTest : public Common::FrameWorld {
protected:
    CloudSavesTest() { RegisterService<SaveGameService>("SaveGame"); }
    ~CloudSavesTest() override {
        SaveGameService::SetSavedGamesClient(nullptr);
        Quit();
    }

    static void Quit() {
        Vantle::World::Clear();
        Vantle::Preferences::Save();
        Vantle::Preferences::Forget();
        SaveTroubles::End(SaveTrouble::SharedFolderAway);
    }
    SaveGameRuntime& Start(
        const std::string& device, const std::function<void(MoodyService&)>& mood = [](MoodyService&) {}) {
        Quit();
        Vantle::SetDataFolder(Home / device);
        _service = std::make_shared<MoodyService>(_cloud);
        mood(*_service);
        SaveGameService::SetSavedGamesClient(_service);
        SaveGameService::GenerateSingletonInstance();
        Seconds(1);
        return *SaveGame::Instance();
    }
    void StoreGold(int gold) {
        SaveGame::Instance()->SetInt(Stats, "Gold", gold);
        Frames(4);
    }
    void StoreMatch(const std::string& name, int time) {
        SavedMatch::Envelope envelope;
        envelope.Timestamp = time;
        envelope.GameId = name;
        SavedMatch::OfMatch().Store(envelope, SavedMatch::ToText(name), "");
        Frames(4);
    }
    // While this device runs.
    void AnotherDeviceStores(SaveGameCategory category, std::map<std::string, std::string> texts) {
        const auto file = _cloud / (NameOf(category) + ".save");
        Content content;
        Common::ObjectRegion none;
        std::string error;
        Common::FromBson(Vantle::ReadFile(file).value_or(""), content, none, error);
        for (size_t i = 0; i < content.Keys.size(); ++i) texts.emplace(content.Keys[i], content.Values[i]);
        content = {};
        for (const auto& [key, text] : texts) {
            content.Keys.push_back(key);
            content.Values.push_back(text);
        }
        Vantle::ReplaceFile(file, Common::ToBson(content));
    }

    std::filesystem::path _cloud = Home / "cloud";
    std::shared_ptr<MoodyService> _service;
};

TEST_F(CloudSavesTest, AnotherDeviceFindsWhatWasStoredAndMissesWhatWasCleared) {
    Start("first");
    StoreMatch("rules", 1);
    StoreGold(3);
    StoreGold(3);
    EXPECT_EQ(_service->Commits, 2) << "one for each category that changed";
    EXPECT_FALSE(SaveGame::DevicePrefs()->KeyExists(Stats, "Gold"));

    EXPECT_EQ(Start("second").GetInt(Stats, "Gold"), 3);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "rules");
    SavedMatch::OfMatch().Clear();
    SaveGame::Instance()->ClearCategory(Stats);
    Quit();  // which sends it

    EXPECT_FALSE(Start("first").KeyExists(Stats, "Gold"));
    EXPECT_FALSE(SavedMatch::OfMatch().IsValid());
    EXPECT_TRUE(SaveGame::Instance()->KeyExists(SaveGameCategory::SavedGameState, "Version"));
}

TEST_F(CloudSavesTest, StoringNeedsNoThread) {
    Start("first");
    hasMoreThreads = false;
    StoreGold(3);
    hasMoreThreads = true;
    EXPECT_EQ(Start("second").GetInt(Stats, "Gold"), 3);
}

TEST_F(CloudSavesTest, ANewFolderGoesOnWithWhatTheFirstDeviceHasButNotWithWhatIsItsOwn) {
    constexpr std::pair<SaveGameCategory, const char*> Own[] = {
        {SaveGameCategory::Account, "DeviceSecret1"},
        {SaveGameCategory::Account, "RUNNING_MATCH0"},
        {SaveGameCategory::UserStats, "Account1"},  // what its server has yet to hear of
        {SaveGameCategory::Newsfeed, "Picture"}};
    Vantle::SetDataFolder(Home / "first");
    for (const auto& [category, key] : Own) SaveGame::DevicePrefs()->SetString(category, key, "sesame");
    for (const auto& [device, gold] : {std::pair("first", 7), {"second", 9}}) {
        Quit();
        Vantle::SetDataFolder(Home / device);
        SaveGame::DevicePrefs()->SetInt(Stats, "Gold", gold);
        EXPECT_EQ(Start(device).GetInt(Stats, "Gold"), 7) << device;
    }
    for (const auto& [category, key] : Own)
        EXPECT_FALSE(SaveGame::Instance()->KeyExists(category, key)) << key;
}

TEST_F(CloudSavesTest, AFolderThatTakesTheFormerOnesPlaceGoesOnWithWhatWasPlayedThere) {
    SaveGame::DevicePrefs()->SetInt(Stats, "Gold", 1);
    Start("first");
    StoreGold(3);
    StoreMatch("rules", 1);
    Quit();
    _cloud = Home / "another place";
    EXPECT_EQ(Start("first").GetInt(Stats, "Gold"), 3);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "rules");
}

// One of them brings the former folder's files, and a tool has yet to make the new folders of both equal.
TEST_F(CloudSavesTest, DevicesThatMoveToAnotherFolderApartCountNothingTwice) {
    const auto win = [&](const std::string& device, const std::string& cloud, int sum) {
        _cloud = Home / cloud;
        Start(device).IncrementInt(Stats, "Wins", 1);
        EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), sum) << device << " in " << cloud;
        Quit();
    };
    win("first", "old", 1);
    win("second", "old", 2);
    win("first", "old", 3);
    win("second", "old", 4);
    win("first", "new", 4);
    std::filesystem::copy(Home / "old", Home / "second's new");
    win("second", "second's new", 5);
    std::filesystem::remove_all(Home / "new");
    std::filesystem::rename(Home / "second's new", Home / "new");
    win("first", "new", 7);
    win("second", "new", 8);
}

// Whichever device comes first has brought what it knew.
TEST_F(CloudSavesTest, WhatADeviceHasPlayedInAFolderThatIsGoneComesAlongToTheNextOne) {
    const auto win = [&](const std::string& device, int sum) {
        Start(device).IncrementInt(Stats, "Wins", 1);
        EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), sum) << device;
    };
    win("first", 1);
    win("second", 2);
    win("first", 3);
    win("second", 4);
    StoreMatch("second's", 100);
    Quit();
    std::filesystem::remove_all(_cloud);
    win("second", 5);
    Quit();
    _cloud = Home / "new";
    win("first", 4);
    win("second", 7);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "second's");
    win("first", 8);
}

TEST_F(CloudSavesTest, ASilentServiceCostsTenSecondsAndItsLateAnswerCounts) {
    Start("first");
    StoreGold(3);
    SaveGameRuntime& store = Start("second", [](MoodyService& service) { service.IsSilent = true; });
    Seconds(8.5f);
    EXPECT_TRUE(store.IsLoading());
    Seconds(1);
    EXPECT_FALSE(store.IsLoading());
    StoreGold(0);
    _service->IsSilent = false;
    Seconds(6);
    EXPECT_EQ(store.GetInt(Stats, "Gold"), 3) << "progress that could not be read is never replaced by less";
}

// The options that other devices have chosen in the new folder stay.
TEST_F(CloudSavesTest, WhoeverCantReachANewFolderYetPlaysOnWithWhatHeHas) {
    constexpr auto Options = SaveGameCategory::Options;
    for (const bool isUsed : {false, true}) {
        if (isUsed) {
            Start("other").IncrementInt(Stats, "Wins", 4);
            SaveGame::Instance()->SetInt(Options, "Volume", 5);
        }
        Quit();
        Vantle::SetDataFolder(Home / (isUsed ? "second" : "first"));
        SaveGame::DevicePrefs()->SetInt(Stats, "Wins", 20);
        SaveGame::DevicePrefs()->SetInt(Options, "Volume", 1);
        SaveGameRuntime& store =
            Start(isUsed ? "second" : "first", [](MoodyService& service) { service.IsSilent = true; });
        Seconds(10);
        store.IncrementInt(Stats, "Wins", 1);
        EXPECT_EQ(store.GetInt(Stats, "Wins"), 21);
        _service->IsSilent = false;
        Seconds(6);
        EXPECT_EQ(store.GetInt(Stats, "Wins"), isUsed ? 26 : 21);
        EXPECT_EQ(store.GetInt(Options, "Volume"), isUsed ? 5 : 1);
    }
}

// The stick's place in the file system was empty at the first start.
TEST_F(CloudSavesTest, WhoeverPlugsInAStickOnlyLaterKeepsWhatOthersHaveChosenThere) {
    constexpr auto Options = SaveGameCategory::Options;
    Start("first").SetInt(Options, "Volume", 5);
    SaveGame::Instance()->IncrementInt(Stats, "Wins", 4);
    Quit();
    std::filesystem::rename(_cloud, Home / "stick");
    Start("second").SetInt(Options, "Volume", 1);
    SaveGame::Instance()->IncrementInt(Stats, "Wins", 1);
    StoreMatch("second's", 100);
    Quit();
    std::filesystem::remove_all(_cloud);
    std::filesystem::rename(Home / "stick", _cloud);
    Start("second");
    EXPECT_EQ(SaveGame::Instance()->GetInt(Options, "Volume"), 5);
    EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), 5);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "second's");
}

TEST_F(CloudSavesTest, WhatFailsIsTriedAgainAndToldOfOnce) {
    Start("first", [](MoodyService& service) { service.FailsWriting = true; });
    StoreGold(3);
    EXPECT_EQ(_service->Commits, 1);
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::SharedFolderAway);
    Seconds(11);
    EXPECT_EQ(SaveTroubles::TakeNext(), std::nullopt) << "told once";
    _service->FailsWriting = false;
    Seconds(6);
    Start("second", [](MoodyService& service) { service.FailsReading = true; });
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::SharedFolderAway);
    Seconds(11);
    EXPECT_EQ(SaveTroubles::TakeNext(), std::nullopt) << "told once";
    _service->FailsReading = false;
    Seconds(6);
    EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Gold"), 3);
}

TEST_F(CloudSavesTest, WhileTheFolderIsAwayTheDeviceKeepsWhatIsPlayed) {
    const auto putAway = [&](bool isAway) {
        std::filesystem::rename(isAway ? _cloud : Home / "away", isAway ? Home / "away" : _cloud);
    };
    Start("first");
    StoreGold(3);
    Quit();
    putAway(true);
    // A disk that isn't there leaves an empty folder.
    for (const bool isMountPoint : {false, true}) {
        if (isMountPoint) std::filesystem::create_directories(_cloud);
        const auto mood = [](MoodyService& service) { service.IsOnOtherDisk = true; };
        const int gold = Start("first", mood).GetInt(Stats, "Gold");
        EXPECT_EQ(gold, isMountPoint ? 4 : 3);
        EXPECT_FALSE(SaveGame::Instance()->IsLoading());
        StoreGold(gold + 1);
        EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::SharedFolderAway);
        Seconds(11);
        EXPECT_EQ(SaveTroubles::TakeNext(), std::nullopt) << "told once";
    }
    std::filesystem::remove_all(_cloud);
    putAway(false);
    AnotherDeviceStores(Stats, {{"Act", "1"}});
    Seconds(6);
    EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Act"), 1);
    EXPECT_EQ(Start("second").GetInt(Stats, "Gold"), 5);
}

TEST_F(CloudSavesTest, AFolderThatSomebodyHasEmptiedIsFilledAgain) {
    Start("first").IncrementInt(Stats, "Wins", 2);
    StoreMatch("rules", 1);
    Seconds(6);  // until it has looked there again
    for (const bool isRunning : {true, false}) {
        if (!isRunning) Quit();
        std::filesystem::remove_all(_cloud);
        std::filesystem::create_directories(_cloud);
        if (!isRunning) Start("first");
        Seconds(6);
        EXPECT_EQ(SaveTroubles::TakeNext(), std::nullopt);
        EXPECT_TRUE(std::filesystem::exists(_cloud / "PlayerStats.save"));
        EXPECT_EQ(Start("second").GetInt(Stats, "Wins"), 2);
        EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "rules");
        Start("first");
    }
}

TEST_F(CloudSavesTest, AFolderThatComesBackElsewhereGetsWhatWasPlayedMeanwhile) {
    Start("first").IncrementInt(Stats, "Wins", 1);
    Quit();
    const auto elsewhere = Home / "another place";
    std::filesystem::rename(_cloud, elsewhere);
    Start("first").IncrementInt(Stats, "Wins", 1);
    Quit();
    _cloud = elsewhere;
    EXPECT_EQ(Start("first").GetInt(Stats, "Wins"), 2);
    EXPECT_EQ(Start("second").GetInt(Stats, "Wins"), 2);
    EXPECT_EQ(FolderSavedGames("/media/stick/").Owner(), FolderSavedGames("/media/stick").Owner());
}

TEST_F(CloudSavesTest, WhatIsOnItsWayWhenTheGameEndsStillArrives) {
    const std::string bytes(1 << 20, 'x');
    for (const char* name : {"a", "b", "c"})
        FolderSavedGames(_cloud).CommitUpdate(
            std::make_shared<SavedGamesClient::Metadata>(SavedGamesClient::Metadata{name, true}), "", bytes,
            [](auto, const auto&) { FAIL() << "Nobody is left to be told"; });
    for (const char* name : {"a.save", "b.save", "c.save"})
        EXPECT_EQ(Vantle::ReadFile(_cloud / name), bytes) << name;
}

TEST_F(CloudSavesTest, OfTwoDevicesThatAreOpenAtOnceNeitherUndoesWhatTheOtherStores) {
    SaveGameRuntime& store = Start("first");
    StoreGold(3);
    StoreMatch("early", 100);
    AnotherDeviceStores(Stats, {{"Act", "1"}, {"Gold", "2"}});
    StoreGold(4);
    EXPECT_EQ(store.GetInt(Stats, "Act"), 1);
    AnotherDeviceStores(Stats, {{"Act", "2"}});
    StoreGold(1);
    EXPECT_EQ(store.GetInt(Stats, "Gold"), 1) << "only this device has changed it, as it may a choice";

    // The match that was saved last stays, whole, and the other is kept aside.
    AnotherDeviceStores(SaveGameCategory::SavedGameState,
                        {{"TIMESTAMP", "200"}, {"GAME_ID", "theirs"}, {"SAVE_GAME_PROGRESS_ENGINE", "AAAA"}});
    StoreMatch("late", 150);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEnvelope().GameId, "theirs");
    EXPECT_TRUE(std::filesystem::exists(Vantle::DataFolder() / "aside/SavedGameState-late.json"));
    SavedMatch::OfMatch().ClearIfOf("late");
    EXPECT_EQ(SavedMatch::OfMatch().ReadEnvelope().GameId, "theirs") << "another match has ended";
    AnotherDeviceStores(SaveGameCategory::SavedGameState,
                        {{"TIMESTAMP", "-200000000"}, {"GAME_ID", "of 2099"}});
    StoreMatch("last", 300);
    EXPECT_EQ(Start("second").GetInt(Stats, "Gold"), 1);
    EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Act"), 2);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "last");
}

TEST_F(CloudSavesTest, WhatSeveralDevicesCountAddsUpOnce) {
    const auto count = [](int amount) {
        SaveGame::Instance()->IncrementInt(Stats, "Wins", amount);
        Frames(4);
    };
    const auto loseWrites = [](MoodyService& service) { service.FailsWriting = true; };
    Start("first");
    count(3);
    Start("second", loseWrites);
    count(1);
    Start("first", loseWrites);
    count(1);
    Start("second");
    Start("first");
    EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), 5);

    // The device has written to the cloud, and never hears that it worked.
    Start("first", [](MoodyService& service) { service.LosesAnswers = true; });
    count(1);
    Start("second");
    count(1);
    Start("first");
    EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), 7);
}

// Each device has the folder on a disk of its own, and a tool replaces one's file by the other's.
TEST_F(CloudSavesTest, WhatALaterFileFromAnotherDeviceLacksIsAddedAgain) {
    const auto play = [&](const std::string& device, int wins, int act, int time) {
        Start(device);
        SaveGame::Instance()->IncrementInt(Stats, "Wins", wins);
        if (act > 0) SaveGame::Instance()->SetInt(Stats, "Act", act);
        StoreMatch(device + std::to_string(time), time);
        Quit();
    };
    play("first", 3, 1, 100);
    std::filesystem::copy(_cloud, Home / "second's");
    play("first", 2, 3, 300);
    std::filesystem::remove_all(_cloud);
    std::filesystem::rename(Home / "second's", _cloud);
    play("second", 1, 0, 200);
    Start("first");
    const auto expectAll = [] {
        EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), 6);
        EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Act"), 3);
        EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "first300");
    };
    expectAll();
    EXPECT_TRUE(std::filesystem::exists(Vantle::DataFolder() / "aside/SavedGameState-second200.json"));
    Start("second");
    expectAll();
}

// Each device has the folder on a disk of its own, where another's may take its place at any time, however
// old it is. The environment may ask for more stories.
TEST_F(CloudSavesTest, WhateverIsLostOrComesLateAllDevicesEndAlikeInAnyOrder) {
    struct Row {
        SaveGameCategory Category;
        std::string_view Key;
        int Expected = 0;
    };
    const char* asked = std::getenv("STORIES");
    for (int seed = 0, count = asked ? std::atoi(asked) : 2; seed < count; ++seed) {
        std::mt19937 random{unsigned(seed)};
        Row rows[] = {{Stats, "Wins"},
                      {Stats, "Act"},
                      {SaveGameCategory::SavedGameState, SavedMatch::SaveGameTimestampKey},
                      {SaveGameCategory::Options, "Volume"}};
        int devices[] = {0, 1, 2}, last = 0, time = 0;
        std::string story;
        const auto visit = [&](int device, bool bringsFolder) {
            const auto folderOf = [&](int of) { return Home / Common::Format("{0}/{1}'s", seed, of); };
            Quit();
            if (bringsFolder && device != last) {
                std::filesystem::remove_all(folderOf(device));
                std::filesystem::copy(folderOf(last), folderOf(device));
            }
            _cloud = folderOf(last = device);
            Start(Common::Format("{0}/{1}", seed, device));
        };
        const auto play = [&](Row& row) {
            row.Expected = row.Key == "Wins" ? row.Expected + 1 : ++time;
            if (row.Category == SaveGameCategory::SavedGameState)
                StoreMatch(std::to_string(time), time);
            else if (row.Key == "Wins")
                SaveGame::Instance()->IncrementInt(row.Category, row.Key, 1);
            else
                SaveGame::Instance()->SetInt(row.Category, row.Key, time);
            story += Common::Format("{0}:{1} ", last, row.Key);
        };
        for (const int device : devices) {
            visit(device, true);
            for (Row& row : rows) play(row);
        }
        for (int step = 0; step < 10; ++step) {
            visit(devices[random() % std::size(devices)], random() % 3 == 0);
            play(rows[random() % std::size(rows)]);
        }
        for (int round = 0; round < 3; ++round) {
            std::ranges::shuffle(devices, random);
            for (const int device : devices) {
                visit(device, true);
                if (round < 2) continue;
                for (const Row& row : rows)
                    EXPECT_EQ(SaveGame::Instance()->GetInt(row.Category, row.Key), row.Expected)
                        << row.Key << " on " << device << " after " << seed << ": " << story;
            }
        }
    }
}

// The machines' disks were copied from one, and their players have the same name.
TEST_F(CloudSavesTest, TwinMachinesCountApart) {
    namespace fs = std::filesystem;
    std::string notes;
    const auto win = [&](const std::string& machine, int count) {
        Quit();
        fs::create_directories(Home / machine);
        fs::rename(Home / machine, Home / "home");
        Start("home");
        if (count > 0) SaveGame::Instance()->IncrementInt(Stats, "Wins", count);
        Frames(10);
        const int wins = SaveGame::Instance()->GetInt(Stats, "Wins");
        notes = Vantle::Preferences::GetString("NameInNotes");
        notes.erase(0, notes.rfind('.'));
        Quit();
        fs::rename(Home / "home", Home / machine);
        return wins;
    };
    win("first", 3);
    const std::string firstNotes = notes;
    std::string second = "second";  // of several, since some are alike by chance
    while (win(second, 0) == 3 && notes == firstNotes && second.size() < 50) second += "'";
    fs::copy(_cloud, Home / "second's cloud");
    win("first", 1);
    fs::remove_all(_cloud);
    fs::rename(Home / "second's cloud", _cloud);
    win(second, 1);
    EXPECT_EQ(win("first", 0), 5);
    EXPECT_EQ(win(second, 0), 5);
}

// As when a user is renamed, or his home is copied to a new computer: the device has another name then.
TEST_F(CloudSavesTest, WhatWasWonOrSetBeforeADeviceHasMovedStillCounts) {
    namespace fs = std::filesystem;
    enum class Case { DataMoves, BothMove, IsSetLater };
    for (const auto& [story, name] :
         {std::pair(Case::DataMoves, "data"), {Case::BothMove, "both"}, {Case::IsSetLater, "set"}}) {
        const fs::path home = Home / name;
        const auto start = [&](std::string_view device) -> SaveGameRuntime& {
            return Start(Common::Format("{0}/{1}", name, device));
        };
        const auto win = [&](std::string_view device, int wins) {
            start(device).IncrementInt(Stats, "Wins", wins);
            Seconds(1);
        };
        _cloud = home / "cloud";
        win("first", 1);
        fs::rename(_cloud, home / "away");
        std::ofstream(_cloud) << "in the way";
        win("first", 10);
        Quit();
        if (story == Case::IsSetLater) {
            fs::rename(home / "first", home / "moved");
            start("moved").SetInt(Stats, "Wins", 500);
            Seconds(1);
        }
        fs::remove(_cloud);
        fs::rename(home / "away", _cloud);
        win("second", 1);
        Quit();
        if (story != Case::IsSetLater) fs::rename(home / "first", home / "moved");
        if (story == Case::BothMove) fs::rename(_cloud, home / "moved cloud"), _cloud = home / "moved cloud";
        start("moved");
        Seconds(12);
        EXPECT_EQ(SaveGame::Instance()->GetInt(Stats, "Wins"), story == Case::IsSetLater ? 501 : 12) << name;
    }
}

// The folder couldn't be reached when a new version replaced the game.
TEST_F(CloudSavesTest, AFolderOfAFormerVersionGetsWhatThatHadYetToSend) {
    using Vantle::Preferences;
    AnotherDeviceStores(Stats, {{"Wins", "7"}, {"Device.0000000a.Wins", "3"}, {"Device.0000000a.", "2"}});
    AnotherDeviceStores(SaveGameCategory::Options, {{"Volume", "5"}, {"Device.0000000a.", "1"}});
    Start("first");
    Quit();
    const std::string seen = Preferences::KeysFrom("Seen.").front();
    const std::string owner = seen.substr(5, 8), place = "Cloud." + owner + ".";
    for (const auto& [key, text] :
         std::map<std::string, std::string>{{place + "PlayerStats.Wins", "9"},
                                            {"Counted." + owner + ".Device.0000000a.PlayerStats.Wins", "5"},
                                            {"Unsent." + owner + ".PlayerStats.Wins", "7"},
                                            {place + "Options.Volume", "1"},
                                            {"Unsent." + owner + ".Options.Volume", ""}})
        Preferences::SetString(key, text);
    AnotherDeviceStores(Stats, {{"Wins", "8"}, {"Device.0000000b.Wins", "1"}, {"Device.0000000b.", "1"}});
    for (const char* device : {"first", "second"}) {
        EXPECT_EQ(Start(device).GetInt(Stats, "Wins"), 10) << device;
        EXPECT_EQ(SaveGame::Instance()->GetInt(SaveGameCategory::Options, "Volume"), 1) << device;
    }
}

TEST_F(CloudSavesTest, AnotherDevicesNewFileCostsNothingOfWhatWasWonBeforeTheFolder) {
    Quit();
    Vantle::SetDataFolder(Home / "first");
    SaveGame::DevicePrefs()->SetInt(Stats, "Wins", 20);
    Start("first").IncrementInt(Stats, "Wins", 1);
    Quit();
    std::filesystem::remove_all(_cloud);
    Start("second").IncrementInt(Stats, "Wins", 1);
    EXPECT_EQ(Start("first").GetInt(Stats, "Wins"), 22);
}

TEST_F(CloudSavesTest, ADeviceThatWasSetBackKeepsWhatItHasCounted) {
    const auto win = [&] {
        Start("first").IncrementInt(Stats, "Wins", 1);
        Quit();
    };
    win();
    std::filesystem::copy(Home / "first", Home / "backup");
    win();
    std::filesystem::remove_all(Home / "first");
    std::filesystem::rename(Home / "backup", Home / "first");
    win();
    EXPECT_EQ(Start("second").GetInt(Stats, "Wins"), 3);
}

// The restored device plays on before a tool has brought it the others' files, and its own are the later
// ones.
TEST_F(CloudSavesTest, WhatOthersKnowOfADeviceOutlastsItsReturnFromABackup) {
    namespace fs = std::filesystem;
    const auto play = [&](int time) {
        Start("first").IncrementInt(Stats, "Wins", 1);
        StoreMatch(std::to_string(time), time);
        EXPECT_EQ(Start("second").GetInt(Stats, "Wins"), time);
        Quit();
    };
    play(1);
    fs::copy(Home / "first", Home / "backup");
    fs::copy(_cloud, Home / "backup's cloud");
    play(2);
    for (const auto& [kept, lost] :
         {std::pair(Home / "backup", Home / "first"), {Home / "backup's cloud", _cloud}}) {
        fs::remove_all(lost);
        fs::rename(kept, lost);
    }
    play(3);
    EXPECT_TRUE(fs::exists(Home / "second/aside/SavedGameState-2.json"));
    EXPECT_EQ(Start("first").GetInt(Stats, "Wins"), 3);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEnvelope().GameId, "3");
}

// A laptop may get the data folder before each journey, where the shared folder is out of reach.
TEST_F(CloudSavesTest, WinsCountOnADeviceThatGetsAnothersDataFolderAgainAndAgain) {
    namespace fs = std::filesystem;
    int wins = 0;
    const auto win = [&](const char* device) {
        Start(device).IncrementInt(Stats, "Wins", 1);
        Frames(4);
        Quit();
        ++wins;
    };
    for (int journey = 0; journey < 30; ++journey) {
        win("desktop");
        fs::remove_all(Home / "laptop");
        fs::copy(Home / "desktop", Home / "laptop");
        fs::rename(_cloud, Home / "at home");
        for (int evening = 0; evening <= journey % 3; ++evening) win("laptop");
        fs::rename(Home / "at home", _cloud);
        win("desktop");
        for (const char* device : {"laptop", "desktop"})
            ASSERT_EQ(Start(device).GetInt(Stats, "Wins"), wins) << device << ", journey " << journey;
    }
}

TEST_F(CloudSavesTest, WhateverTheClocksSayTheFileThatIsWrittenLastIsTheLatest) {
    const auto file = _cloud / "PlayerStats.save";
    Start("first");
    StoreGold(3);
    const auto ahead = std::filesystem::last_write_time(file) + std::chrono::hours(1);
    std::filesystem::last_write_time(file, ahead);
    StoreGold(4);
    EXPECT_GT(std::filesystem::last_write_time(file), ahead);
}

TEST_F(CloudSavesTest, StrangeAndDamagedFilesArePassedOver) {
    Start("first");
    StoreGold(3);
    Quit();
    Vantle::ReplaceFile(_cloud / "Recipes.save", "soup");
    Content crowd, bulk{{"Big"}, {std::string(9'000'000, 'x')}};
    Content swelling{{"Swells in the preferences"}, {std::string(2'000'000, '\1')}};
    Content longKey{{std::string(3'000'000, 'x')}, {""}};
    for (int i = 0; i < 10'000; ++i) crowd.Keys.push_back(std::to_string(i));
    crowd.Values.resize(crowd.Keys.size());
    for (const std::string& strange : {std::string("soup"), Common::ToBson(crowd), Common::ToBson(bulk),
                                       Common::ToBson(swelling), Common::ToBson(longKey)}) {
        Vantle::ReplaceFile(_cloud / "PlayerStats.save", strange);
        EXPECT_EQ(Start("first").GetInt(Stats, "Gold"), 3);
        Frames(3);
        EXPECT_EQ(Start("second").GetInt(Stats, "Gold"), 3) << "the device's copy has taken its place";
        Quit();
        EXPECT_LT(std::filesystem::file_size(Home / "first/preferences.json"), 1'000'000u);
    }
}

TEST_F(CloudSavesTest, HoweverMuchStrangersPutThereThePlayersOwnHasRoomAndTheDeviceStaysFast) {
    int wins = 0;
    for (const int size : {1'900'000, 7'000'000, 1'900'000}) {
        Quit();
        const Content bulk{{Common::Format("Bulk {0}", wins)}, {std::string(size, 'x')}};
        for (const SaveGameCategory category : {Stats, SaveGameCategory::Options})
            Vantle::ReplaceFile(_cloud / (NameOf(category) + ".save"), Common::ToBson(bulk));
        Start("first").IncrementInt(Stats, "Wins", 1);
        StoreMatch(std::string(300'000, 'm'), ++wins);
        EXPECT_EQ(Start("second").GetInt(Stats, "Wins"), wins);
        EXPECT_EQ(SavedMatch::OfMatch().ReadEnvelope().Timestamp, wins);
        EXPECT_LT(std::filesystem::file_size(Home / "first/preferences.json"), 4'000'000u);
    }
}

// Each device goes on with what it has of a file that can't be read.
TEST_F(CloudSavesTest, WhatCantBeReadThereKeepsNothingElseOut) {
    constexpr auto Unread = SaveGameCategory::UserStats;
    std::filesystem::create_directories(_cloud / "UserStats.save");
    std::filesystem::create_symlink("Options.save", _cloud / "Options.save");
    for (const auto& [device, gold] : {std::pair("first", 0), {"second", 1}, {"first", 2}, {"second", 3}}) {
        Quit();
        Vantle::SetDataFolder(Home / device);
        SaveGame::DevicePrefs()->SetString(Unread, "Of", device);
        EXPECT_EQ(Start(device).GetInt(Stats, "Gold"), gold);
        EXPECT_EQ(SaveGame::Instance()->GetString(Unread, "Of"), device);
        SaveGame::Instance()->IncrementInt(Unread, "Wins", 1);
        Seconds(1);
        StoreGold(gold + 1);
        EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::SharedFolderAway);
    }
    std::filesystem::remove(_cloud / "UserStats.save");
    Seconds(6);
    EXPECT_EQ(Start("first").GetInt(Unread, "Wins"), 4);
}

TEST_F(CloudSavesTest, HoweverManyDevicesCountThereAllProgressIsRead) {
    std::map<std::string, std::string> texts{{"Wins", "10000"}};
    for (int i = 0; i < 10'000; ++i) texts[Common::Format("Device.{0:x8}.Wins", i)] = "1";
    AnotherDeviceStores(Stats, texts);
    EXPECT_EQ(Start("first").GetInt(Stats, "Wins"), 10'000);
}

TEST_F(CloudSavesTest, ANewDeviceKeepsADamagedFileThatItReplaces) {
    const auto file = _cloud / "PlayerStats.save", kept = _cloud / "PlayerStats.save.damaged";
    Vantle::ReplaceFile(file, "a year's victories");
    Start("new", [](MoodyService& service) { service.FailsWriting = true; });
    EXPECT_EQ(Vantle::ReadFile(file), "a year's victories");
    Start("new");
    StoreGold(3);
    EXPECT_EQ(Vantle::ReadFile(kept), "a year's victories");
    EXPECT_EQ(Start("second").GetInt(Stats, "Gold"), 3);
    EXPECT_FALSE(std::filesystem::exists(kept.string() + "2")) << "the new one is sound";
}

TEST_F(CloudSavesTest, AServiceThatComesUpLateIsReadWhenItsUserArrives) {
    Start("first");
    StoreGold(3);
    SaveGameRuntime& store = Start("second", [](MoodyService& service) { service.IsReady = false; });
    EXPECT_FALSE(store.KeyExists(Stats, "Gold"));
    _service->IsReady = true;
    _service->CurrentUserChanged.Raise();
    Seconds(1);
    EXPECT_EQ(store.GetInt(Stats, "Gold"), 3);

    store.ClearKey(Stats, "Gold");
    Frames(3);
    EXPECT_FALSE(Start("first").KeyExists(Stats, "Gold"));
}

}  // namespace
}  // namespace Veskaran::VantleCommon

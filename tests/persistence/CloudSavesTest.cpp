#include "persistence/SaveGame.h"
#include "persistence/SaveGameService.h"
#include "persistence/SavedMatch.h"
#include "persistence/cloud/FolderSavedGames.h"
#include "tests/common/core/FrameWorld.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr auto Stats = SaveGameCategory::PlayerStats;

struct MoodyService : FolderSavedGames {
    using FolderSavedGames::FolderSavedGames;

    bool IsInitialized() const override { return IsReady; }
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
        FolderSavedGames::CommitUpdate(game, description, bytes, answer);
    }

    bool IsSilent = false, FailsReading = false, FailsWriting = false;
    bool IsReady = true;
    int Commits = 0;
};

class CloudSavesTest : public Common::FrameWorld {
protected:
    CloudSavesTest() { RegisterService<SaveGameService>("SaveGame"); }
    ~CloudSavesTest() override { SaveGameService::SetSavedGamesClient(nullptr); }

    // As on another device.
    SaveGameRuntime& Start(const std::function<void(MoodyService&)>& mood = [](MoodyService&) {}) {
        Vantle::World::Clear();
        _service = std::make_shared<MoodyService>(Vantle::DataFolder() / "cloud");
        mood(*_service);
        SaveGameService::SetSavedGamesClient(_service);
        SaveGameService::GenerateSingletonInstance();
        EXPECT_EQ(SaveGame::Instance()->IsLoading(), _service->IsReady);
        Seconds(1);
        return *SaveGame::Instance();
    }
    void StoreGold(int gold) {
        SaveGame::Instance()->SetInt(Stats, "Gold", gold);
        Frames(3);
    }

    std::shared_ptr<MoodyService> _service;
};

TEST_F(CloudSavesTest, AnotherDeviceFindsWhatWasStoredAndMissesWhatWasCleared) {
    Start();
    SavedMatch::OfMatch().Store({}, SavedMatch::ToText("rules"), SavedMatch::ToText("feed"));
    StoreGold(3);
    StoreGold(3);
    EXPECT_EQ(_service->Commits, 2) << "one for each category that changed";
    EXPECT_FALSE(SaveGame::DevicePrefs()->KeyExists(Stats, "Gold"));

    EXPECT_EQ(Start().GetInt(Stats, "Gold"), 3);
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "rules");
    SavedMatch::OfMatch().Clear();
    SaveGame::Instance()->ClearCategory(Stats);
    Frames(3);

    EXPECT_FALSE(Start().KeyExists(Stats, "Gold"));
    EXPECT_FALSE(SavedMatch::OfMatch().IsValid());
    EXPECT_TRUE(SaveGame::Instance()->KeyExists(SaveGameCategory::SavedGameState, "Version"));
}

TEST_F(CloudSavesTest, ASilentServiceCostsTenSecondsAndItsLateAnswerCounts) {
    Start();
    StoreGold(3);
    SaveGameRuntime& store = Start([](MoodyService& service) { service.IsSilent = true; });
    Seconds(8.5f);
    EXPECT_TRUE(store.IsLoading());
    Seconds(1);
    EXPECT_FALSE(store.IsLoading());
    StoreGold(0);
    _service->IsSilent = false;
    Seconds(1);
    EXPECT_EQ(store.GetInt(Stats, "Gold"), 3);
}

TEST_F(CloudSavesTest, WhatCouldNotBeReadIsNeverReplaced) {
    Start();
    StoreGold(3);
    Start([](MoodyService& service) { service.FailsReading = true; });
    StoreGold(0);
    EXPECT_EQ(Start().GetInt(Stats, "Gold"), 3);
}

TEST_F(CloudSavesTest, AFailedWriteIsTriedAgain) {
    Start([](MoodyService& service) { service.FailsWriting = true; });
    StoreGold(3);
    EXPECT_EQ(_service->Commits, 1);
    _service->FailsWriting = false;
    Seconds(6);
    EXPECT_EQ(Start().GetInt(Stats, "Gold"), 3);
}

TEST_F(CloudSavesTest, StrangeAndDamagedFilesArePassedOver) {
    Vantle::ReplaceFile(Vantle::DataFolder() / "cloud/Recipes.save", "soup");
    Vantle::ReplaceFile(Vantle::DataFolder() / "cloud/PlayerStats.save", "soup");
    EXPECT_FALSE(Start().IsLoading());
    StoreGold(3);
    EXPECT_EQ(Start().GetInt(Stats, "Gold"), 3);
}

TEST_F(CloudSavesTest, AServiceThatComesUpLateIsReadWhenItsUserArrives) {
    Start();
    StoreGold(3);
    SaveGameRuntime& store = Start([](MoodyService& service) { service.IsReady = false; });
    EXPECT_FALSE(store.KeyExists(Stats, "Gold"));
    _service->IsReady = true;
    _service->CurrentUserChanged.Raise();
    Seconds(1);
    EXPECT_EQ(store.GetInt(Stats, "Gold"), 3);

    store.ClearKey(Stats, "Gold");
    Frames(3);
    EXPECT_FALSE(Start().KeyExists(Stats, "Gold"));
}

}  // namespace
}  // namespace Veskaran::VantleCommon

#include <limits>

#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "client/session/GameLoading.h"
#include "client/session/ISaveGameData.h"
#include "engine/cards/Card.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSetup.h"
#include "net/session/states/InGameState.h"
#include "persistence/SaveGame.h"
#include "persistence/SavedMatch.h"
#include "stage/ui/UIText.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using namespace VantleCommon;

// A view with something to save.
struct Diary : Vantle::SceneBehaviour, ISaveGameData {
    void ListSaveGameData(Common::MemberList& members) override {
        static const Common::MemberNames names("DiaryText");
        if (IsTorn) throw std::runtime_error("torn");
        members.Add(names, {Text});
    }
    std::string Text;
    bool IsTorn = false;
};

class HubMatchesTest : public RunningGame {
protected:
    HubMatchesTest() {
        Vantle::RegisterComponents<Diary>();
        Vantle::RegisterTemplateText("scenes/Main", R"({"UnattendedMatch": {}, "Diary": {}})");
        StartProgram();
    }

    static void StartMatch(int seed) {
        Hub().StartQuickMatch(seed);
        ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    }
    static bool PlayToRound(int round) {
        return RunUntil([&] { return Game::Instance()->RoundIndex() >= round && !SaveData().IsSaving(); },
                        600);
    }
    static bool PlayToEnd() {
        return RunUntil([] { return Game::Instance()->State() == GameState::End; }, 3600);
    }
    static Diary& TheDiary() { return *Vantle::World::Find<Diary>(); }
};

TEST_F(HubMatchesTest, AKilledMatchIsContinuedToTheSameEnd) {
    StartMatch(7);
    ASSERT_TRUE(PlayToEnd());
    const auto ending = [] {
        return std::tuple(Game::Instance()->Winner()->Info().Id, Game::Instance()->TurnIndex());
    };
    const auto expected = ending();
    EXPECT_FALSE(SaveData().IsValidSaveGame());
    EXPECT_EQ(SaveData().GamesCompleted.Value(), 1);

    StartMatch(7);
    TheDiary().Text = "Met a bear";
    ASSERT_TRUE(PlayToRound(2));
    StartProgram();
    ASSERT_TRUE(SaveData().IsValidSaveGame() && Hub().LoadSaveGame());
    EXPECT_NE(Hub().CreateGameStatsString().find("LOADED FROM SAVE\nPlayer List (4):\n   Player1:"),
              std::string::npos);
    Hub().ContinueSingleplayerGame();
    Hub().PlayerSetup().LaunchGame();
    ASSERT_TRUE(Reach(Scenes::Board));
    Frames(2);
    EXPECT_EQ(TheDiary().Text, "Met a bear");
    ASSERT_TRUE(PlayToEnd());
    EXPECT_EQ(ending(), expected);
    EXPECT_EQ(SaveData().GamesCompleted.Value(), 2);
    EXPECT_EQ(SaveData().UniqueHeroGamesCompleted.Value(), 1);
}

TEST_F(HubMatchesTest, OnlyAWinCountsForClanAndVictory) {
    StartMatch(7);
    Game& game = *Game::Instance();
    const auto clanWins = [] {
        return SaveData().WinsWithClanBandit.Value() + SaveData().WinsWithClanBear.Value() +
               SaveData().WinsWithClanRabbit.Value() + SaveData().WinsWithClanRat.Value() +
               SaveData().WinsWithClanWolf.Value();
    };
    game.LocalPlayer()->GameplayRecord()->GameWinType = VictoryType::Rot;
    SaveData().OnGameEnd();  // without any winner
    EXPECT_EQ(clanWins() + SaveData().WinsWithRot.Value(), 0);
    game.SetWinner(game.LocalPlayer());
    SaveData().OnGameEnd();
    SaveData().OnGameEnd();
    EXPECT_EQ(
        std::tuple(clanWins(), SaveData().WinsWithRot.Value(), SaveData().UniqueClanRotVictories.Value(),
                   SaveData().WinsWithCombat.Value(), SaveData().GamesCompleted.Value()),
        std::tuple(2, 2, 1, 0, 3));
    EXPECT_TRUE(SaveData().HasLeftOrFinishedPrologueFlow());
}

TEST_F(HubMatchesTest, ASaveThatFailsKeepsTheLastOneAndLetsTheMatchGoOn) {
    StartMatch(7);
    ASSERT_TRUE(PlayToRound(1));
    const std::string saved = SavedMatch::OfMatch().ReadEngineHalf();
    ASSERT_NE(saved, "");
    TheDiary().IsTorn = true;
    ASSERT_TRUE(PlayToRound(2));
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), saved);
}

TEST_F(HubMatchesTest, WhatWasSavedElsewhereMeanwhileGoesAside) {
    StartMatch(7);
    ASSERT_TRUE(PlayToRound(1));
    const std::filesystem::path aside =
        Vantle::DataFolder() / ("aside/SavedGameState-" + Game::Instance()->GameId() + ".json");
    EXPECT_FALSE(std::filesystem::exists(aside));
    SavedMatch::Envelope later = SavedMatch::OfMatch().ReadEnvelope();
    later.Timestamp += 3600;
    SavedMatch::OfMatch().Store(later, SavedMatch::ToText("played on with another device"), "");
    ASSERT_TRUE(PlayToRound(2));
    EXPECT_NE(SavedMatch::OfMatch().ReadEnvelope().Timestamp, later.Timestamp);
    EXPECT_TRUE(std::filesystem::exists(aside));
}

TEST_F(HubMatchesTest, AMatchThatHasEndedOnAnotherDeviceIsNeitherCountedNorOfferedAgain) {
    StartMatch(7);
    ASSERT_TRUE(PlayToRound(1));
    const SavedMatch match = SavedMatch::OfMatch();
    const SavedMatch::Envelope envelope = match.ReadEnvelope();
    const std::string engine = match.ReadEngineHalf(), client = match.ReadClientHalf();
    ASSERT_TRUE(PlayToEnd());
    EXPECT_EQ(SaveData().GamesCompleted.Value(), 1);

    StartProgram();
    match.Store(envelope, SavedMatch::ToText(engine), SavedMatch::ToText(client));
    EXPECT_FALSE(SaveData().IsValidSaveGame());
    ASSERT_TRUE(Hub().LoadSaveGame());
    match.Clear();
    Hub().ContinueSingleplayerGame();
    Hub().PlayerSetup().LaunchGame();
    ASSERT_TRUE(Reach(Scenes::Board) && PlayToEnd());
    EXPECT_EQ(SaveData().GamesCompleted.Value(), 1);
    EXPECT_FALSE(match.IsValid()) << "it would take the next one's place";
}

TEST_F(HubMatchesTest, AMatchThatIsDestroyedWhileSavingIsLeftAlone) {
    Hub().StartSingleplayerGame();
    const TransactionPtr transaction = SimpleTransaction::Create();
    SaveData().SaveGameState(transaction);
    Hub().StartSingleplayerGame();
    Frames(5);
    EXPECT_FALSE(transaction->Completed() || SaveData().IsSaving() || SaveData().IsValidSaveGame());
    EXPECT_EQ(Game::Instance()->Players().size(), 4u);
}

TEST_F(HubMatchesTest, ADamagedSaveIsClearedAndThatOfALaterGameStays) {
    SavedMatch::Envelope later;
    later.Build = std::numeric_limits<int>::max();
    SavedMatch::OfMatch().Store(later, SavedMatch::ToText("a later game's"), "");
    EXPECT_FALSE(Hub().LoadSaveGame());
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "a later game's");
    later.Build = App::Instance()->Build().Number();
    SavedMatch::OfMatch().Store(later, SavedMatch::ToText("no match"), "");
    EXPECT_FALSE(Hub().LoadSaveGame());
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf(), "");
    Hub().ContinueSingleplayerGame();
    EXPECT_FALSE(SaveData().IsValidSaveGame() || Hub().GameExists() || Game::HasInstance());
}

TEST_F(HubMatchesTest, ThePrologueHasItsOwnSaveAndItsOwnWayIn) {
    SaveData().StartsInPrologue = true;
    SavedMatch::OfMatch().Store({}, "AAAA", "AAAA");
    ASSERT_TRUE(SaveData().IsBrandNewPlayer() && SaveData().CheckLoadDirectlyIntoPrologue());
    ASSERT_TRUE(Reach(Scenes::Board));
    Frames(3);
    const std::string firstId = Game::Instance()->GameId();
    const std::vector scripted{GameDatabaseAssetId("DECL_0024")};
    Game::Instance()->KingsDecManager()->SetPresetKingsDecTier(scripted);
    const TransactionPtr transaction = SimpleTransaction::Create();
    SaveData().SavePrologueGameState(transaction);
    ASSERT_TRUE(RunUntil([&] { return transaction->Completed(); }));
    EXPECT_EQ(SavedMatch::OfMatch().ReadEngineHalf().size(), 3u);

    StartProgram();
    SaveData().StartsInPrologue = true;
    ASSERT_TRUE(SaveData().CheckLoadDirectlyIntoPrologue());
    ASSERT_TRUE(Reach(Scenes::Board));
    Frames(3);
    EXPECT_EQ(Game::Instance()->GameId(), firstId);
    EXPECT_EQ(Game::Instance()->KingsDecManager()->PresetKingsDecTier(), scripted);

    SavedMatch::OfPrologue().Store({0, GameMode::Prologue, PrologueAct::Act3, {}}, "AAAA", "AAAA");
    Hub().ContinuePrologueGame();
    EXPECT_EQ(Game::Instance()->PrologueConfig()->PrologueAct, PrologueAct::Act3) << "the act begins afresh";

    EXPECT_TRUE(SaveData().CompletePrologueAct(PrologueAct::Act1));
    EXPECT_FALSE(SaveData().CompletePrologueAct(PrologueAct::Act1));
    SaveData().SetLastViewedPostPrologueActSequence(PrologueAct::Act1);
    EXPECT_FALSE(SaveData().CheckLoadDirectlyIntoPrologue());
    EXPECT_TRUE(std::exchange(FrontendScreen::ShowPrologueSelectOnLoad, false));
    for (const Card* card : GetPrologueAsset(PrologueAct::Act1)->Data.CardList)
        EXPECT_EQ(card->DeckCount(), 1);
}

TEST_F(HubMatchesTest, TheLoadingScreenCountsDotsForFourSeconds) {
    Hub().StartQuickMatch(7);
    ASSERT_TRUE(Reach(Scenes::Loading));
    Frames(3);
    const GameLoading& screen = *Vantle::World::Find<GameLoading>();
    const std::string caption = screen.MapGenerationLabel->Text();
    EXPECT_NE(screen.LoadingTipLabel->Text(), "");
    Seconds(1.1f);
    EXPECT_EQ(screen.MapGenerationLabel->Text(), caption + "..");
    InGameState::Events::PlayerLeft.Raise(nullptr, {});
    Seconds(2.5f);
    EXPECT_EQ(Game::Instance()->State(), GameState::PreGame);

    Hub().IsSinglePlayer = false;
    InGameState::Events::PlayerLeft.Raise(nullptr, {});
    EXPECT_TRUE(Reach(Scenes::Frontend) && !Hub().GameExists());
    EXPECT_TRUE(std::exchange(FrontendScreen::ShowDisconnectedStateOnLoad, false));
}

TEST_F(HubMatchesTest, TheSavesDateIsToldInThePlayersLanguage) {
    std::tm local{.tm_sec = 0,
                  .tm_min = 5,
                  .tm_hour = 14,
                  .tm_mday = 6,
                  .tm_mon = 2,
                  .tm_year = 126,
                  .tm_wday = 0,
                  .tm_yday = 0,
                  .tm_isdst = -1,
                  .tm_gmtoff = 0,
                  .tm_zone = nullptr};
    SavedMatch::Envelope envelope;
    envelope.Timestamp = std::mktime(&local);
    SavedMatch::OfMatch().Store(envelope, "", "");
    StringTable::Instance()->SetLanguage(StringTableLanguage::German);
    EXPECT_EQ(SaveData().GetLocalizedVerboseSaveGameDateTime(), "Freitag, 6. März 2026 14:05:00");
    StringTable::Instance()->SetLanguage(StringTableLanguage::English);
    EXPECT_EQ(SaveData().GetLocalizedVerboseSaveGameDateTime(), "Friday, March 6, 2026 2:05:00 PM");
}

TEST_F(HubMatchesTest, OnlyMobilePlayersAreAskedToRateAndASnoozeOutlastsTheSave) {
    EXPECT_FALSE(SaveData().AllowedToShowRateGameDialogue());
    BePlatform(Common::PlatformType::Android);
    EXPECT_TRUE(SaveData().AllowedToShowRateGameDialogue());
    SaveData().UpdateLastSnoozedRateGameDialogue();
    SaveData().ClearSaveGame();
    EXPECT_FALSE(SaveData().AllowedToShowRateGameDialogue());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

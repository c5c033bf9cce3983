#include <set>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/dice/PhysicalDie.h"
#include "client/frontend/FrontendDiceCameraController.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/gallery/PlayerDeck.h"
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroChoosers.h"
#include "client/frontend/heroes/ChooseHeroPanels.h"
#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/frontend/heroes/HeroSelectCameraController.h"
#include "client/session/MatchAgain.h"
#include "client/session/options/GameplayModifierSetup.h"
#include "engine/cards/Card.h"
#include "engine/core/Game.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "net/session/PlayerSelection.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using Id = GameDatabaseAssetId;

// The seats of a new match, before anybody has chosen.
class PlayerSelectionTest : public RunningGame {
protected:
    void SetUp() override {
        StartProgram();
        Hub().StartSingleplayerGame();
    }

    static PlayerSelection& Selection() { return Hub().PlayerSelection(); }
    static Player& Seat(size_t index) { return *Game::Instance()->Players().at(index); }
    static PreGameConfig& Choices(size_t index) { return Seat(index).PreGameConfig(); }
    static void Propose(size_t seat, const char* hero) {
        Choices(seat).SetChosenHeroAssetId(Id(hero));
        Selection().SendPreGameConfig(Seat(seat), 1);
    }
    static size_t DifferentHeroes() {
        std::set<int32_t> heroes;
        for (size_t seat = 0; seat < 4; ++seat) heroes.insert(int32_t(Choices(seat).ChosenHeroAssetId()));
        heroes.erase(int32_t(Id::Invalid));
        return heroes.size();
    }

public:
    void OnFinalized(const PlayerSelection::PlayerSelectionChoiceMetrics& metrics) { Metrics = metrics; }
    std::optional<PlayerSelection::PlayerSelectionChoiceMetrics> Metrics;
};

TEST_F(PlayerSelectionTest, AHeroGoesToWhoeverAsksFirstAndFirstChoicesAreRecorded) {
    PlayerSelection::Events::PlayerSelectionFinalized.Add(static_cast<PlayerSelectionTest*>(this),
                                                          &PlayerSelectionTest::OnFinalized);
    Propose(0, "Bear01");  // before there is a record
    Selection().OnPlayerSelectionBegin();
    Propose(0, "Wolf01");
    Propose(1, "Wolf01");
    EXPECT_EQ(Choices(1).ChosenHeroAssetId(), Id::Invalid);
    Propose(0, "Wolf01");
    EXPECT_EQ(Choices(0).ChosenHeroAssetId(), Id("Wolf01"));
    Propose(1, "Rat01");

    Selection().OnLaunchGame();
    ASSERT_TRUE(Metrics);
    ASSERT_EQ(Metrics->Succeeded.size(), 2u);
    ASSERT_EQ(Metrics->Failed.size(), 1u);
    EXPECT_EQ(Metrics->Failed[0].ChoiceOrder, 1);
    EXPECT_EQ(Metrics->Succeeded[1].ChosenHeroAssetId, Id("Rat01"));
}

TEST_F(PlayerSelectionTest, AForcedSelectionKeepsWhatIsChosenAndServesAllEvenFromTooFewHeroes) {
    Propose(1, "Wolf01");
    Choices(1).SetChosenSignetId(Id("SIG03"));
    Selection().ForcePlayerSelection(std::vector<std::string>{"Rat01"});

    EXPECT_EQ(DifferentHeroes(), 4u);
    EXPECT_EQ(Choices(0).ChosenHeroAssetId(), Id("Rat01"));
    EXPECT_EQ(Choices(0).ChosenSignetId(), Id("SIG01"));  // the only one that a new player has
    EXPECT_EQ(Choices(1).ChosenHeroAssetId(), Id("Wolf01"));
    EXPECT_EQ(Choices(1).ChosenSignetId(), Id("SIG03"));
    for (size_t seat = 0; seat < 4; ++seat) {
        EXPECT_NE(Choices(seat).ChosenAmuletId(), Id::Invalid);
        EXPECT_TRUE(Choices(seat).ChosenDie());
    }
}

TEST_F(PlayerSelectionTest, AnotherMatchHasTheSameRulesAndTheRivalsWhoseHeroesAreLeft) {
    GameplayModifierSetupSP& rules = Hub().GameplayModifiersSP();
    const GameplayModifierAsset& rule =
        *GameplayModifierSetup::ModifiersOfType(GameplayModifierType::HouseRule).front();
    std::vector<Id> options = rule.AllOptions();
    std::erase(options, rule.GetDefaultOption(GameMode::CustomSingleplayer));
    rules.SetupStartingGameplayModifiers(GameMode::CustomSingleplayer);
    rules.UpdateGameplayModifierOption(rule, rule.FindOption(options.front()));
    Hub().StartCustomGame();
    Propose(0, "Bear01");
    Selection().MakeAISelections();
    const PreGameConfig rivals[] = {Choices(1), Choices(2), Choices(3)};
    MatchAgain::Wish();

    rules.SetupStartingGameplayModifiers(GameMode::SingleplayerMatch);
    ASSERT_TRUE(MatchAgain::StartWished());
    EXPECT_EQ(Game::Instance()->ActiveGameplayModifiers().Get(&rule.Data)->AssetId, options.front());
    Choices(0).SetChosenHeroAssetId(rivals[1].ChosenHeroAssetId());
    Selection().MakeAISelections();
    EXPECT_EQ(Choices(1).ChosenHeroAssetId(), rivals[0].ChosenHeroAssetId());
    EXPECT_EQ(Choices(1).ChosenSignetId(), rivals[0].ChosenSignetId());
    EXPECT_EQ(Choices(2).ChosenHeroAssetId(), rivals[2].ChosenHeroAssetId());
    EXPECT_EQ(DifferentHeroes(), 4u);
    EXPECT_FALSE(MatchAgain::StartWished());
}

TEST_F(PlayerSelectionTest, ABuiltDeckKeepsToTheCopiesThatExistAndIsFilledUp) {
    GameplayModifierEngineData modifier;
    GameplayModifierBooleanEngineData ownDecks;
    ownDecks.Type = GameplayModifierBooleanType::PrototypeD;
    ownDecks.Value = true;
    Game::Instance()->SetupGameplayModifiers({&modifier}, {&ownDecks});
    const CardAsset& card = *GameDatabase::Lookup<CardAsset>(Id("ITM01"));
    PlayerDeckBuilder::Instance().GetDeck("Hroar").SetCardCount(card, 25);

    Propose(0, "Wolf01");
    Selection().MakeLocalPlayerDeck();
    const std::vector<Id>& deck = Choices(0).ChosenCards();
    ASSERT_EQ(deck.size(), 30u);
    EXPECT_EQ(deck.front(), card.AssetId());
    EXPECT_EQ(std::ranges::count(deck, card.AssetId()), card.CardData()->DeckCount());
    Hub().DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
}

// The same with the real menus.
class ChooseHeroTest : public PlayerSelectionTest {
protected:
    using Step = ChooseHeroState::DisplayState;

    ChooseHeroTest() {
        Vantle::RegisterTemplateText("scenes/Frontend",
                                     Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
    }
    void SetUp() override {
        StartProgram();
        Seconds(2);
        Hub().StartSingleplayerGame();
        Screen().StateBack();  // it is still flying in
        Settle();
    }

    static ChooseHeroState& Screen() { return *Vantle::World::Find<ChooseHeroState>(); }
    static void Settle() {
        ASSERT_TRUE(RunUntil([] { return Screen().NavigationInputEnabled(); }, 3));
    }
    static void Press(void (ChooseHeroState::*button)(), int times = 1) {
        while (times-- > 0) {
            (Screen().*button)();
            Settle();
        }
    }
    static void Confirm(int times = 1) { Press(&ChooseHeroState::OnConfirmButtonPressed, times); }
    static void Back(int times = 1) { Press(&ChooseHeroState::OnBackButtonPressed, times); }
    static void Click(const char* asset) {
        for (ChooseHeroIcon* icon : Vantle::World::FindAll<ChooseHeroIcon>())
            if (icon->AssignedAssetId() == Id(asset)) return icon->Clicked.Raise(icon);
        FAIL() << "No icon shows " << asset;
    }
    static void Choose(std::initializer_list<const char*> assets) {
        for (const char* asset : assets) {
            Click(asset);
            Confirm();
        }
    }
    static long Figures() {
        return std::ranges::count(Vantle::World::FindAll<HeroSelectPedestal>(), false,
                                  &HeroSelectPedestal::IsEmpty);
    }
};

TEST_F(ChooseHeroTest, RivalsComeWithTheHeroAndBackTakesEachStepBack) {
    Choose({"Wolf01"});
    EXPECT_EQ(DifferentHeroes(), 4u);
    EXPECT_EQ(Figures(), 4);
    Confirm(2);
    EXPECT_EQ(Screen().CurrentChooseHeroState(), Step::Ready);

    Back(2);
    EXPECT_EQ(Screen().Rings.Strip->SelectedIcon()->AssignedAssetId(), Id("SIG01"));
    Back();
    EXPECT_EQ(DifferentHeroes(), 0u);
    EXPECT_EQ(Figures(), 1);

    Screen().OnBackButtonPressed();
    Seconds(2);
    EXPECT_FALSE(Hub().GameExists());
    EXPECT_TRUE(FrontendManager::Instance()->StateMachine().IsShowing("MainMenuState"));
    EXPECT_FALSE(Vantle::World::Find<HeroSelectCameraController>());
}

TEST_F(ChooseHeroTest, WhatIsLockedOrTakenCantBeConfirmed) {
    Click("Wolf01");
    Screen().SkinController->Next->Clicked.Raise();
    Confirm();
    EXPECT_EQ(Screen().CurrentChooseHeroState(), Step::ChooseHero);
    Screen().SkinController->Next->Clicked.Raise();
    Confirm();

    Choose({"SIG02"});
    EXPECT_EQ(Screen().CurrentChooseHeroState(), Step::ChooseRing);
    Choose({"SIG01"});
    Confirm();
    Press(&ChooseHeroState::OnAISelectButtonPressed);
    Choose({"Wolf01"});
    EXPECT_EQ(Screen().CurrentChooseHeroState(), Step::ChooseHero);
    EXPECT_EQ(DifferentHeroes(), 1u);
}

TEST_F(ChooseHeroTest, TheMatchHasTheRivalsThatWereChosenByHand) {
    const char* const chosen[4][3] = {{"Wolf01", "SIG01", "AMU01"},
                                      {"Rat02", "SIG02", "AMU05"},
                                      {"Bear03", "SIG03", "AMU06"},
                                      {"Bandit04", "SIG04", "AMU07"}};
    const auto choose = [&](size_t seat) { Choose({chosen[seat][0], chosen[seat][1], chosen[seat][2]}); };
    choose(0);
    Press(&ChooseHeroState::OnAISelectButtonPressed);
    choose(1);
    Confirm();
    Back();  // to the first rival's amulet
    EXPECT_EQ(Screen().Amulets.Strip->SelectedIcon()->AssignedAssetId(), Id("AMU05"));
    Confirm(2);
    choose(2);
    Confirm();
    choose(3);
    EXPECT_EQ(Screen().HeroStatsPanel->HeroNameLabel->Text(), "Hroar");
    Back();  // to the last rival's
    EXPECT_EQ(Screen().Amulets.Strip->SelectedIcon()->AssignedAssetId(), Id("AMU07"));
    Confirm();

    Screen().OnConfirmButtonPressed();
    ASSERT_TRUE(Reach(Scenes::Board));
    for (size_t seat = 0; seat < 4; ++seat) {
        const Creature& hero = *Game::Instance()->GetPlayer(PlayerId(seat + 1))->Creature();
        EXPECT_EQ(hero.AssetId(), Id(chosen[seat][0]));
        EXPECT_EQ(hero.Signet()->AssetId, Id(chosen[seat][1]));
        EXPECT_EQ(hero.Amulet()->AssetId, Id(chosen[seat][2]));
    }
}

TEST_F(ChooseHeroTest, AFriendWhoStillChoosesDisturbsNobody) {
    PlayerManager& seats = *Game::Instance()->PlayerManager();
    seats.ResetAndRemovePlayer(&Seat(3));
    Player& undecided = *seats.InitRemotePlayer({"Friend", PlayerId(4), {}, PlayerId(4)});
    const auto takeAnotherDie = [&] { Selection().SendPreGameConfig(undecided, PlayerSelection::NoStep); };
    Click("Wolf01");
    Screen().SkinController->Next->Clicked.Raise();
    takeAnotherDie();
    EXPECT_TRUE(Screen().SkinController->LockedSkinChosen());  // is still looked at
    Screen().SkinController->Next->Clicked.Raise();
    Confirm();
    Choose({"SIG01", "AMU01"});

    Press(&ChooseHeroState::OnAISelectButtonPressed);
    Choose({"Rat02"});
    takeAnotherDie();
    Choose({"SIG02"});
    EXPECT_EQ(Screen().CurrentChooseHeroState(), Step::ChooseAmulet);
    EXPECT_EQ(Choices(1).ChosenHeroAssetId(), Id("Rat02"));
}

// Behind the word of a lost line.
TEST_F(ChooseHeroTest, TheScreenOutlastsAMatchThatEndsWhileItMoves) {
    const auto loseMatch = [] {
        Hub().DestroyGame(MetaGame::GameExitReason::Disconnected);
        Seconds(2);
        EXPECT_TRUE(Screen().IsCurrentState());
        EXPECT_FALSE(Screen().NavigationInputEnabled());
        FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
        Seconds(2);
    };
    Screen().OnConfirmButtonPressed();
    ASSERT_EQ(Screen().CurrentChooseHeroState(), Step::ChooseRing);
    loseMatch();
    Hub().StartSingleplayerGame();  // it flies in
    loseMatch();
}

struct StoreWithEverything : Vantle::SceneBehaviour, FrontendStore {
    bool IsOpen() const override { return false; }
    void Open(Id) override {}
    void Close() override {}
    void PurchaseInventoryItem(Id) override {}
    bool StoreAvailableAndHasItems() const override { return true; }
    bool IsItemAvailable(Id) const override { return true; }
};

TEST_F(ChooseHeroTest, OnlyASkinThatThePlayerLacksIsOffered) {
    auto& store = Vantle::World::NewObject("Store").AddComponent<StoreWithEverything>();
    FrontendManager::Instance()->StorePanel = {&store, &store};
    Click("Wolf01");
    const ChooseHeroSkinController& skins = *Screen().SkinController.Target();
    for (const bool isOffered : {false, true, false}) {
        EXPECT_EQ(skins.BuyHint->ActiveSelf(), isOffered);
        skins.Next->Clicked.Raise();
    }
    Screen().OnBackButtonPressed();
}

TEST_F(ChooseHeroTest, EachDieReplacesTheLastOnTheNextFaceAndLeavesWithTheScreen) {
    const auto dice = [] { return Vantle::World::FindAll<PhysicalDie>(); };
    EXPECT_FALSE(Screen().DiceController->RandomIcon->ActiveSelf()) << "there is only one";
    const auto& classic = *GameDatabase::Lookup<DieAsset>(Id("Default"));
    for (const DiceSymbol face : {DiceSymbol::Shield, DiceSymbol::Moon}) {
        Screen().DiceController->DieView->SetHeroSelectDie(classic);
        Seconds(0.5f);
        ASSERT_EQ(dice().size(), 1u);
        const Vantle::Vector3 slanted{1, 2, 3};
        EXPECT_LT(
            Distance(dice()[0]->Transform().LocalRotation() * slanted, dice()[0]->Rotation(face) * slanted),
            0.01f);
    }
    Screen().OnBackButtonPressed();
    Seconds(2);
    EXPECT_TRUE(dice().empty());
}

TEST_F(ChooseHeroTest, AnUnlockedDieSpinsUntilItIsCleared) {
    FrontendDiceCameraController& view = *Screen().DiceController->DieView;
    view.ClearHeroSelectDie();
    for (int shown = 0; shown < 2; ++shown)
        view.SetUnlockNotificationDie(*GameDatabase::Lookup<DieAsset>(Id("Default")));
    Frames();
    const auto dice = Vantle::World::FindAll<PhysicalDie>();
    ASSERT_EQ(dice.size(), 1u);
    const auto corner = [&dice] { return dice[0]->Transform().Rotation() * Vantle::Vector3::One; };
    const Vantle::Vector3 before = corner();
    Seconds(1);
    EXPECT_GT(Distance(corner(), before), 0.5f);

    view.ClearUnlockNotificationDie();
    Frames();
    EXPECT_TRUE(Vantle::World::FindAll<PhysicalDie>().empty());
    Screen().OnBackButtonPressed();
}

TEST_F(ChooseHeroTest, ItsFiguresGoWithIt) {
    Confirm(2);
    EXPECT_GT(Figures(), 0);
    Screen().CleanupState();
    EXPECT_EQ(Figures(), 0);
    Screen().OnBackButtonPressed();
}

TEST_F(ChooseHeroTest, HouseRulesForHeroesShowInTheStats) {
    GameplayModifierEngineData forHeroes, forTheKing;
    GameplayModifierCreatureConfigEngineData heroes, king;
    heroes.Body = 2;
    king.CreatureType = CreatureType::King;
    king.Body = 4;
    Game::Instance()->SetupGameplayModifiers({&forHeroes, &forTheKing}, {&heroes, &king});
    Click("Wolf01");
    const int ownBody = GameDatabase::Lookup<HeroAsset>(Id("Wolf01"))->HeroConfig.StatsConfig.Body;
    EXPECT_EQ(Screen().HeroStatsPanel->Body->CountLabel->Text(), std::to_string(ownBody + 2));
    Screen().OnBackButtonPressed();
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

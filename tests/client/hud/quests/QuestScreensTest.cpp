#include <gtest/gtest.h>
#include <set>

#include "assets/GameplayModifierAssets.h"
#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/QuestIconController.h"
#include "client/hud/quests/QuestRumourCard.h"
#include "client/hud/quests/QuestTestToken.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/quests/UIRumoursButton.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/UINextTurnButton.h"
#include "client/hud/states/EncounterQuestGameState.h"
#include "client/hud/states/KingsDeclarationGameState.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/play/PlayGameState.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTip.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsEffects.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"
#include "localisation/StringIndex.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/ui/text/Markup.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

namespace {

using namespace QuorvelEngine;

// A match with the quest screens alone, at the choice of the first rumour.
class QuestScreensTest : public RunningGame {
protected:
    QuestScreensTest() {
        Vantle::RegisterTemplateText("scenes/Main", R"({"Children": {
            "Match": {"From": "match/Match", "StandInAnswers": {"Draws": true}},
            "Map": {"From": "board/Map"}, "Camera": {"From": "board/Camera"},
            "Markers": {"From": "hud/quests/Markers"}, "Overlay": {"From": "hud/Overlay"},
            "Interface": {"From": "kit/Root", "Children": {"Quests": {"From": "hud/quests/Quests"},
                "Turn": {"From": "hud/shelf/TurnCorner"}}}}})");
        PlayGameState::BlockTutorialPopups = true;
        StartProgram();
        Hub().StartQuickMatch(1);
        EXPECT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
        EXPECT_TRUE(RunUntil([] { return Rumours().IsOpenAndInteractable(); }, 300));
    }
    ~QuestScreensTest() override { HeldTransaction::AbandonAll(); }

    static Game& Match() { return *Game::Instance(); }
    static RootGameState& Root() { return *GameController::Instance()->PlayGameState(); }
    static UIQuestRumoursPanel& Rumours() { return *UIQuestRumoursPanel::Instance(); }
    static UIQuestDialoguePanel& Book() { return *UIQuestDialoguePanel::Instance(); }
    static Quest* OwnQuest() { return Match().LocalPlayerQuestData()->ActiveQuest; }
    static bool ReachOwnAction() {
        return RunUntil([] { return PlayerInput::Instance()->MayAct(); }, 300);
    }

    static Quest& TakeQuest() {
        Rumours().RumourSelected(0);
        EXPECT_TRUE(ReachOwnAction());
        return *OwnQuest();
    }
    static Quest& Encounter(int statValue) {
        Quest& quest = TakeQuest();
        LocalHero()->Creature()->CreatureStats()->SetStat(quest.QuestInfo()->TestStat, statValue);
        Match().QuestManager()->EncounterQuest(
            LocalHero(), &quest,
            GameFlowTransactionPtr::element_type::Create(GameFlowTransactionType::Quest));
        return quest;
    }
    static bool ReachOutcome() {
        return RunUntil([] { return Book().CloseButton->SceneObject().ActiveSelf(); });
    }
};

TEST_F(QuestScreensTest, ARumoursCardWarnsOfAPerilOrAGuardOnItsTile) {
    QuestRumourCard& view = *Vantle::World::Find<QuestRumourCard>();
    const Rumour& rumour = *Match().LocalPlayerQuestData()->CurrentRumours->front();
    ASSERT_TRUE(rumour.Tile()->HasPeril());
    const auto warnsOf = [&](const char* danger) {
        view.Populate(rumour, *LocalHero()->Creature());
        EXPECT_LT(view.DistanceLabel->Size().x, view.Picture->Width() - 40);
        return view.DistanceLabel->Text().find(danger) != std::string::npos;
    };
    EXPECT_TRUE(warnsOf("peril"));
    rumour.Tile()->RemovePeril();
    EXPECT_FALSE(warnsOf("peril") || warnsOf("guard"));
    Match().KingsGuards().front()->SnapPosition(rumour.Tile()->MapPos(), false);
    EXPECT_TRUE(warnsOf("guard"));
}

TEST_F(QuestScreensTest, TheCameraVisitsANewQuestAndReturns) {
    MapCameraController& camera = *MapCameraController::Instance();
    Rumours().RumourSelected(0);
    ASSERT_TRUE(RunUntil([&] { return OwnQuest() && camera.CameraState() == CameraState::LookAtPos; }));
    const Vantle::Vector3 place = MapController::Instance()->GetWorldPos(OwnQuest()->Tile());
    const double start = Time::ScaledTime();
    EXPECT_FALSE(PlayerInput::Instance()->CameraInputEnabled());

    ASSERT_TRUE(RunUntil([&] { return camera.CameraState() != CameraState::LookAtPos; }));
    EXPECT_GE(Time::ScaledTime() - start, 1.05f);
    EXPECT_LT(Distance(camera.LookAtPos(), camera.Framed(place)), .5f);
    EXPECT_TRUE(camera.IsFollowingCreature(LocalHero()->Creature()));
}

TEST_F(QuestScreensTest, AQuestThatIsLostWithinTheTurnCanBeReplacedBeforeItEnds) {
    const Quest& lost = TakeQuest();
    const auto& endTurn = *Vantle::World::Find<UINextTurnButton>();
    const UIRumoursButton& citizen = *UIRumoursButton::Instance();
    EXPECT_TRUE(endTurn.IsShown());
    Match().TileManager()->SwitchTileType(lost.Tile()->MapPos(), TileType::Swamp);
    ASSERT_TRUE(RunUntil([&] { return citizen.RumoursButtonShownAndEnabled(); }));
    EXPECT_FALSE(endTurn.IsShown());

    citizen.Button->Clicked.Raise();
    Frames(1);
    citizen.Button->Clicked.Raise();  // a double click closes nothing
    ASSERT_TRUE(RunUntil([] { return Rumours().IsOpenAndInteractable(); }));
    // What has to be shown meanwhile only interrupts the choice.
    GameController::Instance()->PlayGameState()->PresentIfFree<CardAffectingPlayerState>()->FinishState();
    ASSERT_FALSE(Rumours().IsOpenAndInteractable());
    ASSERT_TRUE(RunUntil([] { return Rumours().IsOpenAndInteractable(); }));
    // A press on a page that goes by itself isn't taken for a step.
    CameraManager::Instance()->SetWorldRenderingEnabled(false);
    Frames(2);
    EXPECT_TRUE(PlayerInput::Instance()->IsCovered());
    CameraManager::Instance()->SetWorldRenderingEnabled(true);
    ASSERT_TRUE(RunUntil([] { return Rumours().IsOpenAndInteractable(); }));
    EXPECT_FALSE(PlayerInput::Instance()->IsCovered());
    Rumours().RumourSelected(0);
    EXPECT_TRUE(RunUntil([&] { return OwnQuest() && endTurn.IsShown(); }));
    EXPECT_FALSE(citizen.RumoursButtonShownAndEnabled());
}

TEST_F(QuestScreensTest, NothingThatThePlayerHadOpenBlursTheEndOfTheMatch) {
    Match().TileManager()->SwitchTileType(TakeQuest().Tile()->MapPos(), TileType::Swamp);
    ASSERT_TRUE(RunUntil([] { return UIRumoursButton::Instance()->RumoursButtonShownAndEnabled(); }));
    UIRumoursButton::Instance()->Button->Clicked.Raise();
    ASSERT_TRUE(RunUntil([] { return Rumours().IsOpenAndInteractable(); }));
    OverlayUI::Instance()->OnTogglePauseMenu();
    EXPECT_EQ(PauseManager::Instance()->BlurRefCount(), 2);
    Match().End();
    EXPECT_FALSE(PauseManager::Instance()->BlurEnabled());
}

TEST_F(QuestScreensTest, TheIndexHasExactlyTheKeysOfTheQuestsTexts) {
    const auto isOfQuest = [](std::string_view key) {
        return key.starts_with("QUEST_") && key.find("_QUESTINFODATA_") != key.npos;
    };
    std::set<std::string> indexed, authored;
    for (const auto& key : VantleCommon::StringIndex::Keys())
        if (isOfQuest(key.Name)) indexed.emplace(key.Name);
    for (const auto& [key, text] : GameDatabase::Instance()->Texts().All())
        if (isOfQuest(key)) authored.insert(key);
    EXPECT_EQ(indexed.size(), 4813u);
    EXPECT_EQ(indexed, authored);
}

TEST_F(QuestScreensTest, RewardsAreWordedForCardsAndForSentences) {
    const struct {
        QuestRewardType Type;
        CreatureStatsType Stat;
        int Value;
        const char *Reward, *Bonus;
    } cases[] = {
        {QuestRewardType::Stat, CreatureStatsType::Rot, 0, "+0 Rot", "0 Rot"},
        {QuestRewardType::Stat, CreatureStatsType::Gold, -1, "-1 Gold", ""},
        {QuestRewardType::Stat, CreatureStatsType::SpiritStones, 1, "+1 Spirit Stone", "Spirit Stone"},
        {QuestRewardType::FullHeal, {}, 0, "Full Health", "Full Health"},
        {QuestRewardType::PalaceEntry, {}, 0, "A way into the palace", "A way into the palace"},
    };
    for (const auto& each : cases) {
        QuestRewardInfo reward;
        reward.Type = each.Type;
        reward.StatType = each.Stat;
        reward.StatValue = each.Value;
        EXPECT_EQ(QuestTexts::GetRewardString(reward, InstanceId::Invalid), each.Reward);
        EXPECT_EQ(QuestTexts::GetBonusString(reward, InstanceId::Invalid, false), each.Bonus);
    }
}

TEST_F(QuestScreensTest, ARewardSaysWhatOfItReachesTheHero) {
    using enum CreatureStatsType;
    CreatureStats& own = *LocalHero()->Creature()->CreatureStats();
    own.SetStat(Gold, 1);
    own.SetStat(Rot, 0);
    const auto words = [](CreatureStatsType stat, int value) {
        QuestRewardInfo reward;
        reward.Type = stat == None ? QuestRewardType::FullHeal : QuestRewardType::Stat;
        reward.StatType = stat;
        reward.StatValue = value;
        return Vantle::Markup::Strip(QuestTexts::GetComingString(reward, InstanceId::Invalid, *LocalHero()));
    };
    EXPECT_EQ(words(Gold, -2), "-1 Gold");
    EXPECT_EQ(words(Rot, -2), "Rot: nothing to lose");
    EXPECT_EQ(words(Magic, 4), "+4 Magic");
    for (const int missing : {0, 1, 3}) {
        own.SetStat(Health, own.Body() - missing);
        EXPECT_EQ(words(Health, 2), missing == 0   ? "Health: already full"
                                    : missing == 1 ? "+1 Health"
                                                   : "+2 Health");
        EXPECT_EQ(words(None, 0), missing == 0 ? "Health: already full" : "Full Health");
    }
}

TEST_F(QuestScreensTest, OnlyTheFirstOfTwoChoicesCountsAndOnlyKnownQuestsAreMarked) {
    Rumours().RumourSelected(1);
    const Quest& quest = TakeQuest();
    EXPECT_TRUE(QuestController::Instance()->IconOf(&quest));
    EXPECT_FALSE(PauseManager::Instance()->BlurEnabled());

    const Player* rival = Match().Players()[Match().Players()[0] == Match().LocalPlayer() ? 1 : 0];
    for (int turn = 0; turn < 3 && !Match().QuestManager()->GetPlayerActiveQuest(rival); ++turn) {
        PlayerInput::Instance()->CompleteTurn(false);
        RunUntil([&] { return Match().QuestManager()->GetPlayerActiveQuest(rival); });
    }
    const Quest* hidden = Match().QuestManager()->GetPlayerActiveQuest(rival);
    ASSERT_TRUE(hidden);
    EXPECT_FALSE(QuestController::Instance()->IconOf(hidden));
    LocalHero()->Scout()->ScoutPositionAndAdjacentPositions(hidden->Tile()->MapPos());
    EXPECT_TRUE(QuestController::Instance()->IconOf(hidden));
}

TEST_F(QuestScreensTest, AMarkerMakesRoomForAPerilsSignAndForWhoeverStandsOnItsTile) {
    const Quest& quest = TakeQuest();
    Vantle::Transform* sign = QuestController::Instance()->IconOf(&quest)->Transform().Search("Root");
    ASSERT_TRUE(quest.Tile()->HasPeril());
    const float besidePeril = sign->LocalPosition().x;
    EXPECT_GT(besidePeril, 0);
    LocalHero()->Creature()->SnapPosition(quest.Tile()->MapPos(), false);
    EXPECT_TRUE(RunUntil([&] { return sign->LocalPosition().x > besidePeril + 0.1f; }, 1));

    const Vantle::SceneObject& banner = sign->FindChild("Sign")->SceneObject();
    QuestController::Instance()->CheckForVisibleQuestAtCreaturePosition(LocalHero()->Creature());
    EXPECT_FALSE(banner.ActiveSelf());
    Hero::Message::EndFickleSwap::Send(LocalHero(), SimpleTransaction::Create());
    EXPECT_TRUE(banner.ActiveSelf());
}

TEST_F(QuestScreensTest, AForcedChoiceThatIsPushedAsideIsStillMade) {
    Root().InterruptPushedState("Test", true);
    EXPECT_TRUE(ReachOwnAction());
    EXPECT_TRUE(OwnQuest());
}

TEST_F(QuestScreensTest, ATestShowsItsOddsAsTokensAndEndsInTheJournal) {
    const Quest& quest = Encounter(3);
    auto* card = dynamic_cast<QuestTestActionCard*>(Book().AllActionCards().front().Target());
    ASSERT_TRUE(card);
    EXPECT_EQ(card->StatTestOddsLabel->Text(), "30%");

    // Before any card has appeared, and a second time in vain.
    Book().ActionCardSelected(card);
    Book().SelectRandomAction();
    ASSERT_TRUE(RunUntil([] { return Book().TestTokens().size() == 10; }));
    EXPECT_EQ(std::ranges::count_if(Book().TestTokens(),
                                    [&](const auto& token) {
                                        return token->QuestOutcome == &card->Action()->TestSuccessOutcome;
                                    }),
              3);

    ASSERT_TRUE(ReachOutcome());
    Book().CloseSelected();
    ASSERT_TRUE(RunUntil([] { return !OwnQuest(); }));
    EXPECT_FALSE(QuestController::Instance()->IconOf(&quest));
    for (const std::string& line :
         {quest.RumourJournalText(), quest.EncounterJournalText(), quest.OutcomeJournalText()}) {
        EXPECT_FALSE(line.empty());
        EXPECT_EQ(line.find_first_of("<$_"), line.npos) << line;
    }
}

TEST_F(QuestScreensTest, TheHintOfMoreFollowsTheCard) {
    Rumours().SelectRandomAction();
    Encounter(3);
    Seconds(3);
    for (const auto& card : Book().AllActionCards()) {
        card->Hovered(true);
        EXPECT_EQ(Book().MoreInfoControllerIcon->ActiveSelf(), card->Action()->Type == QuestActionType::Test);
    }
}

TEST_F(QuestScreensTest, WhatAnActionPromisesIsExplainedBesideIt) {
    Encounter(3);
    Seconds(3);
    const QuestActionCard& card = *Book().AllActionCards().front();
    card.BonusLabel->SceneObject().Component<GeneralCardToolTipURLController>()->Show();
    const auto explained = ToolTipController::CurrentToolTip()->BackgroundSprite->WorldCorners();
    EXPECT_LT(explained[2].x, card.SceneObject().Component<Vantle::UIWidget>()->WorldCorners()[0].x);
}

TEST_F(QuestScreensTest, AnAbortedEncounterClosesTheBookAndKeepsTheQuest) {
    Quest& quest = Encounter(12);
    Book().ActionCardSelected(Book().AllActionCards().front());
    ASSERT_TRUE(RunUntil([] { return !Book().TestTokens().empty(); }));
    QuestManager::Message::AbortQuestEncounter::Send(&quest);
    EXPECT_FALSE(RunUntil([&] { return quest.Outcome(); }, 10));
    EXPECT_FALSE(PauseManager::Instance()->BlurEnabled());
    EXPECT_TRUE(Root().InFocus());
    EXPECT_EQ(OwnQuest(), &quest);
}

TEST_F(QuestScreensTest, AQuestWithoutActionsResolvesByItself) {
    Quest& quest = Encounter(3);
    Root().InterruptPushedState("Test", true);
    quest.ClearPotentialActions();
    QuestManager::Message::EncounterQuest::Send(&quest);
    EXPECT_TRUE(ReachOutcome());
    EXPECT_FALSE(quest.SelectedAction());
}

TEST_F(QuestScreensTest, OnAPhoneTheChosenCardMakesRoomUntilTheBookCloses) {
    Encounter(3);
    const auto phone = BePhone();
    const auto height = [] { return Book().ActionCardsContainer->LocalPosition().y; };
    const float home = height();
    Book().ActionCardSelected(Book().AllActionCards().front());
    ASSERT_TRUE(ReachOutcome());
    EXPECT_FLOAT_EQ(height(), home - Book().PhoneMoveGroup.YOffset);
    EXPECT_LT(height(), home);
    Book().CloseSelected();
    EXPECT_TRUE(RunUntil([&] { return height() == home; }, 5));
}

TEST_F(QuestScreensTest, CardsThatAreTakenBackEndInactive) {
    QuestRumourCard& rumour = *Rumours().Cards().back();
    rumour.MoveOffscreen();
    EXPECT_TRUE(RunUntil([&] { return !rumour.SceneObject().ActiveSelf(); }, 2));
    EXPECT_GT(rumour.Transform().LocalPosition().x, 1280);

    Encounter(3);
    Seconds(3);
    QuestActionCard& action = *Book().AllActionCards().front();
    bool isHidden = false;
    action.HideCard([&] { isHidden = true; });
    EXPECT_TRUE(RunUntil([&] { return isHidden; }, 2));
    EXPECT_FALSE(action.SceneObject().ActiveSelf());
}

TEST_F(QuestScreensTest, OnATouchScreenARumourIsConfirmed) {
    BePlatform(Common::PlatformType::Android);
    QuestManager::Message::SpawnQuestFailed::Send(Match().LocalPlayer(), GameDatabaseAssetId::Invalid,
                                                  nullptr);
    Rumours().Cards().front()->Clicked();
    EXPECT_FALSE(RunUntil([] { return OwnQuest(); }, 2));
    Rumours().Transform().FindChild("Confirm")->SceneObject().Component<Vantle::UIButton>()->Clicked.Raise();
    EXPECT_TRUE(RunUntil([] { return OwnQuest(); }, 2));
}

TEST_F(QuestScreensTest, ALeaderWhoseTimeRunsOutDeclaresByLotWithoutHavingActed) {
    struct Actions {
        void OnTakeAction(Player*, PlayerActionType type) { Count += type == PlayerActionType::KingsDec; }
        int Count = 0;
    } actions;
    Common::MessageRegister messages;
    messages.Add<Player::Message::TakeAction>(&actions, &Actions::OnTakeAction);
    TakeQuest();
    Match().LocalPlayer()->Creature()->CreatureStats()->ChangeStatRelative(CreatureStatsType::Prestige, 9);
    Match().ChangeGameplayOption(
        &GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_TIMERS"))->Data,
        &GameDatabase::Lookup<GameplayModifierTimersAsset>(GameDatabaseAssetId("GMT_SHORT"))->Data);
    const auto& panel = *UIKingsDecPrestigeLeaderPanel::Instance();
    ASSERT_TRUE(RunUntil(
        [&] {
            if (PlayerInput::Instance()->MayAct()) PlayerInput::Instance()->CompleteTurn(false);
            return panel.IsAskingLeader();
        },
        900));
    EXPECT_TRUE(IsUp(Foreground::OverBoard));
    EXPECT_TRUE(RunUntil([&] { return panel.ChosenDeclarationCard(); }, 60));
    EXPECT_TRUE(RunUntil([] { return !IsUp(Foreground::OverBoard); }, 30));
    EXPECT_EQ(actions.Count, 0);
}

TEST_F(QuestScreensTest, AnInterruptedDeclarationWaitsForTheRestOfItsEffect) {
    TakeQuest();
    const TransactionPtr effect = SimpleTransaction::Create([] {}), begin = SimpleTransaction::Create([] {});
    KingsEffects::Message::BeginKingsDecNightPhase::Send(effect, begin);
    ASSERT_TRUE(RunUntil([&] { return begin->Completed(); }));
    Root().InterruptPushedState("Test", true);
    EXPECT_FALSE(RunUntil([&] { return effect->Completed(); }, 2));
    KingsEffects::Message::ApplySequenceComplete::Send();
    EXPECT_TRUE(RunUntil([&] { return effect->Completed(); }, 2));
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle

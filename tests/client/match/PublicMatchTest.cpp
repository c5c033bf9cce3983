/*
 * Drives a public match against three computer players from the room to the board, then checks how
 * it ends when the player idles, leaves or loses the connection. The fixture does the whole trip
 * to the board, so a test body starts there and usually waits for the Play state before it
 * interferes. The tests act through global objects such as the session, the game and the panels,
 * then let time run with RunUntil, Seconds or Frames before reading the outcome. That order
 * matters, because the reactions under test need time to pass.
 */
#include "client/hud/notices/turn/UITurnTakerPortrait.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/match/timer/TimerManager.h"
#include "client/session/ConnectionLoss.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/PromptPanel.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSetup.h"
#include "net/session/states/InGameState.h"
#include "services/users/UserManager.h"
#include "services/users/UserStatInt.h"
#include "stage/ui/controls/UIButton.h"
#include "tests/client/hub/OnlineGame.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

// A public match in which the local player is the only person.
class PublicMatchTest : public OnlineGame {
protected:
    void SetUp() override {
        PlayedMatch::RegisterBoard();
        OnlineGame::SetUp();
        // A fixed seed keeps random choices the same from run to run; the destructor sets it back
        // to 0.
        MetaGame::SetSeed(1);
        OpenRoom();
        Session().FindGame();
        Settle();
        // With the local player this makes four at the table.
        Room().SetNumAIPlayers(3);
        Settle();
        Me().SetReady(true);
        Settle();
        Hub().PlayerSetup().SendPlayerReady();
        Settle();
        // The state is entered directly, and the board is then reached by way of the loading
        // scene. If the board is not reached, the fatal assertion keeps the test body from
        // running.
        Session().StateMachine().ChangeState<InGameState>();
        VantleCommon::App::LoadLevel(Scenes::Loading);
        ASSERT_TRUE(Reach(Scenes::Board));
    }
    // A destructor also runs after a failed ASSERT has cut a test short, so held transactions and
    // the seed do not carry over into the next test.
    ~PublicMatchTest() override {
        HeldTransaction::AbandonAll();
        MetaGame::SetSeed(0);
    }

    static int TurnsToKick() { return TimerManager::Instance()->TurnsToKick(PlayerId::Player1); }
    // Waits for exactly this count, not for this count or less, and returns false if it is not
    // seen within the limit.
    static bool ReachTurnsToKick(int turns) {
        return RunUntil([&] { return TurnsToKick() == turns; }, 900);
    }
};

// One idle turn lowers the count to 2 and shortens the turn timer from 90 to 30. An action then
// restores 3, so the idle turn before it does not count towards the three that lead to 0.
TEST_F(PublicMatchTest, ThreeIdleTurnsInARowEndTheMatchForThePlayer) {
    EXPECT_EQ(TimerManager::GetTimerDuration(TimerType::Turn), 90);
    ASSERT_TRUE(ReachTurnsToKick(2));
    EXPECT_EQ(TimerManager::GetTimerDuration(TimerType::Turn), 30);
    EXPECT_EQ(TimerManager::GetTimerDuration(TimerType::Burndown), 18);

    Player::Message::TakeAction::Send(BaseGame::Instance()->LocalPlayer(), PlayerActionType::Other);
    // Seeing 3 first proves the reset; waiting for 0 alone would also succeed if the count had
    // simply gone on from 2.
    ASSERT_TRUE(ReachTurnsToKick(3));
    ASSERT_TRUE(ReachTurnsToKick(0));
    // Reaching 0 does not remove the player at once: he is still in the room here and drops out
    // during the next wait.
    EXPECT_TRUE(Session().IsInRoom());
    ASSERT_TRUE(RunUntil([] { return !Session().IsInRoom(); }, 120));
    EXPECT_FALSE(OverlayUI::Instance()->MessagePanel->IsShowing()) << "he reads why in the menus";
    ASSERT_TRUE(RunUntil([] { return MetaGame::IsInFrontendScene(); }));
    // The flag is static and outlives the match, so it is cleared in the same step that reads it.
    EXPECT_TRUE(std::exchange(FrontendScreen::ShowAFKKickStateOnLoad, false));
    EXPECT_EQ(State(), "DisconnectedState");
}

TEST_F(PublicMatchTest, NobodyIsPunishedForLeavingComputerPlayersNorAskedAfterTheEnd) {
    ASSERT_TRUE(RunUntil([] { return BaseGame::Instance()->State() == QuorvelEngine::GameState::Play; }));
    int left = 0;
    // Counts how often leaving is granted: 0 while the question is open, 1 after OK, and 2 once
    // the match has ended.
    const auto leave = [&] { Hub().ShowPromptLeaveMultiplayer([&] { ++left; }); };
    leave();
    Seconds(1);
    EXPECT_EQ(left, 0);
    PromptPanel::Instance()->OKButton->Clicked.Raise();
    EXPECT_EQ(left, 1);
    Game::Instance()->End();
    // No time passes between this call and the check, so after the end the callback must run
    // immediately, without a question.
    leave();
    EXPECT_EQ(left, 2);
    EXPECT_FALSE(Session().IsJerkPenalty());
}

TEST_F(PublicMatchTest, TheQuestionWhetherToLeaveGoesWhenTheMatchIsDecided) {
    ASSERT_TRUE(RunUntil([] { return BaseGame::Instance()->State() == QuorvelEngine::GameState::Play; }));
    bool hasLeft = false;
    Hub().ShowPromptLeaveMultiplayer([&] { hasLeft = true; });
    Seconds(1);
    EXPECT_TRUE(PromptPanel::Instance()->IsShowing());
    Game::Instance()->End();
    // The prompt has to close by itself within two frames, and closing must not run the callback
    // as if the player had agreed.
    Frames(2);
    EXPECT_FALSE(PromptPanel::Instance()->IsShowing());
    EXPECT_FALSE(hasLeft);
}

TEST_F(PublicMatchTest, WhoeverWaitsReadsThatHisCardsWorkOnlyWhileOneOfThemDoes) {
    ASSERT_TRUE(
        RunUntil([] { return PlayerInput::HasInstance() && PlayerInput::Instance()->MayAct(); }, 300));
    Player& self = *BaseGame::Instance()->LocalPlayer();
    while (!self.Cards().empty()) self.RemoveCard(self.Cards().back());
    // The emptied hand gets a single known card, so the result does not depend on what was dealt.
    self.AddCard(BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
                     GameDatabaseAssetId("ITM01"), BaseGame::Instance()->GenerateSyncInstanceId()),
                 CardSource::Draw, {});
    // Ending his own turn makes the local player the one who waits.
    PlayerInput::Instance()->CompleteTurn(false);
    auto& plaque =
        *Vantle::Prefab("hud/notices/UpperEdge").Instantiate()->ComponentBelow<UITurnTakerPortrait>();
    // The plaque is a fresh instance, so it is told directly that another player's turn has begun.
    plaque.HandleTurnStarted(BaseGame::Instance()->Players()[1]);
    // The hand stays the same in both rounds, so gold alone decides the text: 0 gives WAIT_TURN
    // and 9 gives WAIT_TURN_CARDS.
    for (const auto& [gold, words] : {std::pair(0, "WAIT_TURN"), {9, "WAIT_TURN_CARDS"}}) {
        self.Creature()->CreatureStats()->SetStat(CreatureStatsType::Gold, gold);
        Seconds(1);
        EXPECT_EQ(plaque.DoingLabel->Text(), StringTable::Text(words));
    }
}

TEST_F(PublicMatchTest, WhoseAccountTheServerLosesPlaysOn) {
    // The user is replaced before Play is awaited, so the match has to reach that state with the
    // substitute and keep its room.
    VantleCommon::UserManager::Current().SetCurrentUser(std::make_unique<VantleCommon::UserDefault>());
    EXPECT_TRUE(RunUntil([] { return BaseGame::Instance()->State() == QuorvelEngine::GameState::Play; }));
    EXPECT_TRUE(Session().IsInRoom());
}

TEST_F(PublicMatchTest, AMatchCountsOnceForWhomeverLosesTheConnectionAsTheKingFalls) {
    const VantleCommon::UserStatInt finished("TotalFinishPublic");
    const Game& match = *Game::Instance();
    ASSERT_TRUE(RunUntil([&] { return match.State() == QuorvelEngine::GameState::Play; }));
    // Announces the king's death without ending the game. The state is still Play, yet leaving is
    // already free and a lost connection gets the after-match text.
    Creature::Message::PreDeathBegin::Send(match.King(), LogTag::Gameplay);
    EXPECT_EQ(match.State(), QuorvelEngine::GameState::Play);
    bool isFreeToLeave = false;
    Hub().ShowPromptLeaveMultiplayer([&] { isFreeToLeave = true; });
    EXPECT_TRUE(isFreeToLeave);
    EXPECT_EQ(WhatBecomesOfSession(StringTable::Text("MP_ERROR_DISCONNECTED")),
              StringTable::Text("MP_LOST_AFTER_MATCH"));
    // Losing the connection in this interval ends the match and counts it as finished.
    MultiplayerController::Events::DisconnectingWithError.Raise(NetworkErrorCode::Disconnected, "Gone");
    EXPECT_EQ(match.State(), QuorvelEngine::GameState::End);
    EXPECT_EQ(finished.Value(), 1);
    OverlayUI::Instance()->MessagePanel->Dismiss();
    ASSERT_TRUE(RunUntil([] { return MetaGame::IsInFrontendScene(); }));
    // The second reading guards against the way back to the menu counting the same match again.
    // Expecting exactly 1 relies on the statistic starting at 0.
    EXPECT_EQ(finished.Value(), 1);
}

TEST_F(PublicMatchTest, WhoeverIsOutOfTheRoomIsToldSo) {
    ASSERT_TRUE(RunUntil([] { return BaseGame::Instance()->State() == QuorvelEngine::GameState::Play; }));
    // The room is left through the matchmaking service, not through the prompt, so the client has
    // to notice it and show the message itself.
    MultiplayerService::Matchmaking()->LeaveRoom();
    Frames(2);
    ASSERT_TRUE(OverlayUI::Instance()->MessagePanel->IsShowing());
    OverlayUI::Instance()->MessagePanel->Dismiss();
    EXPECT_TRUE(RunUntil([] { return MetaGame::IsInFrontendScene(); }));
}

TEST_F(PublicMatchTest, ALostConnectionIsNoStallAndItsMessageLeadsToTheMenu) {
    ASSERT_TRUE(RunUntil([] { return BaseGame::Instance()->State() == QuorvelEngine::GameState::Play; }));
    MultiplayerController::Events::DisconnectingWithError.Raise(NetworkErrorCode::None, "Gone");
    // Unlike a loss after the king's death has begun, this one leaves the match in Play.
    EXPECT_EQ(BaseGame::Instance()->State(), QuorvelEngine::GameState::Play) << "it counts as lost";
    // A computer that wakes up has often lost both.
    VantleCommon::UserManager::Current().OnCurrentControllerDisconnected();
    Seconds(200);
    OverlayUI::Instance()->MessagePanel->Dismiss();
    Frames(2);
    // Time is still paused after the message is dismissed, and the menu must be reached from that
    // condition.
    EXPECT_TRUE(Time::Paused());
    EXPECT_FALSE(BaseGame::Instance()->NetworkGameEventManager()->HasNMA());
    EXPECT_TRUE(RunUntil([] { return MetaGame::IsInFrontendScene(); }));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

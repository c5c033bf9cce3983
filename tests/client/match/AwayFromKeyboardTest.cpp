#include "client/match/timer/TimerManager.h"
#include "net/session/PlayerSetup.h"
#include "net/session/states/InGameState.h"
#include "tests/client/hub/OnlineGame.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

// A public match in which the local player is the only person.
class AwayFromKeyboardTest : public OnlineGame {
protected:
    void SetUp() override {
        PlayedMatch::RegisterBoard();
        OnlineGame::SetUp();
        MetaGame::SetSeed(1);
        OpenRoom();
        Session().FindGame();
        Settle();
        Room().SetNumAIPlayers(3);
        Settle();
        Me().SetReady(true);
        Settle();
        Hub().PlayerSetup().SendPlayerReady();
        Settle();
        Session().StateMachine().ChangeState<InGameState>();
        VantleCommon::App::LoadLevel(Scenes::Loading);
        ASSERT_TRUE(Reach(Scenes::Board));
    }
    ~AwayFromKeyboardTest() override {
        HeldTransaction::AbandonAll();
        MetaGame::SetSeed(0);
    }

    static int TurnsToKick() { return TimerManager::Instance()->TurnsToKick(PlayerId::Player1); }
    static bool ReachTurnsToKick(int turns) {
        return RunUntil([&] { return TurnsToKick() == turns; }, 900);
    }
};

TEST_F(AwayFromKeyboardTest, ThreeIdleTurnsInARowEndTheMatchForThePlayer) {
    EXPECT_EQ(TimerManager::GetTimerDuration(TimerType::Turn), 90);
    ASSERT_TRUE(ReachTurnsToKick(2));
    EXPECT_EQ(TimerManager::GetTimerDuration(TimerType::Turn), 30);
    EXPECT_EQ(TimerManager::GetTimerDuration(TimerType::Burndown), 12);

    Player::Message::TakeAction::Send(Game::Instance()->LocalPlayer(), PlayerActionType::Other);
    ASSERT_TRUE(ReachTurnsToKick(3));
    ASSERT_TRUE(ReachTurnsToKick(0));
    EXPECT_TRUE(Session().IsInRoom());
    ASSERT_TRUE(RunUntil([] { return MetaGame::IsInFrontendScene(); }, 120));
    EXPECT_TRUE(std::exchange(FrontendScreen::ShowAFKKickStateOnLoad, false));
    EXPECT_EQ(State(), "DisconnectedState");
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

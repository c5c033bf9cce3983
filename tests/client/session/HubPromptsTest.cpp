#include "engine/core/Game.h"
#include "localisation/StringTable.h"
#include "tests/client/hub/OnlineGame.h"
#include "vantle/scene/Application.h"

namespace Veskaran::QuorvelVantle {
namespace {

class HubPromptsTest : public OnlineGame {};

TEST_F(HubPromptsTest, LeavingAsksAsTheSituationRequires) {
    const auto expectQuestion = [&](const std::string& key) {
        bool hasLeft = false;
        _menus->Shown.clear();
        Hub().ShowPromptLeaveMultiplayer([&] { hasLeft = true; });
        EXPECT_EQ(_menus->Shown, key.empty() ? "" : Text(key)) << key;
        EXPECT_EQ(hasLeft, key.empty());
        EXPECT_FALSE(Session().IsJerkPenalty()) << key;
        if (!key.empty()) _menus->OK();
        EXPECT_TRUE(hasLeft);
    };
    OpenRoom();
    expectQuestion("");
    HostPrivateMatch();
    expectQuestion("UI_ASK_LEAVE_CHOICE");
    Hub().DestroyGame(MetaGame::GameExitReason::GameExit);
    OpenRoom();
    Admit();
    expectQuestion("UI_ASK_LEAVE_MATCHMAKING");
    HostPublicMatch();
    expectQuestion("UI_ASK_LEAVE_MULTIPLAYER_ABANDON");
    EXPECT_NEAR(Session().JerkPenaltyTimeRemaining(), 60, 5);
    QuorvelEngine::Game::Instance()->Start();
    Hub().ShowPromptLeaveMultiplayer(nullptr);
    EXPECT_EQ(_menus->Shown, VantleCommon::StringTable::Text("UI_ASK_LEAVE_PRICE",
                                                             Text("UI_ASK_LEAVE_MULTIPLAYER_ABANDON")));
}

TEST_F(HubPromptsTest, WhoeverClosesTheWindowInAMatchWithOthersIsAskedOnce) {
    const auto& asks = Vantle::Application::AskBeforeClosing;
    EXPECT_FALSE(asks());
    OpenRoom();
    HostPrivateMatch();
    EXPECT_TRUE(asks());
    EXPECT_EQ(_menus->Shown, Text("UI_ASK_LEAVE_CHOICE"));
    EXPECT_FALSE(asks()) << "he means it";
    _menus->OK = nullptr;
    EXPECT_TRUE(asks()) << "the question has gone without an answer";
}

TEST_F(HubPromptsTest, WhoeverQuitsTheGameToLeaveAPublicMatchHasToWaitAsWell) {
    OpenRoom();
    HostPublicMatch();
    Vantle::World::Quit();
    TearDown();
    _guests.clear();
    for (const bool isClockSetBack : {false, true}) {
        if (isClockSetBack) Vantle::Preferences::SetString("JerkPenaltyEnd", "4000000000");
        Vantle::Preferences::Save();
        StartProgram();
        EXPECT_EQ(Session().IsJerkPenalty(), !isClockSetBack);
    }
}

TEST_F(HubPromptsTest, ADisconnectIsToldOnceUntilItIsConfirmed) {
    const auto disconnect = [](const std::string& message) {
        Session().DisconnectWithError(NetworkErrorCode::Timeout, message);
        Seconds(0.5f);
    };
    OpenRoom();
    disconnect("Gone");
    OpenRoom();
    disconnect("Gone again");
    EXPECT_EQ(std::pair(_menus->Shown, _menus->QueuesLeft), std::pair(std::string("Gone"), 0));
    _menus->OK();
    disconnect("Never there");
    EXPECT_EQ(std::pair(_menus->Shown, _menus->QueuesLeft), std::pair(std::string("Gone"), 2));
    EXPECT_EQ(_menus->EyeChanges, "O-O-");
}

TEST_F(HubPromptsTest, OnlyAPublicRoomPunishesWhoIsNotReady) {
    OpenRoom();
    MultiplayerController::Events::CountdownKicked.Raise();
    EXPECT_EQ(_menus->Shown, "");
    Session().FindGame();
    Settle();
    MultiplayerController::Events::CountdownKicked.Raise();
    EXPECT_NE(_menus->Shown.find("60"), std::string::npos);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

#include "localisation/StringTable.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

struct Menus : Vantle::SceneBehaviour, FrontendScreen {
    // Keeps the latest text and its confirmation. Neither is cleared when OK is called, so an
    // unchanged text can mean that no new prompt came.
    void ShowPrompt(const std::string& text, Action onOK, Action, const std::string&,
                    const std::string&) override {
        Shown = text;
        OK = onOK;
    }
    void ShowMessage(const std::string& text, const std::string&, Action onOK) override {
        ShowPrompt(text, onOK, nullptr, "", "");
    }
    // Writes down the order of changes: shown and then hidden reads "O-".
    void MultiplayerShowEye(bool show) override { EyeChanges += show ? 'O' : '-'; }
    void MultiplayerLeaveQueue() override { ++QueuesLeft; }
    void LaunchGame() override {}
    void SingleplayerStartGame() override {}
    void SingleplayerContinueGame() override {}

    std::string Shown, EyeChanges;
    Action OK;
    int QueuesLeft = 0;
};

struct Situation {
    bool Searching = false, Public = false, Playing = false;
    int Humans = 1;
};

struct Session : Vantle::SceneBehaviour, MultiplayerSession {
    bool IsMatchmaking() const override { return Now.Searching; }
    bool IsPublic() const override { return Now.Public; }
    bool IsInGameState() const override { return Now.Playing; }
    // Derived from the two flags, as the hub may ask for either or for both together.
    bool IsUnderWay() const override { return Now.Searching || Now.Playing; }
    int NumHumanPlayers() const override { return Now.Humans; }

    Situation Now;
};

class HubPromptsTest : public RunningGame {
protected:
    HubPromptsTest() {
        StartProgram();
        _menus = &Vantle::World::NewObject("Menus").AddComponent<Menus>();
        _session = &Hub().SceneObject().AddComponent<Session>();
        Hub().SetService("Multiplayer", _session);
    }

    Menus* _menus;
    Session* _session;
};

TEST_F(HubPromptsTest, LeavingAsksAsTheSituationRequires) {
    // Someone searching alone and in private leaves unasked. This case has to be first, since
    // Shown is not cleared between cases and would still hold an older prompt.
    const struct {
        Situation Now;
        std::string Key;
    } cases[] = {{{.Searching = true}, ""},
                 {{.Searching = true, .Humans = 2}, "UI_ASK_LEAVE_MATCHMAKING"},
                 {{.Searching = true, .Public = true}, "UI_ASK_LEAVE_MATCHMAKING"},
                 {{.Playing = true}, "UI_ASK_LEAVE_GAME"},
                 {{.Public = true, .Playing = true}, "UI_ASK_LEAVE_MULTIPLAYER_ABANDON"}};
    for (const auto& [now, key] : cases) {
        _session->Now = now;
        bool hasLeft = false;
        Hub().ShowPromptLeaveMultiplayer([&] { hasLeft = true; });
        EXPECT_EQ(_menus->Shown, VantleCommon::StringTable::Instance()->TryGetText(key).value_or("")) << key;
        EXPECT_EQ(hasLeft, key.empty());
        // Read before OK is called, so each pass also proves that the confirmations before it cost
        // nothing. The last case, leaving a public game, is the one that brings the 60 checked
        // below.
        EXPECT_EQ(_session->JerkTimeRemaining(), 0) << key;
        if (!key.empty()) _menus->OK();
        EXPECT_TRUE(hasLeft);
    }
    EXPECT_NEAR(_session->JerkTimeRemaining(), 60, 5);
}

TEST_F(HubPromptsTest, ADisconnectIsToldOnceUntilItIsConfirmed) {
    const auto disconnect = [](const std::string& message) {
        MultiplayerSession::Events::DisconnectingWithError.Raise(VantleCommon::NetworkErrorCode::Timeout,
                                                                 message);
        Seconds(0.5f);
    };
    _session->Now.Searching = true;
    disconnect("Gone");
    disconnect("Gone again");
    // The second message neither replaces the first nor leaves the queue. That waits for the
    // confirmation.
    EXPECT_EQ(std::pair(_menus->Shown, _menus->QueuesLeft), std::pair(std::string("Gone"), 0));
    _menus->OK();
    _session->Now.Searching = false;
    disconnect("Never there");
    // With nothing under way the third disconnect shows no prompt, so "Gone" is still there, but
    // it does leave the queue. Together with the confirmed one that makes 2.
    EXPECT_EQ(std::pair(_menus->Shown, _menus->QueuesLeft), std::pair(std::string("Gone"), 2));
    EXPECT_EQ(_menus->EyeChanges, "O-");
}

TEST_F(HubPromptsTest, OnlyAPublicRoomPunishesWhoIsNotReady) {
    _session->Now.Searching = true;
    MultiplayerSession::Events::CountdownKicked.Raise();
    EXPECT_EQ(_menus->Shown, "");
    _session->Now.Public = true;
    MultiplayerSession::Events::CountdownKicked.Raise();
    // The prompt has to name the length of the penalty.
    EXPECT_NE(_menus->Shown.find("60"), std::string::npos);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

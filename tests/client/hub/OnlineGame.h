#pragma once

#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoomPhoton.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/states/SetupStates.h"
#include "services/users/UserManager.h"
#include "shell/states/StateMachine.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkErrorCode;

// Menus that only note what they are asked to show.
struct NotingMenus : Vantle::SceneBehaviour, FrontendScreen {
    void ShowPrompt(const std::string& text, Action onOK, Action, const std::string&,
                    const std::string&) override {
        Shown = text;
        OK = onOK;
    }
    void ShowMessage(const std::string& text, const std::string&, Action onOK) override {
        ShowPrompt(text, onOK, nullptr, "", "");
    }
    void MultiplayerShowEye(bool show) override { EyeChanges += show ? 'O' : '-'; }
    void MultiplayerShowGameReady() override { Screen = "Ready"; }
    void MultiplayerHideGameReady() override {}
    void MultiplayerShowConnecting() override {}
    void MultiplayerShowQueue() override { Screen = "Queue"; }
    void MultiplayerShowHeroSelect() override { Screen = "Heroes"; }
    void MultiplayerLeaveQueue() override { ++QueuesLeft; }
    void LaunchGame() override { Screen = "Loading"; }
    void SingleplayerStartGame() override {}
    void SingleplayerContinueGame() override {}

    std::string Shown, Screen, EyeChanges;
    Action OK;
    int QueuesLeft = 0;
};

// Somebody else at the game's own room service, who says what the test likes.
class Guest : public Vantle::SceneBehaviour {
public:
    VantleCommon::RoomClient Client;
    std::vector<VantleCommon::NetworkMessagePtr> Heard;

    // As the game sees it.
    VantleCommon::NetworkPlayerPtr Player() const {
        return BackEnd().FindPlayerById(VantleCommon::IdOfActor(Client.LocalActor()));
    }
    void Set(const VantleCommon::NetworkProperty& property, bool value) {
        Client.SetOwnProperties({{property.Name, value ? "1" : "0"}});
    }
    void Say(const VantleCommon::NetworkMessagePtr& message) { Say(message, message->Class().IsOpen); }
    void Say(const VantleCommon::NetworkMessagePtr& message, bool isOpen) {
        message->Receipt = {.From = Player(), .Targets = VantleCommon::MessageTarget::All};
        Client.RaiseEvent({uint8_t(isOpen ? VantleCommon::EventNotice::OpenCode : 1),
                           VantleCommon::ReceiverGroup::Others,
                           {},
                           BackEnd().Serializer().Serialize(*message)});
    }
    // In the order that all share.
    void Relay(const VantleCommon::NetworkMessagePtr& message) {
        using Relay = VantleCommon::RelayMessages;
        Say(Relay::ConfirmHostMessage::Create({}, VantleCommon::RelayPeerId(_relayed)));
        message->Receipt = {
            .From = Player(), .Targets = VantleCommon::MessageTarget::All, .PeerId = ++_relayed};
        Say(Relay::PeerMessage::Create(message));
    }
    template <class Message>
    int Count() const {
        return int(std::ranges::count_if(
            Heard, [](const auto& heard) { return &heard->Class() == &Message::StaticClass(); }));
    }

    static VantleCommon::MatchmakingPhoton& BackEnd() {
        return static_cast<VantleCommon::MatchmakingPhoton&>(*VantleCommon::NetworkManager::Primary());
    }

private:
    void OnWake() override { Client.EventReceived.Add(this, &Guest::OnEvent); }
    void OnUpdate() override { Client.Poll(); }
    void OnEvent(const VantleCommon::EventNotice& notice) {
        std::string error;
        if (auto message = BackEnd().Serializer().Deserialize(notice.Content, nullptr, error))
            Heard.push_back(message);
    }

    VantleCommon::MessageNumber _relayed = 0;
};

// The running game with a user, on the real room table.
class OnlineGame : public RunningGame {
protected:
    using Keys = VantleCommon::NetworkPlayerProperties;

    void SetUp() override {
        StartProgram();
        Arrive();
    }
    // The service that they are linked to may end before them.
    void TearDown() override {
        for (Guest* guest : _guests) guest->Client.Disconnect();
    }
    void Arrive() {
        _menus = &Vantle::World::NewObject("Menus").AddComponent<NotingMenus>();
        VantleCommon::UserManager::Current().SetCurrentUser(
            std::make_unique<VantleCommon::UserDefault>("Ann", VantleCommon::NetworkPlayerId(77)));
    }

    static MultiplayerController& Session() { return Hub().Multiplayer(); }
    static VantleCommon::NetworkRoom& Room() { return *Session().Room(); }
    static VantleCommon::NetworkPlayer& Me() { return *Session().LocalNetworkPlayer(); }
    static std::string State() { return Session().CurrentState()->Name(); }
    static std::string Text(std::string_view key) { return MatchmakingState::Text(key); }
    // Until all that has been said has arrived.
    static void Settle() { Frames(10); }

    static void OpenRoom() {
        Session().DesiredLobbyType = QuorvelEngine::GameLobbyType::Public;
        Session().ConnectAndCreateRoom();
        Settle();
        ASSERT_EQ(State(), "InPrivateRoomState");
    }
    Guest& NewGuest(VantleCommon::EnterRequest room) {
        Guest& guest =
            *_guests.emplace_back(&VantleCommon::App::Instance()->SceneObject().AddComponent<Guest>());
        guest.Client.Connect(
            Guest::BackEnd().LocalService().NewLink(),
            {VantleCommon::MatchmakingPhoton::ApplicationIdWithContent(),
             VantleCommon::App::Instance()->NetworkVersionId(), "Guest" + std::to_string(_guests.size())});
        Frames(2);
        guest.Client.Enter(std::move(room));
        guest.Set(Keys::IsActive, true);
        Settle();
        return guest;
    }
    Guest& Admit() { return NewGuest({VantleCommon::RoomEntry::Join, Room().Name()}); }
    void SetForAllGuests(const VantleCommon::NetworkProperty& property) {
        for (Guest* guest : _guests) guest->Set(property, true);
        Settle();
    }

    // The game searches, and finds a room whose master is the guest.
    Guest& FindStranger(int maxPlayers) {
        using Properties = VantleCommon::NetworkRoomProperties;
        const std::string lobby = std::to_string(int(QuorvelEngine::GameLobbyType::Public)),
                          type = std::to_string(int(VantleCommon::NetworkRoom::RoomMatchType::Random));
        Guest& host = NewGuest({VantleCommon::RoomEntry::Create, "strangers", {maxPlayers, true, true}});
        host.Client.ChangeRoom(
            {.Properties = {{Properties::LobbyType.Name, lobby}, {Properties::MatchType.Name, type}}});
        OpenRoom();
        Session().FindGame();
        EXPECT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "strangers"; }, 30));
        return host;
    }

    // Both lead from the own room to the choice of heroes. The private match has one guest.
    Guest& HostPrivateMatch() {
        Guest& guest = Admit();
        Session().Players().RecruitAI();
        Launch();
        return guest;
    }
    void HostPublicMatch() {
        Session().FindGame();
        while (Room().NumPlayers() < 4) Admit();
        Launch();
    }
    void Launch() {
        for (Guest* guest : _guests) guest->Set(Keys::IsBeginMatchComplete, false);
        Me().SetReady(true);
        SetForAllGuests(Keys::Ready);
        ASSERT_TRUE(RunUntil([] { return State() == "BeginMatchState"; }, 7)) << State();
        SetForAllGuests(Keys::IsBeginMatchComplete);
        ASSERT_EQ(State(), "PlayerSelectionState");
    }

    NotingMenus* _menus = nullptr;
    std::vector<Guest*> _guests;
};

}  // namespace Veskaran::QuorvelVantle

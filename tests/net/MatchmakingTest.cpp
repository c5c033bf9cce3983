#include <gtest/gtest.h>
#include "common/saving/Compact.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/messages/NetworkTransportPhoton.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/states/CountdownState.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

namespace {

using QuorvelEngine::GameLobbyType;

struct Counter : Vantle::Trackable {
    void OnEvent(const EventNotice&) { ++Count; }
    int Count = 0;
};

// The whole stack, and beside it a bare client of the same service that says what the test likes.
class MatchmakingTest : public testing::Test, public Vantle::Trackable {
protected:
    using Probe = QuorvelVantle::CountdownState::NetworkMessages::CountdownTick;

    MatchmakingTest() {
        Vantle::Clock::SetCaptureFrameRate(50);
        Probe::Event.Add(this, &MatchmakingTest::OnProbe);
        _own.Connect("1", "Own {0}[b]");
        _other.Connect(_own.LocalService().NewLink(), {MatchmakingPhoton::ApplicationId, "1", "Other"});
        RunFrames();
    }
    ~MatchmakingTest() override {
        _other.Disconnect();
        Vantle::World::Clear();
        Vantle::Clock::Restart();
    }

    void RunFrames(int count = 6) {
        for (int frame = 0; frame < count; ++frame) {
            Vantle::Clock::Tick();
            Vantle::World::RunFrame();
            _other.Poll();
        }
    }
    void MeetInOwnRoom() {
        _own.CreateRoom("room", GameLobbyType::Private, 4, false, true);
        RunFrames();
        _other.Enter({RoomEntry::Join, "room"});
        RunFrames();
    }
    static NetworkMessagePtr From(const NetworkPlayerPtr& player, NetworkMessagePtr message,
                                  MessageNumber peerId = 0) {
        message->Receipt = {.From = player, .Targets = MessageTarget::All, .PeerId = peerId};
        return message;
    }
    void OtherSays(const NetworkMessagePtr& message) {
        const uint8_t code =
            message->Class().IsOpen ? EventNotice::OpenCode : NetworkTransportPhoton::EventCode;
        _other.RaiseEvent({code, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*message)});
        RunFrames();
    }
    void OtherRelays(const NetworkMessagePtr& message) {
        OtherSays(From(_own.Peers().at(0), RelayMessages::PeerMessage::Create(message)));
    }
    // Only in a room that is closed can anybody but the master be the host.
    void OtherTakesTheRelay() {
        _own.Room()->SetOpen(false);
        const NetworkPlayerPtr other = _own.Peers().at(0);
        OtherRelays(From(other, RelayMessages::ChangeRelayHost::Create(other), 1));
        ASSERT_EQ(_own.MessagingRelay()->HostPlayer(), other);
    }
    void OtherOrders(NetworkMessagePtr message, MessageNumber hostId) {
        message->Receipt.HostId = hostId;
        OtherSays(From(_own.Peers().at(0), RelayMessages::HostMessage::Create(message)));
    }
    static NetworkMessagePtr NewProbe(int number) { return Probe::Create(number); }
    void OnProbe(int number) { _probes.push_back(number); }

    MatchmakingPhoton& _own = Vantle::World::NewObject("Network").AddComponent<MatchmakingPhoton>();
    RoomClient _other;
    std::vector<int> _probes;
};

TEST_F(MatchmakingTest, TheRelayWorksInOneRoomAfterAnother) {
    for (const int number : {1, 2, 3}) {
        _own.CreateRoom("room" + std::to_string(number), GameLobbyType::Private, 4, false, true);
        RunFrames(1);
        EXPECT_FALSE(_own.Player()->IsBeginMatchComplete());
        NewProbe(number)->SendToAll(_own.MessagingRelay());
        RunFrames();
        EXPECT_EQ(_own.JoinedRelayPlayers().size(), 1u);
        _own.Player()->SetBeginMatchComplete(true);
        _own.LeaveRoom();
    }
    EXPECT_EQ(_probes, (std::vector{1, 2, 3}));
}

TEST_F(MatchmakingTest, PropertiesAreSharedAsTexts) {
    MeetInOwnRoom();
    _own.Room()->SetAverageRank(7.4996f);
    _own.Player()->SetBadgeItem({{"badge", 1, 9}});
    EXPECT_FALSE(_own.Peers().at(0)->IsReady());
    _other.SetOwnProperties({{"Ready", "2"}, {"Rank", "-3"}});
    RunFrames();
    EXPECT_EQ(_other.Room()->Properties.at("AverageRank"), "7500");
    EXPECT_EQ(_other.Room()->Properties.at("GameGuid"), '"' + _own.Room()->GameGuid() + '"');
    EXPECT_EQ(_own.Room()->LobbyType(), GameLobbyType::Private);
    EXPECT_EQ(_own.Player()->BadgeItem().value().InstanceId, 9u);
    EXPECT_EQ(_own.Player()->Name(), "Own \u27740\u2775\u2772b\u2773");
    EXPECT_TRUE(_own.Peers().at(0)->IsReady());
    EXPECT_EQ(_own.Peers().at(0)->Rank(), -3);
}

TEST_F(MatchmakingTest, TheHostOrdersEachSendersMessagesOnce) {
    MeetInOwnRoom();
    for (const int id : {3, 1, 3, 2, 1}) OtherRelays(From(_own.Peers().at(0), NewProbe(id), id));
    EXPECT_EQ(_probes, (std::vector{1, 2, 3}));
}

TEST_F(MatchmakingTest, EachKindOfRelayNumberIsATypeOfItsOwnOnTheWire) {
    const auto typed = [&](std::string_view type, char number) {
        Common::CompactWriter writer;
        writer.Packed(_own.Serializer().Types().IdOf(type));
        return writer.Take() + std::string{number, 0, 0, 0};
    };
    const auto message =
        RelayMessages::ExitHandshakeState::Create(RelayHostId(5), RelayHostId(7), HandshakeId(2));
    EXPECT_TRUE(_own.Serializer().Serialize(*message).ends_with(
        typed("RelayHostId", 5) + typed("RelayHostId", 7) + typed("HandshakeId", 2)));
    const auto confirmation = RelayMessages::ConfirmHostMessage::Create(RelayHostId(9), RelayPeerId(3));
    EXPECT_TRUE(_own.Serializer().Serialize(*confirmation).ends_with(typed("RelayPeerId", 3)));
}

TEST_F(MatchmakingTest, NobodySpeaksInAnothersNameOrAboveTheirStation) {
    MeetInOwnRoom();
    const NetworkPlayerPtr other = _own.Peers().at(0);
    OtherSays(From(_own.Player(), NewProbe(1)));
    OtherRelays(From(_own.Player(), NewProbe(2), 1));
    OtherSays(From(other, RelayMessages::ChangeRelayHost::Create(other)));
    OtherRelays(From(other, RelayMessages::ChangeRelayHost::Create(other), 1));
    OtherSays(From(
        other, RelayMessages::ExitHandshakeState::Create(RelayHostId(1), RelayHostId(1), HandshakeId(9))));
    const std::string toSome = _own.Serializer().Serialize(
        *From(other, RelayMessages::PeerMessage::Create(From(other, NewProbe(3), 2))));
    _other.RaiseEvent({NetworkTransportPhoton::EventCode, ReceiverGroup::Others, {}, toSome});
    for (const NetworkErrorCode reason : {NetworkErrorCode::PeerKicked, NetworkErrorCode::PeerKickedAFK})
        OtherSays(From(other, MatchmakingCommon::NetworkMessages::KickPlayer::Create(_own.Player(), reason)));
    RunFrames(150);
    EXPECT_TRUE(_probes.empty());
    ASSERT_TRUE(_own.IsInRoom());
    EXPECT_EQ(_own.MessagingRelay()->HostPlayer(), _own.Player());
}

// Whatever the host makes of the messages and of their numbers, each is heard once, as its sender has said
// it, and in the sender's order.
TEST_F(MatchmakingTest, AHostSettlesOnlyWhoseMessageComesNext) {
    MeetInOwnRoom();
    OtherTakesTheRelay();
    const NetworkPlayerPtr own = _own.Player();
    NetworkMessagePtr newest;
    for (const int number : {1, 2, 3, 4}) (newest = NewProbe(number))->SendToAll(_own.MessagingRelay());
    RunFrames();
    const MessageNumber last = newest->Receipt.PeerId;
    OtherOrders(From(own, NewProbe(9), last + 1), 100);
    OtherOrders(From(own, NewProbe(9), last - 2), 5000);
    EXPECT_TRUE(_probes.empty());
    OtherOrders(From(own, NewProbe(9), last - 2), 1);
    EXPECT_EQ(_probes, (std::vector{1, 2}));
    for (const int time : {1, 2}) OtherOrders(From(own, NewProbe(9), last), time);
    EXPECT_EQ(_probes, (std::vector{1, 2, 3, 4}));
}

TEST_F(MatchmakingTest, WhoTakesTheRelayAndLeavesIsSucceeded) {
    MeetInOwnRoom();
    OtherTakesTheRelay();
    for (const int number : {1, 2}) NewProbe(number)->SendToAll(_own.MessagingRelay());
    RunFrames();
    EXPECT_TRUE(_probes.empty());
    _other.Leave();
    RunFrames();
    EXPECT_EQ(_probes, (std::vector{1, 2}));
}

TEST_F(MatchmakingTest, AFormerHostStillServesThoseWhoLagBehind) {
    MeetInOwnRoom();
    OtherTakesTheRelay();
    Counter resent;
    _other.EventReceived.Add(&resent, &Counter::OnEvent);
    OtherSays(From(_own.Peers().at(0), RelayMessages::ResendHostMessages::Create(RelayHostId(INT32_MIN),
                                                                                 RelayHostId(INT32_MAX))));
    EXPECT_EQ(resent.Count, 3);  // the host's two announcements, and the hand-over
}

TEST_F(MatchmakingTest, WhoAsksForEverythingAgainAndAgainCannotMakeAPeerFlood) {
    MeetInOwnRoom();
    const NetworkPlayerPtr other = _own.Peers().at(0);
    constexpr int Held = 600;
    for (int number = 0; number < Held; ++number) NewProbe(number)->SendToAll(_own.MessagingRelay());
    RunFrames(150);
    Counter resent;
    _other.EventReceived.Add(&resent, &Counter::OnEvent);
    const std::string request = _own.Serializer().Serialize(
        *From(other, RelayMessages::ResendHostMessages::Create(RelayHostId(1), RelayHostId(INT32_MAX))));
    for (int time = 0; time < 100; ++time) _other.RaiseEvent({1, ReceiverGroup::Others, {}, request});
    RunFrames(1);
    ASSERT_TRUE(_own.IsInRoom());
    EXPECT_LT(std::exchange(resent.Count, 0), Held);
    RunFrames(50 * 7);
    EXPECT_GE(resent.Count, Held) << "the last request is answered in full";
}

TEST_F(MatchmakingTest, APeerThatFallsSilentIsOnlyMarkedUntilItIsHeardAgain) {
    MeetInOwnRoom();
    const NetworkPlayerPtr other = _own.Peers().at(0);
    RoomTable& table = _own.LocalService().Table();
    const auto tellSilence = [&](const char* silent) {
        table.TellSilence([&](auto client) {
            return client == table.FindClient(silent) ? std::optional(25) : std::nullopt;
        });
        RunFrames(50);
    };
    tellSilence("Other");
    EXPECT_TRUE(other->IsConnectionTimedOut());
    EXPECT_NEAR(other->SecondsOfSilenceLeft(), 24, 1) << "the others read how long they still wait";
    tellSilence("Nobody");
    EXPECT_FALSE(other->IsConnectionTimedOut());
    EXPECT_EQ(other->SecondsOfSilenceLeft(), 0);
    tellSilence("Other");
    EXPECT_TRUE(_own.GetPeersNotLost().empty() && _own.GetPeersRecentlyLost(0.5f).empty());
    EXPECT_EQ(_own.GetPeersRecentlyLost(2), NetworkPlayerList{other});
    OtherSays(From(other, NewProbe(1)));
    EXPECT_EQ(_own.GetPeersNotLost(), NetworkPlayerList{other});
    _own.OnPeerConnectionFailSoft(other->Id(), NetworkErrorCode::Failure);
    EXPECT_FALSE(_own.IsInRoom());
}

TEST_F(MatchmakingTest, ALostServiceIsToldAndTheNextRoomWorks) {
    struct Listener : Vantle::Trackable {
        void OnError(NetworkErrorCode error, const std::string&) { Errors.push_back(error); }
        std::vector<NetworkErrorCode> Errors;
    } listener;
    _own.DisconnectingWithError.Add(&listener, &Listener::OnError);
    MeetInOwnRoom();
    RoomTable& table = _own.LocalService().Table();
    table.Drop(table.FindClient("Own {0}[b]").value());
    RunFrames();
    EXPECT_FALSE(_own.IsInRoom());

    _own.Connect("1", "Own");
    RunFrames();
    _own.CreateRoom("next", GameLobbyType::Private, 4, false, true);
    RunFrames();
    EXPECT_EQ(_own.JoinedRelayPlayers().size(), 1u);
    _own.Disconnect();
    RunFrames();
    EXPECT_EQ(listener.Errors, std::vector{NetworkErrorCode::Disconnected});
}

TEST_F(MatchmakingTest, WhoIsKickedLeavesByThemselvesOrIsPutOutForGood) {
    struct Listener : Vantle::Trackable {
        void OnPlayerLeft(NetworkPlayerPtr, NetworkErrorCode reason) { Reasons.push_back(reason); }
        std::vector<NetworkErrorCode> Reasons;
    } listener;
    _own.PlayerLeft.Add(&listener, &Listener::OnPlayerLeft);
    MeetInOwnRoom();
    _own.KickPlayer(_own.Peers().at(0), NetworkErrorCode::PeerKickedAFK);
    RunFrames();
    EXPECT_EQ(_own.Peers().size(), 1u) << "until the service has told everybody of the departure";
    _other.Leave();
    RunFrames();
    EXPECT_EQ(listener.Reasons, std::vector{NetworkErrorCode::PeerKickedAFK});

    _other.Enter({RoomEntry::Join, "room"});
    RunFrames();
    _own.KickPlayer(_own.Peers().at(0), NetworkErrorCode::PeerKicked);
    RunFrames(50 * 6);
    EXPECT_EQ(listener.Reasons.size(), 2u);
    RoomClient third;
    third.Connect(_own.LocalService().NewLink(), {MatchmakingPhoton::ApplicationId, "1", "Third"});
    third.Poll();
    third.Enter({RoomEntry::Join, "room"});
    RunFrames();
    ASSERT_EQ(_own.Peers().size(), 1u);
    EXPECT_EQ(_own.Peers()[0]->Name(), "Third");
}

}  // namespace

}  // namespace Veskaran::VantleCommon

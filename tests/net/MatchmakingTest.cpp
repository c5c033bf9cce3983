#include <gtest/gtest.h>
#include <random>
#include "common/saving/Compact.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/EventWire.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/messages/NetworkTransportPhoton.h"
#include "net/relay/MessagingRelay.h"
#include "net/relay/MessagingRelayPeer.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoomPhoton.h"
#include "net/rooms/PhotonPlayerExtensions.h"
#include "net/session/MultiplayerMessages.h"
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
    using Probe = QuorvelVantle::MultiplayerController::NetworkMessages::TradeRequest;

    MatchmakingTest() {
        Vantle::Clock::SetCaptureFrameRate(50);
        Probe::Event.Add(this, &MatchmakingTest::OnProbe);
        _own.Connect("1", "Own {0}[b]\n");
        _other.Connect(_own.LocalService().NewLink(),
                       {MatchmakingPhoton::ApplicationId, "1", "\u200B\u202E"});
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
    void Join(RoomClient& third) {
        third.Connect(_own.LocalService().NewLink(), {MatchmakingPhoton::ApplicationId, "1", "Third"});
        third.Poll();
        third.Enter({RoomEntry::Join, "room"});
        RunFrames();
        third.Poll();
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
    // The place names the word by its receipt, and says something else.
    void OtherOrders(const NetworkMessagePtr& word, MessageNumber hostId) {
        const NetworkMessagePtr place = NewProbe(9);
        place->Receipt = word->Receipt;
        place->Receipt.HostId = hostId;
        OtherSays(From(_own.Peers().at(0), RelayMessages::HostMessage::Create(place)));
    }
    static NetworkMessagePtr NewProbe(int number) { return Probe::Create("", uint64_t(number)); }
    void OnProbe(const std::string&, uint64_t number) { _probes.push_back(int(number)); }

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
    EXPECT_EQ(_own.Player()->Name(), "Own \u27740\u2775\u2772b\u2773 ");
    EXPECT_EQ(_own.Peers().at(0)->Name(), "Player" + _own.Peers().at(0)->Id().ToString()) << "invisible";
    EXPECT_TRUE(_own.Peers().at(0)->IsReady());
    EXPECT_EQ(_own.Peers().at(0)->Rank(), -3);

    using Service = PhotonPlayerExtensions;
    const RoomMember& other = *_other.Room()->Find(_other.LocalActor());
    Service::SetCustomProperty(_other, "Rank", 7);
    EXPECT_EQ(Service::GetCustomProperty<int>(other, "Rank"), 7);
    EXPECT_EQ(Service::GetCustomProperty(other, "None", 3), 3);
    Service::ClearCustomProperty(_other, "Rank");
    RunFrames();
    EXPECT_FALSE(Service::HasCustomProperty(other, "Rank"));
    EXPECT_EQ(_own.Peers().at(0)->Rank(), 0);
}

TEST_F(MatchmakingTest, TheHostOrdersEachSendersMessagesOnce) {
    MeetInOwnRoom();
    for (const int id : {3, 1, 3, 2, 1}) OtherRelays(From(_own.Peers().at(0), NewProbe(id), id));
    EXPECT_EQ(_probes, (std::vector{1, 2, 3}));
}

TEST_F(MatchmakingTest, TheHostAsksOnceForEachMessageThatIsMissing) {
    using Request = RelayMessages::ResendPeerMessages;
    struct Listener : Vantle::Trackable {
        explicit Listener(const NetworkSerializerCompact& serializer) : Serializer(serializer) {}
        void OnEvent(const EventNotice& notice) {
            std::string error;
            const NetworkMessagePtr message = Serializer.Deserialize(notice.Content, nullptr, error);
            if (!message || &message->Class() != &Request::StaticClass()) return;
            const std::string text = message->ToString();
            Ranges += text.substr(text.find('('));
        }
        const NetworkSerializerCompact& Serializer;
        std::string Ranges;
    } listener(_own.Serializer());
    Request::EnableParameterTracing = true;
    MeetInOwnRoom();
    _other.EventReceived.Add(&listener, &Listener::OnEvent);
    for (const int id : {3, 1, 2, 5}) {
        OtherRelays(From(_own.Peers().at(0), NewProbe(id), id));
        RunFrames(100);
    }
    EXPECT_EQ(listener.Ranges, "(1,2,)(4,4,)");
}

// Somebody may count his words anew for a newcomer as he likes. The others would blame the host for each that
// never gets a place.
TEST_F(MatchmakingTest, AHostPlacesWhateverTheOthersSeeWaiting) {
    MeetInOwnRoom();
    const NetworkPlayerPtr other = _own.Peers().at(0);
    for (const int id : {1, 2, 3}) OtherRelays(From(other, NewProbe(id), id));
    RoomClient guests[2];
    int probe = 4;
    for (const int next : {2, 1000}) {
        Join(guests[next == 1000]);
        OtherSays(From(other, RelayMessages::ConfirmHostMessage::Create({}, RelayPeerId(next - 1))));
        OtherRelays(From(other, NewProbe(probe++), next));
    }
    EXPECT_EQ(_probes, (std::vector{1, 2, 3, 4, 5}));
}

// A peer who could tell one player alone of a launch or a match event would tear the match apart.
TEST_F(MatchmakingTest, NobodySaysAnythingThroughTheRelayToOneAlone) {
    using Tick = QuorvelVantle::CountdownState::NetworkMessages::CountdownTick;
    struct Listener : Vantle::Trackable {
        void OnTick(int count) { Ticks.push_back(count); }
        std::vector<int> Ticks;
    } listener;
    Tick::Event.Add(&listener, &Listener::OnTick);
    MeetInOwnRoom();
    const NetworkPlayerPtr other = _own.Peers().at(0);
    const NetworkMessagePtr probe = From(other, NewProbe(1), 1);
    probe->Receipt.Targets = MessageTarget::Player;
    probe->Receipt.Target = other;
    OtherRelays(probe);
    EXPECT_EQ(_probes, std::vector{1});
    OtherRelays(From(other, Tick::Create(1), 2));
    OtherSays(From(other, Tick::Create(2)));
    EXPECT_EQ(listener.Ticks, std::vector{2}) << "what is open is said to all directly";

    // Each peer would leave out something else of it.
    for (int word = 0; word < 1500; ++word)
        _other.RaiseEvent({EventNotice::OpenCode,
                           ReceiverGroup::Others,
                           {},
                           _own.Serializer().Serialize(*From(other, Tick::Create(word)))});
    RunFrames();
    EXPECT_EQ(listener.Ticks.size(), 1501u);
    RunFrames(50 * 6);
    EXPECT_TRUE(other->IsDisconnected());
}

// Or one who listens and never says so would fill the others' memory by long words.
TEST_F(MatchmakingTest, WhatHasBeenHeardIsForgottenThoughSomebodyNeverConfirmsIt) {
    MeetInOwnRoom();
    std::weak_ptr<NetworkMessage> word;
    {
        const NetworkMessagePtr probe = NewProbe(1);
        probe->SendToAll(_own.MessagingRelay());
        word = probe;
    }
    EXPECT_FALSE(word.expired());
    RunFrames(50);
    EXPECT_EQ(_probes, std::vector{1});
    EXPECT_TRUE(word.expired());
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
    std::vector<NetworkMessagePtr> words;
    for (const int number : {1, 2, 3, 4})
        words.emplace_back(NewProbe(number))->SendToAll(_own.MessagingRelay());
    RunFrames();
    const MessageNumber last = words[3]->Receipt.PeerId;
    OtherOrders(From(_own.Player(), NewProbe(9), last + 1), 100);
    OtherOrders(words[1], 5000);
    EXPECT_TRUE(_probes.empty());
    OtherOrders(From(_own.Player(), NewProbe(9), last), 1);
    EXPECT_TRUE(_probes.empty()) << "its number alone is known before the others have heard it";
    OtherOrders(words[1], 1);
    EXPECT_EQ(_probes, (std::vector{1, 2}));
    for (const int time : {1, 2}) OtherOrders(words[3], time);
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

// A guest's vote in one election may arrive in the next, and must not count there: two hosts would lead two
// matches.
TEST_F(MatchmakingTest, WhenOneHostLeavesRightAfterAnotherTheRestAgreeOnTheNext) {
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    _other.Leave();
    RunFrames();

    const NetworkPlayerPtr guest = _own.FindPlayerById(IdOfActor(third.LocalActor()));
    const HandshakeId election = _own.SceneObject().Component<MessagingRelay>()->CurrentHandshakeId;
    const auto say = [&](const NetworkMessagePtr& message) {
        third.RaiseEvent({EventNotice::OpenCode,
                          ReceiverGroup::Others,
                          {},
                          _own.Serializer().Serialize(*From(guest, message))});
        RunFrames();
    };
    say(RelayMessages::EnterHandshakeState::Create(RelayHostId(1), RelayHostId(1),
                                                   HandshakeId(election - 1)));
    EXPECT_NE(_own.MessagingRelay()->HostPlayer(), _own.Player());
    say(RelayMessages::EnterHandshakeState::Create(RelayHostId(1), RelayHostId(100), election));
    say(RelayMessages::ExitHandshakeState::Create(RelayHostId(1), RelayHostId(100),
                                                  HandshakeId(election + 1)));
    EXPECT_EQ(_own.MessagingRelay()->HostPlayer(), guest);
}

// The peers who are left would find no host any more, and put each other out for it.
TEST_F(MatchmakingTest, NoHostUsesUpTheNumbersThatThoseAfterHimNeed) {
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    const NetworkPlayerPtr host = _own.MessagingRelay()->HostPlayer();
    const NetworkPlayerPtr guest = _own.FindPlayerById(IdOfActor(third.LocalActor()));
    const MessagingRelay& relay = *_own.SceneObject().Component<MessagingRelay>();
    const auto say = [&](RoomClient& client, const NetworkPlayerPtr& sender,
                         const NetworkMessagePtr& message) {
        client.RaiseEvent({EventNotice::OpenCode,
                           ReceiverGroup::Others,
                           {},
                           _own.Serializer().Serialize(*From(sender, message))});
    };
    constexpr int MaxId = NetworkMessageCache::MaxId, Lead = NetworkMessageCache::MaxLead;
    for (int election = Lead; election > 0 && election <= MaxId; election += Lead) {
        say(_other, host,
            RelayMessages::ExitHandshakeState::Create(RelayHostId(1), RelayHostId(1), HandshakeId(election)));
        if (election % (10 * Lead) == 0) RunFrames(1), third.Poll();
    }
    RunFrames();
    EXPECT_LT(relay.CurrentHandshakeId, HandshakeId(MaxId / 2));
    _other.Leave();
    RunFrames();

    const auto announce = [&](int place) {
        say(third, guest,
            RelayMessages::EnterHandshakeState::Create(RelayHostId(1), RelayHostId(place),
                                                       relay.CurrentHandshakeId));
        say(third, guest,
            RelayMessages::ExitHandshakeState::Create(RelayHostId(place), RelayHostId(place),
                                                      HandshakeId(relay.CurrentHandshakeId + 1)));
        RunFrames();
    };
    announce(MaxId);
    third.Leave();
    RunFrames();
    EXPECT_EQ(_own.MessagingRelay()->HostPlayer(), _own.Player());
    NewProbe(1)->SendToAll(_own.MessagingRelay());
    RunFrames();
    EXPECT_EQ(_probes, std::vector{1});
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

// A guest who hears late of the new host asks for what that host has said meanwhile.
TEST_F(MatchmakingTest, NoHostMakesTheNextOneForgetHisPlaces) {
    MeetInOwnRoom();
    OtherTakesTheRelay();
    MessagingRelayPeer& peer = _own.SceneObject().Component<MessagingRelay>()->RelayPeer();
    _own.MessagingRelay()->ChangeHost(_own.Player()->Id());
    RunFrames();
    const NetworkMessagePtr handOver = peer.Spoken().LastWaiting(_own.Player()->Id());
    handOver->Receipt.DispatchedId = INT32_MAX;
    OtherOrders(handOver, 1);
    ASSERT_EQ(_own.MessagingRelay()->HostPlayer(), _own.Player());
    EXPECT_GT(peer.ReceiveCache().Count(), 0);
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

// Whatever two guests say within their own allowances, and however often they return, nobody else is made to
// say more than the service lets them.
TEST_F(MatchmakingTest, NobodyCanMakeTheHostSpeakUntilTheServiceDropsHim) {
    const auto join = [&](RoomClient& guest) {
        guest.Enter({RoomEntry::Join, "room"});
        guest.Poll();
        RunFrames(2);
        guest.Poll();
        return _own.FindPlayerById(IdOfActor(guest.LocalActor()));
    };
    const auto say = [&](RoomClient& guest, const NetworkMessagePtr& message) {
        const uint8_t code =
            message->Class().IsOpen ? EventNotice::OpenCode : NetworkTransportPhoton::EventCode;
        guest.RaiseEvent({code, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*message)});
    };
    const std::function<void(RoomClient&, const NetworkPlayerPtr&, int)> floods[] = {
        [&](RoomClient& guest, const NetworkPlayerPtr& self, int time) {
            if (time % 200 != 0) return;
            say(guest, From(self, RelayMessages::ResendHostMessages::Create(RelayHostId(1),
                                                                            RelayHostId(INT32_MAX))));
            guest.Leave();
            join(guest);
        },
        [&](RoomClient& guest, const NetworkPlayerPtr& self, int time) {
            if (time > 35) return;
            const auto large = QuorvelEngine::NetworkMessages::GameEvent::Create({std::string(60'000, 'x')});
            say(guest, From(self, RelayMessages::PeerMessage::Create(From(self, large, time + 1))));
        },
        [&](RoomClient& guest, const NetworkPlayerPtr& self, int) {
            say(guest, From(self, RelayMessages::RelayPing::Create(self, 1, 1.f)));
        },
        [&](RoomClient& guest, const NetworkPlayerPtr& self, int) {
            say(guest, From(self, RelayMessages::EnterHandshakeState::Create(RelayHostId(1), RelayHostId(1),
                                                                             HandshakeId(1))));
        }};
    _own.CreateRoom("room", GameLobbyType::Private, 4, false, true);
    RunFrames();
    for (const auto& flood : floods) {
        RoomClient guests[2];
        for (RoomClient& guest : guests) {
            guest.Connect(_own.LocalService().NewLink(), {MatchmakingPhoton::ApplicationId, "1", "Guest"});
            guest.Poll();
            join(guest);
        }
        for (int number = 0; number < 600; ++number) NewProbe(number)->SendToAll(_own.MessagingRelay());
        RunFrames(150);
        for (int time = 0; time < 9000; ++time)
            for (RoomClient& guest : guests) {
                flood(guest, _own.FindPlayerById(IdOfActor(guest.LocalActor())), time);
                if (time % 100 == 0) RunFrames(1);
            }
        RunFrames(50);
        ASSERT_TRUE(_own.IsInRoom()) << &flood - floods;
        for (RoomClient& guest : guests) guest.Disconnect();
        RunFrames();
    }
}

// Each time the strangers return they are new to everybody.
TEST_F(MatchmakingTest, StrangersWhoComeAndGoDontMakeTheHostSayTooMuch) {
    constexpr int PingsPerFrame = 8, PingsPerVisit = 1000, Seconds = 50;
    _own.CreateRoom("room", GameLobbyType::Private, 4, false, true);
    RunFrames();
    RoomClient guests[3];
    for (RoomClient& guest : guests) Join(guest);
    int pings = 0;
    for (int frame = 0; frame < 50 * Seconds; ++frame) {
        for (RoomClient& guest : guests) {
            guest.Poll();
            if (guest.IsReady() && !guest.Room()) guest.Enter({RoomEntry::Join, "room"});
            const NetworkPlayerPtr self = _own.FindPlayerById(IdOfActor(guest.LocalActor()));
            if (!guest.Room() || !self) continue;
            const std::string ping =
                _own.Serializer().Serialize(*From(self, RelayMessages::RelayPing::Create(self, 1, 1.f)));
            for (int time = 0; time < PingsPerFrame; ++time)
                guest.RaiseEvent({NetworkTransportPhoton::EventCode, ReceiverGroup::Others, {}, ping});
            pings += PingsPerFrame;
            if (frame % (PingsPerVisit / PingsPerFrame) == 0) guest.Leave();
        }
        RunFrames(1);
        ASSERT_TRUE(_own.IsInRoom()) << frame;
    }
    EXPECT_GT(pings, 40 * Seconds * PingsPerFrame * 3);
    EXPECT_EQ(_own.LocalService().Table().WaitingBytes(), 0u) << "all keep to their allowances";
}

// Every word through the relay makes its host say where it belongs, and a fast screen lets him say much.
TEST_F(MatchmakingTest, StrangersWhoTalkWithoutEndDontMakeTheHostSayTooMuch) {
    constexpr int FramesPerSecond = 144, WordsPerFrame = 3, Seconds = 30;
    Vantle::Clock::SetCaptureFrameRate(FramesPerSecond);
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    constexpr int Words = FramesPerSecond * WordsPerFrame * Seconds;
    for (int word = 1; word <= Words; ++word) {
        for (RoomClient* guest : {&_other, &third}) {
            const NetworkPlayerPtr self = _own.FindPlayerById(IdOfActor(guest->LocalActor()));
            ASSERT_TRUE(self && _own.IsInRoom()) << word;
            const NetworkMessagePtr question = RelayMessages::ConfirmPlayerConnect::Create();
            const auto said = From(self, RelayMessages::PeerMessage::Create(From(self, question, word)));
            guest->RaiseEvent(
                {EventNotice::OpenCode, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*said)});
        }
        if (word % WordsPerFrame != 0) continue;
        RunFrames(1);
        third.Poll();
    }
    EXPECT_TRUE(third.Room()) << "has kept to his own allowance";
    RunFrames(FramesPerSecond);
    for (const NetworkPlayerPtr& guest : _own.Peers())
        EXPECT_FALSE(
            _own.SceneObject().Component<MessagingRelay>()->RelayPeer().Spoken().LastWaiting(guest->Id()))
            << "none waits for long";
}

// Two of them can take it from each other as often as they like.
TEST_F(MatchmakingTest, WhoeverTakesTheRelayAgainAndAgainDoesntMakeTheOthersSayTooMuch) {
    constexpr int ChangesPerFrame = 6, Seconds = 60;
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    const MessagingRelay& relay = *_own.SceneObject().Component<MessagingRelay>();
    MessageNumber place = relay.RelayPeer().ReceiveCache().NextMessageId();
    RoomClient* guests[] = {&_other, &third};
    MessageNumber words[] = {1, 0};
    const auto say = [&](RoomClient& guest, const NetworkMessagePtr& message) {
        guest.RaiseEvent(
            {EventNotice::OpenCode, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*message)});
    };
    for (int change = 1; change <= 50 * ChangesPerFrame * Seconds; ++change) {
        const int taker = change % 2;
        const NetworkPlayerPtr next = _own.FindPlayerById(IdOfActor(guests[taker]->LocalActor()));
        const NetworkPlayerPtr host = _own.FindPlayerById(IdOfActor(guests[1 - taker]->LocalActor()));
        ASSERT_TRUE(next && host && _own.IsInRoom()) << change;
        const NetworkMessagePtr wish =
            From(next, RelayMessages::ChangeRelayHost::Create(next), ++words[taker]);
        say(*guests[taker], From(next, RelayMessages::PeerMessage::Create(wish)));
        const NetworkMessagePtr order = From(next, RelayMessages::EnterHostState::Create(), words[taker]);
        order->Receipt.HostId = place++;
        say(*guests[1 - taker], From(host, RelayMessages::HostMessage::Create(order)));
        if (change % ChangesPerFrame != 0) continue;
        RunFrames(1);
        third.Poll();
        ASSERT_EQ(_own.MessagingRelay()->HostPlayer(), next) << change;
    }
}

// A service that says whatever it can think of: of members who aren't there or are there twice, and out of
// turn.
class WildService : public RoomLink {
public:
    explicit WildService(unsigned seed) : _random(seed) {}

    bool Send(std::string_view) override { return true; }
    std::optional<Event> Poll() override {
        if (std::exchange(_isConnected, true) && _random() % 4 == 0) return std::nullopt;
        if (++_said == 1) return Event{Event::Kind::Connected, 0, {}};
        return Event{Event::Kind::Packet, 0, EncodeNotice(NewNotice())};
    }

private:
    template <class T>
    T OneOf(std::initializer_list<T> values) {
        return values.begin()[_random() % values.size()];
    }
    ActorNumber Actor() { return OneOf<ActorNumber>({1, 1, 1, 2, 2, 3, 0, -1, INT32_MAX, INT32_MIN}); }
    std::string Text() { return OneOf<std::string>({"", "1", "\"x\"", "\xff{0}[b]", std::string(600, '[')}); }
    PropertyChanges Properties() {
        const std::string key = OneOf<std::string>({"IsActive", "Ready", "GameGuid", "LobbyType", "", "x"});
        return {{key, _random() % 4 == 0 ? std::nullopt : std::optional(Text())}};
    }
    RoomMember Member() { return {Actor(), Text(), {{"IsActive", Text()}}}; }
    RoomNotice NewNotice() {
        const auto error = OneOf({RoomError::Refused, RoomError::RoomFull, RoomError(5)});
        switch (_random() % 9) {
            case 0: return ConnectedNotice{};
            case 1: return LeftNotice{};
            case 2: return EnterFailedNotice{OneOf({RoomEntry::Create, RoomEntry::Join}), error, Text()};
            case 3: return Member();
            case 4: return MemberLeftNotice{Actor(), Actor()};
            case 5:
                return RoomChangedNotice{Actor(),
                                         {OneOf({-1, 0, 4}), _random() % 2 == 0, true, Properties()}};
            case 6: return MemberChangedNotice{Actor(), Properties()};
            case 7: return EventNotice{Actor(), uint8_t(_random() % 6), Text()};
            default:
                return JoinedNotice{
                    _random() % 2 == 0, Actor(), {Text(), {}, Actor(), {}, {Member(), Member(), Member()}}};
        }
    }

    std::mt19937 _random;
    bool _isConnected = false;
    int _said = 0;
};

TEST_F(MatchmakingTest, NoServiceCanCrashItsGuests) {
    _own.Disconnect();
    _own.ServerAddress = "127.0.0.1:9";
    testing::internal::CaptureStderr();
    for (unsigned seed = 1; seed <= 300; ++seed) {
        RoomLink::Interpose([&] { return std::make_unique<WildService>(seed); });
        _own.Connect("1", "Own");
        RunFrames(3);
        _own.CreateRoom("room", GameLobbyType::Private, 4, false, true);
        RunFrames(20);
        if (_own.IsInRoom() && _own.Player()) NewProbe(1)->SendToAll(_own.MessagingRelay());
        RunFrames(20);
        _own.Disconnect();
        RunFrames(2);
    }
    RoomLink::Interpose(nullptr);
    testing::internal::GetCapturedStderr();
    _own.ServerAddress.clear();
    _own.Connect("1", "Own");
    RunFrames();
    _own.CreateRoom("room", GameLobbyType::Private, 4, false, true);
    RunFrames();
    EXPECT_EQ(_own.JoinedRelayPlayers().size(), 1u);
}

TEST_F(MatchmakingTest, AHostWhoGivesOutNoPlacesIsPutOut) {
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    const NetworkPlayerPtr host = _own.MessagingRelay()->HostPlayer();
    NewProbe(1)->SendToAll(_own.MessagingRelay());
    RunFrames(50 * 20);
    third.Poll();
    third.RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {_other.LocalActor()}, ""});
    EXPECT_TRUE(host->IsConnected());
    host->SetConnectionTimedOut(true);
    RunFrames(50 * 20);
    EXPECT_TRUE(host->IsConnected()) << "he can't be blamed for his line";
    host->SetConnectionTimedOut(false);
    RunFrames(50 * 20);
    EXPECT_TRUE(host->IsDisconnected());
    EXPECT_TRUE(_own.IsInRoom());
}

TEST_F(MatchmakingTest, AHostWhoFallsSilentAgainAndAgainIsExcusedOnlyForSoLong) {
    Vantle::Clock::SetCaptureFrameRate(5);
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    const NetworkPlayerPtr host = _own.MessagingRelay()->HostPlayer();
    third.RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {_other.LocalActor()}, ""});
    MessageNumber place =
        _own.SceneObject().Component<MessagingRelay>()->RelayPeer().ReceiveCache().NextMessageId();
    int silences = 0;
    for (; silences < 60 && host->IsConnected(); ++silences) {
        const NetworkMessagePtr probe = NewProbe(1);
        probe->SendToAll(_own.MessagingRelay());
        host->SetConnectionTimedOut(true);
        RunFrames(5 * 29);
        third.Poll();
        if (host->IsConnected()) OtherOrders(probe, place++);
    }
    EXPECT_GT(silences, 30);
    EXPECT_LT(silences, 40);
}

TEST_F(MatchmakingTest, AHostBehindABadLineStays) {
    Vantle::Clock::SetCaptureFrameRate(10);
    MeetInOwnRoom();
    OtherTakesTheRelay();
    const NetworkPlayerPtr host = _own.MessagingRelay()->HostPlayer();
    MessageNumber place =
        _own.SceneObject().Component<MessagingRelay>()->RelayPeer().ReceiveCache().NextMessageId();
    for (int word = 0; word < 100 && host->IsConnected(); ++word) {
        const NetworkMessagePtr probe = NewProbe(1);
        probe->SendToAll(_own.MessagingRelay());
        RunFrames(75);
        OtherOrders(probe, place++);
    }
    EXPECT_TRUE(host->IsConnected());
}

// The one who is passed over has no more than one voice.
TEST_F(MatchmakingTest, AHostWhoPassesOverOnePlayerIsPutOutByTheOthers) {
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    const NetworkPlayerPtr host = _own.MessagingRelay()->HostPlayer();
    const NetworkPlayerPtr victim = _own.FindPlayerById(IdOfActor(third.LocalActor()));
    MessageNumber place =
        _own.SceneObject().Component<MessagingRelay>()->RelayPeer().ReceiveCache().NextMessageId();
    const auto word = From(victim, RelayMessages::PeerMessage::Create(From(victim, NewProbe(9), 1)));
    third.RaiseEvent({EventNotice::OpenCode, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*word)});
    third.RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {_other.LocalActor()}, ""});
    for (int second = 1; second <= 40 && host->IsConnected(); ++second) {
        const NetworkMessagePtr probe = NewProbe(second);
        probe->SendToAll(_own.MessagingRelay());
        OtherOrders(probe, place++);
        RunFrames(44);
        ASSERT_TRUE(_probes.back() == second || host->IsDisconnected());
        ASSERT_TRUE(host->IsConnected() || second > 25) << "a slow line may explain it";
    }
    EXPECT_TRUE(host->IsDisconnected());
    EXPECT_TRUE(victim->IsConnected());
}

// A newcomer waits for all others, so a member who doesn't answer him could keep him out of the match.
TEST_F(MatchmakingTest, NobodyWaitsForEverForAStrangerWhoDoesntAnswerANewcomer) {
    _other.Enter({RoomEntry::Create, "room"});
    RoomClient third;
    Join(third);
    _own.JoinRoom("room");
    RunFrames(50 * 3);
    const NetworkPlayerPtr master = _own.MasterPlayer();
    ASSERT_EQ(master, _own.FindPlayerById(IdOfActor(_other.LocalActor())));
    OtherSays(From(master, RelayMessages::ConfirmPlayerConnectResponse::Create()));
    RunFrames(50 * 10);
    OtherSays(From(
        master, RelayMessages::ExitHandshakeState::Create(RelayHostId(1), RelayHostId(1), HandshakeId(1))));
    EXPECT_EQ(_own.MessagingRelay()->HostPlayer(), master);
}

TEST_F(MatchmakingTest, WhoHoldsUpTheElectionOfAHostIsGivenUp) {
    for (const bool isChosen : {false, true}) {
        MeetInOwnRoom();
        RoomClient third;
        Join(third);
        OtherTakesTheRelay();
        const NetworkPlayerPtr idler = _own.FindPlayerById(IdOfActor(third.LocalActor()));
        _other.Leave();
        RunFrames();
        // The idler has to announce himself once he is chosen as the host.
        if (isChosen) {
            const auto position = From(idler, RelayMessages::EnterHandshakeState::Create(
                                                  RelayHostId(1), RelayHostId(1000), HandshakeId(1)));
            third.RaiseEvent(
                {EventNotice::OpenCode, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*position)});
        }
        RunFrames(50 * 20);
        EXPECT_TRUE(idler->IsConnected()) << isChosen;
        RunFrames(50 * 20);
        EXPECT_TRUE(idler->IsDisconnected()) << isChosen;
        EXPECT_EQ(_own.MessagingRelay()->HostPlayer(), _own.Player()) << isChosen;
        _own.LeaveRoom();
        RunFrames();
    }
}

// Nobody could keep them for ever, and whoever forgot them sooner than another would hear another match.
TEST_F(MatchmakingTest, AHostWhoFindsNoPlaceForTheFloodOfHisOwnWordsIsPutOut) {
    MeetInOwnRoom();
    RoomClient third;
    Join(third);
    OtherTakesTheRelay();
    const NetworkPlayerPtr host = _own.MessagingRelay()->HostPlayer();
    MessageNumber place =
        _own.SceneObject().Component<MessagingRelay>()->RelayPeer().ReceiveCache().NextMessageId();
    for (int word = 2; word <= NetworkMessageCache::MaxLead; ++word) {
        const auto said = From(host, RelayMessages::PeerMessage::Create(From(host, NewProbe(0), word)));
        _other.RaiseEvent(
            {EventNotice::OpenCode, ReceiverGroup::Others, {}, _own.Serializer().Serialize(*said)});
        if (word % 5 == 0) RunFrames(1), third.Poll();
        if (word % 1000 != 0) continue;
        const NetworkMessagePtr probe = NewProbe(word);
        probe->SendToAll(_own.MessagingRelay());
        OtherOrders(probe, place++);
        ASSERT_EQ(_probes.size(), size_t(word / 1000)) << "the others have their places";
    }
    third.RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {_other.LocalActor()}, ""});
    RunFrames(50 * 20);
    EXPECT_TRUE(host->IsConnected());
    for (int word = 1; word <= 3; ++word)
        OtherSays(From(host, RelayMessages::PeerMessage::Create(
                                 From(host, NewProbe(0), NetworkMessageCache::MaxLead + word))));
    RunFrames(50 * 8);
    EXPECT_TRUE(host->IsDisconnected());
}

// A word after one that never comes can't have its place, and so has to be kept.
TEST_F(MatchmakingTest, NobodyFillsTheMemoryOfOthersWithWordsThatHaveNoPlace) {
    SpokenMessages& spoken = _own.SceneObject().Component<MessagingRelay>()->RelayPeer().Spoken();
    const auto sayAfterGap = [&](int words) {
        const NetworkPlayerPtr foe = _own.Peers().at(0);
        for (int word = 0; word < words && foe->IsConnected(); ++word) {
            const auto large = QuorvelEngine::NetworkMessages::GameEvent::Create({std::string(60'000, 'x')});
            OtherRelays(From(foe, large, 2 + word));
            RunFrames(50);
        }
        return foe;
    };
    MeetInOwnRoom();
    NetworkPlayerPtr foe = sayAfterGap(30);
    EXPECT_TRUE(foe->IsConnected());
    _other.Leave();
    RoomClient third;
    Join(third);
    EXPECT_FALSE(spoken.Unsorted(foe->Id())) << "is forgotten with him";
    third.Disconnect();
    RunFrames();

    _other.Enter({RoomEntry::Join, "room"});
    RunFrames();
    foe = sayAfterGap(60);
    EXPECT_TRUE(foe->IsDisconnected());
}

// A match that stands still, as until everybody has the board, keeps them all.
TEST_F(MatchmakingTest, NobodyFillsTheMemoryOfOthersWithEventsThatHaveToWait) {
    using namespace QuorvelEngine;
    MeetInOwnRoom();
    const NetworkPlayerPtr foe = _own.Peers().at(0);
    const GameConfig config;
    Game* game = Game::Create(GameMode::PrivateMultiplayer, GameLobbyType::None, &config, nullptr, "");
    game->PlayerManager()->InitRemotePlayer({"Foe", PlayerId::Player2, foe->Id()});
    RoomMatchNetwork network(_own);
    NetworkGameEvent large(NetworkGameEvents::SetupPlayerDeck::Class(),
                           {EventParameter::Of(PlayerId::Player2),
                            EventParameter::Of(std::vector<GameDatabaseAssetId>(15'000))});
    large.FromPlayer = PlayerId::Player2;
    const std::string bytes = EncodeEvent(large, _own.Serializer().Types());
    int words = 0;
    const auto say = [&](int count) {
        for (; count > 0 && foe->IsConnected(); --count) {
            OtherRelays(From(foe, QuorvelEngine::NetworkMessages::GameEvent::Create({bytes}), ++words));
            RunFrames(50);
        }
        return foe->IsConnected();
    };
    EXPECT_TRUE(say(15));
    EXPECT_TRUE(game->NetworkGameEventManager()->HasWaitingEvents());
    EXPECT_FALSE(say(15));
    game->ClearAndReset();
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
    _other.RaiseEvent({EventNotice::SilenceCode, ReceiverGroup::Others, {}, "1"});
    tellSilence("Nobody");
    EXPECT_FALSE(other->IsConnectionTimedOut()) << "only the service can say so";
    tellSilence("\u200B\u202E");
    EXPECT_TRUE(other->IsConnectionTimedOut());
    EXPECT_NEAR(other->SecondsOfSilenceLeft(), 24, 1) << "the others read how long they still wait";
    tellSilence("Nobody");
    EXPECT_FALSE(other->IsConnectionTimedOut());
    EXPECT_EQ(other->SecondsOfSilenceLeft(), 0);
    tellSilence("\u200B\u202E");
    EXPECT_TRUE(_own.GetPeersNotLost().empty() && _own.GetPeersRecentlyLost(0.5f).empty());
    EXPECT_EQ(_own.GetPeersRecentlyLost(2), NetworkPlayerList{other});
    OtherSays(From(other, NewProbe(1)));
    EXPECT_EQ(_own.GetPeersNotLost(), NetworkPlayerList{other});
    _own.OnPeerConnectionFailSoft(other->Id(), NetworkErrorCode::Failure);
    EXPECT_FALSE(_own.IsInRoom());
}

TEST_F(MatchmakingTest, WhoeverLeavesIsToldFromWhoeverHasLostHisLineHoweverSilentBefore) {
    struct Listener : Vantle::Trackable {
        void OnLeft(NetworkPlayerPtr, NetworkErrorCode error) { Reason = error; }
        NetworkErrorCode Reason{};
    } listener;
    _own.PlayerLeft.Add(&listener, &Listener::OnLeft);
    MeetInOwnRoom();
    RoomTable& table = _own.LocalService().Table();
    const auto fallSilent = [&] {
        table.TellSilence([&](auto client) {
            return client == table.FindClient("\u200B\u202E") ? std::optional(25) : std::nullopt;
        });
        RunFrames();
    };
    fallSilent();
    _other.Leave();
    RunFrames();
    EXPECT_EQ(listener.Reason, NetworkErrorCode::PeerLeftRoom);

    _other.Enter({RoomEntry::Join, _own.Room()->Name()});
    RunFrames();
    fallSilent();
    OtherSays(From(_own.Peers().at(0), NewProbe(1)));
    table.TellWhyGone(table.FindClient("\u200B\u202E").value(), true);
    table.Drop(table.FindClient("\u200B\u202E").value());
    RunFrames();
    EXPECT_EQ(listener.Reason, NetworkErrorCode::Timeout) << "though he was heard again at the last moment";
}

TEST_F(MatchmakingTest, OnlyTheSameServerKnowsAPlayerAgain) {
    RoomLink::Interpose([this] { return _own.LocalService().NewLink(); });
    const auto secretAt = [this](const char* server) {
        _own.Disconnect();
        _own.FriendsAddress = server;
        _own.Connect("1", "Own");
        RunFrames();
        return _own.Secret;
    };
    const std::string secret = secretAt("192.0.2.1");
    EXPECT_EQ(secretAt("192.0.2.1"), secret);
    secretAt("192.0.2.2");
    _other.ShowSecret(secret);
    RunFrames();
    EXPECT_TRUE(_own.IsConnected()) << "the host of the first server can't end the line to the second";
    _other.ShowSecret(_own.Secret);
    RunFrames();
    EXPECT_FALSE(_own.IsConnected());
    RoomLink::Interpose(nullptr);
}

TEST_F(MatchmakingTest, ALostServiceIsToldAndTheNextRoomWorks) {
    struct Listener : Vantle::Trackable {
        void OnError(NetworkErrorCode error, const std::string&) { Errors.push_back(error); }
        std::vector<NetworkErrorCode> Errors;
    } listener;
    _own.DisconnectingWithError.Add(&listener, &Listener::OnError);
    MeetInOwnRoom();
    RoomTable& table = _own.LocalService().Table();
    table.Drop(table.FindClient("Own {0}[b]\n").value());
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
    Join(third);
    ASSERT_EQ(_own.Peers().size(), 1u);
    EXPECT_EQ(_own.Peers()[0]->Name(), "Third");
}

// Or he would put out whoever is about to win the match.
TEST_F(MatchmakingTest, AMasterTurnsNobodyOutAsAMatchBegins) {
    _other.Enter({RoomEntry::Create, "room"});
    RunFrames();
    _own.JoinRoom("room");
    RunFrames();
    RoomClient third;
    Join(third);
    for (const bool isOpen : {false, true}) _other.ChangeRoom({.IsOpen = isOpen});
    const auto turnOutAll = [&] {
        for (const NetworkPlayerPtr& player : {_own.Player(), _own.Peers().at(1)}) {
            OtherSays(From(_own.Peers().at(0), MatchmakingCommon::NetworkMessages::KickPlayer::Create(
                                                   player, NetworkErrorCode::PeerKicked)));
            _other.RaiseEvent(
                {EventNotice::ExpelCode, ReceiverGroup::Actors, {ActorOf(player->Id())}, std::string()});
        }
    };
    turnOutAll();
    _own.KeepRoomClosed();
    turnOutAll();
    RunFrames(50 * 6);
    EXPECT_TRUE(_own.IsInRoom());
    EXPECT_EQ(_own.Peers().size(), 2u) << "nobody helps him";
}

TEST_F(MatchmakingTest, AMasterWhomHisOnlyGuestHasGivenUpCantFillTheLog) {
    _other.Enter({RoomEntry::Create, "room"});
    RunFrames();
    _own.JoinRoom("room");
    RunFrames();
    _own.IsAwayTooLong = [](const auto&) { return true; };
    _own.KickPlayer(_own.Peers().at(0), NetworkErrorCode::PeerKickedAFK);
    RunFrames(50 * 6);
    ASSERT_TRUE(_own.IsInRoom() && _own.Peers().empty());
    testing::internal::CaptureStderr();
    for (int number = 0; number < 2000; ++number)
        _other.RaiseEvent({NetworkTransportPhoton::EventCode, ReceiverGroup::Others, {}, "x"});
    RunFrames();
    const std::string lines = testing::internal::GetCapturedStderr();
    EXPECT_LT(std::ranges::count(lines, '\n'), 1000);
}

}  // namespace

}  // namespace Veskaran::VantleCommon

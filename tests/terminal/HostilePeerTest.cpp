// A modified game among honest ones: it plays along, and says whatever it can think of besides.

#include <gtest/gtest.h>

#include <cstdlib>
#include <deque>

#include "assets/GameDatabaseManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "net/matchmaking/MatchmakingCommon.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkTransport.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/peers/PeerMatch.h"
#include "terminal/peers/PeerSession.h"
#include "tests/net/Hostility.h"

namespace Veskaran::QuorvelEngine {
namespace {

using VantleCommon::NetworkMessagePtr;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::RelayMessages;
using Kick = VantleCommon::MatchmakingCommon::NetworkMessages::KickPlayer;

constexpr PlayerId Foe = PlayerId::Player2;

ENUM(FoeRole, int, Guest, Authority, Host)

class FoesGame : public Vantle::Trackable {
public:
    FoesGame(PeerSession& session, FoeRole role, int seed, int messages)
        : _backEnd(session.Matchmaking()),
          _hostility(_backEnd, unsigned(seed)),
          _role(role),
          _messagesPerFrame(messages / 50),
          _left(messages) {
        RelayMessages::PeerMessage::Event.Add(this, &FoesGame::OnPeerMessage);
    }

    static constexpr const char* LastWords = "the foe has said all";

    void Speak() {
        if (!HasRole()) return;
        for (int i = 0; i < _messagesPerFrame && _left > 0; ++i, --_left) Say();
        if (_left == 0 && std::exchange(_left, -1) == 0) std::printf("%s\n", LastWords);
    }

private:
    bool HasRole() {
        const NetworkPlayerPtr self = _backEnd.Player();
        if (!self || !_backEnd.IsInRoom()) return false;
        const bool isAuthority = Game::Instance()->IsAuthority();
        if (_role == FoeRole::Authority || isAuthority) return isAuthority == (_role == FoeRole::Authority);
        const bool isHost = _backEnd.MessagingRelay()->HostPlayer() == self;
        if (_role == FoeRole::Host && !isHost && !std::exchange(_hasAsked, true))
            _backEnd.MessagingRelay()->ChangeHost(self->Id());
        if (isHost) _hasAsked = false;
        return isHost == (_role == FoeRole::Host);
    }

    void Say() {
        const NetworkPlayerPtr self = _backEnd.Player();
        const PlayerId seat = Game::Instance()->LocalPlayerId();
        if (_hostility.Chance(50)) {
            const auto& types = _backEnd.Serializer().Types();
            NetworkMessages::GameEvent::Create({EncodeEvent(*_hostility.NewEvent(seat), types)})
                ->SendToAll(_backEnd.MessagingRelay());
            return;
        }
        const bool isOutOfTurn = !_said.empty() && _hostility.Chance(20);
        const NetworkMessagePtr message =
            isOutOfTurn ? NewOrder(_hostility.OneOf(_said)) : _hostility.NewMessage(self);
        // The room's master may turn out whom he likes, which would end the test.
        if (&message->Class() == &Kick::StaticClass() && _backEnd.IsMasterClient()) return;
        // What all must hear it hears, too, or its own match would get out of step.
        if (message->Class().IsOpen && message->Receipt.From == self) {
            message->Receipt.Targets = VantleCommon::MessageTarget::All;
            _backEnd.MessagingDirect()->SendMessage(message);
            return;
        }
        std::string bytes = _backEnd.Serializer().Serialize(*message);
        if (_hostility.Chance(10)) bytes[bytes.size() / 2] ^= 0x55;
        const auto targets = VantleCommon::MessageTarget(1 + _hostility.Chance(50));
        if (_hostility.Chance(30))
            _backEnd.Transport().SendOpenly(bytes);
        else if (_hostility.Chance(50))
            _backEnd.Transport().Send(self->Id(), targets, nullptr, bytes);
        else
            _backEnd.Transport().SendToPlayer(_hostility.SomePlayer(self, 0), bytes);
    }

    // As the host it gives what somebody has really said a place of its own choice.
    NetworkMessagePtr NewOrder(const std::string& said) const {
        std::string error;
        const NetworkMessagePtr copy = _backEnd.Serializer().Deserialize(said, _backEnd.Room(), error);
        copy->Receipt.HostId += 3;
        const NetworkMessagePtr order = RelayMessages::HostMessage::Create(copy);
        order->Receipt.From = _backEnd.Player();
        return order;
    }
    void OnPeerMessage(const NetworkMessagePtr& message) {
        if (!message) return;
        _said.push_back(_backEnd.Serializer().Serialize(*message));
        if (_said.size() > 5) _said.pop_front();
    }

    VantleCommon::Matchmaking& _backEnd;
    std::deque<std::string> _said;
    Hostility _hostility;
    FoeRole _role;
    int _messagesPerFrame;
    int _left;
    bool _hasAsked = false;
};

class HostilePeerTest : public testing::TestWithParam<FoeRole> {};

// QUORVEL_HOSTILE_MESSAGES makes it longer.
TEST_P(HostilePeerTest, TheOthersPlayOnAndAgree) {
    const char* wanted = std::getenv("QUORVEL_HOSTILE_MESSAGES");
    const int messages = wanted ? std::atoi(wanted) : 500;
    RegisterAssetServices();
    const MatchContent content;
    MatchSetup setup;
    setup.MaxEvents = 1500 + messages / 5;
    const auto play = [&](const MatchSetup& peerSetup) {
        MatchSetup own = peerSetup;
        std::optional<FoesGame> foe;
        if (own.Network->Seat() == Foe) {
            foe.emplace(*own.Network, GetParam(), setup.Seed, messages);
            own.BetweenFrames = [&] { foe->Speak(); };
        }
        return MatchRun(content.Database(), *content.Config(), own).Play().Events >= own.MaxEvents;
    };
    testing::internal::CaptureStdout();
    EXPECT_TRUE(PeerMatch(3, {}, {}, Foe).Run(setup, play));
    const std::string output = testing::internal::GetCapturedStdout();
    EXPECT_NE(output.find(FoesGame::LastWords), output.npos) << output;
}

INSTANTIATE_TEST_SUITE_P(InPlay, HostilePeerTest, testing::ValuesIn(GetValues<FoeRole>()),
                         [](const auto& info) { return NameOf(info.param); });

}  // namespace
}  // namespace Veskaran::QuorvelEngine

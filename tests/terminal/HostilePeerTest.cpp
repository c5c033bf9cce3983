// A modified game among honest ones: it plays along, and says whatever it can think of besides.

#include <gtest/gtest.h>
#include <sys/mman.h>

#include <climits>
#include <cstdlib>
#include <deque>
#include <set>

#include "assets/GameDatabaseManager.h"
#include "engine/core/Game.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/events/MatchNetwork.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "net/matchmaking/MatchmakingCommon.h"
#include "net/messages/MessagingDirect.h"
#include "net/messages/NetworkTransport.h"
#include "net/rooms/NetworkPlayer.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"
#include "terminal/peers/PeerMatch.h"
#include "terminal/peers/PeerSession.h"
#include "tests/net/Hostility.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelEngine {
namespace {

using VantleCommon::NetworkMessagePtr;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::RelayMessages;
using Kick = VantleCommon::MatchmakingCommon::NetworkMessages::KickPlayer;

// Differs from Player1, whose process holds the witness, so foe and witness never run in the same
// one.
constexpr PlayerId Foe = PlayerId::Player2;

// The impatient one leads its turn, too, but only raises that turn's own events: nothing for which the others
// would put it out.
ENUM(FoeRole, int, Guest, Authority, Host, Impatient)

class FoesGame : public Vantle::Trackable {
public:
    // Listens to what the peers say, to have something to repeat in NewOrder. The seed makes its
    // talk repeatable, and the count is shared with the process of the witness.
    FoesGame(PeerSession& session, FoeRole role, int seed, const int& left)
        : _backEnd(session.Matchmaking()), _hostility(_backEnd, unsigned(seed)), _role(role), _left(left) {
        RelayMessages::PeerMessage::Event.Add(this, &FoesGame::OnPeerMessage);
    }

    void Speak() {
        // The foe's relay sends no more than this between two frames of the engine.
        const int frame = Vantle::Clock::FrameCount();
        // The role is asked first: a call without it doesn't use up the frame. The second call
        // within one frame ends here.
        if (!HasRole() || std::exchange(_lastFrame, frame) == frame) return;
        // The count falls in another process, so it is read again before each message.
        for (int i = 0; i < 10 && _left > 0; ++i) Say();
    }

private:
    // Authority and relay can change hands during a match, so this is asked anew each time. A
    // guest has neither of them, the host has the relay, and the other two roles need the
    // authority.
    bool HasRole() {
        const NetworkPlayerPtr self = _backEnd.Player();
        if (!self || !_backEnd.IsInRoom()) return false;
        const bool isAuthority = Game::Instance()->IsAuthority();
        const bool isHost = _backEnd.MessagingRelay()->HostPlayer() == self;
        if (_role == FoeRole::Guest) return !isAuthority && !isHost;
        return _role == FoeRole::Host ? isHost : isAuthority;
    }

    // Says one thing, or nothing if it would be a kick by the room's master. Events take the
    // regular way through Raise. Other messages are mostly turned into bytes and given straight to
    // the transport, where they can be damaged and sent by a way that doesn't suit them.
    void Say() {
        const NetworkPlayerPtr self = _backEnd.Player();
        const PlayerId seat = Game::Instance()->LocalPlayerId();
        if (_role == FoeRole::Impatient) return Raise(*_hostility.NewTurnStep(seat));
        if (_hostility.Chance(50)) return Raise(*NewEvent(seat));
        // Without anything heard so far there is nothing to put in a new order.
        const bool isOutOfTurn = !_said.empty() && _hostility.Chance(20);
        const NetworkMessagePtr message =
            isOutOfTurn ? NewOrder(_hostility.OneOf(_said)) : _hostility.NewMessage(self);
        // The room's master may turn out whom he likes, which would end the test.
        if (&message->Class() == &Kick::StaticClass() && _backEnd.IsMasterClient()) return;
        // The foe also hears its open messages itself, or its own match would get out of step.
        if (message->Class().IsOpen && message->Receipt.From == self) {
            message->Receipt.Targets = VantleCommon::MessageTarget::All;
            _backEnd.MessagingDirect()->SendMessage(message);
            return;
        }
        std::string bytes = _backEnd.Serializer().Serialize(*message);
        // Flips four bits of the byte in the middle, so a damaged message always differs from the
        // real one.
        if (_hostility.Chance(10)) bytes[bytes.size() / 2] ^= 0x55;
        const auto targets = VantleCommon::MessageTarget(1 + _hostility.Chance(50));
        if (_hostility.Chance(30))
            _backEnd.Transport().SendOpenly(bytes);
        else if (_hostility.Chance(50))
            _backEnd.Transport().Send(self->Id(), targets, nullptr, bytes);
        else
            _backEnd.Transport().SendToPlayer(_hostility.SomePlayer(self, 0), bytes);
    }

    // A leader who makes up a synchronised event misleads the others, and they put him out. So the foe seldom
    // does it while it leads.
    NetworkGameEventPtr NewEvent(PlayerId seat) {
        const NetworkGameEventPtr event = _hostility.NewEvent(seat);
        if (event->Class().IsSync() && Game::Instance()->IsAuthority() && !_hostility.Chance(2))
            event->SyncId = 0;
        return event;
    }
    // Wraps the event in a message and sends it to everybody through the relay, like an ordinary
    // one.
    void Raise(const NetworkGameEvent& event) {
        NetworkMessages::GameEvent::Create({EncodeEvent(event, _backEnd.Serializer().Types())})
            ->SendToAll(_backEnd.MessagingRelay());
    }

    // As the host it gives what somebody has really said a place of its own choice.
    NetworkMessagePtr NewOrder(const std::string& said) const {
        std::string error;
        // Reads the text back into an object of its own, so the remembered one stays as it was.
        // The result is used at once, since the text was written by this same serializer.
        const NetworkMessagePtr copy = _backEnd.Serializer().Deserialize(said, _backEnd.Room(), error);
        // Three places later than it really came: 7 becomes 10. The sum is unsigned because it
        // then wraps at the upper end, where a signed one would be undefined.
        copy->Receipt.HostId = int(unsigned(copy->Receipt.HostId) + 3);
        const NetworkMessagePtr order = RelayMessages::HostMessage::Create(copy);
        // The order names the foe as its sender, while the message inside keeps the receipt of
        // whoever said it.
        order->Receipt = {.From = _backEnd.Player(), .DirectId = Hostility::Mark};
        return order;
    }
    // Keeps the last five messages as bytes, which later changes to the message object can't
    // touch.
    void OnPeerMessage(const NetworkMessagePtr& message) {
        if (!message) return;
        _said.push_back(_backEnd.Serializer().Serialize(*message));
        if (_said.size() > 5) _said.pop_front();
    }

    VantleCommon::Matchmaking& _backEnd;
    std::deque<std::string> _said;
    Hostility _hostility;
    FoeRole _role;
    // Lives in memory shared by the processes. The foe only reads it.
    const int& _left;
    int _lastFrame = 0;
};

// In the game of somebody else: counts what of all that has come so far as to be judged.
class Witness : public Vantle::Trackable {
public:
    Witness(PeerSession& session, int& left) : _backEnd(session.Matchmaking()), _left(left) {
        // Puts itself before the transport's own handler and keeps that one, to hand everything on
        // to it.
        _receive = std::exchange(_backEnd.Transport().ReceiveHandler, {this, &Witness::OnReceive});
        // Accepted or refused, an event has been judged either way, so both lead to the same
        // count.
        _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Witness::OnEvent);
        _messages.Add<NetworkGameEventManager::Message::RefusedEvent>(this, &Witness::OnEvent);
    }
    // The handler points to this object and must not outlive it.
    ~Witness() { _backEnd.Transport().ReceiveHandler = _receive; }

private:
    void OnReceive(const NetworkPlayerPtr& sender, std::string_view bytes, bool isOpen) {
        // Counts one message if it is judged as soon as it arrives. Events that go further are
        // counted in OnEvent.
        _left -= Hostility::IsJudgedOnArrival(bytes, _backEnd);
        _receive(sender, bytes, isOpen);
    }
    // The mark tells the foe's events from those of the match. The count may fall below 0, which
    // is why the loops ask for more than 0.
    void OnEvent(const NetworkGameEvent* event) { _left -= event->Id == Hostility::Mark; }

    VantleCommon::Matchmaking& _backEnd;
    int& _left;
    decltype(VantleCommon::NetworkTransport::ReceiveHandler) _receive;
    Common::MessageRegister _messages;
};

class HostilePeerTest : public testing::TestWithParam<FoeRole> {};

// What the processes of all matches share.
class SharedCount {
public:
    // Has to be made before the processes start. They then see the same number, whereas each would
    // get its own copy of an ordinary variable and its counting would be lost.
    explicit SharedCount(int count)
        : _memory(static_cast<int*>(
              mmap(nullptr, sizeof count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))) {
        *_memory = count;
    }
    ~SharedCount() { munmap(_memory, sizeof *_memory); }
    // Two owners would unmap the same memory twice.
    SharedCount(const SharedCount&) = delete;
    SharedCount& operator=(const SharedCount&) = delete;
    // A plain int is enough as long as one process alone writes: the witness's in one test, the
    // foe's in the others.
    int& operator*() const { return *_memory; }

private:
    int* _memory;
};

// Match after match, until so many of the foe's messages have been judged. QUORVEL_HOSTILE_MESSAGES makes it
// longer.
TEST_P(HostilePeerTest, TheOthersPlayOnAndAgree) {
    const char* wanted = std::getenv("QUORVEL_HOSTILE_MESSAGES");
    // A text that isn't a number gives 0, and then no match is played at all.
    const SharedCount left(wanted ? std::atoi(wanted) : 200);
    // Comes before the content, which needs these services.
    RegisterAssetServices();
    const MatchContent content;
    MatchSetup setup;
    setup.MaxEvents = 500;
    // Runs in the process of each peer, with the network of its seat in the setup. The copy is
    // there to be given the foe's hook.
    const auto play = [&](const MatchSetup& peerSetup) {
        MatchSetup own = peerSetup;
        std::optional<FoesGame> foe;
        // Foe and witness are declared outside the run and so stay alive until it has ended.
        std::optional<Witness> witness;
        if (own.Network->Seat() == PlayerId::Player1) witness.emplace(*own.Network, *left);
        if (own.Network->Seat() == Foe) {
            foe.emplace(*own.Network, GetParam(), setup.Seed, *left);
            // The foe speaks from within its own match, between two frames.
            own.BetweenFrames = [&] { foe->Speak(); };
        }
        // A match that stops before its 500 events counts as failed for this peer.
        return MatchRun(content.Database(), *content.Config(), own).Play().Events >= own.MaxEvents;
    };
    // Each match has a new seed, which also changes what the foe says. The first failure ends the
    // loop, and its message names the seed to repeat.
    for (; *left > 0 && !HasFailure(); ++setup.Seed)
        EXPECT_TRUE(PeerMatch(3, {}, {}, {Foe}).Run(setup, play)) << setup.Seed << ", left: " << *left;
}

// A changed game's way to the others.
class FoesNetwork : public MatchNetwork {
public:
    // Hands every call on unchanged, so that a deceit overrides only what it falsifies. The real
    // network belongs to somebody else and must live longer.
    explicit FoesNetwork(MatchNetwork& network) : _network(network) {}

    void SendToAll(const NetworkGameEventPtr& event, Road road) override { _network.SendToAll(event, road); }
    void SendToMaster(const NetworkGameEventPtr& event) override { _network.SendToMaster(event); }
    void ChangeRelayHost(PlayerId seat) override { _network.ChangeRelayHost(seat); }
    std::optional<float> SecondsSinceRelayPing(PlayerId seat) const override {
        return _network.SecondsSinceRelayPing(seat);
    }
    std::optional<float> SecondsSincePing(PlayerId seat) const override {
        return _network.SecondsSincePing(seat);
    }
    std::vector<PlayerId> ConnectedSeats() const override { return _network.ConnectedSeats(); }
    bool IsHeard(PlayerId seat) const override { return _network.IsHeard(seat); }

private:
    MatchNetwork& _network;
};

// Leaves out who dies and who is ahead of whom, and says something harmless in its place.
class Withholding : public FoesNetwork {
public:
    Withholding(MatchNetwork& network, int& withheld) : FoesNetwork(network), _withheld(withheld) {}

    void SendToAll(const NetworkGameEventPtr& event, Road road) override {
        using namespace NetworkGameEvents;
        const EventClass* eventClass = &event->Class();
        // There is one object for each class of events, so comparing addresses is enough.
        if (eventClass != &CreatureKill::Class() && eventClass != &RecalculatePlayerPrestigePosition::Class())
            return FoesNetwork::SendToAll(event, road);
        // Tells the test whether there was anything to withhold at all.
        ++_withheld;
        // Sender and road stay the same, so a message still arrives where a death was due, but it
        // doesn't say what happened.
        const auto other =
            std::make_shared<NetworkGameEvent>(PauseTurnTimer::Class(), std::vector<EventParameter>());
        other->FromPlayer = event->FromPlayer;
        FoesNetwork::SendToAll(other, road);
    }

private:
    int& _withheld;
};

// Begins the next turn, too, before whoever takes it can.
class Forestalling : public FoesNetwork {
public:
    Forestalling(MatchNetwork& network, int& forestalled) : FoesNetwork(network), _forestalled(forestalled) {
        // Follows the finished events to know the number of the latest turn.
        _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Forestalling::OnEvent);
    }

    void SendToAll(const NetworkGameEventPtr& event, Road road) override {
        using namespace NetworkGameEvents;
        // The true event goes first, so the others already know whose turn it is when the
        // premature start arrives.
        FoesNetwork::SendToAll(event, road);
        if (&event->Class() != &ActivateNewTurnTaker::Class()) return;
        // The values of an event are stored without their type. The casts rely on the order of its
        // parameters: first the taker, then the flag.
        const ITurnTaker* taker = Game::Instance()->TurnManager()->GetTurnTaker(
            *static_cast<const TurnTakerId*>(event->Params[0].Value.get()));
        const bool isPhaseFirst = *static_cast<const bool*>(event->Params[1].Value.get());
        // A turn of its own the foe may begin anyway. Only that of a player at another machine can
        // be forestalled.
        if (!taker->IsRemoteNetworkPlayer() || isPhaseFirst) return;
        ++_forestalled;
        const auto next =
            std::make_shared<NetworkGameEvent>(StartTurn::Class(), std::vector<EventParameter>());
        next->FromPlayer = event->FromPlayer;
        // The number that the rightful start will carry, too: after turn 7 it is 8. The others
        // thus get the same turn twice, first from the wrong one.
        next->SyncId = _turns + 1;
        FoesNetwork::SendToAll(next, road);
    }

private:
    void OnEvent(const NetworkGameEvent* event) {
        // Counts turns that are finished here, whoever has started them.
        if (&event->Class() == &NetworkGameEvents::StartTurn::Class()) _turns = event->SyncId;
    }

    int& _forestalled;
    int _turns = 0;
    Common::MessageRegister _messages;
};

// Takes the relay whenever somebody else is to have it.
class Seizing : public FoesNetwork {
public:
    Seizing(MatchNetwork& network, int& seized) : FoesNetwork(network), _seized(seized) {}

    void ChangeRelayHost(PlayerId seat) override {
        // Counts only the cases in which the relay was meant for another seat; asking for itself
        // is no deceit.
        _seized += seat != Foe;
        FoesNetwork::ChangeRelayHost(Foe);
    }

private:
    int& _seized;
};

// On whom a peer has given up.
struct Verdicts {
    std::set<PlayerId> Seats;
    Common::MessageRegister Messages{};

    // Listens from the moment it is made, so it has to exist before the match is played.
    Verdicts() { Messages.Add<NetworkGameEventManager::Message::GaveUpOnPlayer>(this, &Verdicts::OnVerdict); }
    void OnVerdict(PlayerId seat) { Seats.insert(seat); }
};

// One of three plays with a changed game.
class DeceivedPeersTest : public testing::Test {
protected:
    // What one peer reports of its match: whether it reached the wanted number of events, and whom
    // it gave up on.
    struct Outcome {
        bool IsWhole;
        std::set<PlayerId> PutOut;
    };

    DeceivedPeersTest() { Setup.Seed = 2; }

    // In the process of one of them. The foe's words go through the deceit, for so many rounds.
    template <class Deceit>
    Outcome Play(MatchSetup own, int rounds) const {
        // The real network stays at hand, because the foe returns to it after its rounds.
        MatchNetwork* network = own.Network->Network();
        // Made for every peer, but put to use only by the foe. Declared before the run, it is
        // destroyed after it, so the game never holds a network that is gone.
        Deceit deceit(*network, *Deceptions);
        // Replaces any hook the caller has set for the foe's seat. The other seats keep theirs.
        if (own.Network->Seat() == Foe)
            own.BetweenFrames = [&] {
                const Game& game = *Game::Instance();
                // Decided anew between frames: with 2 the foe is honest again from round index 2
                // on, with 0 from index 0 on, and with INT_MAX it deceives throughout.
                game.NetworkGameEventManager()->SetNetwork(game.RoundIndex() < rounds ? &deceit : network);
            };
        MatchRun run(_content.Database(), *_content.Config(), own);
        const Verdicts verdicts;
        const bool isWhole = run.Play().Events >= own.MaxEvents;
        return {isWhole, verdicts.Seats};
    }

    // Made with the fixture and so before any process of a match. Only the foe's process adds to
    // it.
    const SharedCount Deceptions{0};
    MatchSetup Setup;

private:
    // The comma puts the registration before the content within a single initialiser.
    const MatchContent _content = (RegisterAssetServices(), MatchContent());
};

TEST_F(DeceivedPeersTest, WhoeverLeavesOutWhatFollowsFromTheRulesIsPutOut) {
    constexpr int Rounds = 2;  // the rest of the match is long enough for the others to lose their patience
    Setup.MaxEvents = 4000;
    const auto play = [this](const MatchSetup& own) {
        const Outcome outcome = Play<Withholding>(own, Rounds);
        // The foe's own result doesn't matter. The others must finish, and if anything was
        // withheld, they must have given up on the foe and on nobody else.
        return own.Network->Seat() == Foe ||
               (outcome.IsWhole && (*Deceptions == 0 || outcome.PutOut == std::set{Foe}));
    };
    // In some matches nobody dies and no rank changes that early. Then nothing was withheld, and
    // the next seed is tried.
    for (; *Deceptions == 0 && !HasFailure(); ++Setup.Seed)
        EXPECT_TRUE(PeerMatch(3, {}, {}, {Foe}).Run(Setup, play)) << Setup.Seed;
}

TEST_F(DeceivedPeersTest, WhoeverTakesTheRelayInTheTurnOfAnotherIsPutOut) {
    Setup.MaxEvents = 500;
    const auto play = [this](const MatchSetup& own) {
        const Outcome outcome = Play<Seizing>(own, INT_MAX);
        return own.Network->Seat() == Foe || (outcome.IsWhole && outcome.PutOut == std::set{Foe});
    };
    EXPECT_TRUE(PeerMatch(3, {}, {}, {Foe}).Run(Setup, play));
    // Makes sure that the relay was really seized and nobody was put out for another reason.
    EXPECT_GT(*Deceptions, 0);
}

// Each step of the set-up waits for the one before.
TEST_F(DeceivedPeersTest, WhoeverHasTakenTheRelayBeforeTheSetUpLosesItThen) {
    Setup.MaxEvents = 500;
    const auto play = [this](MatchSetup own) {
        VantleCommon::NetworkMessaging& relay = *own.Network->Matchmaking().MessagingRelay();
        // Asks for the relay before the match is even built.
        if (own.Network->Seat() == Foe) relay.ChangeHost(own.Network->NetworkIdOf(Foe));
        std::string host;
        own.BetweenFrames = [&] {
            // Notes the host of the first frame only; later changes during the match don't count.
            if (host.empty()) host = relay.HostPlayer()->Name();
        };
        // With 0 rounds the foe behaves from the first round on, so nothing but its early grab is
        // tested.
        const bool isWhole = Play<Seizing>(own, 0).IsWhole;
        // The foe's hook was replaced in Play and has noted no host, so only the others are asked
        // for it.
        return isWhole && (own.Network->Seat() == Foe || host == NameOf(PlayerId::Player1));
    };
    EXPECT_TRUE(PeerMatch(3).Run(Setup, play));
}

TEST_F(DeceivedPeersTest, NobodyIsPutOutForWhatAnotherHasSaidFirst) {
    Setup.MaxEvents = 500;
    const auto play = [this](const MatchSetup& own) {
        const Outcome outcome = Play<Forestalling>(own, INT_MAX);
        // Holds for all three, the foe included: the match goes on, and nobody is given up on
        // because of the doubled start.
        return outcome.IsWhole && outcome.PutOut.empty();
    };
    EXPECT_TRUE(PeerMatch(3).Run(Setup, play));
    // Without a single premature start an ordinary match would pass as well.
    EXPECT_GT(*Deceptions, 0);
}

// One test for each role, named after it. A role added to the enum is tested without a change
// here.
INSTANTIATE_TEST_SUITE_P(InPlay, HostilePeerTest, testing::ValuesIn(GetValues<FoeRole>()),
                         [](const auto& info) { return NameOf(info.param); });

}  // namespace
}  // namespace Veskaran::QuorvelEngine

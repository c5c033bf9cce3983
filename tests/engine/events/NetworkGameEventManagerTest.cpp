/*
 * Plays Player2's peer against a NetworkGameEventManager and checks which events reach their
 * handlers, in what order, and what goes out. Receive sends an event through the wire format into
 * OnRemoteEvent, and the Sync calls of the event classes raise this peer's own copies. In a match
 * between peers a numbered event runs once it has met its local copy, whereas one with sync id 0
 * needs none. Handlers write to Log, which TakeLog empties after one game step. The later tests
 * use a WholeMatch to try senders, card ids and the watch over a stalled match, moving timestamps
 * or the clock by hand.
 */
#include "engine/cards/CardType.h"
#include "engine/events/NetworkGameEventManager.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardInstanceData.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/core/players/RemotePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/events/EventWire.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/core/WholeMatch.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelEngine {
namespace {

using namespace NetworkGameEvents;
using Lines = std::vector<std::string>;
using enum PlayerId;

// A network on which this peer's messages go nowhere. The test says what comes back and from whom.
class SilentNetwork : public MatchNetwork {
public:
    void SendToAll(const NetworkGameEventPtr& networkGameEvent, Road road) override {
        // One line for each message in the order of the calls, such as "ChangePhaseBegin relay",
        // so that a single comparison covers the class, the road and the order.
        Sent.push_back(networkGameEvent->Class().Name() + (road == Road::Relay ? " relay" : " direct"));
    }
    void SendToMaster(const NetworkGameEventPtr& networkGameEvent) override {
        Sent.push_back(networkGameEvent->Class().Name() + " master");
    }
    void ChangeRelayHost(PlayerId seat) override { Sent.push_back("host " + NameOf(seat)); }
    std::optional<float> SecondsSinceRelayPing(PlayerId) const override { return RelayPing; }
    std::optional<float> SecondsSincePing(PlayerId) const override { return Ping; }
    std::vector<PlayerId> ConnectedSeats() const override { return {Player1, Player2}; }
    bool IsHeard(PlayerId) const override { return IsAnyHeard; }

    bool IsAnyHeard = true;
    Lines Sent;
    // Ages in seconds, the same for each seat asked about. Zero means that a ping has just come,
    // so by default no peer looks silent. A test sets a greater age, or nullopt where there is no
    // age to give.
    std::optional<float> RelayPing = 0, Ping = 0;
};

// Player2's peer in a match whose authority is Player1. Handlers write down what they process.
class NetworkGameEventManagerTest : public testing::Test {
protected:
    NetworkGameEventManagerTest() {
        // The game comes first because Manager() is reached through Game::Instance(). The local
        // seat is set before the players are added, and the network is in place before the
        // authority is named, so that ChangeRelayHost has somewhere to go.
        Game* game = Game::Create(GameMode::PrivateMultiplayer, GameLobbyType::None, &_config, nullptr, "");
        game->SetLocalPlayerId(Player2);
        game->PlayerManager()->InitRemotePlayer({"First", Player1, {}, Player1});
        game->PlayerManager()->InitLocalPlayer({"Second", Player2, {}, Player2});
        Manager().SetNetwork(&Network);
        Manager().SetAuthority(Player1);
        StartTurn::RegisterCallback(this, &NetworkGameEventManagerTest::OnStartTurn);
        ConfirmPlayerPrestigePosition::RegisterCallback(
            this, &NetworkGameEventManagerTest::OnConfirmPlayerPrestigePosition);
        TickTurnTimer::RegisterCallback(this, &NetworkGameEventManagerTest::OnTickTurnTimer);
        // Play has started.
        BeginSetupGame::DeregisterCallback();
        StartGame::DeregisterCallback();
        // StartGame is numbered, so it needs the local copy that StartGame::Sync() raises below.
        // With their callbacks removed, both events bring the manager to the stage of play without
        // running the game's own handlers for them.
        Receive<BeginSetupGame>(0, Player1, 1);
        Receive<StartGame>(1, Player1);
        StartGame::Sync();
        // What the setup sent is dropped, so that a test finds only the messages that came after
        // it.
        Network.Sent.clear();
    }
    // This body runs before the members are destroyed, so _config and Network, whose addresses the
    // game and its manager were given, still exist while the game is cleared.
    ~NetworkGameEventManagerTest() override { Game::Instance()->ClearAndReset(); }

public:
    static NetworkGameEventManager& Manager() { return *Game::Instance()->NetworkGameEventManager(); }

    // An event that arrives from another peer; "syncId" is 0 for a peer event.
    template <class Event, class... P>
    NetworkGameEventPtr Receive(int syncId, PlayerId from, const P&... parameters) {
        const NetworkGameEvent sent = Make<Event>(syncId, from, parameters...);
        std::string error;
        const NetworkGameEventPtr received = DecodeEvent(EncodeEvent(sent, Types), Types, error);
        EXPECT_EQ(error, "");
        Manager().OnRemoteEvent(received, from);
        return received;
    }
    template <class Event, class... P>
    static NetworkGameEvent Make(int syncId, PlayerId from, const P&... parameters) {
        NetworkGameEvent event(Event::Class(), {EventParameter::Of(parameters)...});
        event.SyncId = syncId;
        event.FromPlayer = from;
        // A numbered event carries the authority's seed and a peer event carries 0.
        // Make<TickTurnTimer>(0, Player1, 1), for example, has SyncRandom 0; with another value
        // there the manager would refuse it.
        event.SyncRandom = syncId == 0 ? 0 : SeedOfAuthority;
        return event;
    }

    void OnAway(PlayerId, TransactionPtr transaction) { Note("Away", transaction); }
    // After the next frame.
    Lines TakeLog() {
        // Events that became ready since the last frame are processed in this step. The log is
        // emptied as it is returned, so each call shows only the lines added since the one before.
        Game::Instance()->Step();
        return std::exchange(Log, {});
    }

    static constexpr int SeedOfAuthority = 4711;
    const Common::WireTypes Types{EventWireTypes()};
    SilentNetwork Network;
    Lines Log;
    bool IsHolding = false;
    TransactionPtr Held;

private:
    // With IsHolding set, the transaction is accepted but stays open in Held, and the next event
    // waits until the test completes it. Held has room for one transaction, so a test clears
    // IsHolding before it lets the queue go on.
    void Note(std::string line, const TransactionPtr& transaction) {
        Log.push_back(std::move(line));
        transaction->Accept();
        if (IsHolding)
            Held = transaction;
        else
            transaction->Complete();
    }
    void OnStartTurn(TransactionPtr transaction) { Note("StartTurn", transaction); }
    void OnConfirmPlayerPrestigePosition(PlayerId, int turnPriority, TransactionPtr transaction) {
        Note("Priority " + std::to_string(turnPriority), transaction);
    }
    void OnTickTurnTimer(int secondsLeft, TransactionPtr transaction) {
        // Thrown before Note is called, so the transaction is neither accepted nor completed by
        // the handler, and no line is written.
        if (secondsLeft < 0) throw std::runtime_error("planted");
        Note("Tick " + std::to_string(secondsLeft), transaction);
    }

    GameConfig _config;
};

TEST_F(NetworkGameEventManagerTest, NobodyFillsTheLogByWhatHeMayNotSay) {
    testing::internal::CaptureStderr();
    const auto event = std::make_shared<NetworkGameEvent>(Make<TickTurnTimer>(0, Player1, 1));
    // The event names Player1 but comes from Player3, so it is refused each time. Of 2000 refusals
    // some must be reported, but the output has to stay under 1000 lines.
    for (int time = 0; time < 2000; ++time) Manager().OnRemoteEvent(event, Player3);
    const std::string lines = testing::internal::GetCapturedStderr();
    EXPECT_GT(std::ranges::count(lines, '\n'), 0);
    EXPECT_LT(std::ranges::count(lines, '\n'), 1000);
}

TEST_F(NetworkGameEventManagerTest, EventsAreProcessedInTheOrderInWhichTheyArriveOnceThisPeerHasCome) {
    Receive<TickTurnTimer>(0, Player1, 1);
    EXPECT_EQ(TakeLog(), Lines{});  // processing hasn't begun
    Manager().BeginProcessing();
    EXPECT_EQ(TakeLog(), Lines{"Tick 1"});

    // The missing copy holds back all that comes after it, whatever else this peer has raised.
    ConfirmPlayerPrestigePosition::Sync(Player1, 5);
    // Numbers run separately for each class of event: StartTurn and ConfirmPlayerPrestigePosition
    // both arrive as number 1 here. This one has no local copy yet, so it stops the queue,
    // although the priority event behind it already has its own.
    Receive<StartTurn>(1, Player1);
    Receive<TickTurnTimer>(0, Player1, 2);
    Receive<ConfirmPlayerPrestigePosition>(1, Player1, Player1, 5);
    EXPECT_EQ(TakeLog(), Lines{});
    EXPECT_TRUE(Manager().HasWaitingEvents());
    // This is the copy that number 1 was waiting for. One step then processes the three events in
    // the order of their arrival, not in the order in which this peer raised its copies.
    const NetworkGameEventPtr local = StartTurn::Sync();
    EXPECT_EQ(TakeLog(), (Lines{"StartTurn", "Tick 2", "Priority 5"}));
    EXPECT_TRUE(local->IsComplete());
    EXPECT_EQ(Network.Sent, Lines{"host Player1"});  // only the authority's copies travel
}

TEST_F(NetworkGameEventManagerTest, OneEventIsProcessedAtATime) {
    Manager().BeginProcessing();
    IsHolding = true;
    Receive<TickTurnTimer>(0, Player1, 1);
    Receive<TickTurnTimer>(0, Player1, 2);
    EXPECT_EQ(TakeLog(), Lines{"Tick 1"});
    // Cleared before the completion, or Tick 2 would be held as well and the queue would stand
    // still again.
    IsHolding = false;
    Held->Complete();
    EXPECT_EQ(TakeLog(), Lines{"Tick 2"});

    // Pauses are counted. After two of them the first ResumeProcessing leaves Tick 3 waiting, and
    // only the second lets it through.
    Manager().PauseProcessing();
    Manager().PauseProcessing();
    Receive<TickTurnTimer>(0, Player1, 3);
    Manager().ResumeProcessing();
    EXPECT_EQ(TakeLog(), Lines{});
    Manager().ResumeProcessing();
    EXPECT_EQ(TakeLog(), Lines{"Tick 3"});
}

// Or the result would depend on whether the next event has arrived yet.
TEST_F(NetworkGameEventManagerTest, WhatFollowsACompletionOrASendComesBeforeTheNextEvent) {
    Receive<TickTurnTimer>(0, Player1, 1);
    Receive<TickTurnTimer>(0, Player1, 2);
    Receive<StartTurn>(1, Player1);
    IsHolding = true;
    // Tick 1 is processed within this call and not in the next frame, so Held is set when it
    // returns. IsHolding therefore has to be true beforehand.
    Manager().BeginProcessing();
    IsHolding = false;
    Held->AppendCompleteAction([this] { Log.emplace_back("appended"); });
    // The appended action runs inside Complete(), but Tick 2 waits for the step in TakeLog. That
    // is why "completed" stands before "Tick 2".
    Held->Complete();
    Log.emplace_back("completed");
    EXPECT_EQ(TakeLog(), (Lines{"Tick 1", "appended", "completed", "Tick 2"}));
    // The received StartTurn has waited for this copy, yet its handler doesn't run inside Sync
    // either: "sent" is logged first.
    StartTurn::Sync();
    Log.emplace_back("sent");
    EXPECT_EQ(TakeLog(), (Lines{"sent", "StartTurn"}));
}

TEST_F(NetworkGameEventManagerTest, TheAuthoritysCopyCountsExceptForWhatFollowsFromTheRules) {
    Manager().BeginProcessing();
    const NetworkGameEventPtr local = ConfirmPlayerPrestigePosition::Sync(Player1, 5);
    // This peer worked out 5 and the authority says 6. The handler runs once, with 6, and that
    // completes both copies.
    const NetworkGameEventPtr remote = Receive<ConfirmPlayerPrestigePosition>(1, Player1, Player1, 6);
    EXPECT_EQ(TakeLog(), Lines{"Priority 6"});
    EXPECT_TRUE(local->IsComplete() && remote->IsComplete());
    // The numbered event brought SeedOfAuthority with it, but the game must not take over that
    // very number as its seed.
    EXPECT_NE(Game::Instance()->SyncRandom().Seed(), SeedOfAuthority);
    // With SyncExact the local value stands: the handler gets 7 although the authority's copy says
    // 8.
    ConfirmPlayerPrestigePosition::SyncExact(Player1, 7);
    Receive<ConfirmPlayerPrestigePosition>(2, Player1, Player1, 8);
    EXPECT_EQ(TakeLog(), Lines{"Priority 7"});
}

TEST_F(NetworkGameEventManagerTest, ACopyThatTheAuthorityNeverHadIsLeftOut) {
    Manager().BeginProcessing();
    const NetworkGameEventPtr superfluous = ConfirmPlayerPrestigePosition::Sync(Player1, 1);
    ConfirmPlayerPrestigePosition::Sync(Player1, 2);
    testing::internal::CaptureStderr();
    // The two local copies have the numbers 1 and 2, and the authority begins with 2. Copy 1 is
    // reported as out of sync and completed without its handler, so whoever waits for it can go
    // on, and copy 2 is processed as usual.
    Receive<ConfirmPlayerPrestigePosition>(2, Player1, Player1, 2);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("Out of sync"), std::string::npos);
    EXPECT_EQ(TakeLog(), Lines{"Priority 2"});
    EXPECT_TRUE(superfluous->IsComplete());
}

TEST_F(NetworkGameEventManagerTest, NobodySpeaksForAnotherSeat) {
    Manager().BeginProcessing();
    testing::internal::CaptureStderr();
    const auto forged = std::make_shared<NetworkGameEvent>(Make<TickTurnTimer>(0, Player1, 1));
    // The event names Player1 but is delivered by Player2, so it is refused although Player1 is
    // the authority.
    Manager().OnRemoteEvent(forged, Player2);
    Receive<TickTurnTimer>(0, Player3, 2);  // nobody sits there
    // The cast holds because the fixture added this player through InitRemotePlayer. From here on
    // what the seat says no longer counts, though it is still the authority.
    static_cast<RemotePlayer*>(Game::Instance()->GetPlayer(Player1))->IsDisconnected = true;
    Receive<TickTurnTimer>(0, Player1, 3);
    Manager().SetAuthority(Player2);
    Receive<TickTurnTimer>(0, Player2, 4);
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(TakeLog(), Lines{"Tick 4"});
}

TEST_F(NetworkGameEventManagerTest, NobodyChoosesWhatChanceDecidesByASeedInHisOwnEvents) {
    Manager().BeginProcessing();
    const auto loaded = std::make_shared<NetworkGameEvent>(Make<TickTurnTimer>(0, Player1, 1));
    loaded->SyncRandom = SeedOfAuthority;
    testing::internal::CaptureStderr();
    // Sender and form are right, and only the seed is out of place in an event with sync id 0.
    // That alone must keep the handler from running and the game's seed from changing.
    Manager().OnRemoteEvent(loaded, Player1);
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(TakeLog(), Lines{});
    EXPECT_NE(Game::Instance()->SyncRandom().Seed(), SeedOfAuthority);
}

// Or the service would put it out of the room, as it does with everybody who talks so much.
TEST_F(NetworkGameEventManagerTest, NobodyMakesTheAuthorityAnswerWithoutEnd) {
    Manager().BeginProcessing();
    Manager().SetAuthority(Player2);
    // Sends the given number of requests, each for another card id, and counts the answers that
    // went out by the relay. Sent is cleared first, so earlier bursts don't count.
    const auto answersTo = [&](int requests) {
        Network.Sent.clear();
        for (int card = 0; card < requests; ++card)
            Receive<PlayerPlayCardOnCreatureRequest>(0, Player1, Player1, InstanceId(card), InstanceId(1));
        TakeLog();
        return std::ranges::count(Network.Sent, "PlayerPlayCardOnCreatureComplete relay");
    };
    testing::internal::CaptureStderr();
    EXPECT_EQ(answersTo(50), 50) << "more than anybody has cards";
    // The allowance belongs to the turn and not to the burst: after the first 50 answers, a
    // thousand more requests in the same turn get at most 50.
    EXPECT_LE(answersTo(1000), 50);
    // The event is wanted only as the sign of a new turn, so the handler that would carry out the
    // change is removed. Afterwards 50 requests are answered again.
    ActivateNewTurnTaker::DeregisterCallback();
    ActivateNewTurnTaker::Sync(TurnTakerId(), false);
    Receive<ActivateNewTurnTaker>(1, Player2, TurnTakerId(), false);
    EXPECT_EQ(answersTo(50), 50) << "in the next turn";
    testing::internal::GetCapturedStderr();
}

TEST_F(NetworkGameEventManagerTest, WhoMisleadsTheOthersCostsThemNoCopyOfTheirOwn) {
    Manager().BeginProcessing();
    StartTurn::SyncRecover();
    // Number 20 has no counterpart among the local copies, so the handler doesn't run and the
    // manager finds a misleader. The local StartTurn must outlive this: once Player2 leads, number
    // 1 from him still finds it.
    Receive<StartTurn>(20, Player1);
    EXPECT_TRUE(Manager().GiveUpOnMisleader());
    EXPECT_EQ(TakeLog(), Lines{});
    Manager().SetAuthority(Player2);
    Manager().SyncRecover();
    Receive<StartTurn>(1, Player2);
    EXPECT_EQ(TakeLog(), Lines{"StartTurn"});
}

TEST_F(NetworkGameEventManagerTest, AnAuthorityGivesOnlyWhatTheRulesAskItFor) {
    const GameDatabaseAssetId earned("Earned"), wished("Wished");
    const auto give = [&](GameDatabaseAssetId card) {
        return Receive<PlayerDrawTemporaryCard>(0, Player1, Player1, card, InstanceId(7), CardSource::Card,
                                                CardDisplayState::Idle);
    };
    PlayerDrawTemporaryCard::DeregisterCallback();
    Manager().BeginProcessing();
    const NetworkGameEventPtr early = give(earned);
    EXPECT_FALSE(early->IsComplete());
    // The gift came before the rules asked for it and has waited since. Expect supplies what was
    // missing, the next step completes it, and so nobody is to blame.
    PlayerDrawTemporaryCard::Expect(Player1, earned);
    Game::Instance()->Step();
    EXPECT_TRUE(early->IsComplete());
    EXPECT_FALSE(Manager().GiveUpOnMisleader());
    // One call of Expect covers one gift. A second "Earned" is therefore left waiting just like
    // "Wished", which was never expected.
    for (const GameDatabaseAssetId card : {earned, wished}) {
        const NetworkGameEventPtr gift = give(card);
        Game::Instance()->Step();
        EXPECT_FALSE(gift->IsComplete());
    }
    EXPECT_TRUE(Manager().GiveUpOnMisleader());
}

TEST_F(NetworkGameEventManagerTest, WhatWasLostWithAnAuthorityIsntItsSuccessorsFault) {
    PlayerDrawTemporaryCard::DeregisterCallback();
    ActivateNewTurnTaker::DeregisterCallback();
    Manager().BeginProcessing();
    struct {
        Lines Seats;
        void OnVerdict(PlayerId seat) { Seats.push_back(NameOf(seat)); }
    } verdicts;
    Common::MessageRegister messages;
    messages.Add<NetworkGameEventManager::Message::GaveUpOnPlayer>(&verdicts, &decltype(verdicts)::OnVerdict);
    const auto expectGift = [] {
        PlayerDrawTemporaryCard::Expect(Player1, GameDatabaseAssetId("Earned"), InstanceId(7),
                                        CardSource::Card, CardDisplayState::Idle);
    };
    int turn = 0;
    // Plays whole turns: this peer's copy of the change, the authority's copy with the next
    // number, then a step. The count goes on between calls, so play(3) uses the numbers 1 to 3 and
    // play(20) goes on with 4 to 23.
    const auto play = [&](int turns) {
        for (const int end = turn + turns; turn < end;) {
            ActivateNewTurnTaker::Sync(TurnTakerId(1), false);
            Receive<ActivateNewTurnTaker>(++turn, Player1, TurnTakerId(1), false);
            Game::Instance()->Step();
        }
    };
    // Expected before SyncRecover, this gift may have been lost with the earlier authority. The
    // turns that follow must not be held against Player1, although it never arrives.
    expectGift();
    Manager().SyncRecover();
    play(3);
    ConfirmPlayerPrestigePosition::Sync(Player1, 5);  // the others came to it when somebody else led
    play(20);
    expectGift();
    Receive<PlayerDrawTemporaryCard>(0, Player1, Player1, GameDatabaseAssetId("Earned"), InstanceId(7),
                                     CardSource::Card, CardDisplayState::Idle);
    play(10);
    EXPECT_EQ(verdicts.Seats, Lines{});
    // Nothing excuses this one: it is expected long after the recovery and doesn't come within ten
    // turns. Player1 is then named once.
    expectGift();
    play(10);
    EXPECT_EQ(verdicts.Seats, Lines{"Player1"});
}

TEST_F(NetworkGameEventManagerTest, EachAuthorityRaisesThatToWhichTheRulesLedInItsTime) {
    const GameDatabaseAssetId card("Earned");
    const auto give = [&](PlayerId from, int syncId = 0) {
        Receive<PlayerDrawTemporaryCard>(syncId, from, Player1, card, InstanceId(7), CardSource::Card,
                                         CardDisplayState::Idle);
    };
    PlayerDrawTemporaryCard::DeregisterCallback();
    Manager().BeginProcessing();
    // Raised while Player1 leads, so this copy waits for his number 1. The StartTurn after the
    // handover is number 2 and waits for Player2.
    StartTurn::Sync();
    Manager().SetAuthority(Player2);
    ConfirmPlayerPrestigePosition::Sync(Player1, 5);
    StartTurn::Sync();
    PlayerDrawTemporaryCard::Expect(Player1, card);
    testing::internal::CaptureStderr();
    // A peer who says first what the leader is about to say would make the leader's own event a misleading
    // one.
    Receive<ConfirmPlayerPrestigePosition>(1, Player1, Player1, 5);
    give(Player1);
    // An event with a wrong form uses up nothing either, or a leader would have done his part with it.
    give(Player2, 1);
    Receive<StartTurn>(0, Player2);
    Receive<ConfirmPlayerPrestigePosition>(1, Player2, Player1, 5);
    give(Player2);
    Receive<StartTurn>(2, Player2);
    // The former authority's copy still counts for what was raised in his time, even when it
    // arrives after his successor's number 2.
    Receive<StartTurn>(1, Player1);
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(TakeLog(), (Lines{"Priority 5", "StartTurn", "StartTurn"}));
    EXPECT_FALSE(Manager().GiveUpOnMisleader());
    EXPECT_FALSE(Manager().HasWaitingEvents());
}

TEST_F(NetworkGameEventManagerTest, AnEventOfAnotherStageIsRefused) {
    Manager().BeginProcessing();
    // Although this peer raised the same event with the same values, it doesn't belong to this
    // stage. Tick 1 at the end shows that none of the refused events is left in the queue to block
    // those behind it.
    SetPlayerTurnPriority::Sync(Player1, 5);
    Receive<SetPlayerTurnPriority>(1, Player1, Player1, 5);
    Receive<BeginSetupGame>(0, Player1, 2);
    Receive<ContinueGame>(1, Player1);
    Receive<TickTurnTimer>(0, Player1, 1);
    EXPECT_EQ(TakeLog(), Lines{"Tick 1"});
}

TEST_F(NetworkGameEventManagerTest, ALongQueueIsProcessedInOrder) {
    constexpr int Count = 30000;
    for (int i = 0; i < Count; ++i)
        Manager().OnRemoteEvent(std::make_shared<NetworkGameEvent>(Make<TickTurnTimer>(0, Player1, i)),
                                Player1);
    // The whole queue has to be worked off within this one call, as no step follows. Each event
    // completes inside its handler, so starting the next from within that completion would nest
    // 30000 deep.
    Manager().BeginProcessing();
    ASSERT_EQ(Log.size(), size_t(Count));
    EXPECT_EQ(Log.back(), "Tick 29999");
}

TEST_F(NetworkGameEventManagerTest, AFailingHandlerHoldsNothingUp) {
    Manager().BeginProcessing();
    testing::internal::CaptureStderr();
    const NetworkGameEventPtr failing = Receive<TickTurnTimer>(0, Player1, -1);
    Receive<TickTurnTimer>(0, Player1, 2);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("planted"), std::string::npos);
    // The handler threw before it touched its transaction, so the manager has to complete the
    // event itself. Otherwise Tick 2 would wait behind it for good.
    EXPECT_TRUE(failing->IsComplete());
    EXPECT_EQ(TakeLog(), Lines{"Tick 2"});
}

TEST_F(NetworkGameEventManagerTest, ANewAuthoritySendsAgainWhatTheOldOneMayNotHaveSent) {
    Manager().BeginProcessing();
    Network.Sent.clear();
    StartTurn::Sync();
    // Only what was raised through SyncRecover is sent again, in the order in which it was raised.
    // The plain StartTurn above is not among the messages, nor does it hold up the priority event
    // later.
    ConfirmPlayerPrestigePosition::SyncRecover(Player1, 1);
    ChangePhaseBegin::SyncRecover();
    Manager().SyncRecover();  // not yet the authority
    EXPECT_EQ(Network.Sent, Lines{});
    Manager().SetAuthority(Player2);
    Manager().SyncRecover();
    EXPECT_EQ(Network.Sent,
              (Lines{"host Player2", "ConfirmPlayerPrestigePosition relay", "ChangePhaseBegin relay"}));
    Receive<ConfirmPlayerPrestigePosition>(1, Player2, Player1, 1);
    EXPECT_EQ(TakeLog(), Lines{"Priority 1"});
}

TEST_F(NetworkGameEventManagerTest, AClientServerMatchGoesThroughItsMaster) {
    Manager().SetClientServerAuthority(Player1);
    Receive<StartGame>(0, Player1);
    Manager().BeginProcessing();
    TickTurnTimer::SendAsAuthority(1);
    // Raises the local copy and sends nothing: in this kind of match the TickTurnTimer message to
    // the master is the only one to go out.
    StartTurn::Sync();
    EXPECT_EQ(Network.Sent, Lines{"TickTurnTimer master"});
    // Has no effect once the master is set, as the next line shows.
    Manager().SetAuthority(Player2);
    EXPECT_EQ(Manager().AuthorityId(), Player1);

    // Only the master's word counts, in whosever name.
    const auto passedOn = std::make_shared<NetworkGameEvent>(Make<PlayerSpentTurnAFK>(0, Player2, Player2));
    PlayerSpentTurnAFK::RegisterCallback(this, &NetworkGameEventManagerTest::OnAway);
    testing::internal::CaptureStderr();
    Manager().OnRemoteEvent(passedOn, Player2);
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(TakeLog(), Lines{});
    Manager().OnRemoteEvent(passedOn, Player1);
    // Here the master's StartTurn comes with sync id 0 and is processed, whereas between peers it
    // would need a number.
    Receive<StartTurn>(0, Player1);
    EXPECT_EQ(TakeLog(), (Lines{"Away", "StartTurn"}));
}

TEST_F(NetworkGameEventManagerTest, EventsThatCannotBeReadAreRefused) {
    const std::string whole = EncodeEvent(Make<ConfirmPlayerPrestigePosition>(3, Player1, Player1, 6), Types);
    // Only the first byte is changed. The rest is still a complete event, so the refusal hangs on
    // that byte alone.
    const std::string unknown = "\x01" + whole.substr(1);
    std::string error;
    // Each shorter beginning of the event, down to the empty one, must give no event and a reason.
    // The error is cleared in each round so that an old text can't pass for a new one.
    for (size_t length = 0; length < whole.size(); ++length) {
        error.clear();
        EXPECT_FALSE(DecodeEvent(std::string_view(whole).substr(0, length), Types, error));
        EXPECT_NE(error, "");
    }
    EXPECT_FALSE(DecodeEvent(unknown, Types, error));
    // The first element spells out std::pair so that the type of the list can be deduced, and the
    // second then needs only braces. A place with INT32_MIN as a coordinate must be refused while
    // the event is read.
    for (const auto& [place, isSane] : {std::pair(Pos::KingPos, true), {{0, INT32_MIN}, false}}) {
        const std::string path =
            EncodeEvent(Make<AssertKingsGuardWorldPatrolPath>(1, Player1, std::vector{Pos(), place}), Types);
        EXPECT_EQ(bool(DecodeEvent(path, Types, error)), isSane);
    }
    const RecycledOrder order = CardOrder(2);
    const std::string shuffled = EncodeEvent(
        Make<SetupDeckAsAuthority>(0, Player1, Player1, CardType::Spell, order, order, false), Types);
    // Comparing the bytes of a second encoding shows that nothing was lost on the way, without a
    // need to compare the two card orders themselves.
    EXPECT_EQ(EncodeEvent(*DecodeEvent(shuffled, Types, error), Types), shuffled);
    const NetworkGameEventPtr read = DecodeEvent(whole, Types, error);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->ToStringWithParams(), "Player1#Sync#ConfirmPlayerPrestigePosition#3 (Player1, 6)");
}

// The first seat has the authority and the turn. The second sends each event of the catalogue in every form,
// naming the first seat and its hero, and then itself.
TEST(EventSenderTest, NoEventCountsFromAPeerThatMayNotRaiseIt) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    // The classes have to be registered before the loop runs over EventClass::All(). The check at
    // the end that there are more than 100 keeps the test from passing on an empty catalogue.
    RegisterEventClasses();
    NetworkGameEventManager& manager = *match->NetworkGameEventManager();
    manager.SetEnableJournal(true);
    testing::internal::CaptureStderr();
    for (const EventClass* eventClass : EventClass::All())
        for (const auto& [named, syncId] :
             {std::pair(Player1, 0), {Player1, 1}, {Player3, 0}, {Player2, 0}}) {
            const EventSender sender = eventClass->Sender();
            // Events with these senders may rightly come from Player2 when they name him, so there
            // is no refusal to expect.
            if (named == Player2 && (sender == EventSender::Human || sender == EventSender::Seat ||
                                     sender == EventSender::Roller))
                continue;
            std::vector<EventParameter> parameters;
            for (const Common::ValueType* type : eventClass->ParameterTypes())
                if (type == &Common::TypeOf<PlayerId>())
                    parameters.push_back(EventParameter::Of(named));
                else if (type == &Common::TypeOf<InstanceId>())
                    parameters.push_back(
                        EventParameter::Of(match->GetPlayer(named)->Creature()->InstanceId()));
                else
                    parameters.push_back({type, type->Create()});
            const auto event = std::make_shared<NetworkGameEvent>(*eventClass, parameters);
            event->FromPlayer = Player2;
            event->SyncId = syncId;
            manager.OnRemoteEvent(event, Player2);
            // An event that counted would show up either in the journal, as processed, or in the
            // queue, as waiting. Both have to be empty after each event, and the first failure
            // names its class.
            ASSERT_TRUE(manager.Journal().empty() && !manager.HasWaitingEvents()) << eventClass->Name();
        }
    testing::internal::GetCapturedStderr();
    EXPECT_GT(EventClass::All().size(), 100u);
}

// The leader of the match tells the others of the cards that he makes, and might name any id.
TEST(EventSenderTest, NoCardGetsAnIdThatIsTakenOrStillToCome) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    NetworkGameEventManager& manager = *match->NetworkGameEventManager();
    manager.SetAuthority(Player2);
    const auto receive = [&](const EventClass& eventClass, std::vector<EventParameter> parameters) {
        const auto event = std::make_shared<NetworkGameEvent>(eventClass, std::move(parameters));
        event->FromPlayer = Player2;
        manager.OnRemoteEvent(event, Player2);
        Game::Instance()->Step();
    };

    const Player& player = *match->GetPlayer(Player1);
    const Card& held = *player.Cards().front();
    const size_t count = player.Cards().size();
    // The gift itself is in order and only its id is taken, by a card that the player already
    // holds. The card must therefore still be drawn, but under another id.
    PlayerDrawTemporaryCard::Expect(Player1, held.AssetId);
    receive(
        PlayerDrawTemporaryCard::Class(),
        {EventParameter::Of(Player1), EventParameter::Of(held.AssetId), EventParameter::Of(held.InstanceId()),
         EventParameter::Of(CardSource::Card), EventParameter::Of(CardDisplayState::Idle)});
    ASSERT_EQ(player.Cards().size(), count + 1);
    EXPECT_NE(player.Cards().back()->InstanceId(), held.InstanceId());

    const auto make = [&](InstanceId id) {
        receive(CreateTemporaryCard::Class(),
                {EventParameter::Of(Player2), EventParameter::Of(held.AssetId), EventParameter::Of(id)});
        return match->DeckManager()->GetCardByInstanceId(id) != nullptr;
    };
    constexpr int Later = 1000 * BaseGame::InstanceIdIncrement;
    // Ids advance in steps of InstanceIdIncrement, and the offset within a step tells the seats
    // apart. Player2 may name Later + int(Player2), but neither the id with Player3's offset nor
    // the one without an offset.
    EXPECT_TRUE(make(InstanceId(Later + int(Player2))));
    EXPECT_FALSE(make(InstanceId(Later + int(Player3))));
    EXPECT_FALSE(make(InstanceId(Later)));

    const Deck& deck = *match->DeckManager()->GetDeck(CardType::Item);
    // Names the card that really is next in the deck, but with a new id. A shuffle must not be a
    // way to bring in an id that CreateTemporaryCard was refused.
    const CardNetworkInfo renamed{deck.PeekNextCard()->AssetId, InstanceId(Later)};
    receive(ShuffleDeck::Class(), {EventParameter::Of(Player2), EventParameter::Of(CardType::Item),
                                   EventParameter::Of(CardOrder{renamed})});
    EXPECT_FALSE(match->DeckManager()->GetCardByInstanceId(InstanceId(Later)));
}

// What the watch over a match that stands still blames it on, by the ages of its events and peers in seconds.
TEST(StallDetectionTest, NamesTheFirstCause) {
    // The cases close in on the limits from both sides. A local copy without an answer is blamed
    // somewhere between 79 and 81 seconds, a received one without a local copy between 69 and 71.
    // With a ping 31 seconds old or a relay ping 45 seconds old there is no verdict on the local
    // copy, but at 61 seconds the peer itself has timed out.
    const struct {
        float LocalCopyAge, ReceivedCopyAge;
        std::optional<float> Ping, RelayPing;
        NMAType Expected;
    } cases[] = {{79, 0, 0, 0, NMAType::None},          {81, 0, 0, 0, NMAType::SyncNotReturned},
                 {81, 0, 31, 0, NMAType::None},         {81, 0, 0, 45, NMAType::None},
                 {81, 0, 0, 61, NMAType::PeerTimedOut}, {0, 69, 0, 0, NMAType::None},
                 {0, 71, 0, 0, NMAType::SyncNotSent},   {0, 71, 0, std::nullopt, NMAType::SyncNotSent}};
    for (const auto& stall : cases) {
        WholeMatch match(4, GameMode::PrivateMultiplayer);  // which lets the local player begin
        match.Play();
        match.RunToLocalTurn();
        SilentNetwork network;
        network.Ping = stall.Ping;
        network.RelayPing = stall.RelayPing;
        NetworkGameEventManager& manager = *match->NetworkGameEventManager();
        manager.SetNetwork(&network);
        // The copy is made to look old by moving its timestamp back, so the test needn't wait. An
        // age of 0 means that no such copy is raised at all.
        if (stall.LocalCopyAge > 0) RequestSave::Sync()->LocalTimestamp -= stall.LocalCopyAge;
        if (stall.ReceivedCopyAge > 0) {
            const auto received =
                std::make_shared<NetworkGameEvent>(RequestSave::Class(), std::vector<EventParameter>{});
            received->SyncId = 1;
            received->FromPlayer = Player1;
            manager.OnRemoteEvent(received, Player1);
            received->LocalTimestamp -= stall.ReceivedCopyAge;
        }
        testing::internal::CaptureStderr();
        manager.DetectNMA();
        manager.DetectNMA();
        testing::internal::GetCapturedStderr();
        EXPECT_EQ(manager.FirstNMAType(), stall.Expected);
    }
}

// A changed game says what the rules don't lead to, and all wait for it.
TEST(StallDetectionTest, WhoMisleadsIsGivenUpOnceNoViewHasHeldUpTheRulesForHalfAMinute) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    SilentNetwork network;
    NetworkGameEventManager& manager = *match->NetworkGameEventManager();
    manager.SetNetwork(&network);
    const auto lie = std::make_shared<NetworkGameEvent>(RequestSave::Class(), std::vector<EventParameter>{});
    lie->SyncId = 1;
    lie->FromPlayer = Player1;
    manager.OnRemoteEvent(lie, Player1);
    // Each tick now counts as a quarter of a second, whatever time the test really takes, so the
    // loop below runs four frames for each second.
    Vantle::Clock::SetCaptureFrameRate(4);
    const auto isGivenUpAfter = [&](int seconds) {
        for (int frame = 0; frame < seconds * 4; ++frame) {
            Vantle::Clock::Tick();
            manager.DetectNMA();
        }
        return !manager.HasWaitingEvents();
    };
    testing::internal::CaptureStderr();
    // While this transaction is open the time doesn't count against anybody, so even 120 seconds
    // lead to no verdict. After it completes, 29 seconds are too few and 31 are enough.
    HeldTransaction view(SimpleTransaction::Create());
    EXPECT_FALSE(isGivenUpAfter(120));
    view.Complete();
    EXPECT_FALSE(isGivenUpAfter(29));
    EXPECT_TRUE(isGivenUpAfter(2));
    testing::internal::GetCapturedStderr();
    // The clock is shared by the whole process, so it is set going again for the tests that
    // follow.
    Vantle::Clock::Restart();
}

// A player with a changed game has the turn in a public match, and never ends it.
TEST(StallDetectionTest, WhoHoldsUpAPublicMatchIsGivenUpInTheEnd) {
    WholeMatch match(4, GameMode::PublicMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    SilentNetwork network;
    NetworkGameEventManager& manager = *match->NetworkGameEventManager();
    manager.SetNetwork(&network);
    Common::MessageRegister messages;
    struct {
        void OnVerdict(PlayerId player) { Seats.push_back(player); }
        std::vector<PlayerId> Seats;
    } givenUp;
    messages.Add<NetworkGameEventManager::Message::GaveUpOnPlayer>(&givenUp, &decltype(givenUp)::OnVerdict);
    Vantle::Clock::SetCaptureFrameRate(4);
    // Four frames make a second, so wait(20) runs through 4800 frames with a look at the match in
    // each.
    const auto wait = [&](int minutes) {
        for (int frame = 0; frame < minutes * 60 * 4; ++frame) {
            Vantle::Clock::Tick();
            manager.DetectNMA();
        }
    };
    testing::internal::CaptureStderr();
    wait(20);
    EXPECT_TRUE(givenUp.Seats.empty()) << "the own turn";
    manager.SetAuthority(Player2);
    network.IsAnyHeard = false;
    wait(20);
    EXPECT_TRUE(givenUp.Seats.empty()) << "his line is to blame";
    network.IsAnyHeard = true;
    // The 20 minutes in which he wasn't heard are not counted. From the time he is heard again 14
    // minutes are still allowed, and at 16 he is given up, with one message and not one for each
    // frame.
    wait(14);
    EXPECT_TRUE(givenUp.Seats.empty()) << "the clocks may leave him so long";
    wait(2);
    EXPECT_EQ(givenUp.Seats, std::vector{Player2});
    testing::internal::GetCapturedStderr();
    Vantle::Clock::Restart();
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

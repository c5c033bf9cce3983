// A hostile client in the room and while heroes are chosen: the game beside it lives on, and obeys everybody
// only in their own name.

#include <cstdlib>
#include <deque>

#include "assets/CreatureAssets.h"
#include "localisation/StringTable.h"
#include "net/messages/NetworkMessaging.h"
#include "net/messages/NetworkTransport.h"
#include "net/relay/MessagingRelay.h"
#include "net/relay/MessagingRelayHost.h"
#include "net/relay/MessagingRelayPeer.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/PlayerSelectionMessages.h"
#include "net/session/states/CountdownState.h"
#include "tests/client/hub/OnlineGame.h"
#include "tests/net/Hostility.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using VantleCommon::EventNotice, VantleCommon::ReceiverGroup, VantleCommon::RelayMessages;

// The heart of the fixture is LetSpeak. While it runs, OnReceive stands in front of the game's own
// receive handler and counts, and OnFoeHears collects what the foe will have to give places to if
// it becomes the relay's host. The other helpers bring a scripted master and the game through the
// handshake and into the choice of heroes.
class HostilePeerTest : public OnlineGame {
protected:
    // QUORVEL_HOSTILE_MESSAGES makes it longer.
    static int MessagesToSay() {
        // Text that isn't a number becomes 0 through atoi. LetSpeak then skips its loop and
        // returns 0.
        const char* wanted = std::getenv("QUORVEL_HOSTILE_MESSAGES");
        return wanted ? std::atoi(wanted) : 300;
    }
    // The number that is left to be heard once they no longer share a room.
    int LetSpeak(Guest& foe, int messages) {
        // Every call passes the next number, 1 and then 2, so that a second round in the same test
        // has another seed than the first, while a repeated run has the same ones.
        Hostility hostility(Guest::BackEnd(), ++_seed);
        _toHear = messages;
        auto& handler = Guest::BackEnd().Transport().ReceiveHandler;
        // The handler is a reference into the transport. The old one is kept in _receive, so that
        // OnReceive can pass everything on and the end of LetSpeak can put it back.
        _receive = std::exchange(handler, {this, &HostilePeerTest::OnReceive});
        foe.Client.EventReceived.Add(this, &HostilePeerTest::OnFoeHears);
        // Progress is measured by what arrives and is counted in OnReceive, not by what is said.
        // The loop also ends when the foe is no longer another player in our room, since nothing
        // more would be counted then.
        while (_toHear > 0 && SharesRoom(foe)) {
            for (int i = 0; i < 10 && SharesRoom(foe); ++i) Say(foe, hostility);
            // Places are given out before the frames run, for what the foe's client heard up to
            // now. What it hears during these frames waits for the next turn.
            GiveOutPlaces(foe);
            Frames();
        }
        foe.Client.EventReceived.Remove(this, &HostilePeerTest::OnFoeHears);
        handler = _receive;
        // So that it can play along again.
        foe.Client.SetOwnProperties(
            {{Keys::Ready.Name, "0"}, {Keys::IsBeginMatchComplete.Name, "0"}, {Keys::IsActive.Name, "1"}});
        Seconds(3);
        // Several counted messages can arrive within one call of Frames, so that the count may
        // fall from 2 to -3. That is reported as 0, nothing left, and what remains after an early
        // end is returned as it is.
        return std::max(_toHear, 0);
    }
    // The game may have gone to a room of its own, where it has the foe's number.
    static bool SharesRoom(const Guest& foe) { return foe.Player() && !foe.Player()->IsLocal(); }
    void OnReceive(const VantleCommon::NetworkPlayerPtr& sender, std::string_view bytes, bool isOpen) {
        // The bool counts as 0 or 1. The message goes on to the game's handler in either case, or
        // the game would not be put to the test by it.
        _toHear -= Hostility::IsJudgedOnArrival(bytes, Guest::BackEnd());
        _receive(sender, bytes, isOpen);
    }

    // Runs for each event that reaches the foe's client. It opens the wrapper in which messages
    // come to the relay and keeps the inner message for GiveOutPlaces.
    void OnFoeHears(const EventNotice& notice) {
        std::string error;
        const VantleCommon::NetworkMessagePtr message =
            Guest::BackEnd().Serializer().Deserialize(notice.Content, Guest::BackEnd().Room(), error);
        // Classes are compared by the address of their class object. What can't be decoded and
        // what isn't a PeerMessage needs no place.
        if (!message || &message->Class() != &RelayMessages::PeerMessage::StaticClass()) return;
        // The first parameter holds a pointer to the message pointer, hence the star in front. A
        // wrapper with nothing inside is passed over.
        if (const auto& said = *std::get<VantleCommon::NetworkMessagePtr*>(message->Params()[0]))
            _withoutPlace.push_back(said);
        // As long as the foe isn't the host nobody empties the queue, so it keeps the newest 50
        // and drops the oldest.
        if (_withoutPlace.size() > 50) _withoutPlace.pop_front();
    }
    // As the relay's host it has to, or it would be put out.
    void GiveOutPlaces(Guest& foe) {
        const auto& relay = static_cast<VantleCommon::MessagingRelay&>(*Guest::BackEnd().MessagingRelay());
        // Without the host's role the queue is left as it is, and is there if the foe becomes host
        // later.
        if (!foe.Player() || relay.HostPlayer() != foe.Player()) return;
        // Counting starts at the number that the game's own cache expects next. If that is 7 and
        // three messages wait, they get 7, 8 and 9, in the order in which they were heard.
        VantleCommon::MessageNumber id = relay.RelayPeer().ReceiveCache().NextMessageId();
        // The queue is emptied before the first place is said, so that whatever is heard meanwhile
        // goes into a fresh queue and not into the one being walked through.
        for (const VantleCommon::NetworkMessagePtr& said : std::exchange(_withoutPlace, {}))
            foe.Say(VantleCommon::MessagingRelayHost::PlaceFor(*said, id++));
    }

    // One turn of the foe. Changed properties and the attempt to close the room come on top of a
    // message, whereas a game event or a claim to the relay ends the turn.
    static void Say(Guest& foe, Hostility& hostility) {
        if (hostility.Chance(5))
            foe.Client.SetOwnProperties(hostility.NewProperty<VantleCommon::NetworkPlayerProperties>());
        if (hostility.Chance(5))
            foe.Client.ChangeRoom(
                {.Properties = hostility.NewProperty<VantleCommon::NetworkRoomProperties>()});
        const auto& serializer = Guest::BackEnd().Serializer();
        if (hostility.Chance(40))
            return foe.Relay(NetworkMessages::GameEvent::Create(
                {EncodeEvent(*hostility.NewEvent(SeatOf(foe.Player())), serializer.Types())}));
        // A closed room for one, with AI players, and then an order to expel actors 1 to 3. From a
        // mere guest this must have no effect: the first test finds the room open and without AI
        // afterwards. A master may succeed, which is why LetSpeak can end early.
        if (hostility.Chance(3)) {
            foe.Client.ChangeRoom({.MaxPlayers = 1,
                                   .IsOpen = false,
                                   .Properties = {{"NumAIPlayers", "3"}, {"MatchType", "1"}}});
            foe.Client.RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {1, 2, 3}, ""});
        }
        if (hostility.Chance(10)) return foe.Relay(RelayMessages::ChangeRelayHost::Create(foe.Player()));
        VantleCommon::NetworkMessagePtr message = hostility.NewMessage(foe.Player());
        if (hostility.Chance(30)) {
            // The message is moved out first, as the same variable then takes the wrapper around
            // it. The receipt names the foe itself as the sender.
            const VantleCommon::NetworkMessagePtr inner = std::exchange(message, nullptr);
            message = RelayMessages::PeerMessage::Create(inner);
            message->Receipt = {.From = foe.Player(),
                                .Targets = VantleCommon::MessageTarget::All,
                                .DirectId = Hostility::Mark};
        }
        // The event code is drawn too, so that the same kinds of message arrive both under code 1
        // and as open ones.
        foe.Client.RaiseEvent({uint8_t(hostility.Chance(50) ? 1 : EventNotice::OpenCode),
                               ReceiverGroup::Others,
                               {},
                               serializer.Serialize(*message)});
    }

    // As the relay of a room's master does with a newcomer's.
    static void Welcome(Guest& master) {
        // Each step has settled before the next is said. The callers need the outcome that is
        // checked at the end, that the game takes the master for the relay's host.
        master.Say(RelayMessages::ConfirmPlayerConnectResponse::Create());
        Settle();
        master.Say(RelayMessages::ExitHandshakeState::Create(
            VantleCommon::RelayHostId(1), VantleCommon::RelayHostId(1), VantleCommon::HandshakeId(1)));
        Settle();
        EXPECT_EQ(Guest::BackEnd().MessagingRelay()->HostPlayer(), master.Player());
    }

    static void BeginChoice(Guest& master) {
        // Leads the game from the room to the choice of heroes: ready, countdown, launch,
        // everybody ready. The launch names the room's own game, and doesn't wait for the
        // countdown of 5 to run out. The ASSERT at the end leaves this function alone, so a caller
        // goes on even if the state is wrong.
        Me().SetReady(true);
        master.Say(InRoomState::NetworkMessages::MatchmakingCountdown::Create(5));
        master.Say(CountdownState::NetworkMessages::CountdownLaunch::Create(
            VantleCommon::NetworkGuid(Room().GameGuid())));
        Settle();
        master.Say(BeginMatchState::NetworkMessages::AllPlayersReady::Create());
        Settle();
        ASSERT_EQ(State(), "PlayerSelectionState");
    }

    unsigned _seed = 0;
    // Set by LetSpeak and counted down by OnReceive. It may go below zero.
    int _toHear = 0;
    std::deque<VantleCommon::NetworkMessagePtr> _withoutPlace;
    // The game's own handler, to which OnReceive passes on. It is filled before OnReceive can be
    // called.
    decltype(VantleCommon::NetworkTransport::ReceiveHandler) _receive;

    static GameDatabaseAssetId HeroOf(int seat) {
        return Game::Instance()->GetPlayer(PlayerId(seat))->PreGameConfig().ChosenHeroAssetId();
    }
};

TEST_F(HostilePeerTest, AGuestNeitherHoldsUpTheRoomNorTheChoiceOfHeroes) {
    OpenRoom();
    Guest& foe = Admit();
    Admit();
    // A result of 0 also shows that the foe was not put out of the room, for otherwise a remainder
    // would be left.
    EXPECT_EQ(LetSpeak(foe, MessagesToSay()), 0);
    EXPECT_EQ(State(), "InPrivateRoomState");
    EXPECT_TRUE(Room().IsOpen() && Room().NumAIPlayers() == 0 && Session().NumHumanPlayers() == 3);
    // The foe has claimed the relay again and again by now, yet in the room it stays with the
    // local player.
    EXPECT_EQ(Guest::BackEnd().MessagingRelay()->HostPlayer(), Session().LocalNetworkPlayer());

    Session().Players().RecruitAI();
    Launch();
    // From the second time on it hosts the relay.
    for (int time = 0; time < 2; ++time) {
        ASSERT_EQ(LetSpeak(foe, MessagesToSay()), 0);
        ASSERT_EQ(State(), "PlayerSelectionState");
        EXPECT_EQ(Session().NumHumanPlayers(), 3);
        // Seat 2 is left out, being that of the foe, who was admitted first and may choose for
        // itself. The others must not have been given a hero in their name.
        for (const int seat : {1, 3, 4}) EXPECT_EQ(HeroOf(seat), GameDatabaseAssetId::Invalid) << seat;
        EXPECT_EQ(Game::Instance()->LocalPlayer()->PlayerGameState(), PlayerGameState::PreGameSetup);
        // After the first round this hands the relay to the foe, so that the second is spoken with
        // GiveOutPlaces at work. After the second it changes nothing.
        foe.Relay(RelayMessages::ChangeRelayHost::Create(foe.Player()));
        Settle();
        EXPECT_EQ(Guest::BackEnd().MessagingRelay()->HostPlayer(), foe.Player());
    }
    auto& own = *Game::Instance()->LocalPlayer();
    const auto heroes = Hub().PlayerSelection().GetAvailableHerosNotSelected(true);
    // With the foe as host, a choice of one's own must still stand after it has been sent.
    own.PreGameConfig().SetChosenHeroAssetId(heroes.at(0)->AssetId());
    Hub().PlayerSelection().SendPreGameConfig(own, 1);
    Settle();
    EXPECT_EQ(HeroOf(1), heroes.at(0)->AssetId());
}

// The hostile guest leads the room and the match, and may turn out whom it likes. Then both meet again.
TEST_F(HostilePeerTest, AMasterCannotBreakAnothersGame) {
    OpenRoom();
    // What is still to be heard in the room and, second, during the choice. If the foe turns the
    // game out after 120 of 300, the next meeting goes on with the remaining 180.
    int left[] = {MessagesToSay(), MessagesToSay()};
    for (int meeting = 0; left[0] + left[1] > 0; ++meeting) {
        // Serves as the index as well: 0 until the room's share is used up, then 1.
        const bool isLaunched = left[0] == 0;
        // Each meeting has a code of its own. The game joins by "foe0", and the room itself is
        // called "Code_foe0".
        const std::string code = "foe" + std::to_string(meeting);
        Guest& foe = NewGuest({VantleCommon::RoomEntry::Create, "Code_" + code});
        Session().JoinRoomCode(code, MultiplayerController::JoinAs::Friend);
        Settle();
        ASSERT_EQ(Session().NumHumanPlayers(), 2);
        Welcome(foe);
        if (isLaunched) BeginChoice(foe);
        left[isLaunched] = LetSpeak(foe, left[isLaunched]);
        // Both sides leave, and a game that was begun is destroyed, before the own room is opened
        // again. Every meeting thus starts from InPrivateRoomState.
        foe.Client.Disconnect();
        Session().Disconnect();
        if (Hub().GameExists()) Hub().DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
        Session().ConnectAndCreateRoom();
        ASSERT_TRUE(RunUntil([] { return State() == "InPrivateRoomState"; }, 20)) << State();
    }
}

TEST_F(HostilePeerTest, AMastersClocksShowWhatTheRulesAllow) {
    OpenRoom();
    Guest& master = NewGuest({VantleCommon::RoomEntry::Create, "Code_0815"});
    Session().JoinRoomCode("0815", MultiplayerController::JoinAs::Friend);
    Settle();
    Welcome(master);
    const int longest = InRoomState::TimeInPublicQueueBeforeKickingPlayer;
    master.Say(InRoomState::NetworkMessages::MatchmakingCountdown::Create(INT32_MAX));
    Settle();
    EXPECT_EQ(Session().CountdownRemaining(), longest);
    master.Say(CountdownState::NetworkMessages::CountdownTick::Create(INT32_MIN));
    Settle();
    EXPECT_EQ(Session().CountdownRemaining(), 0);
    // BeginChoice starts from the room, so the countdown that the messages above set going is left
    // first.
    Session().ChangeStateToInRoom();

    BeginChoice(master);
    const auto& choice = *Session().StateMachine().GetState<PlayerSelectionState>();
    EXPECT_EQ(choice.CountdownRemaining(), 90) << "although he has said nothing";
    // The second number is the least that the clock may show, with 2 above it allowed. The largest
    // number must give 90 to 92, and the smallest 58 to 60 instead of ending the choice at once.
    for (const auto& [said, least] : {std::pair(INT32_MAX, 90), {INT32_MIN, 58}}) {
        master.Say(PlayerSelectionState::NetworkMessages::PlayerSetupCountdown::Create(said));
        Settle();
        EXPECT_GE(choice.CountdownRemaining(), least);
        EXPECT_LE(choice.CountdownRemaining(), least + 2);
    }
}

// Some would make it with other heroes, or have no match yet and miss it.
TEST_F(HostilePeerTest, NoMasterBeginsTheMatchBeforeItsHeroesAreChosen) {
    OpenRoom();
    Guest& master = NewGuest({VantleCommon::RoomEntry::Create, "Code_0815"});
    Session().JoinRoomCode("0815", MultiplayerController::JoinAs::Friend);
    Settle();
    Welcome(master);
    BeginChoice(master);
    // Says the order to begin, but gives it no place yet. The seed is the mark by which an order
    // that was obeyed can be recognised.
    const auto begin = [&](int seed) {
        NetworkGameEvent event(NetworkGameEvents::BeginSetupGame::Class(), {EventParameter::Of(seed)});
        event.FromPlayer = PlayerId::Player1;
        const auto said =
            NetworkMessages::GameEvent::Create({EncodeEvent(event, Guest::BackEnd().Serializer().Types())});
        master.Relay(said);
        Settle();
        return said;
    };
    // Gives an earlier order its place as the relay's host and returns the game's seed, which
    // equals that of the order if it was obeyed.
    const auto place = [&](const VantleCommon::NetworkMessagePtr& said) {
        const auto& relay = static_cast<VantleCommon::MessagingRelay&>(*Guest::BackEnd().MessagingRelay());
        master.Say(VantleCommon::MessagingRelayHost::PlaceFor(
            *said, relay.RelayPeer().ReceiveCache().NextMessageId()));
        Settle();
        return Game::Instance()->Seed();
    };
    EXPECT_NE(place(begin(11)), 11);
    // Said before the heroes are chosen but placed afterwards. It must still be refused below,
    // while 13, said and placed afterwards, is obeyed.
    const auto waiting = begin(12);

    std::vector<PreGameConfig> choices(4);
    const auto heroes = Hub().PlayerSelection().GetAvailableHeros();
    for (size_t seat = 0; seat < 4; ++seat) choices[seat].SetChosenHeroAssetId(heroes.at(seat)->AssetId());
    Player& own = *Game::Instance()->LocalPlayer();
    own.PreGameConfig().Copy(choices[1]);
    Hub().PlayerSelection().SendPreGameConfig(own, 1);
    // The acceptance carries the same choice and the same number 1 as the request above. The own
    // seat is the second, hence choices[1] and Player2.
    master.Say(PlayerSelection::NetworkMessages::ChangeAccepted::Create(PlayerId::Player2, choices[1], 1));
    master.Say(PlayerSelectionState::NetworkMessages::AllPlayersReady::Create(choices));
    Settle();
    EXPECT_NE(place(waiting), 12);
    EXPECT_EQ(place(begin(13)), 13);
}

// The service keeps both in their room, since neither can turn the other out.
TEST_F(HostilePeerTest, WhoeverGivesUpOnTheOnlyOtherLeavesTheRoomToHim) {
    for (const bool isLaunched : {false, true}) {
        OpenRoom();
        Guest& host = NewGuest({VantleCommon::RoomEntry::Create, "Code_0815"});
        Session().JoinRoomCode("0815", MultiplayerController::JoinAs::Friend);
        Settle();
        Welcome(host);
        if (isLaunched) BeginChoice(host);
        // Forgets earlier prompts, so that the text compared below comes from this loss.
        _menus->Shown.clear();
        // The host gives out no places.
        EXPECT_TRUE(RunUntil([] { return State() == "DisconnectedState"; }, 60)) << State();
        Seconds(1);
        const char* key = isLaunched ? "MP_LOST_CHOICE" : "MP_LOST_PARTY";
        EXPECT_EQ(_menus->Shown, VantleCommon::StringTable::Text(key, "0815"));
        // The one member left is the host, so the game has left and did not turn him out.
        EXPECT_EQ(host.Client.Room()->Members.size(), 1u);
        EXPECT_FALSE(Hub().GameExists());
        // The second round creates a room of the same name, so the host gives this one up first.
        host.Client.Disconnect();
        _menus->OK();
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

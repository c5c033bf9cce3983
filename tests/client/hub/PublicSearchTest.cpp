// What strangers may do to somebody who searches for a match: the game with its real hub and room table, and
// guests who are scripted.

#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "common/text/TextHash.h"
#include "engine/core/BaseGame.h"
#include "net/session/MultiplayerMessages.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/InGameState.h"
#include "tests/client/hub/OnlineGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::GameLobbyType;
using VantleCommon::RoomEntry;

// The tests tell by the room's name where the player is. "strangers" is the room that the guests
// script against him, "others" is a second one with two waiting in it.
class PublicSearchTest : public OnlineGame {
protected:
    using Countdown = CountdownState::NetworkMessages;
    using Said = MultiplayerController::NetworkMessages;
    using StartCountdown = InRoomState::NetworkMessages::MatchmakingCountdown;
    using Properties = VantleCommon::NetworkRoomProperties;
    using MatchType = VantleCommon::NetworkRoom::RoomMatchType;

    // Enums and numbers alike go through int into decimal text, so NumAIPlayers with 1 is written
    // as "1". A change made here names this one property and leaves the other members of
    // RoomChange at their defaults.
    static VantleCommon::RoomChange Write(const VantleCommon::NetworkProperty& property, auto value) {
        return {.Properties = {{property.Name, std::to_string(int(value))}}};
    }
    // IsInRoom comes first because the player may be between two rooms when a test polls this, and
    // Room() is then not asked.
    static bool IsStranded() { return Session().IsInRoom() && Room().Name() == "strangers"; }
    // The state alone isn't enough, since somebody who waits in the strangers' room can be in
    // InRandomRoomState too.
    static bool IsSearching() { return State() == "InRandomRoomState" && !IsStranded(); }
    // The group is the hash of the name of the room in which the player is at this moment. Call it
    // while he is in the room that the friends are to share, for after a move the same call gives
    // another group.
    static void Befriend(Guest& guest) {
        const std::string group = std::to_string(Common::TextHash(Room().Name()));
        guest.Client.SetOwnProperties({{Keys::FriendGroup.Name, group}});
    }
    // From the room of both.
    Guest& SearchWithAFriend() {
        // The friend is let in and marked before FindGame, so that the search begins with a party
        // of two. In a test that starts with this call the friend is _guests[0].
        OpenRoom();
        Guest& friendly = Admit();
        Befriend(friendly);
        Session().FindGame();
        return friendly;
    }
    // A room in which two wait.
    void OpenOthers() {
        // Both guests use the same entry: the first makes the room, the second finds it there and
        // joins. They are added to _guests behind those who are there already, which matters to
        // tests that pick guests by index.
        for (int guest = 0; guest < 2; ++guest)
            NewGuest({RoomEntry::JoinOrCreate, "others", {4, true, true}})
                .Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::Public));
    }
    // Each accuser raises a notice of his own against the player's actor number, so the length of
    // the list is the number of accusers. The player must still be in the room, as his number is
    // read from Me().
    void PutOutBy(std::vector<Guest*> accusers) {
        for (Guest* accuser : accusers)
            accuser->Client.RaiseEvent({VantleCommon::EventNotice::ExpelCode,
                                        VantleCommon::ReceiverGroup::Actors,
                                        {VantleCommon::ActorOf(Me().Id())},
                                        ""});
    }
    // The exchange empties _guests while the loop still walks the old list. A test that goes
    // through several cases therefore counts its guests from 0 again in the next one.
    void SendAllHome() {
        Session().Disconnect();
        for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();
    }
};

// Each trick is played once a second for at most 100 seconds, within which the player must have
// left. The room then behaves well again, and he must keep away from it for 50 seconds but find it
// within the 60 after that.
TEST_F(PublicSearchTest, LeavesARoomThatLeadsNowhereAndDoesntFindItAgainSoon) {
    using Trick = std::function<void(Guest & host, int second)>;
    // A trick gets the second so that it can alternate. With second % 20 < 10 the room is visible
    // in seconds 0 to 9, hidden in 10 to 19, and so on.
    const std::pair<const char*, Trick> tricks[] = {
        {"it is hidden", [](Guest& host, int) { host.Client.ChangeRoom({.IsVisible = false}); }},
        {"it is hidden every other time",
         [](Guest& host, int second) { host.Client.ChangeRoom({.IsVisible = second % 20 < 10}); }},
        {"it is for those who want a brawl",
         [](Guest& host, int) {
             host.Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::PublicEvent));
         }},
        {"it calls itself private",
         [](Guest& host, int) { host.Client.ChangeRoom(Write(Properties::MatchType, MatchType::Private)); }},
        {"its countdown never ends",
         [](Guest& host, int second) {
             // A countdown of 30 starts at seconds 0, 20 and 40, and the return to the search is
             // announced at 10, 30 and 50, so none of them gets to its end.
             if (second % 20 == 0) host.Say(StartCountdown::Create(30));
             if (second % 20 == 10) host.Say(Said::EnterFindGame::Create());
         }},
        {"its countdown is cancelled each time",
         [](Guest& host, int second) {
             // Even seconds start a countdown and odd ones cancel it, so that the room is busy all
             // the time and yet no match comes of it.
             if (second % 2 == 0) host.Say(StartCountdown::Create(30));
             if (second % 2 == 1) host.Say(Countdown::CountdownCancel::Create());
         }},
    };
    for (const auto& [name, trick] : tricks) {
        SCOPED_TRACE(name);
        Guest& host = FindStranger(4);
        Admit();  // so the two are never alone
        for (int second = 0; second < 100 && IsStranded(); ++second) {
            trick(host, second);
            Seconds(1);
        }
        EXPECT_FALSE(IsStranded());
        // One of the tricks turns the room into a brawl. What the player himself wants must not
        // change with the room he was in.
        EXPECT_EQ(Session().DesiredLobbyType, GameLobbyType::Public);
        // From here on the room is open, visible and public, whatever the trick was. If the player
        // still stays away, it is because he remembers the room and not because he can't see it.
        host.Client.ChangeRoom({.IsOpen = true, .IsVisible = true});
        host.Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::Public));
        Seconds(50);
        EXPECT_TRUE(IsSearching()) << State();
        EXPECT_TRUE(RunUntil(&IsStranded, 60));  // nobody else is searching, and it may have been honest
        SendAllHome();
    }
}

TEST_F(PublicSearchTest, LeavesAMasterWhoTurnsOutEverybodyElse) {
    Guest& host = FindStranger(4);
    // Each newcomer stays for four seconds and is gone for one, so twelve of them give the player
    // at most 60 seconds to see through it.
    for (int newcomer = 0; newcomer < 12 && IsStranded(); ++newcomer) {
        Guest& other = Admit();
        Seconds(4);
        other.Client.Leave();
        Seconds(1);
    }
    EXPECT_TRUE(IsSearching()) << State();
    // The host must still have his room: it was the player who went, and the room didn't close
    // under him.
    EXPECT_TRUE(host.Client.Room());
}

// The host closes and hides the room, marks it as a brawl and gives it a computer player before he
// leaves. The player who is left with it must undo this, or the three guests could not join him
// and start a countdown.
TEST_F(PublicSearchTest, WhoeverInheritsARoomOpensItToOthers) {
    Guest& host = FindStranger(3);
    host.Client.ChangeRoom({.IsOpen = false, .IsVisible = false});
    host.Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::PublicEvent));
    host.Client.ChangeRoom(Write(Properties::NumAIPlayers, 1));
    Settle();
    host.Client.Leave();
    Settle();
    // The filter has the form name=number, so these guests ask for a public room. Three of them
    // and the player make the four that are expected below.
    for (int other = 0; other < 3; ++other)
        NewGuest({RoomEntry::JoinRandom,
                  Properties::LobbyType.Name + ("=" + std::to_string(int(GameLobbyType::Public)))});
    EXPECT_EQ(Room().NumPlayers(), 4);
    EXPECT_EQ(State(), "CountdownState");
}

// A guest who says that a match has begun keeps the room closed, even after the others have left.
TEST_F(PublicSearchTest, LeavesTheOwnRoomIfAGuestKeepsItClosed) {
    OpenRoom();
    HostPublicMatch();
    const std::string room = Room().Name();
    // Guest 0 sends the notice and is also the one who stays, while guests 1 and 2 leave below.
    _guests[0]->Client.RaiseEvent(
        {VantleCommon::EventNotice::MatchCode, VantleCommon::ReceiverGroup::Actors, {}, ""});
    for (const size_t leaver : {1, 2}) _guests[leaver]->Client.Leave();
    Settle();
    // The departures alone must not move the player. He is still here now, and the search has to
    // take him elsewhere within the next minute.
    ASSERT_EQ(Room().Name(), room);
    EXPECT_TRUE(RunUntil([&] { return Session().IsInRoom() && Room().Name() != room; }, 60));
}

TEST_F(PublicSearchTest, GoesOnWhenAMasterTurnsThePlayerOut) {
    using Kick = VantleCommon::MatchmakingCommon::NetworkMessages::KickPlayer;
    // The player is turned out once while he waits and once after the launch. In the second case
    // only the state is checked, not which room he is in.
    for (const bool hasMatchBegun : {false, true}) {
        Guest& host = FindStranger(4);
        if (hasMatchBegun) {
            // Host, player and these two make four. A launch with fewer, or before the player has
            // accepted, would send him back to the search instead of into BeginMatchState.
            Admit();
            Admit();
            host.Say(StartCountdown::Create(30));
            Settle();
            Me().SetReady(true);
            host.Say(Countdown::CountdownLaunch::Create(VantleCommon::NetworkGuid(Room().GameGuid())));
            Settle();
            ASSERT_EQ(State(), "BeginMatchState");
        }
        host.Say(Kick::Create(Session().LocalNetworkPlayer(), NetworkErrorCode::PeerKicked));
        Seconds(60);
        EXPECT_EQ(State(), "InRandomRoomState");
        EXPECT_TRUE(hasMatchBegun || IsSearching()) << "in the same room";
        SendAllHome();
    }
}

TEST_F(PublicSearchTest, GoesOnWhenTwoStrangersPutThePlayerOut) {
    for (const bool isMasterAmongThem : {true, false}) {
        FindStranger(4);
        Admit();
        if (!isMasterAmongThem) _guests[0]->Client.ChangeRoom({.IsOpen = false});
        PutOutBy(_guests);
        Settle();
        EXPECT_TRUE(RunUntil(&IsSearching, 3)) << State();
        // The search has to go on by itself, without a menu that tells the player what happened.
        EXPECT_TRUE(_menus->Shown.empty()) << _menus->Shown;
        SendAllHome();
    }
}

TEST_F(PublicSearchTest, GoesOnWhenPutOutWhileHeEnters) {
    Guest& host = NewGuest({RoomEntry::Create, "strangers", {4, true, true}});
    // The room bears the name "strangers" although FindStranger isn't used, so that IsSearching
    // can tell whether the player has got away from it.
    host.Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::Public));
    OpenRoom();
    Session().FindGame();
    // The host is polled within the condition, so that he learns of the newcomer as early as he
    // can. The notice is then raised at once, while the player may still be busy entering.
    const auto isThere = [&] {
        host.Client.Poll();
        return host.Client.Room()->Members.size() > 1;
    };
    ASSERT_TRUE(RunUntil(isThere, 30));
    // The number comes from the host's list and not from Me(), because the player may not be done
    // with entering. The newest member stands last, and the wait above ensures that there are at
    // least two.
    const VantleCommon::ActorNumber newcomer = host.Client.Room()->Members.back().Actor;
    host.Client.RaiseEvent(
        {VantleCommon::EventNotice::ExpelCode, VantleCommon::ReceiverGroup::Actors, {newcomer}, ""});
    EXPECT_TRUE(RunUntil(&IsSearching, 3)) << State();
}

TEST_F(PublicSearchTest, GoesOnWhenPutOutAsAMatchIsMadeAfterAFriendHasGivenUp) {
    OpenRoom();
    for (int friendly = 0; friendly < 2; ++friendly) Befriend(Admit());
    Session().FindGame();
    Settle();
    // The player and his two friends are three, so one stranger more completes the four and starts
    // the countdown. The stranger is returned so that the caller can make him leave.
    const auto countDown = [this] {
        Guest& last = Admit();
        EXPECT_TRUE(RunUntil([] { return State() == "CountdownState"; }, 6));
        return &last;
    };
    for (int failure = 0; failure < 3; ++failure) {
        countDown()->Client.Leave();
        Settle();
    }
    countDown();
    // This time it is a friend who goes. The player, the other friend and two strangers are then
    // the four of the next countdown.
    _guests[0]->Client.Leave();
    Settle();
    countDown();
    Me().SetReady(true);
    SetForAllGuests(Keys::Ready);
    ASSERT_EQ(State(), "BeginMatchState");
    PutOutBy(_guests);
    EXPECT_TRUE(RunUntil(&IsSearching, 3)) << State();
}

TEST_F(PublicSearchTest, NobodyIsPunishedWhoHadNoTimeToAccept) {
    for (const bool wereRulesChanged : {false, true}) {
        Guest& host = FindStranger(4);
        host.Say(StartCountdown::Create(30));
        Seconds(5);
        // In the first case the countdown is said to be over after 5 of its 30 seconds. In the
        // second the player accepts at 5 and is no longer ready at 29, which leaves him one second
        // to accept anew.
        if (wereRulesChanged) {
            Me().SetReady(true);
            Seconds(24);
            Me().SetReady(false);
        }
        host.Say(Countdown::CountdownExpired::Create());
        Seconds(1);
        EXPECT_TRUE(IsSearching()) << State();
        EXPECT_FALSE(Session().IsJerkPenalty());
        SendAllHome();
    }
}

// A match alone may be under way, which it would end.
TEST_F(PublicSearchTest, AMatchBeginsOnlyWithFourWhoHaveAccepted) {
    // Each case lacks one condition. With true the player has accepted, but host, player and one
    // guest are only three; with false four are there and the player hasn't accepted.
    for (const bool accepts : {true, false}) {
        Guest& host = FindStranger(4);
        Admit();
        if (!accepts) Admit();
        host.Say(StartCountdown::Create(30));
        Settle();
        Me().SetReady(accepts);
        // The host launches all the same. The player must not follow him, and must have left the
        // room within a second.
        host.Say(Countdown::CountdownLaunch::Create(VantleCommon::NetworkGuid(Room().GameGuid())));
        Seconds(1);
        EXPECT_TRUE(IsSearching()) << State();
        SendAllHome();
    }
}

TEST_F(PublicSearchTest, FriendsStayTogetherWhenAStrangerLeavesTheCountdown) {
    SearchWithAFriend();
    Guest& stranger = Admit();
    Guest& leaver = Admit();
    ASSERT_EQ(State(), "CountdownState");
    const std::string room = Room().Name();
    // One departure ends the countdown of player, friend and two strangers. The friends must keep
    // their room and open it again, or nobody could fill the empty seat.
    leaver.Client.Leave();
    Settle();
    ASSERT_TRUE(Session().IsInRoom());
    ASSERT_EQ(Room().Name(), room);
    EXPECT_EQ(State(), "InRandomRoomState");
    EXPECT_TRUE(Room().IsOpen());

    // The other stranger goes on with his search, though he may be heard late.
    Admit();
    // There are four in the room again, but one of them is the stranger from the failed countdown,
    // so no new one may start yet.
    EXPECT_EQ(State(), "InRandomRoomState");
    stranger.Client.Leave();
    // With that stranger replaced, the player, his friend and two newcomers are four who all want
    // this match.
    Admit();
    EXPECT_TRUE(RunUntil([] { return State() == "CountdownState"; }, 4));
}

// A stranger who spoils one countdown after another might know where to find the friends, so they move.
TEST_F(PublicSearchTest, FriendsWhoseCountdownsAllFailGoToAnotherRoomTogether) {
    SearchWithAFriend();
    const std::string own = Room().Name();
    // The room is checked before each failure, so after five of them the friends must still be in
    // it. The sixth is the one that makes them move.
    for (int failure = 0; failure < 6; ++failure) {
        ASSERT_EQ(Room().Name(), own) << failure;
        Guest& stranger = Admit();
        Guest& leaver = Admit();
        ASSERT_TRUE(RunUntil([] { return State() == "CountdownState"; }, 4));
        leaver.Client.Leave();
        stranger.Client.Leave();
        Settle();
    }
    // The new room is called like the old one with an apostrophe added. The party still remembers
    // the first name, as the last check shows.
    EXPECT_EQ(Room().Name(), own + "'");
    EXPECT_EQ(State(), "InRandomRoomState");
    EXPECT_EQ(Hub().Service<HubParty>()->PartyRoom(), own);
}

// The friend counts the failures by his own clock, and may give the room up earlier.
TEST_F(PublicSearchTest, GoesAfterAFriendWhoGivesUpARoomThatLeadsNowhere) {
    // The friend leaves in both cases. If the room was closed, his going means that he gave it up,
    // and the player follows to the room with the apostrophe. If it was open, the player stays
    // where he is.
    for (const bool leadsNowhere : {true, false}) {
        Guest& friendly = SearchWithAFriend();
        const std::string own = Room().Name();
        Admit();
        if (leadsNowhere) Room().SetOpen(false);
        Seconds(20);
        friendly.Client.Leave();
        Settle();
        EXPECT_EQ(Room().Name(), leadsNowhere ? own + "'" : own);
        SendAllHome();
    }
}

TEST_F(PublicSearchTest, LeavesTheRoomOfFriendsWhoGoOverToOthers) {
    Guest& host = FindStranger(4);
    // The player is in "strangers" now, so the guest gets the group of that room. He belongs to
    // the host's side and not to the player's.
    Befriend(Admit());
    host.Say(Said::SearchInRoom::Create("others"));
    Settle();
    EXPECT_TRUE(IsSearching()) << State();
}

// Otherwise four might wait for ever.
TEST_F(PublicSearchTest, WhereTwoWaitHereAndTwoThereOneGoesOver) {
    // The player and the host are two, and the two in "others" would make four with them. Neither
    // room offers a reason to leave but this.
    FindStranger(4);
    OpenOthers();
    EXPECT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "others"; }, 30));
}

TEST_F(PublicSearchTest, AFriendIsntLeftForStrangersNorBecauseTheyComeAndGo) {
    Guest& host = NewGuest({RoomEntry::Create, "Code_1234", {4, true, true}});
    OpenRoom();
    // The code leads to the room "Code_" and the code, here "Code_1234". Joining as a friend is
    // what makes the host somebody to stay with.
    Session().JoinRoomCode("1234", MultiplayerController::JoinAs::Friend);
    ASSERT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "Code_1234"; }, 30));
    Befriend(host);
    host.Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::Public));
    host.Client.ChangeRoom(Write(Properties::MatchType, MatchType::Random));
    host.Say(Said::EnterFindGame::Create());
    Settle();
    ASSERT_EQ(State(), "InRandomRoomState");
    OpenOthers();
    // Fifteen visits of two seconds make 30 seconds, the time within which a player who is with a
    // mere stranger must have gone over to "others" in the test before this one.
    for (int visitor = 0; visitor < 15; ++visitor) {
        Admit().Client.Leave();
        Seconds(2);
    }
    EXPECT_EQ(Room().Name(), "Code_1234");
    host.Say(Said::SearchInRoom::Create(std::string(200, 'x')));  // a name that no room can have
    Seconds(1);
    EXPECT_EQ(Room().Name(), "Code_1234");
    // A friend's call to a room that does exist is followed within a second, without waiting for
    // the search to find it.
    host.Say(Said::SearchInRoom::Create("others"));
    EXPECT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "others"; }, 1));
}

TEST_F(PublicSearchTest, FriendsWhomNobodyFindsGoOverToOthersTogether) {
    Guest& friendly = SearchWithAFriend();
    OpenOthers();
    EXPECT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "others"; }, 110));
    // The friend must hear where to go, and hear it once, since he is expected to follow from his
    // own side.
    EXPECT_EQ(friendly.Count<Said::SearchInRoom>(), 1);
}

TEST_F(PublicSearchTest, FriendsWhoHaveGoneOverToOthersInVainMeetInTheirRoomAgain) {
    using Mishap = std::function<void(Guest & friendly, Guest & host)>;
    const std::pair<const char*, Mishap> mishaps[] = {
        {"one of them finds no seat",
         [this](Guest&, Guest& host) {
             // The player, the two who waited and this guest fill all four seats, so that the
             // friend, who is on his way, gets none.
             Admit();
             host.Say(StartCountdown::Create(30));
         }},
        {"a stranger lets the countdown fail",
         [](Guest& friendly, Guest& host) {
             // Here the friend does get the fourth seat. The countdown begins with both friends in
             // it and is then cancelled by the host.
             friendly.Client.Enter({RoomEntry::Join, "others"});
             Settle();
             host.Say(StartCountdown::Create(30));
             Settle();
             EXPECT_EQ(State(), "CountdownState");
             host.Say(Countdown::CountdownCancel::Create());
         }},
        {"the others have gone",
         [this](Guest& friendly, Guest&) {
             friendly.Client.Enter({RoomEntry::Join, "others"});
             Settle();
             for (Guest* guest : _guests)
                 if (guest != &friendly) guest->Client.Leave();
         }},
    };
    for (const auto& [description, happen] : mishaps) {
        SCOPED_TRACE(description);
        Guest& friendly = SearchWithAFriend();
        const std::string own = Room().Name();
        OpenOthers();
        // The friend was let in first and is guest 0, so guest 1 is the first of the two in
        // "others".
        Guest& host = *_guests[1];
        ASSERT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "others"; }, 110));
        friendly.Client.Leave();
        Settle();
        happen(friendly, host);
        // Whatever went wrong, the player must be back in the friends' room within three seconds,
        // with the room visible for strangers and his friend group still the hash of its name.
        EXPECT_TRUE(RunUntil([&] { return Session().IsInRoom() && Room().Name() == own; }, 3)) << State();
        EXPECT_EQ(State(), "InRandomRoomState");
        EXPECT_TRUE(Room().IsVisible());
        EXPECT_EQ(Me().FriendGroup(), Common::TextHash(own));
        SendAllHome();
    }
}

TEST_F(PublicSearchTest, FriendsWhoComeBackToARoomThatAStrangerHoldsGoOnWithTheirSearch) {
    SearchWithAFriend();
    const std::string own = Room().Name();
    Guest& stranger = Admit();
    OpenOthers();
    ASSERT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "others"; }, 110));
    // Guest 0 is the friend and guest 1 the stranger, who now has the friends' old room to
    // himself. Guests 2 and 3 are those in "others", and their leaving sends the player back.
    _guests[0]->Client.Leave();
    Settle();
    stranger.Client.ChangeRoom(Write(Properties::MatchType, MatchType::Private));
    for (const size_t other : {2, 3}) _guests[other]->Client.Leave();
    ASSERT_TRUE(RunUntil([&] { return Session().IsInRoom() && Room().Name() == own; }, 3));
    stranger.Client.ChangeRoom(Write(Properties::MatchType, MatchType::Private));
    stranger.Say(StartCountdown::Create(30));
    Settle();
    EXPECT_EQ(State(), "CountdownState");
    // The stranger's countdown of 30 leads to nothing. After 90 seconds the player must be
    // searching again, and in another room than the one that the stranger holds.
    Seconds(90);
    EXPECT_TRUE(State() == "InRandomRoomState" && Room().Name() != own) << State();
}

TEST_F(PublicSearchTest, AFriendsCodeLeadsFromASearchIntoHisPrivateRoom) {
    NewGuest({RoomEntry::Create, "Code_1234"})
        .Client.ChangeRoom(Write(Properties::MatchType, MatchType::Private));
    OpenRoom();
    Session().FindGame();
    Settle();
    // The search is still running when the code is entered. The room behind it is private, so the
    // player must end up in a private room and no longer in the search.
    Session().JoinRoomCode("1234", MultiplayerController::JoinAs::Friend);
    Settle();
    EXPECT_EQ(State(), "InPrivateRoomState");
    EXPECT_EQ(Room().Name(), "Code_1234");
}

TEST_F(PublicSearchTest, OnlyFriendsMeetAgainAfterAMatchWithStrangers) {
    HubParty& party = *Hub().Service<HubParty>();
    for (const bool hasFriend : {true, false}) {
        OpenRoom();
        const std::string own = Room().Name();
        if (hasFriend) Befriend(Admit());
        HostPublicMatch();
        // The party is taken stock of when everybody is ready: there is one if a friend is among
        // the players, and none if there are only strangers.
        PlayerSelectionState::Event::AllPlayersReady.Raise();
        EXPECT_EQ(party.HasParty(), hasFriend);
        Session().StateMachine().ChangeState<InGameState>();
        // The last guest is a stranger, and his leaving must not be noted as that of a friend.
        _guests.back()->Client.Leave();
        Settle();
        EXPECT_FALSE(party.HasFriendGone());
        Hub().DestroyGame(MetaGame::GameExitReason::RemotePlayerLeftDuringLoad);
        // The room to meet in is read before all go home. It has to differ from the old one, where
        // strangers might still turn up.
        const std::string next = party.PartyRoom();
        SendAllHome();
        if (!hasFriend) continue;
        EXPECT_NE(next, own);
        OpenRoom();
        Session().JoinOrCreatePrivateRoom(next);
        Settle();
        // The friend was the first guest let in and hasn't come to the new room, so his name is
        // the one that is listed as gone.
        EXPECT_EQ(party.FriendsGone(), std::vector<std::string>{"Guest1"});
        Session().Disconnect();
        // The party outlasts the disconnection and has to be left explicitly, or the round without
        // a friend would begin with one.
        party.LeaveParty();
    }
}

TEST_F(PublicSearchTest, AfterABrawlThatIsCalledOffTheSearchIsForAnother) {
    Session().DesiredLobbyType = GameLobbyType::PublicEvent;
    Session().ConnectAndCreateRoom();
    Settle();
    HostPublicMatch();
    PlayerSelectionState::Event::AllPlayersReady.Raise();
    Session().StateMachine().ChangeState<InGameState>();
    Hub().DestroyGame(MetaGame::GameExitReason::RemotePlayerLeftDuringLoad);
    Settle();
    HubParty& party = *Hub().Service<HubParty>();
    ASSERT_TRUE(party.WasAmongStrangers());
    // This carries the search on after the match was called off. It must look for a brawl again
    // and not fall back to an ordinary public match.
    HubLobby::Instance().SearchOn();
    Settle();
    EXPECT_EQ(Room().LobbyType(), GameLobbyType::PublicEvent);
    EXPECT_TRUE(party.TakeSearchOn());
    // Taking the mark also clears it, so one wish to search on can't start two searches.
    EXPECT_FALSE(party.TakeSearchOn());
}

// Most of those who search bring a room that had a code.
TEST_F(PublicSearchTest, AStrangersRoomIsntTakenForThatOfFriends) {
    NewGuest({RoomEntry::Create, "Code_1234"})
        .Client.ChangeRoom(Write(Properties::LobbyType, GameLobbyType::Public));
    OpenRoom();
    const std::string own = Room().Name();
    Session().FindGame();
    ASSERT_TRUE(RunUntil([] { return Session().IsInRoom() && Room().Name() == "Code_1234"; }, 30));
    // The player has entered a room whose name looks like a friend's code, but only through the
    // search. His party must go on meeting in his own room.
    EXPECT_EQ(Hub().Service<HubParty>()->PartyRoom(), own);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

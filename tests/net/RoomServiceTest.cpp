#include <gtest/gtest.h>
#include "net/service/RoomClient.h"

namespace Veskaran::VantleCommon {

namespace {

// A client that notes down what it is told.
class Guest : public RoomClient, public Vantle::Trackable {
public:
    explicit Guest(LocalRoomService& service, const std::string& version = "1") {
        EnterFailed.Add(this, &Guest::OnEnterFailed);
        EventReceived.Add(this, &Guest::OnEvent);
        PlayerDisconnected.Add(this, &Guest::OnLeft);
        MasterSwitched.Add(this, &Guest::OnMaster);
        RoomPropertiesChanged.Add(this, &Guest::OnRoomChanged);
        Connect(service.NewLink(), {.Version = version});
        Poll();
    }

    std::string Try(RoomEntry entry, const std::string& name, RoomOptions options = {}) {
        Enter({entry, name, options});
        const std::string heard = Heard();
        return Room() ? Room()->Name : heard;
    }
    std::string Heard() {
        Poll();
        return std::exchange(_heard, {});
    }

private:
    void OnEnterFailed(RoomEntry, RoomError error) { _heard += NameOf(error); }
    void OnEvent(const EventNotice& event) { _heard += std::to_string(event.Sender) + event.Content + " "; }
    void OnLeft(ActorNumber actor) { _heard += "left" + std::to_string(actor) + " "; }
    void OnMaster(ActorNumber actor) { _heard += "master" + std::to_string(actor) + " "; }
    void OnRoomChanged() { _heard += Room()->Properties.at("k") + " "; }

    std::string _heard;
};

using enum RoomEntry;

TEST(RoomServiceTest, EveryAttemptToEnterIsAnswered) {
    LocalRoomService service;
    Guest full(service), closed(service), hidden(service);
    full.Try(Create, "full", {1, true, true});
    closed.Try(Create, "closed", {4, false, true});
    hidden.Try(Create, "hidden", {4, true, false});
    const std::tuple<RoomEntry, const char*, const char*> cases[] = {{Create, "full", "NameTaken"},
                                                                     {Join, "full", "RoomFull"},
                                                                     {JoinOrCreate, "closed", "RoomClosed"},
                                                                     {Join, "none", "RoomDoesNotExist"},
                                                                     {JoinRandom, "", "NoRandomRoom"},
                                                                     {Join, "hidden", "hidden"},
                                                                     {JoinOrCreate, "new", "new"}};
    for (const auto& [entry, name, answer] : cases) EXPECT_EQ(Guest(service).Try(entry, name), answer);
    EXPECT_EQ(service.Table().RoomCount(), 3u);

    hidden.ChangeRoom({.IsVisible = true});
    EXPECT_EQ(Guest(service).Try(JoinRandom, ""), "hidden");
    EXPECT_EQ(Guest(service, "0").Try(JoinRandom, ""), "NoRandomRoom");
    hidden.ChangeRoom({.Properties = {{"k", "1"}}});
    EXPECT_EQ(Guest(service).Try(JoinRandom, "k=2"), "NoRandomRoom");
    EXPECT_EQ(Guest(service).Try(JoinRandom, "k=1"), "hidden");
    EXPECT_EQ(Guest(service, "2").Try(Join, "hidden"), "RoomDoesNotExist");
}

TEST(RoomServiceTest, WhoeverSearchesJoinsTheMostThatWait) {
    LocalRoomService service;
    Guest alone(service), first(service), second(service), full(service);
    alone.Try(Create, "a", {4, true, true});
    first.Try(Create, "b", {4, true, true});
    second.Try(Join, "b");
    full.Try(Create, "c", {1, true, true});
    EXPECT_EQ(Guest(service).Try(JoinRandom, ""), "b");
}

TEST(RoomServiceTest, EventsReachTheirAddresseesBeforeTheSendersDeparture) {
    LocalRoomService service;
    Guest first(service), second(service), third(service);
    for (Guest* guest : {&first, &second, &third}) guest->Try(JoinOrCreate, "room");
    third.RaiseEvent({1, ReceiverGroup::MasterClient, {}, "m"});
    first.RaiseEvent({1, ReceiverGroup::All, {}, "a"});
    first.RaiseEvent({1, ReceiverGroup::Others, {}, "o"});
    first.RaiseEvent({1, ReceiverGroup::Actors, {3}, "t"});
    EXPECT_EQ(first.Heard(), "3m 1a ");
    first.Leave();
    EXPECT_EQ(second.Heard(), "1a 1o left1 master2 ");
    EXPECT_EQ(third.Heard(), "1a 1o 1t left1 master2 ");
    first.Try(Join, "room");
    EXPECT_EQ(first.LocalActor(), 4);
}

// The player's program has ended without a word and started anew, with the secret of the former run.
TEST(RoomServiceTest, NobodyWaitsForAProgramWhoseSecretAnotherShows) {
    LocalRoomService service;
    Guest former(service), other(service), successor(service);
    for (Guest* guest : {&former, &other}) guest->Try(JoinOrCreate, "room");
    former.ShowSecret("a");
    other.ShowSecret("b");
    successor.ShowSecret("");
    successor.ShowSecret("c");
    EXPECT_EQ(other.Heard(), "");
    successor.ShowSecret("a");
    EXPECT_EQ(other.Heard(), "left1 master2 ");
}

TEST(RoomServiceTest, AServiceThatNeverStopsTalkingCannotStopTheGame) {
    struct Babbler : RoomLink {
        explicit Babbler(int& said) : Said(said) {}
        bool Send(std::string_view) override { return true; }
        std::optional<Event> Poll() override {
            if (++Said > 100'000) return std::nullopt;
            return Event{Event::Kind::Packet, 0, EncodeNotice(ConnectedNotice{})};
        }
        int& Said;
    };
    int said = 0;
    RoomClient guest;
    guest.Connect(std::make_unique<Babbler>(said), {});
    guest.Poll();
    EXPECT_LT(said, 10'000);
}

// With each of them the game takes longer than with the one before.
TEST(RoomServiceTest, AServiceThatOvercrowdsARoomIsLeft) {
    struct CrowdedService : RoomLink {
        CrowdedService() {
            RoomMember member;
            member.Actor = 1;
            RoomState room;
            room.Members = {member};
            Notices = {ConnectedNotice{}, JoinedNotice{true, 1, room}};
            for (; member.Actor <= RoomLimits::Players; ++member.Actor) Notices.push_back(member);
            Notices.push_back(member);
        }
        bool Send(std::string_view) override { return true; }
        std::optional<Event> Poll() override {
            if (Notices.empty()) return std::nullopt;
            const std::string notice = EncodeNotice(Notices.front());
            Notices.pop_front();
            return Event{Event::Kind::Packet, 0, notice};
        }
        std::deque<RoomNotice> Notices;
    };
    RoomClient guest;
    guest.Connect(std::make_unique<CrowdedService>(), {});
    guest.Poll();
    EXPECT_EQ(guest.CurrentPhase(), RoomClient::Phase::Disconnected);
}

TEST(RoomServiceTest, WhoeverTakesHisRoomAlongNeedsItsServerNoMore) {
    LocalRoomService server, own;
    Guest other(server), mover(server);
    for (Guest* guest : {&other, &mover}) guest->Try(JoinOrCreate, "room");
    other.ChangeRoom({.Properties = {{"k", "a"}}});
    mover.SetOwnProperties({{"group", "7"}});
    mover.Heard();
    mover.MoveRoomTo(own);
    EXPECT_EQ(other.Heard(), "a left2 ");
    EXPECT_EQ(mover.Heard(), "left1 master2 ");
    EXPECT_EQ(mover.Room()->Members.size(), 1u);
    EXPECT_EQ(mover.LocalActor(), 2);
    EXPECT_EQ(mover.Room()->Find(2)->Properties.at("group"), "7");

    mover.RaiseEvent({1, ReceiverGroup::All, {}, "e"});
    mover.ChangeRoom({.Properties = {{"k", "b"}}});
    EXPECT_EQ(mover.Heard(), "2e b ");
    mover.Leave();
    EXPECT_EQ(mover.Try(Join, "room"), "RoomDoesNotExist");
}

TEST(RoomServiceTest, OnlyTheMastersChangesStay) {
    LocalRoomService service;
    Guest first(service), second(service);
    first.SetOwnProperties({{"group", "7"}});
    for (Guest* guest : {&first, &second}) guest->Try(JoinOrCreate, "room");
    EXPECT_EQ(second.Room()->Find(1)->Properties.at("group"), "7");
    first.ChangeRoom({.Properties = {{"k", "a"}}});
    second.ChangeRoom({.Properties = {{"k", "b"}}});
    EXPECT_EQ(first.Heard(), "a ");
    EXPECT_EQ(second.Heard(), "b a ") << "an own write stays on top until it has been answered";
}

// Nobody says so twice.
TEST(RoomServiceTest, WhomAllThatAreLeftAccuseGoes) {
    for (const bool isInMatch : {false, true}) {
        LocalRoomService service;
        Guest accused(service), friendOfHis(service), first(service), second(service);
        for (Guest* guest : {&accused, &friendOfHis, &first, &second}) guest->Try(JoinOrCreate, "room");
        accused.ChangeRoom({.IsOpen = false, .Properties = {{"k", "1"}}});
        if (isInMatch) accused.RaiseEvent({EventNotice::MatchCode, ReceiverGroup::Actors, {}, ""});
        for (Guest* guest : {&first, &second})
            guest->RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {1}, ""});
        service.Table().DropStrangers();
        first.Heard();
        friendOfHis.Leave();
        service.Table().DropStrangers();
        EXPECT_EQ(first.Heard(), "left2 left1 master3 ");
        accused.Heard();
        EXPECT_EQ(accused.CurrentPhase() == RoomClient::Phase::Connected, !isInMatch)
            << "whoever only searches goes on with it";
    }
}

// Not even if he has opened the room again as it began.
TEST(RoomServiceTest, AMasterLetsNobodyIntoAMatch) {
    for (const bool wasOpenedAgain : {false, true}) {
        LocalRoomService service;
        Guest master(service), player(service);
        for (Guest* guest : {&master, &player}) guest->Try(JoinOrCreate, "room");
        const auto open = [&](bool isOpen) {
            master.ChangeRoom({.IsOpen = isOpen, .Properties = {{"k", "1"}}});
            return Guest(service).Try(Join, "room");
        };
        EXPECT_EQ(open(false), "RoomClosed");
        EXPECT_EQ(open(true), "room") << "the countdown was called off";
        open(wasOpenedAgain);
        player.RaiseEvent({EventNotice::MatchCode, ReceiverGroup::Actors, {}, ""});
        EXPECT_EQ(Guest(service).Try(Join, "room"), "RoomClosed");
        EXPECT_EQ(open(true), "RoomClosed");
        player.Leave();
        EXPECT_EQ(Guest(service).Try(Join, "room"), "room") << "as the master has wished";
    }
}

// A master might leave the room open on purpose, to turn out a player who is about to win.
TEST(RoomServiceTest, AMasterAloneTurnsNobodyOutOfAMatch) {
    LocalRoomService service;
    Guest master(service), first(service), second(service);
    for (Guest* each : {&master, &first, &second}) each->Try(JoinOrCreate, "room");
    master.ChangeRoom({.Properties = {{"k", "1"}}});
    for (Guest* player : {&first, &second})
        player->RaiseEvent({EventNotice::MatchCode, ReceiverGroup::Actors, {}, ""});
    master.RaiseEvent({EventNotice::ExpelCode, ReceiverGroup::Actors, {2}, ""});
    first.Heard();
    EXPECT_EQ(first.Room()->Members.size(), 3u);
    second.Leave();
    EXPECT_EQ(Guest(service).Try(Join, "room"), "RoomClosed") << "it might be his own second line";
}

TEST(RoomServiceTest, OneGuestOfSeveralCantKeepARoomClosed) {
    LocalRoomService service;
    Guest master(service), liar(service), guest(service);
    for (Guest* each : {&master, &liar, &guest}) each->Try(JoinOrCreate, "room");
    master.ChangeRoom({.IsOpen = false, .Properties = {{"k", "1"}}});
    liar.RaiseEvent({EventNotice::MatchCode, ReceiverGroup::Actors, {}, ""});
    master.ChangeRoom({.IsOpen = true});
    EXPECT_EQ(Guest(service).Try(Join, "room"), "room");
}

// A guest who joins is told all tables of the room, so their size has a limit.
TEST(RoomServiceTest, ATableTakesOnlySoMuch) {
    const std::string most(RoomLimits::ValueBytes, 'x');
    PropertyTable table{{"first", "1"}};
    PropertyChanges boasts;
    for (int key = 0; key < 100; ++key) boasts[std::to_string(key)] = most;
    ApplyChanges(table, boasts);
    EXPECT_EQ(table.size(), 8u);
    ApplyChanges(table, {{"first", most}});
    EXPECT_EQ(table["first"], "1");
    ApplyChanges(table, {{"0", std::nullopt}, {"first", most}});
    EXPECT_EQ(table["first"], most);
    EXPECT_EQ(table.size(), 7u);
}

TEST(RoomServiceTest, WhoFloodsOrTalksNonsenseIsDroppedAlone) {
    const std::string hello = EncodeRequest(ConnectRequest{.Version = "1"});
    const std::string event = EncodeRequest(EventRequest{});
    const std::vector<std::string> offences[] = {
        {event},
        {hello, hello},
        {hello, "\x7f"},
        {hello, event + "x"},
        {hello, EncodeRequest(EnterRequest{Create, std::string(500, 'x')})},
        {EncodeRequest(ConnectRequest{.Login = {{"username", "u"}, {"token", "wrong"}}})},
        std::vector(40, EncodeRequest(EventRequest{.Content = std::string(30'000, 'x')}))};
    LocalRoomService service({.RequestsPerSecond = 0,
                              .RequestBurst = 100,
                              .CheckLogin = [](auto&, auto& token) { return token == "right"; }});
    Guest bystander(service);
    bystander.Try(Create, "room");
    for (const std::vector<std::string>& requests : offences) {
        const std::unique_ptr<RoomLink> link = service.NewLink();
        for (const std::string& request : requests) link->Send(request);
        RoomLink::Event last{};
        while (const auto next = link->Poll()) last = *next;
        EXPECT_EQ(last.Type, RoomLink::Event::Kind::Closed) << &requests - offences;
    }
    EXPECT_EQ(Guest(service).Try(Join, "room"), "room");
    EXPECT_EQ(bystander.Heard(), "left2 ");
}

// What each client has been told, as texts of events and for the rest its kind.
struct Notes final : RoomTable::Outlet {
    void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override {
        const RoomNotice heard = DecodeNotice(*notice).value();
        const auto* event = std::get_if<EventNotice>(&heard);
        Heard[client].push_back(event ? event->Content : "kind " + std::to_string(heard.index()));
    }
    void Close(RoomTable::ClientId client) override { Heard[client].push_back("closed"); }
    std::map<RoomTable::ClientId, std::vector<std::string>> Heard;
};

TEST(RoomServiceTest, WhatIsSaidBeyondTheAllowanceIsHeardLaterAndInOrder) {
    Notes notes;
    RoomTable table(notes, {.RequestsPerSecond = 100, .RequestBurst = 1000, .CheckLogin = nullptr});
    for (const RoomTable::ClientId client : {1, 2}) {
        table.Add(client);
        table.Receive(client, EncodeRequest(ConnectRequest{}));
        table.Receive(client, EncodeRequest(EnterRequest{JoinOrCreate, "room"}));
    }
    const size_t before = notes.Heard[2].size();
    constexpr size_t Words = 5000;
    for (size_t word = 0; word < Words; ++word)
        table.Receive(1, EncodeRequest(EventRequest{.Content = std::to_string(word)}));
    const auto heard = [&] { return notes.Heard[2].size() - before; };
    EXPECT_NEAR(double(heard()), 450, 30);
    table.Advance(10);
    EXPECT_NEAR(double(heard()), 450 + 900, 60);
    for (int second = 11; second < 70; ++second) table.Advance(second);
    ASSERT_EQ(heard(), Words);
    for (size_t word = 0; word < Words; ++word)
        ASSERT_EQ(notes.Heard[2][before + word], std::to_string(word));

    // The words that still wait for a client go with its line.
    for (size_t word = 0; word < Words; ++word) table.Receive(1, EncodeRequest(EventRequest{}));
    EXPECT_GT(table.WaitingBytes(), 0u);
    table.Remove(1);
    EXPECT_EQ(table.WaitingBytes(), 0u);
}

TEST(RoomServiceTest, ManyLinesOfOneAddressWeighMoreThanTheOneOfAnother) {
    Notes notes;
    RoomTable table(notes, {.RequestBurst = 0, .WaitingBytesOfAll = 42'000, .CheckLogin = nullptr});
    for (const RoomTable::ClientId client : {1, 2, 3, 4}) table.Add(client, client == 4 ? "single" : "crowd");
    for (const auto& [client, bytes] : {std::pair(4, 12'000), {1, 10'000}, {2, 11'000}, {3, 10'000}})
        table.Receive(RoomTable::ClientId(client), std::string(size_t(bytes), 'x'));
    EXPECT_EQ(notes.Heard.size(), 1u);
    EXPECT_EQ(notes.Heard[2], std::vector<std::string>{"closed"});
}

// Otherwise one stranger who reconnects whenever he has used up his allowance could keep a server busy.
TEST(RoomServiceTest, WhoComesAnewGetsOnlyWhatHisAddressHasLeft) {
    Notes notes;
    const RoomTable::Settings settings;
    RoomTable table(notes, settings);
    constexpr RoomTable::ClientId Visits = 1000;
    for (RoomTable::ClientId visit = 0; visit < Visits; ++visit) {
        table.Add(visit);
        table.Receive(visit, EncodeRequest(ConnectRequest{}));
        table.Receive(visit, EncodeRequest(EnterRequest{Create, "room"}));
        table.Remove(visit);
    }
    const auto entries =
        std::ranges::count_if(notes.Heard, [](auto& entry) { return entry.second.size() > 1; });
    EXPECT_NEAR(double(entries), settings.RequestBurstOfAddress / settings.CostOfEntry, 3);
}

// Lines of several addresses, and the room in which each is.
struct Visitors final : RoomTable::Outlet {
    void Add(RoomTable::ClientId id, const std::string& address) {
        Table.Add(id, address);
        Table.Receive(id, EncodeRequest(ConnectRequest{}));
    }
    std::string Enter(RoomTable::ClientId id, RoomEntry entry, const std::string& name) {
        Table.Receive(id, EncodeRequest(LeaveRequest{}));
        Table.Receive(id, EncodeRequest(EnterRequest{entry, name, {4, true, true}}));
        return Rooms[id];
    }
    void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override {
        const RoomNotice heard = DecodeNotice(*notice).value();
        if (const auto* joined = std::get_if<JoinedNotice>(&heard)) Rooms[client] = joined->Room.Name;
        if (const auto* failed = std::get_if<EnterFailedNotice>(&heard)) Rooms[client] = failed->Message;
    }
    void Close(RoomTable::ClientId) override {}

    std::map<RoomTable::ClientId, std::string> Rooms;
    RoomTable Table{*this, {}};
};

TEST(RoomServiceTest, AStrangerWithManyLinesKeepsNobodyFromTheOthers) {
    Visitors visitors;
    for (const RoomTable::ClientId line : {1, 2, 3}) {
        visitors.Add(line, "stranger");
        visitors.Enter(line, JoinOrCreate, "trap");
    }
    for (const auto& [id, address] : {std::pair(4, "one"), {5, "another"}, {6, "searcher"}}) {
        visitors.Add(RoomTable::ClientId(id), address);
        if (id < 6) visitors.Enter(RoomTable::ClientId(id), JoinOrCreate, "honest");
    }
    EXPECT_EQ(visitors.Enter(6, JoinRandom, ""), "honest");
    visitors.Table.Remove(5);
    int visits = 1;
    while (visits < 100 && visitors.Enter(6, JoinRandom, "") != "honest") ++visits;
    EXPECT_LT(visits, 100);
}

}  // namespace

}  // namespace Veskaran::VantleCommon

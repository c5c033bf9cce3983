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

// His program has ended without a word, and started anew.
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

// Whoever joins is told all tables of the room.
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
    const std::string guess = EncodeRequest(EnterRequest{Join, "Code_0001"});
    const std::vector<std::string> offences[] = {
        {event},
        {hello, hello},
        {hello, "\x7f"},
        {hello, event + "x"},
        {hello, EncodeRequest(EnterRequest{Create, std::string(500, 'x')})},
        {hello, guess, guess},
        {EncodeRequest(ConnectRequest{.Login = {{"username", "u"}, {"token", "wrong"}}})},
        {hello, EncodeRequest(EventRequest{.Content = std::string(30'000, 'x')})}};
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

// Otherwise one stranger who reconnects whenever he is dropped could keep a server busy for all.
TEST(RoomServiceTest, WhoComesAnewGetsOnlyWhatHisAddressHasLeft) {
    LocalRoomService service({.RequestsPerSecondOfAddress = 0, .CheckLogin = nullptr});
    Guest resident(service);
    resident.Try(Create, "room");
    int entries = 0;
    for (int time = 0; time < 1000; ++time) entries += Guest(service).Try(Join, "room") == "room";
    EXPECT_NEAR(entries, 255, 10);
    resident.Heard();
    resident.RaiseEvent({1, ReceiverGroup::All, {}, "is served as before"});
    EXPECT_EQ(resident.Heard(), "1is served as before ");
}

}  // namespace

}  // namespace Veskaran::VantleCommon

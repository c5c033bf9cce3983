#include <enet/enet.h>
#include <gtest/gtest.h>
#include "net/service/RoomClient.h"
#include "server/RoomServer.h"

namespace Veskaran::VantleCommon {

namespace {

TEST(RoomServerTest, ClientsMeetOverSocketsAndLearnOfTheServersEnd) {
    std::optional<RoomServer> server(std::in_place, HostAddress{.Port = 0}, RoomTable::Settings());
    ASSERT_TRUE(server->IsListening());
    std::array<RoomClient, 2> clients;
    const auto allComeTo = [&](auto isThere) {
        for (int round = 0; round < 2000 && !std::ranges::all_of(clients, isThere); ++round) {
            if (server) server->Serve(5);
            for (RoomClient& client : clients) client.Wait(1), client.Poll();
        }
        return std::ranges::all_of(clients, isThere);
    };

    for (RoomClient& client : clients) client.Connect(RoomLink::To({.Port = server->Port()}), {});
    ASSERT_TRUE(allComeTo(&RoomClient::IsReady));
    for (RoomClient& client : clients) client.Enter({RoomEntry::JoinOrCreate, "Code_1234"});
    EXPECT_TRUE(
        allComeTo([](RoomClient& client) { return client.Room() && client.Room()->Members.size() == 2; }));
    server.reset();
    EXPECT_TRUE(allComeTo(
        [](RoomClient& client) { return client.CurrentPhase() == RoomClient::Phase::Disconnected; }));
}

struct Listener : Vantle::Trackable {
    void OnEvent(const EventNotice& event) {
        if (event.Code != EventNotice::SilenceCode) return;
        SilentSince = enet_time_get();
        SecondsLeft = event.Content;
    }
    void OnLost(RoomClient::Loss loss) { IsTimedOut = loss == RoomClient::Loss::Timeout; }
    enet_uint32 SilentSince = 0;
    std::string SecondsLeft;
    bool IsTimedOut = false;
};

// The library's clock is put forward, so that nobody has to wait.
TEST(RoomServerTest, WhoNoLongerHearsTheServerTakesTheOthersForSilentAndThenLosesThem) {
    RoomServer server({.Port = 0}, {});
    RoomClient clients[2];
    for (RoomClient& client : clients) client.Connect(RoomLink::To({.Port = server.Port()}), {});
    for (int round = 0; round < 2000 && !(clients[0].Room() && clients[1].Room()); ++round) {
        server.Serve(5);
        for (RoomClient& client : clients) {
            client.Poll();
            if (client.IsReady() && !client.Room()) client.Enter({RoomEntry::JoinOrCreate, "room"});
        }
    }
    ASSERT_TRUE(clients[0].Room() && clients[1].Room());

    Listener listener;
    clients[1].EventReceived.Add(&listener, &Listener::OnEvent);
    clients[1].ConnectionLost.Add(&listener, &Listener::OnLost);
    const enet_uint32 start = enet_time_get();
    for (int step = 0; step < 1000 && clients[1].Room(); ++step) {
        enet_time_set(start + enet_uint32(step) * 100);
        clients[1].RaiseEvent({.Content = "?"});
        clients[1].Poll();
    }
    EXPECT_NEAR((listener.SilentSince - start) / 1000.0, 4.5, 0.5)
        << "the player reads it within five seconds";
    EXPECT_NEAR((enet_time_get() - start) / 1000.0, 31, 3);
    EXPECT_TRUE(listener.IsTimedOut);
}

TEST(RoomServerTest, WhoIsSilentForHalfAMinuteLosesTheRoomAndTheOthersLearnWhy) {
    RoomServer server({.Port = 0}, {});
    RoomClient silent, other;
    for (RoomClient* client : {&silent, &other}) client->Connect(RoomLink::To({.Port = server.Port()}), {});
    for (int round = 0; round < 2000 && !(silent.Room() && other.Room()); ++round) {
        server.Serve(5);
        for (RoomClient* client : {&silent, &other}) {
            client->Poll();
            if (client->IsReady() && !client->Room()) client->Enter({RoomEntry::JoinOrCreate, "room"});
        }
    }
    ASSERT_TRUE(silent.Room() && other.Room());

    Listener listener;
    other.EventReceived.Add(&listener, &Listener::OnEvent);
    const enet_uint32 start = enet_time_get();
    for (int step = 0; step < 1000 && other.Room() && other.Room()->Members.size() == 2; ++step) {
        enet_time_set(start + enet_uint32(step) * 100);
        server.Serve(0);
        other.Poll();
    }
    EXPECT_NEAR((enet_time_get() - start) / 1000.0, 31, 3);
    EXPECT_EQ(listener.SecondsLeft, "0") << "he has lost his line, and not left";
}

TEST(RoomServerTest, OneAddressGetsOnlySoManyPlaces) {
    RoomServer server({.Port = 0}, {}, 2);
    RoomClient clients[3];
    for (RoomClient& client : clients) client.Connect(RoomLink::To({.Port = server.Port()}), {});
    const auto served = [&] { return std::ranges::count_if(clients, &RoomClient::IsReady); };
    for (int round = 0; round < 100; ++round) {
        server.Serve(1);
        for (RoomClient& client : clients) client.Poll();
    }
    EXPECT_EQ(served(), 2);
}

TEST(RoomServerTest, WhoDoesntListenIsDroppedBeforeItCostsMuch) {
    RoomServer server({.Port = 0}, RoomTable::Settings::WithoutLimits());
    RoomClient clients[2];
    for (RoomClient& client : clients) client.Connect(RoomLink::To({.Port = server.Port()}), {});
    const auto serve = [&](auto listeners) {
        server.Serve(1);
        for (RoomClient& client : listeners) {
            client.Poll();
            if (client.IsReady() && !client.Room()) client.Enter({RoomEntry::JoinOrCreate, "room"});
        }
    };
    const auto isFull = [&] { return clients[0].Room() && clients[0].Room()->Members.size() == 2; };
    for (int round = 0; round < 2000 && !isFull(); ++round) serve(std::span(clients));
    ASSERT_TRUE(isFull());
    size_t said = 0;
    for (; isFull() && said < 3 * RoomServer::MaxUnheardBytes; said += 60'000) {
        clients[0].RaiseEvent({.Content = std::string(60'000, 'x')});
        for (int round = 0; round < 10; ++round) serve(std::span(clients, 1));
    }
    EXPECT_NEAR(double(said), RoomServer::MaxUnheardBytes, 1e6);
    EXPECT_TRUE(clients[0].Room());
}

// Or they would have him dropped while his game loads.
TEST(RoomServerTest, AFullRoomCantSayMoreInHalfAMinuteThanOneInItMayLeaveUnheard) {
    struct Ear final : RoomTable::Outlet {
        void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override {
            if (client == 0) Line->Send(0, notice);
        }
        void Close(RoomTable::ClientId) override { ADD_FAILURE() << "says no more than he may"; }
        std::unique_ptr<PacketHost> Line = PacketHost::Listen({.Port = 0}, 1, RoomLimits::RequestBytes);
    };
    for (const size_t size : {1, 60'000}) {
        Ear ear;
        const auto sleeper = PacketHost::Connect({.Port = ear.Line->Port()}, RoomLimits::NoticeBytes);
        while (!ear.Line->Poll()) sleeper->Poll();
        RoomTable table(ear, {});
        const EnterRequest enter{RoomEntry::JoinOrCreate, "room", {.MaxPlayers = RoomLimits::Players}};
        for (RoomTable::ClientId client = 0; client < RoomLimits::Players; ++client) {
            table.Add(client);
            table.Receive(client, EncodeRequest(ConnectRequest{}));
            table.Receive(client, EncodeRequest(enter));
        }
        const std::string event = EncodeRequest(EventRequest{.Content = std::string(size, 'x')});
        const double cost = double(event.size() + 64) / 64;
        double said = 0;
        for (int second = 0; second <= 30; ++second) {
            table.Advance(60 + second);
            for (; said < 10'000 + 1000 * second; said += cost)
                for (const RoomTable::ClientId stranger : {1, 2, 3}) table.Receive(stranger, event);
        }
        EXPECT_GT(ear.Line->UnheardBytes(0), RoomServer::MaxUnheardBytes / 2) << size;
        EXPECT_LT(ear.Line->UnheardBytes(0), RoomServer::MaxUnheardBytes) << size;
    }
}

// Notes whom the table has dropped, and how late everybody hears his own words, which tell the time.
struct Doors final : RoomTable::Outlet {
    void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override {
        const std::optional<RoomNotice> heard = DecodeNotice(*notice);
        if (std::holds_alternative<JoinedNotice>(*heard)) JoinedAt[client] = Now;
        const auto* event = std::get_if<EventNotice>(&*heard);
        if (!event) return;
        LastHeard[client] = std::stod(event->Content);
        Lateness[client] = std::max(Lateness[client], Now - LastHeard[client]);
    }
    void Close(RoomTable::ClientId client) override { Closed.insert(client); }

    double Now = 0;
    std::set<RoomTable::ClientId> Closed;
    std::map<RoomTable::ClientId, double> JoinedAt, LastHeard, Lateness;
};

std::string WordsAt(double now, size_t size) {
    std::string words = std::to_string(now);
    words.resize(size, ' ');
    return EncodeRequest(EventRequest{1, ReceiverGroup::All, {}, words});
}

// An address may serve a whole school, or many customers of one mobile network.
TEST(RoomServerTest, WhoSaysAllThatAnAddressMayKeepsNobodyThereFromPlaying) {
    constexpr RoomTable::ClientId Player = 0, Newcomer = 1, FirstReturner = 2, Clients = 64;
    constexpr struct {
        size_t Size;
        RoomTable::ClientId FirstShouter;
        double MostSecondsLate;
    } Neighbourhoods[] = {{200, 3, 2}, {60'000, 3, 2}, {200, Clients, 5}};
    for (const auto& [size, firstShouter, mostSecondsLate] : Neighbourhoods) {
        Doors doors;
        RoomTable table(doors, {});
        const auto enter = [&](RoomTable::ClientId client) {
            table.Receive(client, EncodeRequest(EnterRequest{RoomEntry::Create, std::to_string(client)}));
        };
        const auto come = [&](RoomTable::ClientId client) {
            table.Add(client);
            table.Receive(client, EncodeRequest(ConnectRequest{}));
            enter(client);
        };
        double due[Clients] = {};
        come(Player);
        for (int step = 0; step < 20 * 40; ++step) {
            const double now = doors.Now = step / 20.0;
            table.Advance(now);
            // Each shouter says as much as he may, and a little more. If he is dropped, he comes again.
            for (RoomTable::ClientId shouter = firstShouter; shouter < Clients; ++shouter) {
                if (step == 0 || doors.Closed.erase(shouter) > 0) come(shouter);
                for (; due[shouter] <= now; due[shouter] += double(size + 90) / 64 / 1100)
                    table.Receive(shouter, WordsAt(now, size));
            }
            // The returners leave each room after a word, and every other of them closes his game.
            for (RoomTable::ClientId returner = FirstReturner; returner < firstShouter; ++returner) {
                if (step > 0 && doors.JoinedAt.erase(returner) == 0) continue;
                if (step == 0 || returner % 2 == 0) {
                    table.Remove(returner);
                    come(returner);
                } else {
                    table.Receive(returner, EncodeRequest(LeaveRequest{}));
                    enter(returner);
                }
                table.Receive(returner, WordsAt(now, size));
            }
            if (step == 20 * 10) come(Newcomer);
            for (const RoomTable::ClientId honest : {Player, Newcomer})
                if (step % 2 == 0 && doors.JoinedAt.contains(honest))
                    table.Receive(honest, WordsAt(now, 100));
        }
        EXPECT_FALSE(doors.Closed.contains(Player) || doors.Closed.contains(Newcomer)) << size;
        for (const auto& [honest, seconds] : {std::pair(Player, mostSecondsLate), {Newcomer, 8.}}) {
            EXPECT_LT(doors.Lateness[honest], seconds) << size;
            EXPECT_GT(doors.LastHeard[honest], doors.Now - seconds) << size;
        }
        EXPECT_LT(doors.JoinedAt[Newcomer], 10 + 15) << size;
    }
}

TEST(RoomServerTest, AWholeSchoolComesInOneMinuteAndPlays) {
    Doors doors;
    RoomTable table(doors, {});
    for (int tenth = 0; tenth < 2000; ++tenth) {
        table.Advance(doors.Now = tenth / 10.0);
        for (RoomTable::ClientId player = 0; player < RoomServer::MaxClientsOfAddress; ++player) {
            const int sinceArrival = tenth - int(player) * 10;
            if (sinceArrival == 0) {
                table.Add(player);
                table.Receive(player, EncodeRequest(ConnectRequest{}));
            } else if (sinceArrival == 1) {
                const std::string room = std::to_string(player / RoomLimits::Players);
                table.Receive(player, EncodeRequest(EnterRequest{RoomEntry::JoinOrCreate, room}));
            } else if (sinceArrival > 1) {
                table.Receive(player, WordsAt(doors.Now, 100));
            }
        }
    }
    EXPECT_EQ(doors.Closed.size(), 0u);
    for (const auto& [player, lateness] : doors.Lateness) EXPECT_EQ(lateness, 0) << player;
}

}  // namespace

}  // namespace Veskaran::VantleCommon

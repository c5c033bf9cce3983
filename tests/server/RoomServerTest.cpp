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
        if (event.Code == EventNotice::SilenceCode) SilentSince = enet_time_get();
    }
    void OnLost(RoomClient::Loss loss) { IsTimedOut = loss == RoomClient::Loss::Timeout; }
    enet_uint32 SilentSince = 0;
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

TEST(RoomServerTest, WhoIsSilentForHalfAMinuteLosesTheRoom) {
    RoomServer server({.Port = 0}, {});
    RoomClient client;
    client.Connect(RoomLink::To({.Port = server.Port()}), {});
    for (int round = 0; round < 2000 && !client.Room(); ++round) {
        server.Serve(5);
        client.Poll();
        if (client.IsReady() && !client.Room()) client.Enter({RoomEntry::Create, "room"});
    }
    ASSERT_EQ(server.Table().RoomCount(), 1u);

    const enet_uint32 start = enet_time_get();
    for (int step = 0; step < 1000 && server.Table().RoomCount() == 1; ++step) {
        enet_time_set(start + enet_uint32(step) * 100);
        server.Serve(0);
    }
    EXPECT_NEAR((enet_time_get() - start) / 1000.0, 31, 3);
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

// Or they would have him dropped in their place.
TEST(RoomServerTest, AFullRoomCantSayMoreAtOnceThanOneInItMayLeaveUnheard) {
    struct Ear final : RoomTable::Outlet {
        void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override {
            if (client == 0) UnheardBytes += notice->size() + 256;
        }
        void Close(RoomTable::ClientId) override { ++ClosedCount; }
        size_t UnheardBytes = 0, ClosedCount = 0;
    };
    for (const size_t size : {1, 60'000}) {
        Ear ear;
        RoomTable table(ear, {});
        const EnterRequest enter{RoomEntry::JoinOrCreate, "room", {.MaxPlayers = RoomLimits::Players}};
        for (RoomTable::ClientId client = 0; client < RoomLimits::Players; ++client) {
            table.Add(client, 0);
            table.Receive(client, EncodeRequest(ConnectRequest{}), 0);
            table.Receive(client, EncodeRequest(enter), 0);
        }
        const std::string event = EncodeRequest(EventRequest{.Content = std::string(size, 'x')});
        for (RoomTable::ClientId stranger = 1; stranger < RoomLimits::Players; ++stranger)
            while (ear.ClosedCount < stranger) table.Receive(stranger, event, 60);
        EXPECT_LT(ear.UnheardBytes, RoomServer::MaxUnheardBytes) << size;
    }
}

struct Doors final : RoomTable::Outlet {
    void Send(RoomTable::ClientId, const RoomTable::NoticeBytes&) override {}
    void Close(RoomTable::ClientId client) override { Closed.push_back(client); }
    std::vector<RoomTable::ClientId> Closed;
};

// Such as somebody in the same school, or customer of the same mobile network.
TEST(RoomServerTest, WhoSaysAllThatAnAddressMayDoesntHaveTheOthersThereDropped) {
    Doors doors;
    RoomTable table(doors, {});
    constexpr RoomTable::ClientId Player = 0, Shouters = 20;
    for (RoomTable::ClientId client = 0; client <= Shouters; ++client) {
        table.Add(client, 0);
        table.Receive(client, EncodeRequest(ConnectRequest{}), 0);
        const std::string room = client == Player ? "his own" : "another" + std::to_string(client);
        table.Receive(client, EncodeRequest(EnterRequest{RoomEntry::Create, room}), 0);
    }
    // Each as much as one may. Some are dropped, and the rest use up all that the address earns.
    const std::string shout = EncodeRequest(EventRequest{.Content = std::string(3120, 'x')});
    const std::string event = EncodeRequest(EventRequest{.Content = std::string(100, 'x')});
    for (double now = 0; now < 600; now += 0.05) {
        for (RoomTable::ClientId shouter = 1; shouter <= Shouters; ++shouter)
            table.Receive(shouter, shout, now);
        table.Receive(Player, event, now);
    }
    EXPECT_EQ(std::ranges::count(doors.Closed, Player), 0);
}

// Whoever is there already must not lay up so much that nothing is left for the next.
TEST(RoomServerTest, AWholeSchoolComesInOneMinuteAndPlays) {
    Doors doors;
    RoomTable table(doors, {});
    const std::string event = EncodeRequest(EventRequest{.Content = std::string(100, 'x')});
    for (int tenth = 0; tenth < 2000; ++tenth)
        for (RoomTable::ClientId player = 0; player < RoomServer::MaxClientsOfAddress; ++player) {
            const double now = tenth / 10.0;
            const int sinceArrival = tenth - int(player) * 10;
            if (sinceArrival == 0) {
                table.Add(player, now);
                table.Receive(player, EncodeRequest(ConnectRequest{}), now);
            } else if (sinceArrival == 1) {
                const std::string room = std::to_string(player / RoomLimits::Players);
                table.Receive(player, EncodeRequest(EnterRequest{RoomEntry::JoinOrCreate, room}), now);
            } else if (sinceArrival > 1) {
                table.Receive(player, event, now);
            }
        }
    EXPECT_EQ(doors.Closed.size(), 0u);
}

}  // namespace

}  // namespace Veskaran::VantleCommon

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

}  // namespace

}  // namespace Veskaran::VantleCommon

// Rooms that the accounts' back-end has a hand in.

#include <thread>

#include "client/hub/online/MatchmakingPlayFabClient.h"
#include "client/hub/online/NetworkAuthPhotonPlayFab.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/vnet/MatchmakingVNet.h"
#include "net/vnet/NetworkRoomVNetServer.h"
#include "services/account/Account.h"
#include "services/playfab/BackendLinks.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace VantleCommon;

// Each test body starts with the program already running, because the constructor starts it.
// Nobody has called Login by then, so a test decides for itself when an account comes into play.
class AccountRoomsTest : public RunningGame {
protected:
    AccountRoomsTest() { StartProgram(); }

    template <class BackEnd>
    static BackEnd& New() {
        return Vantle::World::NewObject("BackEnd").AddComponent<BackEnd>();
    }
    static void SignIn() {
        // Login(true) may create the account if there is none. A failed ASSERT_TRUE leaves only
        // this function, so the calling test would go on without an account.
        Account::Current().Login(true);
        ASSERT_TRUE(RunUntil([] { return Account::Current().IsLoggedIn(); }));
    }
};

TEST_F(AccountRoomsTest, TheBackEndNamesAServerAndATicketForIt) {
    MatchmakingVNet& server = New<MatchmakingVNet>();
    // Port 0 lets the system pick a free port. The real number is known only once the room is
    // created, which is why the operator's file is written after that and reads it from Server().
    server.Port = 0;
    // Accepts a ticket only if there is one and it isn't the account's own session ticket. The
    // client must therefore show what the back-end gave it for this server.
    server.CheckTicket = [](const ClientRequestLoginMessage& login, auto answer) {
        answer(!login.AuthTicket.empty() && login.AuthTicket != Account::Current().SessionTicket);
    };
    server.CreateServerRoom("127.0.0.1");
    Vantle::ReplaceFile(
        Vantle::DataFolder() / "backend/operator.json",
        R"({"GameServer": {"ServerHostname": "127.0.0.1", "LobbyID": "hall", "ServerPort": )" +
            std::to_string(server.Server()->Port()) + "}}");
    PlayFabClient::Instance()->SetLink(MakeLocalLink());

    MatchmakingPlayFabClient& client = New<MatchmakingPlayFabClient>();
    EXPECT_FALSE(client.Connect("1", ""));
    SignIn();
    ASSERT_TRUE(client.Connect("1", ""));
    client.JoinRoom("hall");
    // Leaves before a frame has run, so the answer to the join comes too late. A second later it
    // must not have put the client into a room.
    client.LeaveRoom();
    Seconds(1);
    EXPECT_FALSE(client.Room());

    struct Entry : Vantle::Trackable {
        // Notes how many players are known at the very moment of the event. The expected {0} says
        // that the event came once and before any player, so the wait below also asks for
        // Player().
        void OnJoinedRoom() { PlayerCounts.push_back(BackEnd->Players().size()); }
        const Matchmaking* BackEnd = nullptr;
        std::vector<size_t> PlayerCounts;
    } entry;
    entry.BackEnd = &client;
    client.JoinedRoom.Add(&entry, &Entry::OnJoinedRoom);
    client.JoinRandomRoom(QuorvelEngine::GameLobbyType::Public);
    ASSERT_TRUE(RunUntil([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return client.IsInRoom() && client.Player();
    }));
    EXPECT_EQ(entry.PlayerCounts, std::vector<size_t>{0}) << "the login's answer enters the room";
    EXPECT_EQ(client.Player()->Name(), Account::Current().DisplayName);
}

// Each countdown asks for the brawl's rules, and the player's own requests would wait for all of them.
TEST_F(AccountRoomsTest, CountdownsWithoutEndDontKeepTheAccountBusy) {
    struct Link : BackendLink {
        explicit Link(int& calls) : Calls(calls) {}
        void Send(const std::string&, const std::string&, const std::string&) override { ++Calls; }
        std::optional<BackendAnswer> Receive() override {
            return BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable, ""});
        }
        int& Calls;
    };
    SignIn();
    // Requests left over from signing in would otherwise go to the new link and be counted there.
    ASSERT_TRUE(RunUntil([] { return PlayFabClient::Instance()->IsIdle(); }));
    int calls = 0;
    PlayFabClient::Instance()->SetLink(std::make_unique<Link>(calls));
    // A hundred calls in a row may lead to one request only. That request fails, and the next
    // hundred must ask once more, so the count goes from 1 to 2 and not to 200.
    for (const int expected : {1, 2}) {
        for (int countdown = 0; countdown < 100; ++countdown) Hub().GetBrawlHouseRules();
        Frames(3);
        EXPECT_EQ(calls, expected);
    }
}

TEST_F(AccountRoomsTest, OnlyASignedInPlayerGetsATokenToShow) {
    MatchmakingPhoton& rooms = New<MatchmakingPhoton>();
    // Sits on the same scene object as the rooms, and its result is read from their Login values
    // below.
    auto& authorization = rooms.SceneObject().AddComponent<NetworkAuthPhotonPlayFab>();
    // Without an account the check is over at once, with a refusal and without a single frame.
    // After signing in it has to be waited for.
    authorization.CheckUserAuthorised(nullptr);
    EXPECT_TRUE(authorization.IsAuthComplete() && !authorization.IsUserAuthorized());

    SignIn();
    authorization.CheckUserAuthorised(nullptr);
    ASSERT_TRUE(RunUntil([&] { return authorization.IsAuthComplete(); }));
    EXPECT_TRUE(authorization.IsUserAuthorized());
    EXPECT_EQ(rooms.Login["username"], Account::Current().Id);
    EXPECT_NE(rooms.Login["token"], "");
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

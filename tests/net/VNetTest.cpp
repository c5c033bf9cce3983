#include <gtest/gtest.h>
#include <thread>
#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/messages/MessagingDirect.h"
#include "net/relay/RelayMessages.h"
#include "net/session/PlayerSetup.h"
#include "net/vnet/MatchmakingVNet.h"
#include "net/vnet/NetworkRoomVNetServer.h"
#include "net/vnet/NetworkTransportVNetLL.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

namespace {

class VNetTest : public testing::Test, public Vantle::Trackable {
public:
    void OnMessage(const NetworkPlayerPtr& sender) { _heard.push_back(sender->Name()); }
    void OnState(const NetworkPlayerPtr& sender, QuorvelEngine::PlayerId, QuorvelEngine::PlayerGameState) {
        OnMessage(sender);
    }
    void OnBytes(const NetworkPlayerPtr&, std::string_view bytes, bool) { _heard.emplace_back(bytes); }

protected:
    ~VNetTest() override { Vantle::World::Clear(); }

    MatchmakingVNet& NewBackEnd(const std::string& account, const std::string& ticket, uint16_t port) {
        auto& backEnd = Vantle::World::NewObject(account).AddComponent<MatchmakingVNet>();
        backEnd.Port = port;
        backEnd.NewLogin = [=] { return ClientRequestLoginMessage{account, ticket, "Name " + account}; };
        backEnd.CheckTicket = [](const ClientRequestLoginMessage& login, auto answer) {
            answer(login.AuthTicket == "good");
        };
        return backEnd;
    }
    static bool RunUntil(const std::function<bool()>& isDone) {
        for (int frame = 0; frame < 10'000 && !isDone(); ++frame) {
            Vantle::World::RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isDone();
    }

    std::vector<std::string> _heard;
};

TEST_F(VNetTest, TheServerAdmitsGoodTicketsAndTellsANewcomerEverything) {
    MatchmakingVNet& creator = NewBackEnd("A1", "good", 0);
    creator.CreateRoom("127.0.0.1", {}, 4, true, true);
    ASSERT_TRUE(RunUntil([&] { return creator.IsInRoom(); }));
    creator.Player()->SetRank(7);
    ASSERT_TRUE(RunUntil([&] { return creator.Server()->MasterPlayer()->Rank() == 7; }));

    for (const auto& [account, ticket] : {std::pair("B2", "bad"), {"A1", "good"}, {"no digits", "good"}}) {
        MatchmakingVNet& refused = NewBackEnd(account, ticket, creator.Server()->Port());
        refused.JoinRoom("127.0.0.1");
        EXPECT_TRUE(RunUntil([&] { return !refused.Room(); })) << account;
    }
    MatchmakingVNet& guest = NewBackEnd("B2", "good", creator.Server()->Port());
    guest.JoinRoom("127.0.0.1");
    ASSERT_TRUE(RunUntil([&] { return guest.IsInRoom() && creator.JoinedRelayPlayers().size() == 2; }));
    EXPECT_EQ(guest.MasterPlayer()->Rank(), 7);
    EXPECT_EQ(guest.Room()->GameGuid(), creator.Room()->GameGuid());

    RelayMessages::EnterPeerState::EventFrom.Add(this, &VNetTest::OnMessage);
    RelayMessages::EnterPeerState::Create()->SendToMaster(guest.MessagingDirect());
    ASSERT_TRUE(RunUntil([&] { return _heard.size() == 1; }));
    RelayMessages::EnterPeerState::Create()->SendToOthers(creator.MessagingDirect());
    ASSERT_TRUE(RunUntil([&] { return _heard.size() == 2; }));
    // A message that all may hear can also be sent to the server alone.
    using State = QuorvelVantle::PlayerSetup::NetworkMessages::SetPlayerGameState;
    State::EventFrom.Add(this, &VNetTest::OnState);
    State::Create(QuorvelEngine::PlayerId::Player2, QuorvelEngine::PlayerGameState::PreGameReady)
        ->SendToMaster(guest.MessagingDirect());
    ASSERT_TRUE(RunUntil([&] { return _heard.size() == 3; }));
    EXPECT_EQ(_heard, (std::vector<std::string>{"Name B2", "Name A1", "Name B2"}));
    guest.LeaveRoom();
    EXPECT_TRUE(RunUntil([&] { return creator.Peers().empty(); }));
}

TEST_F(VNetTest, IdsArePackedExceptForThatOfAPacketsSender) {
    using namespace std::string_literals;
    const ServerPlayerJoinedMessage joined{300, "Al", true};
    const NetworkRoomVNetData room{"r", 4};
    const VNetCustomMessage custom{300, "x"};
    EXPECT_EQ(EncodeVNetPacket(ServerMsgType::ServerPlayerJoined, joined), "\xcb\0\xac\2\2Al\1"s);
    EXPECT_EQ(EncodeVNetPacket(ServerMsgType::ServerCompleteLogin, room), "\xc9\0\1r\4"s);
    EXPECT_EQ(EncodeVNetPacket(ServerMsgType::CustomMessage, custom), "\xfa\0\x2c\1\0\0\0\0\0\0\1x"s);
}

TEST_F(VNetTest, PacketsFromPeerToPeerWaitForTheAddressAndKeepTheirOrder) {
    auto& backEnd = Vantle::World::NewObject("Network").AddComponent<MatchmakingPhoton>();
    NetworkTransportVNetLLByIP transport(backEnd, {.Port = 0});
    transport.ReceiveHandler = {this, &VNetTest::OnBytes};
    backEnd.Connect("1", "Own");
    Vantle::World::RunFrame();
    backEnd.CreateRoom("room", {}, 4, false, true);
    Vantle::World::RunFrame();

    const std::vector<std::string> packets{std::string(300, 'a'), std::string(3000, 'b'), "c"};
    EXPECT_EQ(backEnd.Player()->IPAddress(), "127.0.0.1");
    backEnd.Player()->SetIPAddress("");
    for (const std::string& packet : packets) transport.SendToPlayer(backEnd.Player(), packet);
    transport.Update();
    backEnd.Player()->SetIPAddress("127.0.0.1");
    RunUntil([&] { return transport.Update(), _heard.size() == packets.size(); });
    EXPECT_EQ(_heard, packets);
}

}  // namespace

}  // namespace Veskaran::VantleCommon

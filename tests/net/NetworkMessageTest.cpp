#include <gtest/gtest.h>
#include "net/NetworkMessageList.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/NetworkMessageCache.h"
#include "net/relay/RelayMessages.h"

namespace Veskaran::VantleCommon {

namespace {

using Relay = RelayMessages;

TEST(NetworkSerializerCompactTest, AWrappedMessageArrivesWholeOrNotAtAll) {
    const NetworkSerializerCompact serializer(AllNetworkMessages());
    const auto inner = Relay::RelayPing::Create(nullptr, 5, 0.25f);
    inner->Receipt = {.Targets = MessageTarget::All, .PeerId = 300, .HostId = -1};
    const auto outer = Relay::HostMessage::Create(inner);
    const std::string bytes = serializer.Serialize(*outer);
    std::string error;
    const NetworkMessagePtr read = serializer.Deserialize(bytes, nullptr, error);
    ASSERT_TRUE(read) << error;
    NetworkMessage& wrapped = **std::get<NetworkMessagePtr*>(read->Params()[0]);
    EXPECT_EQ(wrapped.ToString(), "C#300,  => All, RelayPing");
    EXPECT_EQ(serializer.Serialize(*read), bytes);

    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(serializer.Deserialize(bytes.substr(0, length), nullptr, error)) << length;
    EXPECT_FALSE(
        serializer.Deserialize(serializer.Serialize(*Relay::PeerMessage::Create(outer)), nullptr, error));
    EXPECT_FALSE(
        NetworkSerializerCompact(AllNetworkMessages().subspan(1)).Deserialize(bytes, nullptr, error));
    EXPECT_TRUE(error.starts_with("Serializer headers do not match"));
    EXPECT_EQ(NetworkSerializerCompact::GetTypeListHashCode(std::vector<std::string>{"abc"}), 96943);
}

TEST(NetworkMessageCacheTest, AHoleHoldsBackWhatFollowsIt) {
    NetworkMessageCache cache;
    const NetworkMessagePtr first = Relay::EnterHostState::Create(), second = Relay::EnterHostState::Create();
    EXPECT_TRUE(cache.AddMessage(2, second));
    for (const int refused : {2, 0, INT32_MIN, 1'000'000, INT32_MAX})
        EXPECT_FALSE(cache.AddMessage(refused, first)) << refused;
    EXPECT_FALSE(cache.AdvanceReadyMessage());
    EXPECT_EQ(cache.FindNextMessageIndex(1), 2);
    EXPECT_TRUE(cache.IsResendDue(0.02f));
    EXPECT_FALSE(cache.IsResendDue(0.5f));

    cache.AddMessage(1, first);
    EXPECT_EQ(cache.AdvanceReadyMessage(), first);
    cache.PurgeTo(INT32_MAX);
    EXPECT_FALSE(cache.AddMessage(1, first));
    EXPECT_EQ(cache.PopReadyMessage(), second);
    EXPECT_EQ(cache.FirstMessageId(), 3);
}

}  // namespace

}  // namespace Veskaran::VantleCommon

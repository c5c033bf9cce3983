#include <gtest/gtest.h>
#include "common/saving/Compact.h"
#include "common/saving/SavedMath.h"
#include "net/NetworkMessageList.h"
#include "net/messages/NetworkGuid.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/NetworkMessageCache.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPropertyCollection.h"

namespace Veskaran::VantleCommon {

namespace {

using Relay = RelayMessages;

TEST(NetworkSerializerCompactTest, AWrappedMessageArrivesWholeOrNotAtAll) {
    const NetworkSerializerCompact serializer = *NewNetworkSerializer("Player");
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
    EXPECT_FALSE(NewNetworkSerializer("Other")->Deserialize(bytes, nullptr, error));
    EXPECT_TRUE(error.starts_with("Serializer headers do not match"));
    EXPECT_EQ(Common::WireTypes::GetTypeListHashCode(std::vector<std::string>{"abc"}), 96943);
}

struct Tick : NetworkMessageOf<Tick, int> {};
struct Launch : NetworkMessageOf<Launch, NetworkGuid> {};

// By their sorted names, the last first: int32 is 3; Tick 4, and what it needs: the parameters 5 and the
// receipt 6.
TEST(NetworkSerializerCompactTest, TheBytesAreTheseOnEveryPeer) {
    using namespace std::string_literals;
    const NetworkMessageClass* const ticks[] = {&Tick::StaticClass()};
    const auto tick = Tick::Create(5);
    tick->Receipt = {.Targets = MessageTarget::All, .DirectId = 3};
    EXPECT_EQ(NetworkSerializerCompact(ticks, "Player").Serialize(*tick).substr(4),
              "\4\6"s + std::string(16, '\0') +
                  "\1\3\0\0\0"
                  "\5\2"
                  "\3\5\0\0\0"s);

    const NetworkMessageClass* const launches[] = {&Launch::StaticClass()};
    const auto launch = Launch::Create(NetworkGuid("04030201-0605-0807-090a-0b0c0d0e0f10"));
    EXPECT_TRUE(NetworkSerializerCompact(launches, "Player")
                    .Serialize(*launch)
                    .ends_with("\1\2\3\4\5\6\7\x08\x09\x0a\x0b\x0c\x0d\x0e\x0f\x10"));

    const Vantle::Quaternion rotation{1, 2, 3, 4};
    const float wFirst[] = {4, 1, 2, 3};
    Common::CompactWriter writer;
    writer.Value(rotation);
    EXPECT_EQ(writer.Take(), std::string(reinterpret_cast<const char*>(wFirst), sizeof wFirst));

    Tick::EnableParameterTracing = true;
    EXPECT_EQ(tick->ToString(), "D#3,  => All, Tick, (5,)");
}

TEST(NetworkPropertyTest, AValueHasTheBytesOfItsKeysClass) {
    using namespace std::string_literals;
    const int rank = 300, negative = -2;
    const float half = 2.5f;
    const std::string name = "Zo\u00eb", noGuid = "123";
    EXPECT_EQ(NetworkPropertyInt32("").ConvertToBytes(rank), "\x2c\1\0\0"s);
    EXPECT_EQ(NetworkPropertyInt16("").ConvertToBytes(half), "\2\0"s);
    EXPECT_EQ(NetworkPropertyBool("").ConvertToBytes(rank), "\1");
    EXPECT_EQ(NetworkPropertyByte("").ConvertToBytes(rank), std::nullopt);
    EXPECT_EQ(NetworkPropertyString("", 2).ConvertToBytes(name), "Zo?");
    EXPECT_EQ(NetworkPropertyGuid("").ConvertToBytes(noGuid), std::nullopt);

    int read = 0;
    std::string guid;
    EXPECT_TRUE(
        NetworkPropertyInt64("").ConvertFromBytes(*NetworkPropertyInt64("").ConvertToBytes(negative), read));
    EXPECT_EQ(read, negative);
    EXPECT_FALSE(NetworkPropertyInt32("").ConvertFromBytes("abc", read));
    NetworkPropertyGuid("").ConvertFromBytes(std::string(15, 'x'), guid);
    EXPECT_EQ(guid, "00000000-0000-0000-0000-000000000000");

    EXPECT_TRUE(NetworkRoomProperties().FindProperty("GameplayModifier19"));
    EXPECT_FALSE(NetworkRoomPropertiesPSN().FindProperty("IsVisible") ||
                 NetworkPlayerPropertiesPSN().FindProperty("IPAddress"));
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

// A relay's host may say for ever that somebody still needs them all.
TEST(NetworkMessageCacheTest, OnlyTheLastMessagesAreKeptForWhoeverLagsBehind) {
    NetworkMessageCache cache;
    for (int id = 1; id <= 2 * NetworkMessageCache::MaxLead; ++id) {
        cache.AddMessage(id, Relay::EnterHostState::Create());
        cache.AdvanceReadyMessage();
    }
    cache.PurgeDispatched();
    EXPECT_EQ(cache.Count(), NetworkMessageCache::MaxLead);
}

}  // namespace

}  // namespace Veskaran::VantleCommon

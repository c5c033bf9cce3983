/*
 * Checks the wire form of events and values from both ends. One test sends enumeration values
 * through EncodeEvent and DecodeEvent, the other compares the first bytes from a CompactWriter
 * with a prefix built by hand and then reads the value back. Both take their type numbers from
 * EventWireTypes() and give the same table to writing and reading.
 */
#include "engine/events/EventWire.h"

#include <gtest/gtest.h>

#include "common/saving/Compact.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(EventWireTest, OnlyKnownValuesOfEnumerationsArrive) {
    const Common::WireTypes types(EventWireTypes());
    const struct {
        PhaseType Phase;
        bool Arrives;
    } cases[] = {{PhaseType::Night, true}, {PhaseType::Both, true}, {PhaseType(77), false}};
    for (const auto& [phase, arrives] : cases) {
        NetworkGameEvent sent(NetworkGameEvents::ChangePhaseComplete::Class(), {EventParameter::Of(phase)});
        sent.FromPlayer = PlayerId::Player1;
        std::string error;
        // The result and the error text must agree: an event comes with an empty error, a null
        // pointer with a filled one. The string is new for each case, so no earlier failure shows
        // through.
        EXPECT_EQ(DecodeEvent(EncodeEvent(sent, types), types, error) != nullptr, arrives) << NameOf(phase);
        EXPECT_EQ(error.empty(), arrives);
    }
}

TEST(EventWireTest, ACompoundRecordFollowsItsTypeAndAPlainOneDoesNot) {
    const Common::WireTypes types(EventWireTypes());
    const std::vector<NetworkDiceLaunchInfo> launches{{.DiceInstanceId = InstanceId(7),
                                                       .InitialPosition = {},
                                                       .InitialRotation = {},
                                                       .Force = {},
                                                       .Torque = {}}};
    Common::CompactWriter written(&types), expected;
    written.Value(launches);
    expected.Packed(types.IdOf(Common::TypeOf<std::vector<NetworkDiceLaunchInfo>>()));
    expected.Packed(2);
    expected.Packed(types.IdOf(Common::TypeOf<NetworkDiceLaunchInfo>()));
    // The id 7 takes four bytes, the lowest first. The length is given because the literal
    // contains zero bytes. No type number stands between the record's own and this id.
    expected.Bytes("\7\0\0\0", 4);
    const std::string bytes = written.Take();
    EXPECT_TRUE(bytes.starts_with(expected.Take()));

    std::vector<NetworkDiceLaunchInfo> read;
    Common::CompactReader reader(bytes, &types);
    ASSERT_TRUE(reader.Value(read) && reader.End());
    EXPECT_EQ(read.at(0).DiceInstanceId, InstanceId(7));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

#include "engine/events/EventWire.h"

#include <gtest/gtest.h>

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
        EXPECT_EQ(DecodeEvent(EncodeEvent(sent, types), types, error) != nullptr, arrives) << NameOf(phase);
        EXPECT_EQ(error.empty(), arrives);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

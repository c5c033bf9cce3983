#pragma once

#include <string>
#include <string_view>

#include "common/core/ObjectRegion.h"
#include "engine/events/NetworkGameEvent.h"

namespace Veskaran::QuorvelEngine {

// An event as it travels between peers.
std::string EncodeEvent(const NetworkGameEvent& networkGameEvent);

// Null, with the reason in "error", for an unknown kind of event and for parameters that aren't those of its
// kind.
NetworkGameEventPtr DecodeEvent(std::string_view bytes, Common::ObjectRegion& region, std::string& error);

}  // namespace Veskaran::QuorvelEngine

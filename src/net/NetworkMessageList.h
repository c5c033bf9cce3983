#pragma once

#include <span>

namespace Veskaran::VantleCommon {

struct NetworkMessageClass;

// Every kind of message that may travel.
std::span<const NetworkMessageClass* const> AllNetworkMessages();

}  // namespace Veskaran::VantleCommon

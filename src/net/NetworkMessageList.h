#pragma once

#include <memory>
#include <span>
#include <string_view>

namespace Veskaran::VantleCommon {

class NetworkSerializerCompact;
struct NetworkMessageClass;

std::span<const NetworkMessageClass* const> AllNetworkMessages();

// For every kind of message and match event that may travel, in a back-end whose players are of that class.
std::unique_ptr<NetworkSerializerCompact> NewNetworkSerializer(std::string_view playerClass);

}  // namespace Veskaran::VantleCommon

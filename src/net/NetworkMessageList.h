#pragma once

#include <memory>
#include <string_view>

namespace Veskaran::VantleCommon {

class NetworkSerializerCompact;

// For every kind of message and match event that may travel, in a back-end whose players are of that class.
std::unique_ptr<NetworkSerializerCompact> NewNetworkSerializer(std::string_view playerClass);

}  // namespace Veskaran::VantleCommon

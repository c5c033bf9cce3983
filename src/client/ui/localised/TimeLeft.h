#pragma once

#include <chrono>
#include <string>

namespace Veskaran::QuorvelVantle {

// The two largest units of a time of a minute or more: "2d 23h", "0h 59m".
std::string TimeLeftText(std::chrono::seconds left);

}  // namespace Veskaran::QuorvelVantle

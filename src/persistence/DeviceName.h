#pragma once

#include <string>

namespace Veskaran::VantleCommon {

// Tells this device from all others. Whoever copies the data folder to another machine has another device.
std::string NameOfDevice();

}  // namespace Veskaran::VantleCommon

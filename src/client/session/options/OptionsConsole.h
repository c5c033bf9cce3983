#pragma once

#include <string>
#include <vector>

namespace Veskaran::QuorvelVantle {

class OptionsController;

// Offers the settings in the developers' console, where the platform has one. Gives the commands' names, for
// the caller to remove before the options end.
std::vector<std::string> RegisterOptionsConsoleVariables(OptionsController& options);

}  // namespace Veskaran::QuorvelVantle

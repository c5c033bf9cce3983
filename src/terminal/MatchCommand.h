#pragma once

#include <string>
#include <vector>

namespace Veskaran::QuorvelEngine {

// Plays matches between computer players in the terminal:
//     match [--seed N] [--matches M] [--players 1..4] [--quiet]
// Returns the exit status: 0 when every match ended in a victory and nothing went wrong.
int RunMatchCommand(const std::vector<std::string>& arguments);

}  // namespace Veskaran::QuorvelEngine

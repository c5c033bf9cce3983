#pragma once

#include <string>
#include <vector>

namespace Veskaran::QuorvelEngine {

// Plays many matches between computer players and shows a designer how the content plays:
//     balance [--seed N] [--matches M]
// Returns the exit status: 0 when every match ended in a victory and nothing went wrong.
int RunBalanceCommand(const std::vector<std::string>& arguments);

}  // namespace Veskaran::QuorvelEngine

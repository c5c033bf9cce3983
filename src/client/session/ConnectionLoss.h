#pragma once

#include <string>

namespace Veskaran::QuorvelVantle {

// Whoever reads that the connection is lost reads also what becomes of the match, the search or the room. Any
// other message stays. Ask while the session is still where it has failed.
std::string WhatBecomesOfSession(const std::string& message);

// The server is silent, and is given up after so many more seconds.
std::string WhatSilenceMeans(int secondsLeft);

}  // namespace Veskaran::QuorvelVantle

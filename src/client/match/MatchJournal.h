#pragma once

#include <string>

namespace Veskaran::QuorvelEngine {
class NetworkGameEventManager;
}

namespace Veskaran::QuorvelVantle {

// Writes the match's events, if they are being kept (the flag -journal), as a JSON array into a file that is
// named after the moment. A failure is only logged.
void WriteJournal(const QuorvelEngine::NetworkGameEventManager& events, const std::string& folder);

}  // namespace Veskaran::QuorvelVantle

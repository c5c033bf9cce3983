#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Veskaran::QuorvelVantle {

void RegisterAudioComponents();
// Reports every event path in the authored files that no bank has.
void CheckEventPaths(QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle

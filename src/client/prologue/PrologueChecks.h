#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Veskaran::QuorvelVantle {

// Reports every key by which a script hides, shows or points at a part of the interface that nothing carries.
// The step itself would pass over it in silence.
void CheckPrologueElementKeys(QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle

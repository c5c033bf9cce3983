#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Veskaran::QuorvelVantle {

// Reports each screen that the code opens by name, and that the menus lack.
void CheckNamedScreens(QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle

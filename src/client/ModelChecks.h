#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
class GameDatabase;
}

namespace Veskaran::QuorvelVantle {

// Reports each record that has no model, and each figure that lacks a skin or a notice that views wait for.
void CheckModels(const QuorvelEngine::GameDatabase& database, QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle

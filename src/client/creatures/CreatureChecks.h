#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
class GameDatabase;
}

namespace Veskaran::QuorvelVantle {

// No wait of a creature's view has a time-out: each needs a state of the graph that its parameter leads to,
// whose clip sends its notice. Also checks the templates and effects that creatures and cards name.
void CheckCreatures(const QuorvelEngine::GameDatabase& database, QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle

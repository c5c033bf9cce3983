#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
class GameDatabase;
}

namespace Veskaran::VantleCommon {

// Reports each clan and hero whose matches no statistic counts.
void CheckUserStats(const QuorvelEngine::GameDatabase& database, QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::VantleCommon

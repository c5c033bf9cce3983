#include "client/ui/localised/TimeLeft.h"

#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;
using namespace std::chrono_literals;

std::string TimeLeftText(std::chrono::seconds left) {
    if (left >= 24h) return StringTable::Text("UI_TIME_DAYS_HOURS", int(left / 24h), int(left % 24h / 1h));
    return StringTable::Text("UI_TIME_HOURS_MINUTES", int(left / 1h), int(left % 1h / 1min));
}

}  // namespace Veskaran::QuorvelVantle

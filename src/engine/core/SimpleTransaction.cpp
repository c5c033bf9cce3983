/*
 * Logs a continuation that came too late, naming the source file without its folders and the line
 * that added it.
 */
#include "engine/core/SimpleTransaction.h"

#include <filesystem>

#include "common/logging/Log.h"

namespace Veskaran::QuorvelEngine {

void ReportLostContinuation(const std::source_location& place) {
    Log::Error("What {0}:{1} adds to a transaction that is completing is lost",
               std::filesystem::path(place.file_name()).filename().string(), place.line());
}

}  // namespace Veskaran::QuorvelEngine

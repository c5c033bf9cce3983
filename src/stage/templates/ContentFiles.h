#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/content/ContentNode.h"
#include "data/content/ContentReport.h"

// The authored files that the stage reads, by their paths below content/.
namespace Vantle {

std::optional<std::string> ReadContentFile(std::string_view path);
// The paths that begin so, in order.
std::vector<std::string> ListContentFiles(std::string_view prefix);

// A mistake in the text is reported, and gives an empty object.
Veskaran::QuorvelEngine::ContentNode ParseContentFile(const std::string& path, std::string_view text,
                                                      Veskaran::QuorvelEngine::ContentReport& report);
// Writes each mistake into the log as an error, only the first time that it is met.
void LogMistakes(const Veskaran::QuorvelEngine::ContentReport& report);

}  // namespace Vantle

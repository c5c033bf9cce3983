#include "client/hud/feed/StatusFeedSaveGameData.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(StatusFeedSavedLine, StringTableId, ReplacementKeys, ReplacementValues)
SAVED_MEMBERS(StatusFeedSaveGameData, Lines)

StatusFeedSavedLine::StatusFeedSavedLine(std::string_view stringTableId, const LineReplacements& replacements)
    : StringTableId(stringTableId) {
    for (const auto& [key, value] : replacements) {
        ReplacementKeys.push_back(key);
        ReplacementValues.push_back(value);
    }
}

LineReplacements StatusFeedSavedLine::Replacements() const {
    LineReplacements replacements;
    for (size_t i = 0; i < std::min(ReplacementKeys.size(), ReplacementValues.size()); ++i)
        replacements.push_back({ReplacementKeys[i], ReplacementValues[i]});
    return replacements;
}

}  // namespace Veskaran::QuorvelVantle

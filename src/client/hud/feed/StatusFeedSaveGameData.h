#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "localisation/GameLocalization.h"

namespace Veskaran::QuorvelVantle {

using LineReplacements = std::vector<QuorvelEngine::GameLocalization::Replacement>;

// A line of the feed before it is put into words, so that it can be shown again in another language.
struct StatusFeedSavedLine {
    StatusFeedSavedLine() = default;
    StatusFeedSavedLine(std::string_view stringTableId, const LineReplacements& replacements);

    // The words for the line's tags. A damaged save gives as many as have both key and value.
    LineReplacements Replacements() const;

    std::string StringTableId;
    std::vector<QuorvelEngine::GameLocalization::ReplacementKey> ReplacementKeys;
    std::vector<std::string> ReplacementValues;

    SAVED_RECORD(StatusFeedSavedLine)
};

struct StatusFeedSaveGameData {
    std::vector<StatusFeedSavedLine> Lines;  // the oldest first

    SAVED_RECORD(StatusFeedSaveGameData)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <map>
#include <string>
#include <vector>

#include "localisation/StringTableLanguage.h"

namespace Veskaran::QuorvelEngine {
class ContentReport;
class GameDatabase;
}

namespace Veskaran::QuorvelVantle {

using TextsByKey = std::map<std::string, std::string>;

// Reports the keys that templates name and heroes speak and that have no text, and for each language what
// CheckTranslation finds.
void CheckTexts(const QuorvelEngine::GameDatabase& database, QuorvelEngine::ContentReport& report);

// A translation has every text but those of the quests' records, which it may leave English; each with the
// same places to fill in; and nothing that English lacks.
std::vector<std::string> CheckTranslation(const TextsByKey& translation, const TextsByKey& english,
                                          const TextsByKey& ofRecords);

// The English of all that a language's table lacks, as rows for it; with the header, if there is no table
// yet.
std::vector<std::string> ListUntranslated(const QuorvelEngine::GameDatabase& database,
                                          VantleCommon::StringTableLanguage language);

}  // namespace Veskaran::QuorvelVantle

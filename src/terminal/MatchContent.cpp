/*
 * Fetches the shared database, builds the match config from it and reports the database's
 * mistakes, which make the content unsound but don't stop a match.
 */
#include "terminal/MatchContent.h"

#include <cstdio>

#include "assets/GameDatabaseManager.h"
#include "assets/MatchConfig.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelEngine {

MatchContent::MatchContent()
    : _database(*GameDatabaseManager::Instance()), _config(SetupGameConfig(_database)) {
    const std::vector<std::string>& mistakes = GameDatabaseManager::Instance()->Mistakes();
    for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
    if (!_config) std::fprintf(stderr, "There is no content to play with. The log tells why.\n");
    _isSound = mistakes.empty();
}

// Defined here because the unique_ptr must know the whole GameConfig to delete it.
MatchContent::~MatchContent() = default;

void MatchContent::ReadTexts() const {
    VantleCommon::StringTable::Instance()->SetLanguage(VantleCommon::StringTableLanguage::English);
}

}  // namespace Veskaran::QuorvelEngine

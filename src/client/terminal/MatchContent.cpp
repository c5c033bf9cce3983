/*
 * Takes the database from its manager, sets up the configuration from it and prints the mistakes
 * found to the standard error stream. A single mistake makes the content unsound. ReadTexts is a
 * separate step, for callers that need the English texts.
 */
#include "client/terminal/MatchContent.h"

#include <cstdio>

#include "assets/GameDatabaseManager.h"
#include "assets/MatchConfig.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelEngine {

MatchContent::MatchContent()
    : _database(*GameDatabaseManager::Instance()), _config(SetupGameConfig(_database)) {
    const std::vector<std::string>& mistakes = GameDatabaseManager::Instance()->Mistakes();
    for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
    _isSound = mistakes.empty();
}

MatchContent::~MatchContent() = default;

void MatchContent::ReadTexts() const {
    using namespace VantleCommon;
    StringTable::Instance()->SetLanguage(StringTableLanguage::English);
    StringTable::Instance()->AddStringTableAsset(
        std::make_unique<ContentStringTableAsset>(_database.Texts().All()));
}

}  // namespace Veskaran::QuorvelEngine

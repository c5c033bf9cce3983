#pragma once

#include <string>
#include <vector>

#include "data/content/ContentReport.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;

// Reports what the authored files may say but a match can't use: an effect where nothing handles it, a table
// that an effect finds empty, a number out of its range, decks too small for four players.
void CheckContent(const GameDatabase& database, ContentReport& report);

// The effects, behaviours, moments and kinds that no record uses, such as "CardEffectType: Arson".
std::vector<std::string> FindUnusedBuildingBlocks(const GameDatabase& database);

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include <string>

#include "client/hud/feed/StatusFeedSaveGameData.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {
struct QuestResolution;
}

// How the feed's lines name things. All hold keys in place of words, so they can be saved and read again in
// another language.
namespace Veskaran::QuorvelVantle::FeedWords {

// A hero is a link in the clan's colour.
std::string Of(const QuorvelEngine::BaseCreature* creature);
std::string Of(const QuorvelEngine::Card* card);
std::string Of(const QuorvelEngine::KingsDeclarationInfo* declaration);
std::string Of(const QuorvelEngine::LoadoutItem* item);
std::string Of(const QuorvelEngine::Tile* tile);
// The amount decides the word: a single Spirit Stone is called otherwise than several.
std::string Of(QuorvelEngine::CreatureStatsType stat, int amount);
std::string TypeOf(const QuorvelEngine::Tile* tile);
// Such as "+1 Prestige".
std::string OfChange(QuorvelEngine::CreatureStatsType stat, int change);
// Such as "+1 Prestige, −1 Health".
std::string ChangesBy(const QuorvelEngine::QuestResolution& quest);
// Keeps a name that a player has typed from being read as a key or as markup.
std::string Literally(std::string name);

// The whole line, with links.
std::string FormatLine(std::string_view stringTableId, const LineReplacements& replacements = {});

}  // namespace Veskaran::QuorvelVantle::FeedWords

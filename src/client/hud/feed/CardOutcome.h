#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/hud/feed/StatusFeedSaveGameData.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {
class Card;
class Creature;
class PersistentEffect;
class Tile;
struct PlayedCardData;
}

// What cards do to whom, in the words of the feed.
namespace Veskaran::QuorvelVantle::CardOutcome {

enum class Use { Works, NothingToTake, NothingToChange };
// What the card would come to on a creature as it is now.
Use UseOf(const QuorvelEngine::Card& card, const QuorvelEngine::Creature& target);

// As a card is played, before it takes effect: the key of its line.
std::string LineOf(const QuorvelEngine::Card& played, const QuorvelEngine::Creature& target);
// Once it is over: the keys of what its own words leave open.
std::vector<std::pair<std::string, LineReplacements>> ResultsOf(const QuorvelEngine::PlayedCardData& played);
// The same in a sentence to read, or else the card's own words.
std::string Tell(const QuorvelEngine::PlayedCardData& played, const std::string& line);
// Whether that says how much of the stat the target loses.
bool TellsLoss(const QuorvelEngine::PlayedCardData& played, const std::string& line,
               QuorvelEngine::CreatureStatsType stat, int amount);
// Of a card that was played earlier, or of what somebody wears.
std::string TellAgain(const QuorvelEngine::PersistentEffect& effect, const QuorvelEngine::Creature& user,
                      const QuorvelEngine::Creature& target);
std::string TellOnTile(const QuorvelEngine::Card& played, const QuorvelEngine::Creature& user,
                       const QuorvelEngine::Tile& tile);

LineReplacements WhoToWhom(const QuorvelEngine::Creature& user, const QuorvelEngine::Creature& target);

}  // namespace Veskaran::QuorvelVantle::CardOutcome

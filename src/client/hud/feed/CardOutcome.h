#pragma once

#include <string>

#include "client/hud/feed/StatusFeedSaveGameData.h"
#include "common/core/OrderedMap.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {
enum class CardUse;
}

// What cards do to whom, in the words of the feed.
namespace Veskaran::QuorvelVantle::CardOutcome {

// The key of the line that tells of a card.
std::string LineOf(const QuorvelEngine::Card& played, QuorvelEngine::CardUse use);
// How the target's stats have changed, if the card's own words leave that open.
Common::OrderedMap<QuorvelEngine::CreatureStatsType, int> ChangesBy(
    const QuorvelEngine::PlayedCardData& played);
// The key of the line for such a card that has changed nothing.
std::string LineOfNoChange(const QuorvelEngine::PlayedCardData& played);
// Either of them in sentences, or else the card's own words.
std::string Tell(const QuorvelEngine::PlayedCardData& played);
// Whether that sentence says how much of the stat the target loses.
bool TellsLoss(const QuorvelEngine::PlayedCardData& played, QuorvelEngine::CreatureStatsType stat,
               int amount);
// The sentence for an effect that comes later, of a card or of a ring or amulet.
std::string TellAgain(const QuorvelEngine::PersistentEffect& effect, const QuorvelEngine::Creature& user,
                      const QuorvelEngine::Creature& target);
std::string TellOnTile(const QuorvelEngine::Card& played, const QuorvelEngine::Creature& user,
                       const QuorvelEngine::Tile& tile);

LineReplacements WhoToWhom(const QuorvelEngine::Creature& user, const QuorvelEngine::Creature& target);

}  // namespace Veskaran::QuorvelVantle::CardOutcome

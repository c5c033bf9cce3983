#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/hud/feed/StatusFeedSaveGameData.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {
class Card;
class Creature;
class CreatureStatsChange;
class PersistentEffect;
class Tile;
struct PlayedCardData;
}

namespace Veskaran::QuorvelVantle {

// What a card that is taking effect does to whom, in the words of the feed.
class CardOutcome {
public:
    enum class Use { Works, NothingToTake, NothingToChange };
    // What the card would come to on a creature as it is now.
    static Use UseOf(const QuorvelEngine::Card& card, const QuorvelEngine::Creature& target);

    // As a card is played, before it takes effect: the key of its line.
    std::string Begin(const QuorvelEngine::Card& played, const QuorvelEngine::Creature& target);
    // To be told of every change; it keeps those that only the target decides.
    void Note(const QuorvelEngine::CreatureStatsChange& change);
    // Once for each play, as it ends: the keys of what was left open by the card's own words.
    std::vector<std::pair<std::string, LineReplacements>> Take(const QuorvelEngine::PlayedCardData& played);
    // The same in a sentence to read, or else the card's own words.
    std::string Tell(const QuorvelEngine::PlayedCardData& played);
    // Of a card that was played earlier, or of what somebody wears.
    static std::string TellAgain(const QuorvelEngine::PersistentEffect& effect,
                                 const QuorvelEngine::Creature& user, const QuorvelEngine::Creature& target);

    static std::string TellOnTile(const QuorvelEngine::Card& played, const QuorvelEngine::Creature& user,
                                  const QuorvelEngine::Tile& tile);

    static LineReplacements WhoToWhom(const QuorvelEngine::Creature& user,
                                      const QuorvelEngine::Creature& target);

private:
    struct StatOutcome {
        const QuorvelEngine::Card* Cause;
        const QuorvelEngine::Creature* Affected;
        QuorvelEngine::CreatureStatsType Type;
        int Change;
    };

    std::vector<StatOutcome> _changes;
    std::pair<const QuorvelEngine::Card*, std::string> _begun;  // with the key of its line
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <vector>

#include "client/board/highlights/TileHighlighter.h"

namespace Veskaran::QuorvelEngine {
class Card;
class Creature;
class Player;
}

// Which tiles are marked for a player. These only ask the rules.
namespace Veskaran::QuorvelVantle {

// All tiles that the hero may enter with the action points that are left.
std::vector<TileHighlight> CalculateMovementHighlights(const QuorvelEngine::Player& player);

struct CardHighlights {
    std::vector<TileHighlight> Targets;
    std::vector<QuorvelEngine::Pos> WithinDistance;
};

// The drop highlight is that of the tile over which the card is held. Both lists keep their memory.
void CalculateCardHighlights(const QuorvelEngine::Creature& hero, const QuorvelEngine::Card& card,
                             const std::optional<TileHighlight>& dropHighlight, CardHighlights& highlights);

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <functional>
#include <vector>

#include "client/board/highlights/TileHighlighter.h"
#include "engine/Forward.h"

// Which tiles are marked for a player. The functions below only ask the rules.
namespace Veskaran::QuorvelVantle {

// Steps that a lesson refuses, though the rules don't. Not set outside of lessons.
inline std::function<bool(const QuorvelEngine::Tile&)> IsStepRefused;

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

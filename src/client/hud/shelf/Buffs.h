#pragma once

#include <string>
#include <vector>

#include "assets/Forward.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {
enum class SpecialStatusType : int;
}

namespace Veskaran::QuorvelVantle {

// One thing that works on a creature, as a row of icons shows it.
struct Buff {
    // A card that it stands for, with what the card does.
    using Source = std::pair<const QuorvelEngine::Card*, std::string>;

    const QuorvelEngine::BuffAsset* Asset = nullptr;
    std::vector<Source> Cards;
};

// Each buff once: all cards of a type share theirs, and so do all pacts.
std::vector<Buff> BuffsOf(const QuorvelEngine::Creature& creature);
// How long a status still lasts; empty when no count of turns ends it.
std::string LastingText(const QuorvelEngine::Creature& creature, QuorvelEngine::SpecialStatusType status);

}  // namespace Veskaran::QuorvelVantle

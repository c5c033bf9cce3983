#pragma once

#include <string>

#include "assets/Forward.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The clan whose colour a hero wears in this match, so that no two seats share one: his own, or, if an
// earlier seat wears that, one of a clan that nobody plays.
const QuorvelEngine::ClanAsset* SeatColorClan(const QuorvelEngine::Hero& hero);

// The name of a model in the coat of that colour.
std::string InSeatCoat(const std::string& model, const QuorvelEngine::Hero& hero);

}  // namespace Veskaran::QuorvelVantle

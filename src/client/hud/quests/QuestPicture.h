#pragma once

#include <string>

#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The picture of a quest's own story, or that of its tile as long as nobody has drawn one.
const std::string& QuestPicture(const QuorvelEngine::QuestInfo& quest, const QuorvelEngine::Tile& tile);

}  // namespace Veskaran::QuorvelVantle

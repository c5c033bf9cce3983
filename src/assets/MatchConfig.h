#pragma once

#include <memory>

#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;

// The configuration of a match from everything that is authored. It refers to the database's records.
std::unique_ptr<GameConfig> SetupGameConfig(const GameDatabase& database);

}  // namespace Veskaran::QuorvelEngine

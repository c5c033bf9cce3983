#pragma once

#include <memory>

#include "engine/Forward.h"
#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;

// The configuration of a match from everything that is authored. It refers to the database's records. Null,
// with an error, when something is missing without which there can be no match.
std::unique_ptr<GameConfig> SetupGameConfig(const GameDatabase& database);

// Gives a match the house rules and options that nobody has changed.
void SetupDefaultGameplayModifiers(const GameDatabase& database, Game& game);

}  // namespace Veskaran::QuorvelEngine

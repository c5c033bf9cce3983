#pragma once

#include <memory>

#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelEngine {

class Game;
class GameDatabase;

// The configuration of a match from everything that is authored. It refers to the database's records.
std::unique_ptr<GameConfig> SetupGameConfig(const GameDatabase& database);

// Gives a match the house rules and options that nobody has changed.
void SetupDefaultGameplayModifiers(const GameDatabase& database, Game& game);

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include <memory>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;

// The content of matches in the terminal. Mistakes in it go to standard error.
class MatchContent {
public:
    MatchContent();
    ~MatchContent();

    bool IsSound() const { return _isSound; }
    const GameDatabase& Database() const { return _database; }
    // Null when there is nothing to play with.
    const GameConfig* Config() const { return _config.get(); }
    // For whoever tells of a match; the terminal speaks English.
    void ReadTexts() const;

private:
    const GameDatabase& _database;
    std::unique_ptr<GameConfig> _config;
    bool _isSound;
};

}  // namespace Veskaran::QuorvelEngine

#include "client/session/HostedMatch.h"

#include "engine/core/Game.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

HostedMatch::HostedMatch(std::unique_ptr<QuorvelEngine::GameConfig> config) : _config(std::move(config)) {}
HostedMatch::~HostedMatch() = default;

void HostedMatch::Step() {
    // Where no view takes time, this limit keeps a frame from holding many turns.
    constexpr int MostAnswersPerFrame = 16;
    for (int answers = 0; answers < MostAnswersPerFrame && !_cleared; ++answers) {
        Game::Instance()->Step();
        if (!_pump.RunNext()) return;
    }
}

void HostedMatch::Clear() {
    _cleared = Game::Instance()->ClearAndReset();
    _pump.Clear();
}

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <memory>
#include <optional>

#include "engine/Forward.h"
#include "engine/core/GameConfig.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelVantle {

// What a match needs around it to be played: its configuration, and the presenter with its pump.
class HostedMatch {
public:
    explicit HostedMatch(std::unique_ptr<QuorvelEngine::GameConfig> config);
    ~HostedMatch();

    const QuorvelEngine::GameConfig* Config() const { return _config.get(); }
    QuorvelEngine::Pump& Pump() { return _pump; }

    // Once the match is there: the presenter subscribes after the rules and before any view.
    void Attend() { _presenter.emplace(_pump); }
    // Lets the current match do one frame's work.
    void Step();
    // Ends the current match. Its objects stay in memory as long as this does, for views that still refer to
    // them.
    void Clear();

private:
    std::unique_ptr<QuorvelEngine::GameConfig> _config;
    std::unique_ptr<QuorvelEngine::Game> _cleared;
    QuorvelEngine::Pump _pump;
    std::optional<QuorvelEngine::MatchPresenter> _presenter;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <memory>
#include <string>

#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;
class NetworkGameEvent;
struct GameConfig;

// How a match ended.
struct MatchResult {
    bool IsStalled = false;
    VictoryType Victory = VictoryType::None;
    std::string Winner;  // the seat
    std::string Hero;
    int Rounds = 0;
    int Turns = 0;
    int Events = 0;
};

// A match between computer players, without any screen.
class MatchRun {
public:
    MatchRun(const GameDatabase& database, const GameConfig& config, int seed, int playerCount);
    ~MatchRun();
    MatchRun(const MatchRun&) = delete;
    MatchRun& operator=(const MatchRun&) = delete;

    // Plays the match to its end, or to where nothing moves any more.
    MatchResult Play();

private:
    void ChooseHeroes(const GameDatabase& database, int seed);
    // False when nothing moves any more.
    bool RunFrame();
    void OnFinishedEvent(const NetworkGameEvent* networkGameEvent);
    MatchResult Result() const;

    int _seed;
    int _events = 0;
    Pump _pump;
    std::unique_ptr<MatchPresenter> _presenter;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine

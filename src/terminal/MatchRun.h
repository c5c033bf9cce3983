#pragma once

#include <cstdint>
#include <fstream>
#include <functional>
#include <memory>
#include <string>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/presenter/LocalPlayerAnswers.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;
class PeerSession;
class SlowScreen;

struct MatchSetup {
    int Seed = 300000;
    int Players = 4;
    // The computer player of this seat plans paths, whatever the others do.
    PlayerId PlanningSeat = PlayerId::Invalid;
    // The match is broken off after so many. The longest one takes some ten thousand.
    int MaxEvents = 1'000'000;
    // From this event on, the match is saved at the next place where it may be, cleared, loaded and played
    // on. 0: never.
    int SaveAt = 0;
    // Gets a line with the digest of the match's state after each event. Empty: none.
    std::string DigestFile;
    // Whether the result has the digest of the state at the end.
    bool HasFinalDigest = true;
    // Connects the processes that play the match together, each for a person in its own seat. Null: computer
    // players alone, in this process.
    PeerSession* Network = nullptr;
    // Each process shows the match at a pace of its own.
    bool HasSlowScreens = false;
    // Called between two frames of play. Null: nobody meddles.
    std::function<void()> BetweenFrames;
};

// How a match ended.
struct MatchResult {
    bool IsStalled = false;
    VictoryType Victory = VictoryType::None;
    std::string Winner;  // the seat
    std::string Hero;
    int Rounds = 0;
    int Turns = 0;
    int Events = 0;
    int Refused = 0;      // events for which a peer had no right, or not then
    uint64_t Digest = 0;  // of the state at the end, if asked for
};

// A match without any screen. Its people wander about; its computer players know what they want.
class MatchRun {
public:
    MatchRun(const GameDatabase& database, const GameConfig& config, const MatchSetup& setup);
    ~MatchRun();
    MatchRun(const MatchRun&) = delete;
    MatchRun& operator=(const MatchRun&) = delete;

    // Plays the match to its end, or to where nothing moves any more.
    MatchResult Play();

private:
    PlayerId LocalSeat() const;
    void Attend();
    void AddPlayers();
    void ChooseHeroes(const GameDatabase& database);
    void BeginProcessing();
    // Both return false when nothing moves any more.
    bool RunFrame();
    bool Move();
    void SaveAndLoad();

    void OnFinishedEvent(const NetworkGameEvent* networkGameEvent);
    void OnRefusedEvent() { ++_refusedEvents; }
    void OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr transaction);
    void SaveIfDue(const TransactionPtr& transaction);
    MatchResult Result() const;

    const GameConfig& _config;
    MatchSetup _setup;
    std::ofstream _digests;
    int _events = 0;
    int _refusedEvents = 0;
    bool _isSaveDue = false;
    Pump _pump;
    std::unique_ptr<MatchPresenter> _presenter;
    std::unique_ptr<LocalPlayerAnswers> _answers;
    std::unique_ptr<SlowScreen> _screen;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine

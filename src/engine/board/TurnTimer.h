#pragma once

namespace Veskaran::QuorvelEngine {

// The clock of the local player's turn. The client runs it; without a client, turns take as long as they
// take.
class TurnTimer {
public:
    virtual ~TurnTimer() = default;

    static TurnTimer* Instance();
    // Null puts the idle clock back.
    static void SetInstance(TurnTimer* turnTimer);

    // Whether it was running.
    virtual bool PauseTurnTimer() { return false; }
    virtual void ResumeTurnTimer() {}
    virtual void DelayedResumeTurnTimer([[maybe_unused]] float delayInSeconds) {}
    virtual void EndTurnTimer() {}
};

}  // namespace Veskaran::QuorvelEngine

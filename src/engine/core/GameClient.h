#pragma once

#include <functional>

#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"

namespace Vantle {
class Routine;
}

namespace Veskaran::QuorvelEngine {

// What the rules ask of the program around them, outside the messages. Without a client nothing happens.
class GameClient {
public:
    virtual ~GameClient() = default;

    static GameClient* Instance();
    // Null puts the idle client back.
    static void SetInstance(GameClient* client);

    virtual void SetCameraInputEnabled([[maybe_unused]] bool enabled) {}
    // The moment the King dies. A Rot victory also tints the board for the phase.
    virtual void PlayImmediateVictoryEffects([[maybe_unused]] VictoryType victoryType,
                                             [[maybe_unused]] PhaseType phase) {}
    // Asked at the end of a prologue act, which the program then clears.
    virtual void DestroyCompletedGame() {}

    // The clock of the local player's turn. Without a client, turns take as long as they take.
    virtual void StartNewTurnTimer() {}
    // Returns whether the timer was running.
    virtual bool PauseTurnTimer() { return false; }
    virtual void ResumeTurnTimer([[maybe_unused]] float delayInSeconds) {}
    virtual void EndTurnTimer() {}

    // Skins are known to the client only.
    virtual GameDatabaseAssetId DefaultHeroSkin([[maybe_unused]] GameDatabaseAssetId heroAssetId) {
        return GameDatabaseAssetId::Invalid;
    }
    // Developers may switch the timers for idle players off.
    virtual bool AreAFKTimersEnabled() const { return true; }

    // Long work, which may be spread over frames. Without a client it runs to its end at once.
    virtual void RegisterTask(Vantle::Routine task, std::function<void()> onComplete);
};

}  // namespace Veskaran::QuorvelEngine

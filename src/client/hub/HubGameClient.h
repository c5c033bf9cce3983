/*
 * Declares the client side of the engine's GameClient interface as a scene component, so the rules
 * can call it without knowing the client's classes. It adds no fields of its own: receivers are
 * looked up at each call.
 */
#pragma once

#include "engine/core/GameClient.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Answers what the rules ask of the program around them, by way of whoever knows.
class HubGameClient : public Vantle::SceneBehaviour, public QuorvelEngine::GameClient {
public:
    void SetCameraInputEnabled(bool enabled) override;
    void PlayImmediateVictoryEffects(QuorvelEngine::VictoryType victoryType,
                                     QuorvelEngine::PhaseType phase) override;
    void DestroyCompletedGame() override;
    void RegisterTask(Vantle::Routine task, std::function<void()> onComplete) override;
    QuorvelEngine::GameDatabaseAssetId DefaultHeroSkin(
        QuorvelEngine::GameDatabaseAssetId heroAssetId) override;

    void StartNewTurnTimer() override;
    // Also false when there is no timer to pause.
    bool PauseTurnTimer() override;
    void ResumeTurnTimer(float delayInSeconds) override;
    void EndTurnTimer() override;
    bool AreAFKTimersEnabled() const override;
};

}  // namespace Veskaran::QuorvelVantle

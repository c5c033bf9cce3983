#pragma once

#include "client/match/GameState.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

// Holds the match still while an encounter has the screen.
template <class Self>
class InteractiveEncounterGameState : public FocusTellingState<Self> {
public:
    GameStateModes Modes() const override {
        return {
            .HeroShelfMode = GameStatePanelMode::Disable, .EndTurnButtonHidden = true, .HideTurnTimer = true};
    }
};

class InteractiveCombatGameState : public InteractiveEncounterGameState<InteractiveCombatGameState> {
protected:
    void OnWake() override;
};

// Also shows what a failed peril does to the local hero.
class InteractivePerilChallengeGameState
    : public InteractiveEncounterGameState<InteractivePerilChallengeGameState> {
public:
    Vantle::Prefab CardAffectingPlayerStatePrefab;

    GameStateModes Modes() const override {
        GameStateModes modes = InteractiveEncounterGameState::Modes();
        modes.ShowsFinds = true;
        return modes;
    }

protected:
    void OnWake() override;

private:
    void VisualizeFailedPerilEffect(QuorvelEngine::Player* targetPlayer, QuorvelEngine::Card*);

    SAVED_RECORD(InteractivePerilChallengeGameState)
};

// Shows the encounter of others in place of the board.
class PeekEncounterGameState : public GameState {
public:
    GameStateModes Modes() const override {
        return {.HeroShelfMode = Disable,
                .EndTurnButtonHidden = true,
                .IsInterruptible = true,
                .HideTurnTimer = true};
    }
    void FinishState() override;

protected:
    void OnWake() override;
    void FocusUpdate() override;

private:
    void OnDeactivatePeeking();

    bool _hasSeenAFrame = false;  // the press that opened it mustn't close it
};

// Shows the card of a scouted peril until the player dismisses it.
class PerilVisionGameState : public GameState {
public:
    int PerilVisionCardDepth = 1000;

    GameStateModes Modes() const override { return {.AllowWorldToolTips = true, .IsInterruptible = true}; }
    void Show(const QuorvelEngine::Peril& displayPeril, const Vantle::SceneObject& perilVisionIcon);
    void FinishState() override;

protected:
    void FocusUpdate() override;

private:
    bool _isShown = false;
    bool _hasSeenAFrame = false;  // the press that opened it mustn't close it

    SAVED_RECORD(PerilVisionGameState)
};

}  // namespace Veskaran::QuorvelVantle

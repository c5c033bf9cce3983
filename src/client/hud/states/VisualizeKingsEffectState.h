#pragma once

#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// Paces the King's cards and declarations: the camera goes to each victim that the local player can see, and
// the effect lands a moment later. It finishes with the sequence.
class VisualizeKingsEffectState : public GameState {
public:
    float LookAtPosDelay = 0.667f;
    float TakeEffectDelay = 0.667f;

    void FinishState() override;

protected:
    void OnWake() override;
    void Focus() override;

private:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void PrepareToApplyEffectInSequence(QuorvelEngine::Pos lookAtPos, QuorvelEngine::Creature* creature,
                                        TransactionPtr transaction);
    void ApplyEffectInSequence(QuorvelEngine::Creature* creature, TransactionPtr transaction);
    void OnTileEncounterStart(QuorvelEngine::TileEncounter* encounter);
    void HoldStep(TransactionPtr transaction, float seconds);
    void HandOnStep();

    // The rules take one step at a time.
    QuorvelEngine::HeldTransaction _step;
    bool _isApplying = false;

    SAVED_RECORD(VisualizeKingsEffectState)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "engine/ai/AIPlayer.h"

namespace Veskaran::QuorvelEngine {

// The computer player that takes every computer seat. It doesn't plan yet: it agrees to every move, takes any
// rumour and ends its turn.
class OldAIPlayer : public AIPlayer {
public:
    OldAIPlayer(PlayerType type, const PlayerConfig& config) : AIPlayer(type, config) {}

    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void TakeAction() override;
    void DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) override;
    void ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) override;
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;
    void PrepareToRollDiceEarly() override {}
    void SetPresetPath(std::vector<Pos>) override {}

private:
    OldAIPlayer() = default;

    SAVED_CLASS(OldAIPlayer)
};

}  // namespace Veskaran::QuorvelEngine

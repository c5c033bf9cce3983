#pragma once

#include "engine/ai/OldAIPlayer.h"

namespace Veskaran::QuorvelEngine {

// Plays like OldAIPlayer but leaves cards and rumours to whoever drives it, and thinks twice about moves that
// ask for a confirmation.
class BotPlayer : public OldAIPlayer {
public:
    explicit BotPlayer(const PlayerConfig& config) : OldAIPlayer(PlayerType::Bot, config) {}

    void ChooseRumour() { ChooseRandomRumour(nullptr); }
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;

protected:
    bool PlansCardPlays() const override { return false; }

private:
    BotPlayer() = default;  // for a saved match

    void AnswerConfirmation(bool canConfirm) const;

    SAVED_CLASS(BotPlayer)
};

}  // namespace Veskaran::QuorvelEngine

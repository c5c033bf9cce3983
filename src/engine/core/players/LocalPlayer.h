#pragma once

#include <string>

#include "engine/core/players/Player.h"

namespace Veskaran::QuorvelEngine {

// The human at this device. Every decision is offered to the client, whose answer goes out as a match event.
class LocalPlayer : public Player {
public:
    struct Message {
        struct PrepareToTakeAction
            : Common::IMessage<PrepareToTakeAction, void(TransactionPtr onCompleteTransaction)> {};
        struct TakeAction : Common::IMessage<TakeAction, void()> {};
        // The draw ends only when the client completes the transaction.
        struct DrawCardsFromDecks
            : Common::IMessage<DrawCardsFromDecks, void(int cardCapacity, TransactionPtr transaction)> {};
        // Completed with true once a rumour has been chosen and requested.
        struct ForceChooseRumour
            : Common::IMessage<ForceChooseRumour, void(ResultTransactionPtr<bool> transaction)> {};
        struct ConfirmMovementOntoPalace
            : Common::IMessage<ConfirmMovementOntoPalace,
                               void(Tile* tile, ResultTransactionPtr<bool> transaction)> {};
        struct ConfirmMovementOntoTile
            : Common::IMessage<ConfirmMovementOntoTile,
                               void(Tile* tile, const std::string& title, const std::string& description,
                                    bool canAfford, ResultTransactionPtr<bool> transaction)> {};
    };

    explicit LocalPlayer(const PlayerConfig& config) : Player(PlayerType::Local, config) {}

    bool IsLocalHosted() const override { return true; }
    bool IsNetworkPlayer() const override { return true; }
    bool IsHumanPlayer() const override { return true; }

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void EndTurn(TransactionPtr completeEndTurnTransaction) override;
    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void TakeAction() override;
    void DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) override;
    void ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) override;
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;

private:
    LocalPlayer() = default;

    // Sends the human's answer to every peer.
    ResultTransactionPtr<bool> MoveConfirmation() const;

    SAVED_CLASS(LocalPlayer)
};

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include "engine/core/players/Player.h"

namespace Veskaran::QuorvelEngine {

// A human at another peer. It decides nothing here: what it does arrives as match events.
class RemotePlayer : public Player {
public:
    explicit RemotePlayer(const PlayerConfig& config) : Player(PlayerType::Remote, config) {}

    bool IsLocalHosted() const override { return false; }
    bool IsNetworkPlayer() const override { return true; }
    bool IsHumanPlayer() const override { return true; }
    // The last thing the human was asked for, until its turn ends.
    QuorvelEngine::RemotePlayerState RemotePlayerState() const { return _remotePlayerState; }

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void EndTurn(TransactionPtr completeEndTurnTransaction) override;
    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void TakeAction() override {}
    void DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) override;
    void ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) override;

private:
    RemotePlayer() = default;

    QuorvelEngine::RemotePlayerState _remotePlayerState = QuorvelEngine::RemotePlayerState::OffTurn;

    SAVED_CLASS(RemotePlayer)
};

}  // namespace Veskaran::QuorvelEngine

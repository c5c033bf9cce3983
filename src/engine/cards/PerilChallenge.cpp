#include "engine/cards/PerilChallenge.h"

#include "engine/core/GameFlowTransaction.h"

namespace Veskaran::QuorvelEngine {

PerilChallenge::PerilChallenge(QuorvelEngine::BasePlayer* player, PhaseType currentPhase,
                               QuorvelEngine::Peril* peril, QuorvelEngine::TileEncounter* tileEncounter)
    : _basePlayer(player), _phase(currentPhase), _tileEncounter(tileEncounter), _peril(peril) {}

// No challenge yet: every peril is won at once.
void PerilChallenge::Start(ResultGameFlowTransactionPtr<PerilChallengeResult> gameFlowTransaction,
                           TransactionPtr perilStartTransaction) {
    perilStartTransaction->AcceptAndComplete();
    gameFlowTransaction->AcceptAndComplete(PerilChallengeResult::Win);
}
void PerilChallenge::AdvancePerilState() {}
void PerilChallenge::OnStartPerilState(TransactionPtr) {}
void PerilChallenge::OnResolve(TransactionPtr networkEventProcessedTransaction, PerilChallengeResult) {
    networkEventProcessedTransaction->AcceptAndComplete();
}
void PerilChallenge::OnPlayerTakePerilEffectComplete(CardEffectResult) {}
QuorvelEngine::Player* PerilChallenge::Player() const { return nullptr; }
int PerilChallenge::CalculateFailAmount() const { return 0; }

}  // namespace Veskaran::QuorvelEngine

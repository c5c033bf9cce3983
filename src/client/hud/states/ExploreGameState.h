#pragma once

#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

struct ExploreStartInfo {
    float ExploreTime = 0;  // in seconds
};

// Lasts while the local hero explores, and keeps the rules waiting until the find has been seen.
class ExploreGameState : public GameState {
public:
    float ExploreEndDelay = 2;

    GameStateModes Modes() const override { return {.EndTurnButtonHidden = true, .ShowsFinds = true}; }
    void FinishState() override;

protected:
    void OnWake() override;
    void Focus() override;

private:
    using Card = QuorvelEngine::Card;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void HandleExploreEnded(QuorvelEngine::Hero*, const QuorvelEngine::ExploreResolution& resolution, Card*,
                            TransactionPtr transaction);
    Vantle::Routine EndExploreCoroutine(bool hasFoundCard);

    QuorvelEngine::HeldTransaction _exploreEndTransaction;

    SAVED_RECORD(ExploreGameState)
};

}  // namespace Veskaran::QuorvelVantle

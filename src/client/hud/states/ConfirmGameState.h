#pragma once

#include <string_view>

#include "client/match/GameState.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {
class Tile;
}

namespace Veskaran::QuorvelVantle {

class UIConfirmPanel;

// Asks before the hero enters the palace, or a tile that costs something.
class ConfirmGameState : public GameState {
public:
    using Answer = QuorvelEngine::ResultTransactionPtr<bool>;

    void StartConfirmPalaceMovement(const QuorvelEngine::Tile* tile, Answer confirmMovementTransaction);
    void StartConfirmTileEntryCostMovement(const QuorvelEngine::Tile* tile, std::string_view titleText,
                                           std::string_view bodyText, bool canConfirm,
                                           Answer confirmMovementTransaction);
    // A question that runs out of time is confirmed, if it can be.
    void OnLocalTimerEnded(bool turnEnding);
    // While the question is open, this cancels the move.
    void FinishState() override;

protected:
    void OnWake() override;

private:
    void OnPlayerCompleteTurn(bool) { Choose(false); }
    void Choose(bool moves);

    Vantle::WeakReference<UIConfirmPanel> _confirmPanel;  // while it asks
    bool _canConfirm = false;
};

}  // namespace Veskaran::QuorvelVantle

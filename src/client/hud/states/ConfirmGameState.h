#pragma once

#include <string_view>

#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

class UIConfirmPanel;
struct CostlyStrike;

// Asks before the hero enters the palace or a tile that costs something, and before an attack or a card that
// does.
class ConfirmGameState : public GameState {
public:
    using Answer = QuorvelEngine::ResultTransactionPtr<bool>;

    void StartConfirmPalaceMovement(const QuorvelEngine::Tile* tile, Answer confirmMovementTransaction);
    void StartConfirmTileEntryCostMovement(const QuorvelEngine::Tile* tile, std::string_view titleText,
                                           std::string_view bodyText, bool canConfirm,
                                           Answer confirmMovementTransaction);
    void StartConfirmStrike(const CostlyStrike& strike, Answer confirmMovementTransaction);
    // Nobody goes or strikes by waiting.
    void OnLocalTimerEnded() { Choose(false); }
    // While the question is open, this cancels what it is about.
    void FinishState() override;

protected:
    void OnWake() override;
    void Focus() override;
    void OutFocus() override;

private:
    void Ask(const QuorvelEngine::Tile* tile, std::string_view titleText, std::string_view bodyText,
             bool canConfirm, Answer confirmMovementTransaction);
    void LimitTime();
    void OnPlayerCompleteTurn() { Choose(false); }
    void OnGameEnd() { Choose(false); }
    void OnRemoveCard(QuorvelEngine::Player*, QuorvelEngine::Card* card);
    void Choose(bool moves);

    Vantle::WeakReference<UIConfirmPanel> _confirmPanel;  // while it asks
    const QuorvelEngine::Card* _card = nullptr;
};

}  // namespace Veskaran::QuorvelVantle

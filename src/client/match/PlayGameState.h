#pragma once

#include <string>

#include "client/match/GameState.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {
class Creature;
class ITurnTaker;
class Tile;
class TileEncounter;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::QuorvelVantle {

class CustomSequence;

// The root of the game states, and the switchboard between the rules and the screens: for each event that
// concerns the local player it clears the way and pushes the state that shows it. While nothing is above it,
// the player has the board.
class PlayGameState : public GameState {
public:
    struct Message {
        struct Focus : Common::IMessage<Focus, void(PlayGameState* state)> {};
        struct OutFocus : Common::IMessage<OutFocus, void(PlayGameState* state)> {};
    };

    GameStateModes Modes() const override {
        return {.HeroShelfMode = Allow, .StatusFeedMode = Allow, .AllowWorldToolTips = true};
    }

    // Ends the pushed state, unless it can't be interrupted and isn't forced. True when the way is clear.
    bool InterruptPushedState(std::string_view functionName, bool force);
    // For what must be shown.
    template <class T>
    T* Present(std::string_view functionName, Action onComplete = nullptr) {
        InterruptPushedState(functionName, true);
        return PushGameState<T>(std::move(onComplete));
    }
    // For what may be dropped: null while another state can't be interrupted.
    template <class T>
    T* PresentIfFree(std::string_view functionName) {
        return InterruptPushedState(functionName, false) ? PushGameState<T>() : nullptr;
    }

    float MaxWaitForCreaturesReadyTime = 10;

protected:
    void OnWake() override;
    void Focus() override;
    void OutFocus() override;

private:
    using Creature = QuorvelEngine::Creature;
    using Tile = QuorvelEngine::Tile;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    // Questions before a move.
    void ConfirmPalaceMovement(Tile* palaceTile, QuorvelEngine::ResultTransactionPtr<bool> transaction);
    void ConfirmTileMovement(Tile* tile, const std::string& titleText, const std::string& bodyText,
                             bool canConfirm, QuorvelEngine::ResultTransactionPtr<bool> transaction);

    // Waiting for the board to come to rest, and saving then.
    void HandlePhaseChangeComplete(bool, TransactionPtr transaction);
    void OnActivateNewTurnTaker(QuorvelEngine::ITurnTaker* turnTaker, TransactionPtr transaction);
    void OnStartRound(TransactionPtr transaction);
    Vantle::Routine WaitForAllCreaturesReady(TransactionPtr transaction);
    Vantle::Routine SaveOnAllCreaturesReady(TransactionPtr transaction);

    Common::MessageRegister _focusMessageRegister;  // what is heard only in focus

    SAVED_RECORD(PlayGameState)
};

}  // namespace Veskaran::QuorvelVantle

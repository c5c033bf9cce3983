#pragma once

#include <vector>

#include "client/match/GameState.h"
#include "client/match/HudPanels.h"

namespace Veskaran::QuorvelVantle {

// The panels that take the focus from the match, each by the class of its state.
ENUM(ModalState, int, HeroShelfGameState, ChatGameState, StatusFeedGameState)

// The states of a match from the root up, and at most one modal state above them for the hero shelf, the chat
// or the opened status feed. The modal state has the focus, or else the top.
class GameStateStack {
public:
    // States push their children through GameState.
    void PushGameState(GameState& gameState);
    // Removes a state, mostly the top. A state that the rules have covered while it was ending goes from
    // below, or it would come back.
    void DestroyGameState(GameState& gameState);

    GameState* Top() const { return _states.empty() ? nullptr : _states.back().Target(); }
    GameState* ModalGameState() const { return _modalGameState; }
    void PushModalGameState(ModalState state);
    void PopModalGameState();

    // Closes the panel that has the focus, for a screen that covers it and waits until its modal state has
    // gone.
    void ClosePanels() const;

    // The panels report here. The shelf tells only of openings that the player can use.
    void OnHeroShelfOpen();
    void OnHeroShelfClose();
    void OnChatMenuOpen();
    void OnChatMenuClose();
    void OnStatusFeedChangeExpandState(StatusFeedExpandState expandTo);

private:
    bool IsModal(ModalState state) const { return _modalGameState && _modalState == state; }
    static void Retire(GameState& gameState);

    std::vector<Vantle::WeakReference<GameState>> _states;
    Vantle::WeakReference<GameState> _modalGameState;
    ModalState _modalState = {};
    Vantle::Hold _dialogBlock;
    StatusFeedExpandState _modalPreviousStatusFeedState = StatusFeedExpandState::Closed;
};

}  // namespace Veskaran::QuorvelVantle

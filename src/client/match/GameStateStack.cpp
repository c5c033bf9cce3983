/*
 * Decides which state has the focus, and fits the panels and the end-turn button to the top of the
 * stack. A push or a removal applies the modes of the new top, but gives it the focus only while
 * no modal state is there. The shelf, the chat and the status feed report their opening and
 * closing, which pushes or pops the one modal state. Closing one panel can bring its report back
 * in here in the middle of a call, so the order of the steps matters.
 */
#include "client/match/GameStateStack.h"

#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Vantle::World;

// The prologue has none.
IChat* FindChat() {
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    return game && game->IsPrologue() ? nullptr : World::Find<IChat>();
}

// A panel takes the order to close only while it is enabled.
template <class Panel>
void SetPanelMode(Panel* panel, void (Panel::*setEnabled)(bool), GameStatePanelMode mode) {
    // The enabling comes first and the disabling last, so that Close reaches a panel that an
    // earlier state had disabled, and Disable still closes one that is open.
    if (!panel) return;
    if (mode != GameStatePanelMode::Disable) (panel->*setEnabled)(true);
    if (mode != GameStatePanelMode::Allow) panel->Close();
    if (mode == GameStatePanelMode::Disable) (panel->*setEnabled)(false);
}

void SetHeroShelfMode(const GameState& state) {
    SetPanelMode(World::Find<IHeroShelf>(), &IHeroShelf::SetShelfEnabled, state.Modes().HeroShelfMode);
}

void SetChatMode(const GameState& state) {
    SetPanelMode(FindChat(), &IChat::SetToggleEnabled, state.Modes().ChatMode);
}

void SetStatusFeedMode(const GameState& state) {
    IStatusFeed* feed = World::Find<IStatusFeed>();
    if (!feed) return;
    const GameStatePanelMode mode = state.Modes().StatusFeedMode;
    if (mode == GameStatePanelMode::Disable) feed->AutoDisable();
    feed->SetToggleEnabled(mode != GameStatePanelMode::Disable);
    if (mode == GameStatePanelMode::Allow) feed->ResetToPreviousExpandState();
    if (mode == GameStatePanelMode::Close) feed->AutoClose(StatusFeedExpandState::HalfwayClosed);
}

void HideEndTurnButtonFor(GameState& state, std::string_view operation) {
    if (!state.Modes().EndTurnButtonHidden) return;
    const std::string reason = Common::Format("{0} Hide {1}", operation, state.SceneObject().Name());
    GameController::Message::SetEndTurnButtonHidden::Send(reason, nullptr, &state);
}

void ShowEndTurnButtonAfter(GameState& state, std::string_view operation) {
    // Only a state whose message really hid the button shows it again. Clearing the flag keeps a
    // state that was covered by a push from sending a second message when it is destroyed.
    if (!state.Modes().EndTurnButtonHidden || !state.DidHideEndTurnButton) return;
    const std::string reason = Common::Format("{0} Show {1}", operation, state.SceneObject().Name());
    GameController::Message::SetEndTurnButtonShown::Send(reason, nullptr);
    state.DidHideEndTurnButton = false;
}

}  // namespace

void GameStateStack::PushGameState(GameState& gameState) {
    if (GameState* top = Top()) {
        ShowEndTurnButtonAfter(*top, "PushGameState");
        top->SetInFocus(false);
    } else if (!_states.empty()) {
        Log::Warn("Current game state is NULL");
    }
    _states.emplace_back(&gameState);
    SetHeroShelfMode(gameState);
    SetStatusFeedMode(gameState);
    SetChatMode(gameState);
    HideEndTurnButtonFor(gameState, "PushGameState");
    // The calls above reach panels and listeners that may push something themselves, so the state
    // is checked to be still on top. Under a modal state the focus waits for PopModalGameState.
    if (!_modalGameState && Top() == &gameState) gameState.SetInFocus(true);
}

void GameStateStack::DestroyGameState(GameState& gameState) {
    const bool wasTop = Top() == &gameState;
    if (!wasTop)
        Log::Warn("DestroyGameState - setting game state:{0} to destroy that isn't the top state:{1}",
                  gameState.SceneObject().Name(), Top() ? Top()->SceneObject().Name() : "");
    std::erase_if(_states, [&](const auto& state) { return state.Target() == &gameState; });
    ShowEndTurnButtonAfter(gameState, "DestroyGameState");
    // The state is off the stack by now, so whatever runs from its OutFocus already finds the next
    // one as Top.
    Retire(gameState);
    // A state removed from below changes nothing for the top, which keeps its focus and its
    // panels.
    if (!wasTop) return;

    GameState* top = Top();
    if (!top) return;
    SetHeroShelfMode(*top);
    if (!_modalGameState && Top() == top) top->SetInFocus(true);
    if (Top() != top) return;  // it has pushed another, whose modes hold
    SetStatusFeedMode(*top);
    SetChatMode(*top);
    HideEndTurnButtonFor(*top, "DestroyGameState");
}

void GameStateStack::Retire(GameState& gameState) {
    gameState.SetInFocus(false);
    // Modal states get here without FinishState and let go of their messages and holds now. For a
    // finished state there is nothing left to clear.
    gameState.LetGo();
    gameState.SceneObject().SetActive(false);
    World::Destroy(gameState.SceneObject());
}

void GameStateStack::PushModalGameState(ModalState state) {
    // The new state is made before the old one is popped. If it is shown already or has no
    // template, everything stays as it is.
    GameState* modal = IsModal(state) ? nullptr : GameState::CreateGameState(NameOf(state));
    if (!modal) return;
    PopModalGameState();
    // Popping a previous modal state has just given the focus back to the top, so it is taken away
    // here in either case.
    if (GameState* top = Top()) top->SetInFocus(false);
    _dialogBlock = PlayerInput::Instance()->Block({InputKind::Dialog});
    _modalGameState = modal;
    _modalState = state;
    modal->SetInFocus(true);
}

void GameStateStack::PopModalGameState() {
    if (!_modalGameState) return;
    // Still recorded while it retires, so a state pushed from its OutFocus doesn't take the focus
    // early.
    Retire(*_modalGameState);
    _modalGameState = nullptr;
    _dialogBlock.Release();
    if (GameState* top = Top()) top->SetInFocus(true);
}

// Doesn't pop the modal state itself: that follows from the closing panel's own report.
void GameStateStack::ClosePanels() const {
    if (!_modalGameState) return;
    if (IHeroShelf* shelf = World::Find<IHeroShelf>()) shelf->Close();
    if (IChat* chat = FindChat()) chat->Close();
    if (IStatusFeed* feed = World::Find<IStatusFeed>()) feed->AutoClose(StatusFeedExpandState::HalfwayClosed);
}

void GameStateStack::OnHeroShelfOpen() {
    // A repeated report must not go on, or the feed's remembered state would be overwritten with
    // the closed one.
    if (IsModal(ModalState::HeroShelfGameState)) return;
    if (IChat* chat = FindChat()) chat->Close();
    if (IStatusFeed* feed = World::Find<IStatusFeed>()) {
        _modalPreviousStatusFeedState = feed->ExpandState();
        feed->AutoClose(StatusFeedExpandState::Closed);
    }
    PushModalGameState(ModalState::HeroShelfGameState);
}

// The shelf's state goes first: the feed, coming back opened, brings a modal state of its own.
void GameStateStack::OnHeroShelfClose() {
    if (!IsModal(ModalState::HeroShelfGameState)) return;
    PopModalGameState();
    if (IStatusFeed* feed = World::Find<IStatusFeed>()) feed->GoToExpandState(_modalPreviousStatusFeedState);
}

void GameStateStack::OnChatMenuOpen() {
    // If the shelf is open over a feed that was opened before, closing the shelf below sends the
    // feed back to the remembered state. Opened would then close the chat that is just opening, so
    // half closed is remembered instead.
    if (_modalPreviousStatusFeedState == StatusFeedExpandState::Opened)
        _modalPreviousStatusFeedState = StatusFeedExpandState::HalfwayClosed;
    if (IStatusFeed* feed = World::Find<IStatusFeed>()) feed->AutoClose(StatusFeedExpandState::HalfwayClosed);
    if (IHeroShelf* shelf = World::Find<IHeroShelf>()) shelf->Close();
    PushModalGameState(ModalState::ChatGameState);
}

void GameStateStack::OnChatMenuClose() {
    // Another panel's state may have replaced the chat's already, and a late report must leave
    // that one alone.
    if (IsModal(ModalState::ChatGameState)) PopModalGameState();
}

void GameStateStack::OnStatusFeedChangeExpandState(StatusFeedExpandState expandTo) {
    // Closed is left out because OnHeroShelfOpen closes the feed fully while the shelf opens;
    // closing the shelf in answer would undo that opening.
    if (expandTo != StatusFeedExpandState::Closed) {
        // The closing shelf would otherwise take the feed back to where it was.
        if (IsModal(ModalState::HeroShelfGameState)) PopModalGameState();
        if (IHeroShelf* shelf = World::Find<IHeroShelf>()) shelf->Close();
    }
    if (expandTo == StatusFeedExpandState::Opened) {
        if (IChat* chat = FindChat()) chat->Close();
        PushModalGameState(ModalState::StatusFeedGameState);
    } else if (IsModal(ModalState::StatusFeedGameState)) {
        PopModalGameState();
    }
}

}  // namespace Veskaran::QuorvelVantle

/*
 * Moves each seat's state through the master and fires the signals that start a match. In a
 * network match a local change goes to the master as a message; the master checks that the sender
 * owns the seat, relays the change and applies it, and the guests apply what the master relays. In
 * a match alone the state is set directly. The transition to the board takes the same two ways,
 * and a peer heeds it only while its last own state was PreGameLoading.
 */
#include "net/session/PlayerSetup.h"

#include <utility>

#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/PlayerSelection.h"
#include "net/session/states/InGameState.h"
#include "net/session/states/SetupStates.h"
#include "shell/states/StateMachine.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayerSetup::OnWake() {
    NetworkMessages::SetPlayerGameState::EventFrom.Add(this, &PlayerSetup::ReceivePlayerGameState);
    NetworkMessages::TransitionFromLoadingToGame::EventFrom.Add(this, &PlayerSetup::ReceiveTransition);
}

void PlayerSetup::SetPlayerGameState(PlayerGameState playerGameState, bool forceMultiplayer) {
    const BaseGame* game = BaseGame::Instance();
    if (!game || !game->LocalPlayer()) return;
    // Any state but PreGameLoading clears the flag, so a transition signal that comes after
    // ReachBoard has no effect.
    _waitsForBoard = playerGameState == PlayerGameState::PreGameLoading;
    if (IsNetworkMatch() || forceMultiplayer)
        NetworkMessages::SetPlayerGameState::Create(game->LocalPlayerId(), playerGameState)->SendToMaster();
    else
        game->LocalPlayer()->SetPlayerGameState(playerGameState);
}

// The master passes a state on before it acts on it, so that what follows from it arrives after it. A guest
// who changes without end doesn't make it say too much.
void PlayerSetup::ReceivePlayerGameState(const NetworkPlayerPtr& sender, PlayerId playerId,
                                         PlayerGameState playerGameState) {
    const bool isEntitled = IsMasterClient() ? IsOwnSeat(sender, playerId) : Decides(sender);
    // The value comes from another peer, so one outside PreGameSetup to Play is dropped before it
    // is relayed or applied.
    if (!isEntitled || playerGameState < PlayerGameState::PreGameSetup ||
        playerGameState > PlayerGameState::Play)
        return;
    if (IsMasterClient()) {
        if (!_changes.Spend(sender->Id())) return;
        NetworkMessages::SetPlayerGameState::Create(playerId, playerGameState)->SendToOthers();
    }
    OnSetPlayerGameState(playerId, playerGameState);
}

void PlayerSetup::OnSetPlayerGameState(PlayerId playerId, PlayerGameState playerGameState) {
    Player* player = FindSeat(playerId);
    // A repeated state ends here, so listeners hear of a real change just once.
    if (!player || player->PlayerGameState() == playerGameState) return;
    player->SetPlayerGameState(playerGameState);
    Message::PlayerChangedGameState::Send(player, LogTag::Matchmaking);
}

void PlayerSetup::ReachBoard() {
    SetPlayerGameState(PlayerGameState::Setup);
    if (IsNetworkMatch() && LocalNetworkPlayer()) LocalNetworkPlayer()->SetAtBoard(true);
}

bool PlayerSetup::IsEverybodyAtBoard() const {
    // Alone there is nobody to wait for, so the answer is true at once.
    return !IsNetworkMatch() || Multiplayer().StateMachine().GetState<InGameState>()->HasBegun();
}

void PlayerSetup::SendPlayerSetupCountdown() const {
    Multiplayer().StateMachine().GetState<PlayerSelectionState>()->SendPlayerSetupCountdown();
}

void PlayerSetup::StopCountdown() const {
    Multiplayer().StateMachine().GetState<PlayerSelectionState>()->StopCountdown();
}

void PlayerSetup::LaunchGame() {
    Message::LaunchGame::Send(LogTag::Game);
    if (auto* selection = SceneObject().Component<PlayerSelection>()) selection->OnLaunchGame();
}

void PlayerSetup::SendTransitionFromLoadingToGame() {
    // A guest's call does nothing in a network match; it waits for the master's signal.
    if (!IsNetworkMatch())
        OnTransitionFromLoadingToGame();
    else if (IsMasterClient())
        NetworkMessages::TransitionFromLoadingToGame::Create()->SendToAll();
}

// Once for each time that this peer has loaded a match.
void PlayerSetup::ReceiveTransition(const NetworkPlayerPtr& sender) {
    // The sender is tested first, so a signal from a peer who doesn't decide leaves the flag set.
    // The exchange clears it, and a second signal from the master then finds false.
    if (Decides(sender) && std::exchange(_waitsForBoard, false)) OnTransitionFromLoadingToGame();
}

}  // namespace Veskaran::QuorvelVantle

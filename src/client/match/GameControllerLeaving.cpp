// The ways out of a match, and what interrupts it.

#include "client/fx/CameraFade.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/MatchJournal.h"
#include "client/match/PauseManager.h"
#include "client/session/ConnectionLoss.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "engine/core/BaseGame.h"
#include "engine/core/HeldTransaction.h"
#include "localisation/StringIndex.h"
#include "net/session/states/SetupStates.h"
#include "shell/app/App.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using VantleCommon::App;
using VantleCommon::StringIndex;

constexpr float QuitFadeSeconds = 0.5f;

// The views go before the match does.
Vantle::Routine LeaveBoard(MetaGame::GameExitReason reason, VantleCommon::NetworkErrorCode error,
                           std::function<void()> onComplete) {
    const Vantle::Hold pause = PauseManager::Instance()->Pause();
    // The last page of a match has made the screen black already.
    const Vantle::Color present = CameraFade::Instance()->Color();
    const float seconds = QuitFadeSeconds * (1 - present.a);
    const Vantle::RoutineHandle fade =
        CameraFade::Instance()->StartFade(present, Vantle::Color::Black, seconds);
    co_await fade;
    co_await Vantle::EndOfFrame();
    QuorvelEngine::HeldTransaction::AbandonAll();
    co_await App::LoadLevelAsync(Scenes::Empty);
    MetaGame::Instance()->DestroyGame(reason, error);
    App::Instance()->TryUnloadAssets();
    onComplete();
}

}  // namespace

void GameController::QuitToMainMenu(GameExitReason reason, NetworkErrorCode error) {
    if (_isQuitting) return;
    if (const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance())
        WriteJournal(*game->NetworkGameEventManager(), App::WorkingDir() + "/journals");
    Quit(reason, error, [] { App::LoadLevel(Scenes::Frontend); });
}

void GameController::RestartPrologueAct(QuorvelEngine::PrologueAct act) {
    Quit(GameExitReason::RestartPrologueAct, NetworkErrorCode::None, [act] {
        // A match with others that has begun meanwhile waits for the player in the menus.
        MetaGame& hub = *MetaGame::Instance();
        const bool isAwaited = dynamic_cast<const AbstractSetupState*>(hub.Multiplayer().CurrentState());
        isAwaited ? App::LoadLevel(Scenes::Frontend) : hub.StartPrologueGame(act);
    });
}

// The routine is the app's, which outlives the board.
void GameController::Quit(GameExitReason reason, NetworkErrorCode error, std::function<void()> onComplete) {
    if (std::exchange(_isQuitting, true)) return;
    App::Instance()->StartRoutine(LeaveBoard(reason, error, std::move(onComplete)));
}

void GameController::OnDisconnect(NetworkErrorCode error, const std::string& message) {
    if (_isQuitting) return;  // as whoever was away for too long, and is told so in the menus
    // A player who has given up the line himself needs no word.
    if (message.empty()) return QuitToMainMenu(GameExitReason::Disconnected, error);
    if (_isLoading) return OnPlayerDisconnectDuringLoad(error);
    _isDisconnected = true;
    PauseManager::Instance()->SetPauseEnabled(true);
    const std::string text = WhatBecomesOfSession(message);
    const auto leave = [self = Vantle::WeakReference<GameController>(this), error] {
        if (self) self->QuitToMainMenu(GameExitReason::Disconnected, error);
    };
    if (!HubParty::Instance().HasParty()) return MetaGame::Instance()->ShowMessage(text, leave);
    const auto returnToFriends = [leave] {
        HubLobby::Instance().Want(HubLobby::Wish::ReturnToParty);
        leave();
    };
    MetaGame::Instance()->ShowPrompt(text, returnToFriends, leave, "MP_TO_NEXT_ROOM", "MP_TO_MENU");
}

void GameController::OnKickedFromRoom(NetworkErrorCode reason) {
    if (reason == NetworkErrorCode::PeerKickedAFK) AFKKick();
}

void GameController::AFKKick() {
    FrontendScreen::ShowAFKKickStateOnLoad = true;
    QuitToMainMenu(GameExitReason::AFKKick);
}

// Once the match runs, the rules hand the seat to a computer player.
void GameController::OnPlayerLeftDuringLoad(QuorvelEngine::Player*, NetworkErrorCode) {
    if (!_isLoading) return;
    QuitToMainMenu(GameExitReason::RemotePlayerLeftDuringLoad);
    FrontendScreen::ShowDisconnectedStateOnLoad = true;
}

void GameController::OnCurrentUserChanged(VantleCommon::User* currentUser) {
    if (currentUser) return;
    FrontendScreen::ShowUserEngagement = FrontendScreen::SupportsUserEngagement();
    QuitToMainMenu(GameExitReason::ChangedUser);
}

// On a desktop the box keeps its button, since the mouse may take over.
void GameController::OnGamepadDetached(const Vantle::Gamepad& pad) {
    if (VantleCommon::InputController::Instance()->IsController() && Vantle::Gamepads::WasLastUsed(pad))
        WaitForControllerReconnect(false);
}

// The box stops a single-player match. After a lost connection there is nothing left to play.
void GameController::WaitForControllerReconnect(bool hideOkButton) {
    auto* overlay = Vantle::World::Find<OverlayScreen>();
    if (_isDisconnected || !overlay || std::exchange(_waitsForControllerReconnect, true)) return;
    const std::string text(StringIndex::Strings(StringIndex::UI_CONTROLLER_DISCONNECTED));
    const auto acknowledge = [self = Vantle::WeakReference<GameController>(this)] {
        if (self) self->_waitsForControllerReconnect = false;
    };
    overlay->ShowMessageWithIconEmbed(text, "", acknowledge, hideOkButton);
}

// The views end before the match does, and must not drive it on as they go.
void GameController::OnQuit() { QuorvelEngine::HeldTransaction::AbandonAll(); }

}  // namespace Veskaran::QuorvelVantle

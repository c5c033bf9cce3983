#include "client/hub/SilentLine.h"

#include "client/session/ConnectionLoss.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/PromptPanel.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

namespace {

void GiveUpLine() {
    MetaGame::Instance()->Multiplayer().DisconnectWithError(VantleCommon::NetworkErrorCode::Disconnected, "");
}

bool IsMatchUnderWay() {
    const auto* game = QuorvelEngine::BaseGame::Instance();
    return game && MetaGame::Instance()->Multiplayer().IsInGameState() &&
           game->State() == QuorvelEngine::GameState::Play;
}

}  // namespace

// Before the match's own answer, which shows a box too.
void SilentLine::OnWake() {
    MultiplayerController::Events::DisconnectingWithError.Add(this, &SilentLine::OnDisconnect);
    VantleCommon::InputController::Events::OnBackPressed.Add(this, &SilentLine::OnBack);
}

// A player who only wants the box away goes on waiting.
void SilentLine::OnBack(VantleCommon::InputController::BackButtonEvent& event) {
    if (_box.expired() || ModalInput::IsCovered() || !event.Consume()) return;
    _isPatient = true;
    CloseBox();
}

void SilentLine::OnUpdate() {
    const std::optional<int> secondsLeft = SecondsOfOwnSilenceLeft();
    if (!secondsLeft) {
        _isPatient = false;
        return CloseBox();
    }
    if (_isPatient) return;
    const std::string text = WhatSilenceMeans(*secondsLeft);
    if (_box.expired())
        Ask(text);
    else if (!_isLeaving)
        PromptPanel::Instance()->Reword(text);
}

// A question that is open is about something that the server would have to answer.
void SilentLine::Ask(const std::string& text) {
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->Dismiss();
    const auto box = std::make_shared<char>();
    _box = box;
    _isLeaving = false;
    const auto stopWaiting = [this, box] { IsMatchUnderWay() ? AskWhetherToLeaveMatch() : GiveUpLine(); };
    MetaGame::Instance()->ShowPrompt(
        text, [this, box] { _isPatient = true; }, stopWaiting, "MP_SILENT_WAIT", "MP_SILENT_LEAVE");
}

// To wait is now the answer that lies where he has just clicked.
void SilentLine::AskWhetherToLeaveMatch() {
    const auto box = std::make_shared<char>();
    _box = box;
    _isLeaving = true;
    MetaGame::Instance()->ShowPrompt(
        StringTable::Text("UI_ASK_LEAVE_FRIENDS"), [box] { GiveUpLine(); },
        [this, box] { _isPatient = true; }, "UI_LEAVE_GAME", "MP_SILENT_WAIT");
}

void SilentLine::CloseBox() {
    if (!_box.expired()) PromptPanel::Instance()->Hide();
}

}  // namespace Veskaran::QuorvelVantle

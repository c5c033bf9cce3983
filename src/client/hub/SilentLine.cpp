#include "client/hub/SilentLine.h"

#include "client/session/ConnectionLoss.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/PromptPanel.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {
namespace {

void GiveUpLine() {
    MetaGame::Instance()->Multiplayer().DisconnectWithError(VantleCommon::NetworkErrorCode::Disconnected, "");
}

}  // namespace

// Before the match's own answer, which shows a box too.
void SilentLine::OnWake() {
    MultiplayerController::Events::DisconnectingWithError.Add(this, &SilentLine::OnDisconnect);
    VantleCommon::InputController::Events::OnBackPressed.Add(this, &SilentLine::OnBack);
}

// Whoever only wants the box away goes on waiting.
void SilentLine::OnBack(VantleCommon::InputController::BackButtonEvent& event) {
    if (_box.expired() || !event.Consume()) return;
    _isPatient = true;
    CloseBox();
}

bool SilentLine::IsExpected() const {
    constexpr float SurpriseSeconds = 1;
    return Vantle::Clock::UnscaledTime() - _askedAt > SurpriseSeconds;
}

void SilentLine::OnUpdate() {
    const std::optional<int> secondsLeft = SecondsOfOwnSilenceLeft();
    if (!secondsLeft) {
        _isPatient = false;
        return CloseBox();
    }
    if (_isPatient) return;
    const std::string text = WhatSilenceMeans(*secondsLeft);
    if (_box.expired()) Ask(text);
    if (_box.expired()) return;
    PromptPanel::Instance()->Reword(text, true);
    PromptPanel::Instance()->CancelButton->SetInteractive(IsExpected());
}

// A question that is open is about something that the server would have to answer.
void SilentLine::Ask(const std::string& text) {
    using VantleCommon::StringTable;
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->Dismiss();
    const auto box = std::make_shared<char>();
    _box = box;
    _askedAt = Vantle::Clock::UnscaledTime();
    // A press that was meant for what the box covers gives up nothing: the box comes again.
    const auto giveUp = [this, box] {
        if (IsExpected()) GiveUpLine();
    };
    MetaGame::Instance()->ShowPrompt(
        text, [this, box] { _isPatient = true; }, giveUp, StringTable::Text("MP_SILENT_WAIT"),
        StringTable::Text("MP_SILENT_LEAVE"));
}

void SilentLine::CloseBox() {
    if (!_box.expired()) PromptPanel::Instance()->Hide();
}

}  // namespace Veskaran::QuorvelVantle

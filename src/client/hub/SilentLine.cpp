#include "client/hub/SilentLine.h"

#include "client/session/ConnectionLoss.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/PromptPanel.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/session/MultiplayerController.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {
namespace {

std::optional<int> SecondsOfSilenceLeft() {
    if (!MetaGame::Instance()->Multiplayer().IsUnderWay()) return std::nullopt;
    const auto* rooms = dynamic_cast<VantleCommon::MatchmakingPhoton*>(MultiplayerService::Matchmaking());
    return rooms ? rooms->SecondsOfSilenceLeft() : std::nullopt;
}

void GiveUpLine() {
    MetaGame::Instance()->Multiplayer().DisconnectWithError(VantleCommon::NetworkErrorCode::Disconnected, "");
}

}  // namespace

// Before the match's own answer, which shows a box too.
void SilentLine::OnWake() {
    MultiplayerController::Events::DisconnectingWithError.Add(this, &SilentLine::OnDisconnect);
}

void SilentLine::OnUpdate() {
    // A press that was meant for what the box covers.
    constexpr float SurpriseSeconds = 1;
    const std::optional<int> secondsLeft = SecondsOfSilenceLeft();
    if (!secondsLeft) {
        _isPatient = false;
        return CloseBox();
    }
    if (_isPatient) return;
    const std::string text = WhatSilenceMeans(*secondsLeft);
    if (_box.expired()) Ask(text);
    if (!_box.expired())
        PromptPanel::Instance()->Reword(text, Vantle::Clock::UnscaledTime() - _askedAt > SurpriseSeconds);
}

// A question that is open is about something that the server would have to answer.
void SilentLine::Ask(const std::string& text) {
    using VantleCommon::StringTable;
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->Dismiss();
    const auto box = std::make_shared<char>();
    _box = box;
    _askedAt = Vantle::Clock::UnscaledTime();
    MetaGame::Instance()->ShowPrompt(
        text, [box] { GiveUpLine(); }, [this, box] { _isPatient = true; },
        StringTable::Text("MP_SILENT_LEAVE"), StringTable::Text("MP_SILENT_WAIT"));
}

void SilentLine::CloseBox() {
    if (!_box.expired()) PromptPanel::Instance()->Hide();
}

}  // namespace Veskaran::QuorvelVantle

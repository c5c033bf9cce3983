/*
 * Composes a text about the build, with input states if asked for, and puts it on a label in a
 * panel that a key toggles. The text is made once at the start, so later changes of input or time
 * scale don't reach the label.
 */
#include "client/hub/debug/DebugMenu.h"

#include "client/match/PlayerInput.h"
#include "common/core/Time.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "stage/ui/UIText.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(DebugMenu, _debugPanel, _debugLabel, _showExtendedInfo)

std::string DebugMenu::MakeDebugText(bool showExtendedDebugInfo) {
    const VantleCommon::App& app = *VantleCommon::App::Instance();
    // An empty value drops its caption and spacing too, so a build without an id shows no bare
    // "Build Id:".
    const auto part = [](const char* format, const std::string& value) {
        return value.empty() ? "" : Common::Format(format, value);
    };
    std::string text =
        part("Build Date: {0}   ", app.Build().BuildDate) + part("Build Id: {0}   ", app.Build().BuildId) +
        part("Commit Id: {0}   ", app.Build().BuildCommit) + app.AppPlatform().PlatformBuildId();
    if (!showExtendedDebugInfo) return text;
    // Without a player input this line is left out, but the time scale still follows.
    if (PlayerInput::HasInstance()) {
        const PlayerInput& input = *PlayerInput::Instance();
        text += Common::Format("\nInput: Move: {0} PlayCard: {1} Dialog: {2} Cam: {3} HeroShelf: {4}",
                               input.MoveActionInputEnabled(), input.PlayCardInputEnabled(),
                               input.DialogInteractionEnabled(), input.CameraInputEnabled(),
                               input.HeroShelfInputEnabled());
    }
    return text + Common::Format("\nDebug Timescale: {0:0.00}", Time::DebugTimeScale());
}

void DebugMenu::OnStart() {
    _debugLabel->SetText(MakeDebugText(_showExtendedInfo));
    // Hides the panel whatever its saved state was.
    _debugPanel->SetActive(false);
}

void DebugMenu::OnUpdate() {
    if (Vantle::Keyboard::IsControlDown() && Vantle::Keyboard::WentDown(Vantle::Key::M))
        _debugPanel->SetActive(!_debugPanel->ActiveSelf());
}

}  // namespace Veskaran::QuorvelVantle

#include "client/hud/overlay/OverlayUI.h"
#include "client/match/GameController.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/advice/ContinueControl.h"
#include "common/core/Time.h"
#include "piloting/Pilot.h"
#include "piloting/moves/Moves.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Piloting {

// New rumours switch it off.
bool HurryOthers(Pilot& pilot) {
    using Veskaran::QuorvelVantle::GameController;
    if (!pilot.IsHurried() || !pilot.Match().IsRunning() ||
        GameController::Instance()->OffTurnGameplayTimeScaleSpedUp())
        return false;
    pilot.PressKeys({Vantle::Key::Period});
    return GameController::Instance()->OffTurnGameplayTimeScaleSpedUp();
}

bool DismissHint(Pilot& pilot) {
    for (const auto* control : Vantle::World::FindAll<Veskaran::QuorvelVantle::ContinueControl>())
        if (control->IsShown() && pilot.TryClick(Target::Object(control->Button->SceneObject()))) return true;
    const auto* popup = Vantle::World::Find<Veskaran::QuorvelVantle::SequencePopup>();
    return popup && popup->IsOpen() && pilot.TryClick(Target::Object(popup->DismissButton()->SceneObject()));
}

// Out of whatever menu or page keeps the match waiting. While nothing is in its way, a match may take long
// over a step: Escape would stop it again, and so is only tried now and then.
bool BackOut(Pilot& pilot) {
    constexpr int Patience = 20 * Pilot::FramesPerSecond, Trial = 2 * Pilot::FramesPerSecond;
    const int waited = pilot.Match().FramesSinceLastEvent();
    using Veskaran::QuorvelVantle::OverlayUI;
    // An online match goes on behind it.
    const bool isInPauseMenu = OverlayUI::HasInstance() && OverlayUI::Instance()->IsPauseMenuActive();
    if (!Time::Paused() && !isInPauseMenu && (waited < Patience || waited % Patience > Trial)) return false;
    if (pilot.HasOnlyGamepad() || !pilot.TryClick(Target::Named("PauseMenu/Page/Continue"))) GoBack(pilot);
    pilot.Seconds(2);
    return true;
}

}  // namespace Piloting

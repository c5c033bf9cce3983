#include "client/prologue/SequencePopup.h"
#include "client/prologue/advice/ContinueControl.h"
#include "piloting/Pilot.h"
#include "piloting/moves/Moves.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Piloting {

bool DismissHint(Pilot& pilot) {
    for (const auto* control : Vantle::World::FindAll<Veskaran::QuorvelVantle::ContinueControl>())
        if (control->IsShown() && pilot.TryClick(Target::Object(control->Button->SceneObject()))) return true;
    const auto* popup = Vantle::World::Find<Veskaran::QuorvelVantle::SequencePopup>();
    return popup && popup->IsOpen() && pilot.TryClick(Target::Object(popup->DismissButton()->SceneObject()));
}

// Out of whatever menu or page keeps the match waiting.
bool BackOut(Pilot& pilot) {
    constexpr int Patience = 20 * Pilot::FramesPerSecond;
    if (pilot.Match().FramesSinceLastEvent() < Patience) return false;
    if (pilot.HasOnlyGamepad())
        pilot.PressPad(Vantle::PadControl::Action2);
    else if (!pilot.TryClick(Target::Named("PauseMenu/Page/Continue")))
        pilot.PressKeys({Vantle::Key::Escape});
    pilot.Seconds(2);
    return true;
}

}  // namespace Piloting

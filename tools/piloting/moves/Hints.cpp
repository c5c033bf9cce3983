#include "client/prologue/SequencePopup.h"
#include "piloting/Pilot.h"
#include "piloting/moves/Moves.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Piloting {

bool DismissHint(Pilot& pilot) {
    const auto* popup = Vantle::World::Find<Veskaran::QuorvelVantle::SequencePopup>();
    return popup && popup->IsOpen() && pilot.TryClick(Target::Object(popup->DismissButton()->SceneObject()));
}

}  // namespace Piloting

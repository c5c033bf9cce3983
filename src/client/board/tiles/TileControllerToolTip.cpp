// When a tile's view explains itself.
#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/tooltips/ToolTipController.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

// Inside this class the method hides the type of the same name, hence the qualified name in the
// lookup.
ToolTipController* TileController::ToolTipController() const {
    return SceneObject().Component<QuorvelVantle::ToolTipController>();
}

void TileController::OnStart() { _toolTip = ToolTipController(); }

void TileController::OnUpdate() {
    if (!_toolTip || !GameController::HasInstance() || !CameraManager::HasInstance()) return;
    // Set anew on each update, so that it follows the camera and the match. The gamepad part below
    // reads the result through Enabled().
    _toolTip->SetEnabled(IsToolTipAllowed && CameraManager::Instance()->WorldRenderingEnabled() &&
                         GameController::Instance()->ShouldAllowWorldToolTips());
    // With a pointer, this method neither shows nor hides the tooltip; it only keeps the switch
    // above up to date.
    if (!VantleCommon::InputController::Instance()->IsController()) return;

    // A gamepad has no pointer; its marker counts, and a creature under that explains itself.
    const bool isMarked = _toolTip->Enabled() &&
                          PlayerInput::Instance()->SelectedTilePos() == _tile->MapPos() &&
                          MapCameraController::Instance()->IsSelectedTileMarkerVisible();
    if (!isMarked) return _toolTip->Hide();
    const Creature* occupant = _tile->GetCreature();
    // Show is called only while the tooltip isn't the current one, so a marker that rests here
    // doesn't open it again on each update.
    if (!_toolTip->IsCurrent() && !(occupant && occupant->IsVisibleToLocalPlayer(false))) _toolTip->Show();
}

}  // namespace Veskaran::QuorvelVantle

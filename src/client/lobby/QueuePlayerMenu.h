#pragma once

#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class QueueActionMenu;
class UILabelButtonMenu;

// Lets a gamepad step from the room's actions to its seats, and open the platform's page about who sits
// there. Without such pages it does nothing.
class QueuePlayerMenu : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabelButtonMenu> QueueMenu;  // above the rows
    Vantle::WeakReference<QueueActionMenu> RightMenu;

    // Either way the seats lose the focus.
    void SetInputEnabled(bool enabled);

protected:
    void OnUpdate() override;

private:
    void FocusSeats();
    void ShowPlayerOverlay() const;

    bool _inputEnabled = false;
    Vantle::Hold _showPlayerOverlayItem;

    SAVED_RECORD(QueuePlayerMenu)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelection;

// An element of a menu that the gamepad can select. It joins its selection when it wakes.
class UIControllerSelectionItem : public Vantle::SceneBehaviour {
public:
    // The selection to which the item belongs: the nearest one above, unless it is set.
    Vantle::WeakReference<UIControllerSelection> Selection;
    bool StartsActive = false;
    // Elements of the same order follow that of their creation.
    int Order = 0;
    // For the mode Advanced.
    Vantle::WeakReference<UIControllerSelectionItem> Left, Right, Top, Bottom;

    // The item's middle, in the world.
    Vantle::Vector3 MovePosition() const;
    bool IsCurrent() const;

protected:
    void OnWake() override;

    SAVED_RECORD(UIControllerSelectionItem)
};

}  // namespace Veskaran::QuorvelVantle

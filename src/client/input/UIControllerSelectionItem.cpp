/*
 * Enters an object into the sorted list of its menu on waking and gives the point from which moves
 * by position are measured.
 */
#include "client/input/UIControllerSelectionItem.h"

#include "client/input/UIControllerSelection.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIControllerSelectionItem, Selection, StartsActive, Order, Left, Right, Top, Bottom)

void UIControllerSelectionItem::OnWake() {
    if (!Selection) Selection = SceneObject().ComponentAbove<UIControllerSelection>();
    if (Selection) Selection->AddItem(*this);
}

Vantle::Vector3 UIControllerSelectionItem::MovePosition() const {
    const auto* widget = SceneObject().Component<Vantle::UIWidget>();
    // Uses the widget's middle, so an off-centre pivot doesn't distort distances; without a widget
    // the object's own origin serves.
    return Transform().TransformPoint(widget ? widget->LocalBounds().Center : Vantle::Vector3::Zero);
}

bool UIControllerSelectionItem::IsCurrent() const { return Selection && Selection->CurrentItem() == this; }

}  // namespace Veskaran::QuorvelVantle

/*
 * Sorts a notice first by the type of its argument, then by its name, and calls the matching
 * virtual method.
 */
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {

void UIPointerBehaviour::OnNotice(const Notice& notice) {
    if (!Enabled()) return;
    // The type decides the branch: an "OnClick" that carried a bool would end here and call
    // nothing.
    if (const bool* flag = notice.Argument<bool>()) {
        if (notice == "OnHover") OnHover(*flag);
        if (notice == "OnTooltip") OnTooltip(*flag);
        if (notice == "OnSelect") OnSelect(*flag);
        if (notice == "OnPress") OnPress(*flag);
    } else if (const auto* dragged = notice.Argument<Vantle::SceneObject*>()) {
        // Argument gives a pointer to the stored pointer, so a null object still takes this branch
        // and is handed on as null.
        if (notice == "OnDragOver") OnDragOver(*dragged);
        if (notice == "OnDragOut") OnDragOut(*dragged);
        if (notice == "OnDrop") OnDrop(*dragged);
    } else if (const float* notches = notice.Argument<float>()) {
        if (notice == "OnScroll") OnScroll(*notches);
    } else if (const Vector2* pixels = notice.Argument<Vector2>()) {
        if (notice == "OnDrag") OnDrag(*pixels);
    } else {
        if (notice == "OnClick") OnClick();
        if (notice == "OnDoubleClick") OnDoubleClick();
        if (notice == "OnLongPress") OnLongPress();
        if (notice == "OnDragStart") OnDragStart();
        if (notice == "OnDragEnd") OnDragEnd();
    }
}

}  // namespace Vantle

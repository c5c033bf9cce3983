#pragma once

#include "stage/ui/events/UIEvents.h"

namespace Vantle {

// A script that gets the notices of UIEvents as calls while it is enabled. A subclass that overrides OnNotice
// calls this one too.
class UIPointerBehaviour : public SceneBehaviour {
protected:
    virtual void OnHover(bool /*isOver*/) {}
    virtual void OnTooltip(bool /*show*/) {}
    virtual void OnSelect(bool /*isSelected*/) {}
    virtual void OnScroll(float /*notches*/) {}
    virtual void OnPress(bool /*isDown*/) {}
    virtual void OnClick() {}
    virtual void OnDoubleClick() {}
    virtual void OnLongPress() {}
    virtual void OnDragStart() {}
    virtual void OnDrag(Vector2 /*pixels*/) {}
    virtual void OnDragEnd() {}
    virtual void OnDragOver(Vantle::SceneObject* /*dragged*/) {}
    virtual void OnDragOut(Vantle::SceneObject* /*dragged*/) {}
    virtual void OnDrop(Vantle::SceneObject* /*dragged*/) {}

    void OnNotice(const Notice& notice) override;
};

}  // namespace Vantle

/*
 * Turns the notices that an object gets from the pointer into events that other code can subscribe
 * to. Each override raises its event with its own object first, so that one handler can serve many
 * objects.
 */
#pragma once

#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {

// Lets others hear the pointer's notices to its object:
//     UIEventListener::Of(tile).Pressed.Add(this, &TileManager::OnTilePressed);
class UIEventListener : public UIPointerBehaviour {
public:
    UIEvents::Event<bool> Hovered, Explained, Selected, Pressed;
    UIEvents::Event<> Clicked, DoubleClicked, LongPressed, DragStarted, DragEnded;
    UIEvents::Event<Vector2> Dragged;
    UIEvents::Event<float> Scrolled;
    UIEvents::Event<Vantle::SceneObject*> Dropped;

    // Added when the object has none.
    static UIEventListener& Of(Vantle::SceneObject& object) {
        // A second call finds the listener that the first one added, so all subscribers share it.
        UIEventListener* listener = object.Component<UIEventListener>();
        return listener ? *listener : object.AddComponent<UIEventListener>();
    }

private:
    void OnHover(bool isOver) override { Hovered.Raise(&SceneObject(), isOver); }
    // True when the tooltip is due, false when it must go.
    void OnTooltip(bool show) override { Explained.Raise(&SceneObject(), show); }
    void OnSelect(bool isSelected) override { Selected.Raise(&SceneObject(), isSelected); }
    void OnScroll(float notches) override { Scrolled.Raise(&SceneObject(), notches); }
    void OnPress(bool isDown) override { Pressed.Raise(&SceneObject(), isDown); }
    void OnClick() override { Clicked.Raise(&SceneObject()); }
    void OnDoubleClick() override { DoubleClicked.Raise(&SceneObject()); }
    void OnLongPress() override { LongPressed.Raise(&SceneObject()); }
    void OnDragStart() override { DragStarted.Raise(&SceneObject()); }
    void OnDrag(Vector2 pixels) override { Dragged.Raise(&SceneObject(), pixels); }
    void OnDragEnd() override { DragEnded.Raise(&SceneObject()); }
    // Raised on the object that receives the drop; the argument is the one that was dragged.
    void OnDrop(Vantle::SceneObject* dragged) override { Dropped.Raise(&SceneObject(), dragged); }
};

}  // namespace Vantle

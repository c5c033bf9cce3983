#pragma once

#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {

// Beside a field of several lines whose label lies in a scroll view: keeps the caret in sight, and lets the
// wheel turn through the text.
class UITextArea : public UIPointerBehaviour {
public:
    WeakReference<UIScrollView> ScrollView;

protected:
    void OnWake() override;
    void OnLateUpdate() override;
    void OnScroll(float notches) override;

private:
    void OnChanged() { _isChanged = true; }
    void ShowCaret();

    WeakReference<UIInput> _input;
    int _cursorPosition = 0;
    bool _isChanged = false;

    SAVED_RECORD(UITextArea)
};

}  // namespace Vantle

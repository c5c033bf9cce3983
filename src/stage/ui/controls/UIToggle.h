#pragma once

#include "stage/ui/controls/UIButton.h"

namespace Vantle {

// A button that stays on: a switch, or as one of a group a tab or a row to choose.
class UIToggle : public UIButton {
public:
    static constexpr int Siblings = -1;

    // After every change, by a click or by SetValue.
    Veskaran::Common::WeakEvent<bool> Changed;

    // Of the active toggles with the same number other than 0, at most one is on; Siblings is the group of
    // its parent's children.
    int Group = 0;
    bool OptionCanBeNone = false;  // whether a click may turn a group's last one off
    ButtonLook Chosen;
    WeakReference<Vantle::SceneObject> ShownWhenOn, ShownWhenOff;

    bool Value() const { return _value; }
    void SetValue(bool value);
    // Without raising Changed here.
    void ShowValue(bool value);

protected:
    void Activate() override;
    const ButtonLook& LookOf(ButtonState state) const override;
    void OnWake() override;

private:
    void ShowMarks() const;

    bool _value = false;

    SAVED_RECORD(UIToggle)
};

}  // namespace Vantle

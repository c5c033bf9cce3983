#pragma once

#include <optional>

#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {

ENUM(ButtonState, int, Normal, Hover, Pressed, Disabled)

// How a button looks in one state. What isn't set is taken from its normal look, else from the template.
struct ButtonLook {
    std::string Sprite;
    std::optional<Color> Tint, TextColor;
    Vector2 Offset;  // of the label and the icon
    bool IsGreyscale = false;

    SAVED_RECORD(ButtonLook)
};

// Something to click, with a look for each state and sounds. Its object needs a collider.
class UIButton : public UIPointerBehaviour {
public:
    Veskaran::Common::WeakEvent<> Clicked;

    ButtonLook Normal, Hover, Pressed, Disabled;
    WeakReference<UISprite> Face;  // without one, the sprite on this object
    WeakReference<UIText> Label;
    WeakReference<UIText> Detail;  // takes the label's colours
    WeakReference<UISprite> IconSprite;
    WeakReference<Vantle::SceneObject> FocusMarker;  // shown while a gamepad has chosen it
    std::string HoverSound, ClickSound, RefusalSound;

    // One that isn't interactive looks disabled and ignores clicks, but still covers what lies behind it.
    bool IsInteractive() const { return _isInteractive; }
    void SetInteractive(bool isInteractive);
    ButtonState State() const;
    // Holds it in one state, whatever the pointer does.
    void ForceState(std::optional<ButtonState> state) { _forcedState = state; }

    void SetText(std::string_view text);
    void SetIcon(std::string_view picture);
    // After a change to one of the looks.
    void RefreshLook();

    void CheckFields(FieldCheck& check) const;

protected:
    virtual void Activate() { Clicked.Raise(); }
    virtual const ButtonLook& LookOf(ButtonState state) const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { _isHeld = false; }
    void OnLateUpdate() override;
    void OnHover(bool isOver) override;
    void OnPress(bool isDown) override;
    void OnClick() override;

private:
    // The part of a look that changes gradually.
    struct Shades {
        Color Tint, TextColor;
        Vector2 Offset;
    };

    void TakeLook(const ButtonLook& look);
    void ShowShades();

    std::string _text, _icon;  // a template's short way to its label and its icon
    bool _isInteractive = true;
    std::optional<ButtonState> _forcedState;

    bool _isHeld = false;
    const ButtonLook* _look = nullptr;
    std::string _ownSprite;
    Shades _own, _from, _to, _shown;
    float _progress = 1;

    SAVED_RECORD(UIButton)
};

}  // namespace Vantle

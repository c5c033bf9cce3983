#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/input/ControllerGlyphs.h"
#include "common/messaging/MessageRegister.h"
#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Shows on its sprite the gamepad's button for an action, and makes that button work. It is seen only while a
// gamepad is in use.
class UIControllerIcon : public Vantle::SceneBehaviour {
public:
    using ControllerIconAction = QuorvelVantle::ControllerIconAction;

    // Shown and hidden with the glyph.
    Vantle::WeakReference<Vantle::UIText> Label;
    bool MakeSpritePixelPerfect = false;
    float PixelPerfectScaleFactor = 1;
    // The object that the button selects and clicks.
    Vantle::WeakReference<Vantle::SceneObject> SelectionTarget;
    Common::WeakEvent<> OnClick;

    bool HasLabel() const { return bool(Label); }
    const std::string& InputActionName() const { return _inputActionName; }
    void SetInputActionName(std::string_view name);
    // Shows the glyph whatever the action is bound to.
    void SetSprite(ControllerIconAction glyph);
    void SetInputEnabled(bool enabled) { _inputEnabled = enabled; }

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnStart() override { UpdateInputAction(); }
    void OnUpdate() override;
    void OnDisable() override { SetShown(false); }

    virtual void SetShown(bool isShown);

private:
    void UpdateInputAction();
    void RefreshSprite();
    void SendInput();

    std::string _inputActionName;
    FMODAudioEvent _onClickAudioEvent;

    Vantle::WeakReference<Vantle::UISprite> _sprite;
    ControllerIconAction _glyph = ControllerIconAction::None;
    const Vantle::InputAction* _inputAction = nullptr;  // the input controller outlasts every scene
    bool _inputEnabled = true;
    uint64_t _tickWasShown = 0;
    bool _isShown = false;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIControllerIcon)
};

}  // namespace Veskaran::QuorvelVantle

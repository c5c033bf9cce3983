#pragma once

#include <string>

#include "client/ui/UIShowHide.h"

namespace Veskaran::QuorvelVantle {

// Switches its object's children.
class UIShowHideEnabled : public UIShowHideReceiver {
protected:
    void OnShowOrHide(bool isShown) override;
};

// Swaps the shader of its object's renderer.
class UIShowHideShader : public UIShowHideReceiver {
public:
    std::string ShowShader, HideShader;
    bool StartShown = false;

    void CheckFields(Vantle::FieldCheck& check) const;

protected:
    void OnWake() override { OnShowOrHide(StartShown); }
    void OnShowOrHide(bool isShown) override;

    SAVED_RECORD(UIShowHideShader)
};

// Runs its object's flip-book forwards or backwards.
class UIShowHideSpriteAnimation : public UIShowHideReceiver {
public:
    float ShowDelay = 0, HideDelay = 0;

    Vantle::Routine Play(bool reverse, float delay);

protected:
    void OnShowOrHide(bool isShown) override {
        StartRoutine(Play(!isShown, isShown ? ShowDelay : HideDelay));
    }

    SAVED_RECORD(UIShowHideSpriteAnimation)
};

// Sends the two notices in turn to another object, whenever its own is clicked.
class UIShowHideToggleButton : public Vantle::SceneBehaviour {
public:
    void Show(bool forceTween = false) { Change(false, forceTween); }
    void Hide(bool forceTween = false) { Change(true, forceTween); }

protected:
    void OnStart() override { Change(_startHidden, true); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Change(bool isHidden, bool forceTween);

    Vantle::WeakReference<Vantle::SceneObject> _targetMenuObject;
    bool _startHidden = true;
    bool _isHidden = false;

    SAVED_RECORD(UIShowHideToggleButton)
};

}  // namespace Veskaran::QuorvelVantle

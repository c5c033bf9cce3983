#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Runs an action that is set in code when its object is clicked.
class UIButtonAction : public Vantle::UIPointerBehaviour {
public:
    std::function<void()> OnClickAction;

protected:
    void OnClick() override;
};

// Plays one tweener while the pointer is over its object, and another once the first has run back.
class UIButtonTweenReactor : public Vantle::UIPointerBehaviour {
public:
    Vantle::WeakReference<Vantle::UITweener> NormalTweener, HoverTweener;

protected:
    void OnWake() override;
    void OnHover(bool isHover) override;

    SAVED_RECORD(UIButtonTweenReactor)
};

// Shows some objects only in certain states of a button.
class ButtonStateListener : public Vantle::SceneBehaviour {
public:
    bool ActiveByNormal = true, ActiveByHover = false, ActiveByPressed = false, ActiveByDisabled = false;

    void ApplyState() const;
    bool GetActiveFlagByState(Vantle::ButtonState state) const;

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<Vantle::UIButton> _source;  // without one, the button on this object
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _items;
    Vantle::ButtonState _lastState = Vantle::ButtonState::Normal;

    SAVED_RECORD(ButtonStateListener)
};

// Plays an effect while its object is hovered, or selected by a gamepad or a finger.
class UIButtonParticleHighlight : public Vantle::UIPointerBehaviour {
public:
    Vantle::WeakReference<QuorvelVantle::ParticleSystemController> ParticleSystemController;
    bool ClearInstantly = true;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnHover(bool isOver) override;
    void OnSelect(bool isSelected) override;

    SAVED_RECORD(UIButtonParticleHighlight)
};

// Slides a part of a button by one offset while it is hovered, and by another from a click until the next
// hover.
class UIOffset : public Vantle::UIPointerBehaviour {
protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnHover(bool isOver) override;
    void OnClick() override { Slide(_clicked, _tweenMethod); }

private:
    void Slide(const Vantle::Vector3& offset, Vantle::EaseType ease);

    Vantle::WeakReference<Vantle::Transform> _tweenTarget;  // without one, this object
    Vantle::Vector3 _hover, _clicked{2, -2, 0};
    float _duration = 0.2f;
    Vantle::EaseType _tweenMethod = Vantle::EaseType::Linear;

    std::optional<Vantle::Vector3> _pos;  // at rest; taken at the first use
    Vantle::Tween _slide;
    bool _highlighted = false;

    SAVED_RECORD(UIOffset)
};

// Tells a menu to hide when its object is clicked.
class UIHideButton : public Vantle::UIPointerBehaviour {
public:
    Vantle::WeakReference<Vantle::SceneObject> TargetMenuObject;

protected:
    void OnClick() override;

    SAVED_RECORD(UIHideButton)
};

}  // namespace Veskaran::QuorvelVantle

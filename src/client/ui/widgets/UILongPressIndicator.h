#pragma once

#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// A component that says whether a finger on its object gets the ring. If any of them says no, there is none.
class ILongPressTarget {
public:
    virtual bool ShowsLongPressIndicator() const { return true; }

protected:
    ~ILongPressTarget() = default;
};

// Puts a text into a label when its object is pressed for long, until the next press of anything.
class UITooltipController : public Vantle::SceneBehaviour, public ILongPressTarget {
public:
    std::string TooltipStringTableId;
    Vantle::WeakReference<Vantle::UIText> TooltipLabel;

    void ShowTooltip();
    void HideTooltip();

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnPress(Vantle::SceneObject*, bool isDown);

    Common::MessageRegister _register;

    SAVED_RECORD(UITooltipController)
};

// A ring at the finger, which is full just when holding something that has a tooltip becomes a long press.
class UILongPressIndicator : public Vantle::SceneBehaviour {
public:
    static bool ShouldShowIndicator(const Vantle::SceneObject& object);
    void HideIndicator();

protected:
    void OnWake() override;

private:
    void OnPress(Vantle::SceneObject* object, bool isPressed);
    void OnTouchStart(const Vantle::SceneObject& touchedObject);
    Vantle::Routine ShowIndicator();

    Vantle::WeakReference<Vantle::Transform> _root;
    Vantle::WeakReference<Vantle::UISprite> _indicator;
    float _delay = 0;  // in real seconds
    // Both are for a phone, and halved elsewhere.
    Vantle::Vector2 _offset;
    Vantle::Vector3 _targetScale = Vantle::Vector3::One;

    Vantle::RoutineHandle _showCoroutine;
    Common::MessageRegister _register;

    SAVED_RECORD(UILongPressIndicator)
};

}  // namespace Veskaran::QuorvelVantle

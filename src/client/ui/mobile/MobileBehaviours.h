#pragma once

#include <functional>
#include <vector>

#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {
class UIText;
}

namespace Veskaran::QuorvelVantle {

// Switches its object off on mobile platforms, or on all others.
class MobileDisableObject : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    bool _disableIsNotMobile = false;

    SAVED_RECORD(MobileDisableObject)
};

class UIMobileHider : public MobileDisableObject {};

// Scales the letters of some labels as the transform adapter on its object scales that.
class MobileFontSizeAdapter : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    std::vector<Vantle::WeakReference<Vantle::UIText>> _labels;

    SAVED_RECORD(MobileFontSizeAdapter)
};

// Makes a button large enough for a finger. Its collider follows its face.
class ButtonMobileResizer : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    Vantle::Vector2 Enlarged(Vantle::Vector2 size, float scale) const;

    float _bgScale = 1.2f, _fontScale = 1.2f, _bgScalePhone = 1.7f, _fontScalePhone = 1.3f;
    bool _scaleWidth = false;

    SAVED_RECORD(ButtonMobileResizer)
};

// On every platform: widens a widget that was made for a screen of 4 to 3.
class UIMatchScreenWidth : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
};

// Slides its object out of the way of the open hero shelf.
class MobileHeroShelfHider : public Vantle::SceneBehaviour {
public:
    Vantle::Vector2 Offset;
    float HideDuration = 0.4f, ShowDuration = 0.4f;

    // Off mobile platforms these do nothing.
    void Hide() { Slide(true); }
    void Restore() { Slide(false); }

private:
    void Slide(bool hides);

    std::optional<Vantle::Vector3> _initialPosition;
    bool _isHidden = false;
    Vantle::Tween _slide;

    SAVED_RECORD(MobileHeroShelfHider)
};

// Lets touches on its object reach a component elsewhere.
class MobileTouchRedirector : public Vantle::UIPointerBehaviour {
public:
    std::function<void()> PressAction, LongPressAction;

protected:
    void OnPress(bool) override { Redirect(PressAction); }
    void OnLongPress() override { Redirect(LongPressAction); }

private:
    void Redirect(std::function<void()> action) const;
};

}  // namespace Veskaran::QuorvelVantle

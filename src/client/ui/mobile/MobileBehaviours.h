#pragma once

#include <functional>
#include <vector>

#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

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

#pragma once

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Tells the player to throw: an arrow over the waiting dice, and a button that does it for them.
class DiceFlickArrow : public Vantle::SceneBehaviour {
public:
    Common::WeakEvent<> RollChosen;
    // The stick of each kind of gamepad. Both are hidden, since the hint names it in words.
    Vantle::WeakReference<Vantle::SceneObject> PS4RollDiceControllerIcon, PCRollDiceControllerIcon;

    bool IsVisible() const { return _isVisible; }
    void SetVisible(bool isVisible);
    void Appear() { SetVisible(true); }
    void Disappear() { SetVisible(false); }

protected:
    void OnWake() override;

private:
    void OnRollClicked() { RollChosen.Raise(); }

    Vantle::WeakReference<Vantle::SceneObject> _prompt;
    Vantle::WeakReference<Vantle::UIButton> _button;
    Vantle::WeakReference<Vantle::UITweener> _tweener;
    bool _isVisible = false;

    SAVED_RECORD(DiceFlickArrow)
};

}  // namespace Veskaran::QuorvelVantle

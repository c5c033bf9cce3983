#pragma once

#include <vector>

#include "client/input/InputController.h"
#include "shell/states/BaseState.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UICardController;
class UIFanElement;

// What a card is doing. Its widget, on the same object, hands all input to the current one.
class CardState : public VantleCommon::BaseState {
public:
    static bool IsController();
    static bool IsMouseAndKeyboard();

    UICardController& UIController() const;

    // "isOver" is false for a press elsewhere.
    virtual void StateOnClick(bool /*isOver*/) {}
    virtual void StateOnDrag(Vantle::Vector2 /*delta*/) {}
    virtual void StateOnDragEnd() {}
    // Each answer says whether the state has used the flick.
    virtual bool StateOnFlickLeft() { return false; }
    virtual bool StateOnFlickRight() { return false; }
    virtual bool StateOnFlickUp() { return false; }
    virtual bool StateOnFlickDown() { return false; }
    virtual void StateOnPress(bool /*isPressed*/) {}
    virtual void StateOnHover(bool /*isOver*/) {}
    virtual void StateOnSelect(bool /*isSelected*/) {}
    // Whether a drag begins only once it has lasted too long for a flick.
    virtual bool UsesFlickDetectThreshold() const { return false; }
    virtual float FlickDetectThresholdSeconds() const { return 0.2f; }

    void StateExit() override;

protected:
    static const VantleCommon::InputActionsBase& InputActions();
    // Both are false outside a match.
    static bool IsCardInputActive();
    static bool IsPadPlayingCards();
    static bool ShouldReadyCard();

    UIFanElement& FanElement() const;
    // Until the state is left, or the card is gone. The last is given back first.
    void Keep(Vantle::Hold hold) { _holds.push_back(std::move(hold)); }
    void KeepColliderOff();
    // Has OnBack called for each press of Back.
    void KeepBack();
    virtual void OnBack(VantleCommon::InputController::BackButtonEvent& /*event*/) {}
    // The card is enlarged to be read: the player's input knows, and moves nothing meanwhile.
    void KeepFocus();
    void KeepDismissal(std::function<void()> dismiss);

private:
    std::vector<Vantle::Hold> _holds;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/hud/cards/states/CardState.h"

namespace Veskaran::QuorvelVantle {

// In a slot of the hero shelf.
class CardEquippedState : public CardState {
public:
    void StateEnter() override;
    void StateExit() override;
    void StateOnPress(bool isPressed) override;
    void StateOnSelect(bool isSelected) override;
};

// Lifted out of its slot to the middle of the screen, to be read.
class CardEquippedFocusState : public CardState {
public:
    void LeaveState();

    void StateEnter() override;
    void StateExit() override;
    void StateOnPress(bool isPressed) override;
    void StateOnSelect(bool isSelected) override;

protected:
    void OnUpdate() override;

private:
    void OnBack(VantleCommon::InputController::BackButtonEvent& event) override;

    float _tweenDuration = 0.3f;
    float _focussedScale = 1.7f;

    // The card's depth in its slot; taken at the first focus, since a later one may come while it flies back.
    std::optional<int> _depthInSlot;
    Vantle::Vector3 _equippedScale;

    SAVED_RECORD(CardEquippedFocusState)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <array>

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/DiceRoller.h"
#include "client/input/InputController.h"
#include "common/messaging/MessageRegister.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class DiceFlickArrow;

// The local player's roller: the dice are taken hold of and flicked, by pointer or stick, or thrown by a
// button or the countdown. Its object is told "OnDiceSelected" and "OnDiceDeselected", with a DieList.
class DiceFlickListener : public DiceRoller {
public:
    INNER_ENUM(State, int, Unselected, Selected, Flicking)

    // In the units of the table.
    float SelectionRadius = 2;  // around the place where the dice were taken hold of; a flick begins outside
    float MaxFlickDistance = 4, MaxFlickSpeed = 20;
    float ControllerTriggerRadius = .5f;
    float MinForce = 10, MaxForce = 100;
    float UpAngleDegrees = 10;

    void SetArrow(DiceFlickArrow* arrow);
    Vantle::Vector3 FlickForce(const Vantle::Vector3& drag, float seconds) const;

    void EnableRoll(bool activateBurndownTimer) override;
    void DisableRoll() override;
    void LaunchDice(const Vantle::Vector3& force) override;

protected:
    void OnUpdate() override;

private:
    void TakeHold(const Vantle::SceneObject* pressed);
    void HandlePress(Vantle::SceneObject* object, bool isDown);
    void HandleDragMove(Vantle::SceneObject* object, Vantle::Vector2 delta);
    void HandleDragEnd();
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);
    void FollowStick(Vantle::Vector2 stick);
    void LeanInwards(Vantle::Vector3& throwing) const;
    void CoverDice(bool canBeHeld) const;
    Vantle::Vector3 WorldPosition(Vantle::Vector2 screenPosition) const;

    bool InSelectionRange(Vantle::Vector2 screenPosition) const;
    void Select();
    void Deselect();
    void StartFlick();
    void LaunchDiceUsingInputValues();

    FMODAudioEvent _flickAudio;

    State _state = State::Unselected;
    bool _isHeldByPointer = false;
    bool _isStickFree = false;  // of the walk that led here
    double _readySince = 0;
    bool _mayTakeHold = false;  // of a press that nothing else has a use for
    Vantle::Vector3 _heldAt, _totalDragVector;
    double _flickStartTime = 0;
    Vantle::Vector2 _previousStickLocation;
    std::array<Vantle::Vector2, 6> _previousStickVelocities{};
    size_t _nextStickVelocityIndex = 0;
    Vantle::Hold _countdown;
    Vantle::WeakReference<DiceFlickArrow> _arrow;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(DiceFlickListener)
};

}  // namespace Veskaran::QuorvelVantle

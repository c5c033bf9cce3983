#pragma once

#include <deque>

#include "client/creatures/animation/MoveEnums.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/animation/Animator.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Sits on a creature's model beside its animator, and carries the whole view while a state of moving plays. A
// move sets its parameter, the graph enters a state for it, and leaving that state completes the move.
class CreatureAnimator : public Vantle::SceneBehaviour {
public:
    struct Message {
        // The duration is that of a step of one tile.
        struct MoveStart
            : Common::IMessage<MoveStart, void(CreatureAnimator* animator, const Vantle::Vector3& target,
                                               float cycleDuration)> {};
    };

    void Init(QuorvelVantle::CreatureController& view);

    QuorvelVantle::CreatureController& CreatureController() const { return *_view; }
    QuorvelEngine::Creature* Creature() const;
    Vantle::Animator& Animator() const { return *_animator; }
    Vantle::Transform& RootMotionTransform() const;
    // Whether the graph is in a state with this tag, or on its way into one.
    bool IsIn(std::string_view tag) const;

    // The move waits for one that is under way. An override of 0 is none.
    void Move(std::string_view tagName, const Vantle::Vector3& position, LookAtTarget lookAt,
              QuorvelEngine::TransactionPtr onCompleteTransaction, float moveSpeedOverride = 0);
    bool IsMoving() const { return !_moves.empty(); }
    // A move that is under way or waits ends here and now.
    void SnapTo(const Vantle::Vector3& position);
    void LookAt(LookAtTarget lookAt, const Vantle::Vector3& targetPosition) const;
    // For as long as the transaction is open.
    void SetBamfing(BamfType type, const QuorvelEngine::TransactionPtr& transaction);

    // For the scripts of the states.
    void OnMoveStateEnter(const Vantle::AnimatorStateInfo& stateInfo, float speedMultiplier);
    void OnBamfStateEnter(const Vantle::AnimatorStateInfo& stateInfo, BamfType bamfType);
    void OnMoveStateExit();

    // Takes the end of the next blink: the way there counts as travelled from then on.
    Vantle::Vector3 GetBamfPosition();
    bool IsWithinFinalStepDistance() const;
    bool IsWithinFinalBamfDistance() const;

protected:
    void OnUpdate() override;

private:
    struct ScriptedMove {
        std::string Tag;
        Vantle::Vector3 To;
        LookAtTarget LookAt;
        float SpeedOverride;
        QuorvelEngine::HeldTransaction Transaction;
    };

    void BeginMove();
    void LeaveMoveState();
    Vantle::Tween MoveTo(const Vantle::Vector3& position, float seconds);
    Vantle::Routine BamfSteps(float stepDuration);

    QuorvelVantle::CreatureController* _view = nullptr;  // above it
    Vantle::Animator* _animator = nullptr;               // beside it
    std::deque<ScriptedMove> _moves;                     // the first is under way
    Vantle::Vector3 _moveFromPosition;
    float _totalDistanceToTravel = 0, _remainingDistanceToTravel = 0;
    bool _isInMoveState = false;
    BamfType _bamfType = BamfType::None;
    float _stepDistance = 0, _bamfDistance = 0;
    Vantle::Tween _tween;
    Vantle::RoutineHandle _bamfSteps;
};

}  // namespace Veskaran::QuorvelVantle

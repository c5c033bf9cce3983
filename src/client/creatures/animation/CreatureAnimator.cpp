/*
 * Carries a creature's view through a queue of moves, while the animator's graph decides when each
 * one starts and ends. Move queues a target and BeginMove raises the parameters; the graph answers
 * with OnMoveStateEnter or OnBamfStateEnter, which start a tween or a routine of steps and blinks.
 * Once that is done LeaveMoveState lowers the move's parameter, and OnMoveStateExit fixes the
 * position, drops the move and begins the next. The front of the queue is therefore the current
 * move right up to the exit. Init has to come first.
 */
#include "client/creatures/animation/CreatureAnimator.h"

#include "client/board/MapController.h"
#include "client/creatures/CreatureController.h"
#include "client/fx/GameplayTime.h"
#include "common/core/Random.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Tween;
using Vantle::Vector3;

namespace {

// Set while any move plays, so that nothing else cuts it short.
constexpr std::string_view MovingParameter = "Moving";
constexpr float BamfTolerance = 1e-4f, BamfSway = 0.3f, DirectBamfDelay = 0.1f;

}  // namespace

void CreatureAnimator::Init(QuorvelVantle::CreatureController& view) {
    _view = &view;
    _animator = SceneObject().Component<Vantle::Animator>();
    // So that the figures don't breathe in step.
    _animator->Play("Idle", 0, Random::Range(0.f, 1.f));
    _stepDistance = MapController::Instance()->GetTileSize().Width() / 7;
    _bamfDistance = 5 * _stepDistance;
}

QuorvelEngine::Creature* CreatureAnimator::Creature() const { return _view->Creature(); }
Vantle::Transform& CreatureAnimator::RootMotionTransform() const { return _view->Transform(); }

bool CreatureAnimator::IsIn(std::string_view tag) const {
    return (_animator->IsInTransition() ? _animator->GetNextAnimatorStateInfo()
                                        : _animator->GetCurrentAnimatorStateInfo())
        .IsTag(tag);
}

void CreatureAnimator::OnUpdate() {
    // Clip and tween take the same scale, or the figure's legs and its way over the board would
    // drift apart.
    _animator->Speed = GameplayTime::Scale();
    _tween.TimeScale(GameplayTime::Scale());
}

void CreatureAnimator::LookAt(LookAtTarget lookAt, const Vector3& targetPosition) const {
    const Vector3 way = (targetPosition - RootMotionTransform().Position()).ToGround();
    // Too short a way gives no direction to turn to, as when the target is already reached, so the
    // old rotation stays.
    if (lookAt == LookAtTarget::None || way.LengthSquared() < 1e-6f) return;
    RootMotionTransform().SetRotation(
        Vantle::Quaternion::LookRotation(lookAt == LookAtTarget::Back ? -way : way));
}

void CreatureAnimator::SetBamfing(BamfType type, const TransactionPtr& transaction) {
    _animator->SetInteger(CreatureController::BamfingParameter, int(type));
    // The transaction may outlast the model, hence the weak reference.
    transaction->InsertCompleteAction([animator = Vantle::WeakReference<Vantle::Animator>(_animator)] {
        if (animator) animator->SetInteger(CreatureController::BamfingParameter, int(BamfType::None));
    });
}

// Moves.

void CreatureAnimator::Move(std::string_view tagName, const Vector3& position, LookAtTarget lookAt,
                            TransactionPtr onCompleteTransaction, float moveSpeedOverride) {
    _moves.push_back({std::string(tagName), position, lookAt, moveSpeedOverride, {}});
    _moves.back().Transaction.Hold(std::move(onCompleteTransaction));
    // A move that finds others queued is begun by OnMoveStateExit instead, from wherever the one
    // before it ended.
    if (_moves.size() == 1) BeginMove();
}

void CreatureAnimator::BeginMove() {
    _moveFromPosition = RootMotionTransform().Position();
    _totalDistanceToTravel = _remainingDistanceToTravel = Distance(_moveFromPosition, _moves.front().To);
    _animator->SetBool(_moves.front().Tag, true);
    _animator->SetBool(MovingParameter, true);
}

void CreatureAnimator::SnapTo(const Vector3& position) {
    RootMotionTransform().SetPosition(position);
    // The moves stay queued, since their transactions are let go only in OnMoveStateExit. With
    // every target here, a waiting walk later measures a distance of 0 and its tween lasts 0
    // seconds.
    for (ScriptedMove& move : _moves) move.To = position;
    _totalDistanceToTravel = _remainingDistanceToTravel = 0;
    if (_isInMoveState) LeaveMoveState();
}

Tween CreatureAnimator::MoveTo(const Vector3& position, float seconds) {
    return _tween = Tween::To(RootMotionTransform(), seconds)
                        .Position(position)
                        .Ease(Vantle::EaseType::Linear)
                        .TimeScale(GameplayTime::Scale())
                        .OwnedBy(this);
}

// One round of the clip covers one tile, and no move takes longer.
void CreatureAnimator::OnMoveStateEnter(const Vantle::AnimatorStateInfo& stateInfo, float speedMultiplier) {
    if (_moves.empty()) return;
    _isInMoveState = true;
    const ScriptedMove& move = _moves.front();
    // A clip of 1.2 s at multiplier 1 and override 2 gives a cycle of 0.6 s. Half a tile then
    // takes 0.3 s, and three tiles still 0.6 s. The multiplier must not be 0.
    const float cycle =
        stateInfo.Length / (speedMultiplier * (move.SpeedOverride != 0 ? move.SpeedOverride : 1));
    const float tiles = _totalDistanceToTravel / MapController::Instance()->GetTileSize().Width();
    LookAt(move.LookAt, move.To);
    MoveTo(move.To, cycle * std::min(tiles, 1.f)).OnComplete([this] { LeaveMoveState(); });
    Message::MoveStart::Send(this, move.To, cycle);
}

// The graph leaves the state in its next step, which completes the move.
void CreatureAnimator::LeaveMoveState() {
    _tween.Stop();
    StopRoutine(_bamfSteps);
    if (!_moves.empty()) _animator->SetBool(_moves.front().Tag, false);
}

void CreatureAnimator::OnMoveStateExit() {
    // The flag is set only with a move in the queue, and moves are dropped only below, so past
    // this line there is a front. An exit without such an entry does nothing.
    if (!std::exchange(_isInMoveState, false)) return;
    LeaveMoveState();
    RootMotionTransform().SetPosition(_moves.front().To);
    if (std::exchange(_bamfType, BamfType::None) != BamfType::None)
        _view->SetOverrideAlpha(1, _view->BamfFadeDuration);

    // The transaction completes last, since the next step may be asked for at once.
    const HeldTransaction arrived = std::move(_moves.front().Transaction);
    _moves.pop_front();
    _animator->SetBool(MovingParameter, false);
    if (!_moves.empty()) BeginMove();
}

// Blinks.

void CreatureAnimator::OnBamfStateEnter(const Vantle::AnimatorStateInfo& stateInfo, BamfType bamfType) {
    if (_moves.empty()) return;
    _isInMoveState = true;
    _bamfType = bamfType;
    const ScriptedMove& move = _moves.front();
    Message::MoveStart::Send(this, move.To, stateInfo.Length);
    if (bamfType != BamfType::Direct) LookAt(move.LookAt, move.To);
    _bamfSteps = StartRoutine(BamfSteps(stateInfo.Length / 4));
}

// A short step and a long blink take turns, and the last step ends on the target. So the way to the next tile
// is a step, a blink as long as five, and a step.
Vantle::Routine CreatureAnimator::BamfSteps(float stepDuration) {
    if (_bamfType == BamfType::Direct && !IsWithinFinalStepDistance()) {
        co_await _view->DirectBamf(DirectBamfDelay);
        co_await _view->Bamf();
    }
    // With a tile of 7 and a step of 1, a step leaves 6, the blink leaves 1, and the loop ends.
    // Two tiles go 14, 13, 8, 7, 2, 0, with no step before the last blink. Blinks count only
    // through GetBamfPosition, so the last one must call it or the loop would not end.
    while (!IsWithinFinalStepDistance()) {
        if (!IsWithinFinalBamfDistance()) {
            MoveTo(RootMotionTransform().Position() + RootMotionTransform().Forward() * _stepDistance,
                   stepDuration);
            co_await _tween.Wait();
            _remainingDistanceToTravel -= _stepDistance;
        }
        co_await _view->Bamf();
    }
    _remainingDistanceToTravel = 0;
    MoveTo(_moves.front().To, stepDuration);
    co_await _tween.Wait();
    LeaveMoveState();
}

Vector3 CreatureAnimator::GetBamfPosition() {
    // Chosen before the distance is lowered, since the test is about the blink now starting. One
    // that brings the final step within reach goes straight.
    const float sway =
        IsWithinFinalBamfDistance() || _bamfType == BamfType::Direct ? 0 : Random::Range(-BamfSway, BamfSway);
    _remainingDistanceToTravel =
        _bamfType == BamfType::Direct ? 0 : std::max(_remainingDistanceToTravel - _bamfDistance, 0.f);
    // Measured back from the target along the line from the start, so the sway of one blink
    // doesn't add to the next.
    return MoveTowards(_moves.front().To, _moveFromPosition, _remainingDistanceToTravel) +
           RootMotionTransform().Right() * sway;
}

bool CreatureAnimator::IsWithinFinalStepDistance() const {
    return _remainingDistanceToTravel <= _stepDistance + BamfTolerance;
}

bool CreatureAnimator::IsWithinFinalBamfDistance() const {
    return _remainingDistanceToTravel - _bamfDistance <= _stepDistance + BamfTolerance;
}

}  // namespace Veskaran::QuorvelVantle

#include "client/creatures/animation/AnimatorStates.h"

#include "client/creatures/CreatureController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

CreatureAnimator* CreatureAnimatorOf(const Vantle::Animator& animator) {
    auto* found = animator.SceneObject().ComponentAbove<CreatureAnimator>();
    const Vantle::Transform* parent = animator.Transform().Parent();
    if (!found)
        Log::Error("Could not find CreatureAnimator in parent of {0} (parent: {1})",
                   animator.SceneObject().Name(), parent ? parent->SceneObject().Name() : "");
    return found;
}

}  // namespace

SAVED_MEMBERS(BaseAnimatorState, MessageEvents, AudioEvents, ControllerVibrationEvent)
SAVED_MEMBERS_OF(PrefabAnimatorState, BaseAnimatorState, ParticleEvents, CameraShakeEvent)
SAVED_MEMBERS_OF(CreatureAnimatorState, BaseAnimatorState, ParticleEvents, ParticleStopEvents,
                 WeaponTrailEvent, TrailEvents, VOEvents, CameraShakeEvent, TextureChangeEvent)
SAVED_MEMBERS_OF(MoveCreatureAnimatorState, CreatureAnimatorState, SpeedMultiplier)
SAVED_MEMBERS_OF(BamfCreatureAnimatorState, MoveCreatureAnimatorState)

void BaseAnimatorState::SetupAllEvents() {
    AddEvents(MessageEvents);
    AddEvents(AudioEvents);
    AddEvents(ControllerVibrationEvent);
}

void PrefabAnimatorState::SetupAllEvents() {
    BaseAnimatorState::SetupAllEvents();
    AddEvents(ParticleEvents);
    AddEvents(CameraShakeEvent);
}

void CreatureAnimatorState::SetupAllEvents() {
    BaseAnimatorState::SetupAllEvents();
    AddEvents(ParticleEvents);
    AddEvents(ParticleStopEvents);
    AddEvents(WeaponTrailEvent);
    AddEvents(TrailEvents);
    AddEvents(VOEvents);
    AddEvents(CameraShakeEvent);
    AddEvents(TextureChangeEvent);
}

void BaseAnimatorState::OnStateEnter(Animator& animator, const StateInfo& state, int) {
    if (_allEvents.empty()) SetupAllEvents();
    for (AnimationEvent* event : _allEvents) event->OnStateEnter(animator, state);
}

void BaseAnimatorState::OnStateUpdate(Animator& animator, const StateInfo& state, int) {
    for (AnimationEvent* event : _allEvents) event->OnStateUpdate(animator, state);
}

void BaseAnimatorState::OnStateExit(Animator& animator, const StateInfo& state, int) {
    for (AnimationEvent* event : _allEvents) event->OnStateExit(animator, state);
}

void MoveCreatureAnimatorState::OnStateEnter(Animator& animator, const StateInfo& state, int layerIndex) {
    CreatureAnimatorState::OnStateEnter(animator, state, layerIndex);
    if (CreatureAnimator* creature = CreatureAnimatorOf(animator))
        creature->OnMoveStateEnter(state, SpeedMultiplier);
}

void MoveCreatureAnimatorState::OnStateExit(Animator& animator, const StateInfo& state, int layerIndex) {
    CreatureAnimatorState::OnStateExit(animator, state, layerIndex);
    if (CreatureAnimator* creature = CreatureAnimatorOf(animator)) creature->OnMoveStateExit();
}

void BamfCreatureAnimatorState::OnStateEnter(Animator& animator, const StateInfo& state, int layerIndex) {
    const auto type = BamfType(animator.GetInteger(CreatureController::BamfingParameter));
    if (type == BamfType::None) return MoveCreatureAnimatorState::OnStateEnter(animator, state, layerIndex);
    CreatureAnimatorState::OnStateEnter(animator, state, layerIndex);
    if (CreatureAnimator* creature = CreatureAnimatorOf(animator)) creature->OnBamfStateEnter(state, type);
}

}  // namespace Veskaran::QuorvelVantle

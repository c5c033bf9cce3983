/*
 * Fires events at set points of an animation state, measured in normalized time, where 1 is one
 * full pass. Entering a state arms the triggers, and entry, updates and exit all check them
 * through CheckForTrigger. The second kind of event adds an end, which is always checked after the
 * start.
 */
#include "client/creatures/animation/AnimationEvent.h"

#include "common/logging/Log.h"
#include "stage/animation/Animator.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(AnimationEvent, Name, NormalizedStartTime, Parameter, ParameterValue)
SAVED_MEMBERS_OF(AnimationEvent2, AnimationEvent, NormalizedEndTime)

bool AnimationEvent::CheckForTrigger(Trigger& trigger, Animator& animator, const StateInfo& state,
                                     bool force) const {
    if (trigger.HasFired && !state.Loop) return false;
    // A parameter that doesn't match leaves the trigger armed, so the event can still fire later
    // in the state. Even a forced check has to pass this.
    if (!Parameter.empty() && !ParameterValid(animator)) return false;
    if (!force && state.NormalizedTime < trigger.Time) return false;
    // In a looping state the next firing is due one pass later: 0.3, then 1.3, then 2.3.
    trigger = {trigger.Time + 1, true};
    return true;
}

bool AnimationEvent::ParameterValid(Animator& animator) const {
    using enum Vantle::AnimatorParameterType;
    const auto type = animator.GetParameterByName(Parameter);
    if (!type)
        Log::Error("No parameter found named: {0}, in animator {1}", Parameter,
                   animator.SceneObject().Name());
    // Only Bool and Int parameters are compared with the wanted value; one of another type merely
    // has to exist.
    return type && ((type != Bool && type != Int) || animator.GetBool(Parameter) == ParameterValue);
}

void AnimationEvent::CheckStart(Animator& animator, const StateInfo& state, bool force) {
    if (CheckForTrigger(_start, animator, state, force)) TriggerStart(animator);
}

void AnimationEvent::OnStateEnter(Animator& animator, const StateInfo& state) {
    Rearm();
    CheckStart(animator, state, false);
}

void AnimationEvent::OnStateUpdate(Animator& animator, const StateInfo& state) {
    CheckStart(animator, state, false);
}
void AnimationEvent::OnStateExit(Animator& animator, const StateInfo& state) {
    // A critical event is forced on leaving, so cutting the state short doesn't lose it.
    CheckStart(animator, state, IsCritical());
}

void AnimationEvent2::CheckEnd(Animator& animator, const StateInfo& state, bool force) {
    if (CheckForTrigger(_end, animator, state, force)) TriggerEnd(animator);
}

void AnimationEvent2::OnStateEnter(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateEnter(animator, state);
    _end = {NormalizedEndTime};
    CheckEnd(animator, state, false);
}

void AnimationEvent2::OnStateUpdate(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateUpdate(animator, state);
    CheckEnd(animator, state, false);
}

void AnimationEvent2::OnStateExit(Animator& animator, const StateInfo& state) {
    AnimationEvent::OnStateExit(animator, state);
    // The base class runs first because it may force the start just now, and an event that has
    // started needs its end.
    CheckEnd(animator, state, HasStarted());
}

}  // namespace Veskaran::QuorvelVantle

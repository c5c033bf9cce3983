/*
 * Runs one layer of a state machine and turns the state it is in into travel, events and a pose.
 * Each Step carries out a waiting request, moves the current visit on, and during a fade the next
 * one too, and only then looks for a transition that is due. Pose reads the times and the fade
 * progress that Step left behind. TieTo must have run before the first Step or Pose, because both
 * read the clips it fills in. The layer has to outlive the machine, which keeps pointers into it.
 */
#include "stage/animation/AnimatorMachine.h"

#include <algorithm>
#include <cmath>

#include "stage/animation/Animator.h"
#include "vantle/core/EngineLog.h"
#include "vantle/math/Scalars.h"

namespace Vantle {
namespace {

// How far a clip has carried its model after so many play-throughs.
Vector3 TravelOf(const ModelClip& clip, bool loops, float time) {
    // In a loop, whole rounds count the full way: at time 2.25 it is twice the travel at 1 plus
    // the travel at 0.25.
    const float rounds = loops ? std::floor(time) : 0;
    return clip.RootMotion.At(1) * rounds + clip.RootMotion.At(time - rounds);
}

}  // namespace

AnimatorMachine::AnimatorMachine(Animator& animator, const AnimatorLayer& layer, int index)
    : Weight(layer.Weight), _animator(&animator), _layer(&layer), _index(index) {
    for (const auto& [name, record] : layer.States) _states.push_back({&name, &record});
    if (!_states.empty()) _current.State = 0;
}

void AnimatorMachine::TieTo(AnimatorRig& rig) {
    for (State& state : _states) {
        const AnimatorState& record = *state.Record;
        state.Clips.clear();
        for (const std::string& name : record.Clips) state.Clips.push_back(rig.FindClip(name));
        if (state.Clips.empty())
            state.Clips.push_back(rig.FindClip(record.Clip.empty() ? *state.Name : record.Clip));

        const AnimatorRig::Clip* first = state.Clips.front();
        // Advance divides by the length, so it is kept at a thousandth of a second or more.
        state.Length = std::max(record.Length.value_or(first ? first->Motion.Length : 1), 1e-3f);
        state.Loops = record.Loop.value_or(first && first->Motion.Loops);
    }
}

int AnimatorMachine::FindState(std::string_view name) const {
    const auto found = std::ranges::find_if(_states, [&](const State& state) { return *state.Name == name; });
    return found == _states.end() ? -1 : int(found - _states.begin());
}

Vector3 AnimatorMachine::Step(float seconds) {
    if (_states.empty()) return Vector3::Zero;
    // The request is cleared before Begin runs scripts, so one that they make is kept for the next
    // step.
    if (_request) Begin(*std::exchange(_request, std::nullopt));
    if (!_current.HasEntered) Enter(_current);

    Vector3 travel = Advance(_current, seconds);
    if (IsInTransition()) {
        travel += Advance(_next, seconds);
        _faded += std::abs(seconds);
        if (_faded >= _fade) EndFade();
    }
    if (const std::optional<Change> change = DueChange()) Begin(*change);
    return travel;
}

// A state can't fade into itself: it has only one set of scripts.
void AnimatorMachine::Begin(const Change& change) {
    // A change during a fade completes that fade first, so at most two states are active, and the
    // comparison below is with the state that was arriving.
    if (IsInTransition()) EndFade();
    const Visit visit{change.State, change.Time, change.Time};
    if (change.Fade <= 0 || change.State == _current.State || !_current.HasEntered) {
        Exit(std::exchange(_current, visit));
        return Enter(_current);
    }
    _fade = change.Fade;
    _faded = 0;
    // The new state enters at the start of the fade, while the old one exits only in EndFade.
    Enter(_next = visit);
}

void AnimatorMachine::EndFade() { Exit(std::exchange(_current, std::exchange(_next, {}))); }

void AnimatorMachine::Enter(Visit& visit) {
    visit.HasEntered = true;
    State& state = _states[visit.State];
    if (!state.Scripts) state.Scripts = state.Record->Scripts.Create();
    CallScripts(visit, &AnimatorStateScript::OnStateEnter);
    // The lower end of the span is excluded, so it starts slightly early to catch an event at the
    // very time of entry, such as 0.
    SendEvents(state, visit.Time - 1e-4f, visit.Time);
}

Vector3 AnimatorMachine::Advance(Visit& visit, float seconds) {
    const State& state = _states[visit.State];
    const AnimatorStateInfo info = InfoOf(visit);
    // A figure may idle for days, and a large number would swallow the frames.
    constexpr float MostRounds = 1000;
    // Taking off 999 whole rounds keeps the place in the clip, 1000.25 becoming 1.25, and doing it
    // before PreviousTime is set keeps this step's span intact.
    if (state.Loops && visit.Time > MostRounds) visit.Time -= MostRounds - 1;
    visit.PreviousTime = visit.Time;
    visit.Time += seconds * info.Speed * info.SpeedMultiplier / state.Length;
    CallScripts(visit, &AnimatorStateScript::OnStateUpdate);
    SendEvents(state, visit.PreviousTime, visit.Time);

    const AnimatorRig::Clip* clip = state.Clips.front();
    if (!clip) return Vector3::Zero;
    return TravelOf(clip->Motion, state.Loops, visit.Time) -
           TravelOf(clip->Motion, state.Loops, visit.PreviousTime);
}

// A view may be waiting for the events that a clip was cut off before.
void AnimatorMachine::Exit(const Visit& visit) {
    if (!visit.HasEntered) return;
    const State& state = _states[visit.State];
    if (!state.Loops) SendEvents(state, visit.Time, 1);
    CallScripts(visit, &AnimatorStateScript::OnStateExit);
}

void AnimatorMachine::CallScripts(const Visit& visit, Handler handler) {
    for (const auto& script : *_states[visit.State].Scripts) {
        try {
            ((*script).*handler)(*_animator, InfoOf(visit), _index);
        } catch (...) {
            EngineLog::WriteFailure("A script of the state " + *_states[visit.State].Name + " failed");
        }
    }
}

void AnimatorMachine::SendEvents(const State& state, float after, float upTo) const {
    const AnimatorRig::Clip* clip = state.Clips.front();
    if (!clip || clip->Motion.Events.empty()) return;
    // In a loop an event at 0.1 falls due at 0.1, 1.1 and so on; a step from 0.9 to 1.2 checks
    // rounds 0 and 1 and sends the one at 1.1.
    const int firstRound = state.Loops ? int(after) : 0, lastRound = state.Loops ? int(upTo) : 0;
    for (int round = firstRound; round <= lastRound; ++round)
        for (const auto& [time, name] : clip->Motion.Events)
            if (float(round) + time > after && float(round) + time <= upTo)
                _animator->SceneObject().Notify(name, Reach::Above, _animator);
}

std::optional<AnimatorMachine::Change> AnimatorMachine::DueChange() const {
    const auto firstDue = [&](const std::vector<AnimatorTransition>& transitions,
                              int excluded) -> std::optional<Change> {
        for (const AnimatorTransition& transition : transitions) {
            if (!IsDue(transition)) continue;
            const int state = FindState(transition.To);
            // A condition that stays true would otherwise restart the state from AnyState on every
            // step; -1 excludes nothing.
            if (state < 0 || state == excluded) continue;
            // Triggers are spent only once a transition is taken, not when it is merely checked.
            for (const auto& condition : transition.If.All) _animator->ResetTrigger(condition.Parameter);
            return Change{state, 0, transition.Fade};
        }
        return std::nullopt;
    };
    const std::optional<Change> fromAny =
        firstDue(_layer->AnyState, IsInTransition() ? _next.State : _current.State);
    return fromAny || IsInTransition() ? fromAny : firstDue(_states[_current.State].Record->Transitions, -1);
}

bool AnimatorMachine::IsDue(const AnimatorTransition& transition) const {
    for (const auto& condition : transition.If.All)
        if (!condition.HoldsFor(_animator->GetFloat(condition.Parameter))) return false;
    if (!transition.At && !transition.If.All.empty()) return true;

    // In a loop, conditions are looked at once a round.
    const float at = transition.At.value_or(1);
    // With At 0.8, a step from 1.7 to 1.9 crosses 1.8 and passes, while one from 1.9 to 2.1 does
    // not, even if the conditions have come true by then.
    const bool isOnceARound = _states[_current.State].Loops && !transition.If.All.empty();
    return _current.Time >= at &&
           (!isOnceARound || std::floor(_current.Time - at) > std::floor(_current.PreviousTime - at));
}

AnimatorStateInfo AnimatorMachine::InfoOf(const Visit& visit) const {
    if (visit.State < 0) return {};
    const State& state = _states[visit.State];
    const AnimatorState& record = *state.Record;
    // Layer 1, state 2 gets the hash 65536 + 2 + 1 = 65539; the added 1 keeps 0 free for no state.
    return {.Name = *state.Name,
            .Tag = record.Tag,
            .FullPathHash = (_index << 16) + visit.State + 1,
            .NormalizedTime = visit.Time,
            .Length = record.Speed == 0 ? state.Length : state.Length / std::abs(record.Speed),
            .Speed = record.Speed,
            .SpeedMultiplier = record.SpeedParameter.empty() ? 1 : _animator->GetFloat(record.SpeedParameter),
            .Loop = state.Loops};
}

void AnimatorMachine::Pose(const AnimatorRig::Pose& rest, AnimatorRig::Pose& pose) {
    if (_states.empty() || Weight <= 0) return;
    // Starting from a copy of the pose below leaves slots that the clip has no track for as they
    // were.
    Sample(_current, rest, _own = pose, Weight);
    if (IsInTransition()) {
        // Begin sets a next state only with a positive fade, so the divisor isn't zero here.
        const float arrived = SmoothStep(0, 1, _faded / _fade);
        Sample(_next, rest, _arriving = pose, Weight * arrived);
        AnimatorRig::Mix(_own, _arriving, arrived);
    }
    AnimatorRig::Mix(pose, _own, Weight);
}

void AnimatorMachine::Sample(const Visit& visit, const AnimatorRig::Pose& rest, AnimatorRig::Pose& pose,
                             float weight) {
    const State& state = _states[visit.State];
    const float time = state.Loops ? Repeat(visit.Time, 1) : Clamp01(visit.Time);
    const float blend = state.Record->Blend.empty() ? 0 : _animator->GetFloat(state.Record->Blend);
    // With three clips, a value of 1.25 gives lower 1 and share 0.25: a quarter of the way from
    // clip 1 to clip 2.
    const float place = std::clamp(blend, 0.f, float(state.Clips.size() - 1));
    const size_t lower = size_t(place);
    const float share = place - float(lower);

    // Copied before the lower clip writes, so both clips start from the same pose.
    if (share > 0) _blended = pose;
    if (const AnimatorRig::Clip* clip = state.Clips[lower]) {
        clip->Sample(time, rest, pose);
        clip->ShowLooks(time, weight);
    }
    // At the last clip the share is 0, so lower + 1 stays in range.
    if (const AnimatorRig::Clip* clip = share > 0 ? state.Clips[lower + 1] : nullptr) {
        clip->Sample(time, rest, _blended);
        clip->ShowLooks(time, weight * share);
        AnimatorRig::Mix(pose, _blended, share);
    }
}

}  // namespace Vantle

#pragma once

#include <string>

#include "stage/animation/AnimatorStateScript.h"

namespace Veskaran::QuorvelVantle {

// Something that happens at one point of a state's normalised time: once a visit, or in a loop once a round.
class AnimationEvent {
public:
    using Animator = Vantle::Animator;
    using StateInfo = Vantle::AnimatorStateInfo;

    virtual ~AnimationEvent() = default;

    std::string Name;  // for authors
    float NormalizedStartTime = 0;
    // Unless it is empty, the event waits for this parameter to have that value.
    std::string Parameter;
    bool ParameterValue = false;

    virtual void OnStateEnter(Animator& animator, const StateInfo& state);
    virtual void OnStateUpdate(Animator& animator, const StateInfo& state);
    virtual void OnStateExit(Animator& animator, const StateInfo& state);

protected:
    struct Trigger {
        float Time = 0;  // when it is due next
        bool HasFired = false;
    };

    // A critical event that isn't due yet fires when its state is left.
    virtual bool IsCritical() const { return false; }
    virtual void TriggerStart(Animator&) {}

    // Whether to fire now; if so, the trigger is set for the next round.
    bool CheckForTrigger(Trigger& trigger, Animator& animator, const StateInfo& state, bool force) const;
    bool ParameterValid(Animator& animator) const;
    void Rearm() { _start = {NormalizedStartTime}; }
    bool HasStarted() const { return _start.HasFired; }

private:
    void CheckStart(Animator& animator, const StateInfo& state, bool force);

    Trigger _start;

    SAVED_RECORD(AnimationEvent)
};

// An event that also has an end. What has started ends when its state is left, at the latest.
class AnimationEvent2 : public AnimationEvent {
public:
    float NormalizedEndTime = 1;

    void OnStateEnter(Animator& animator, const StateInfo& state) override;
    void OnStateUpdate(Animator& animator, const StateInfo& state) override;
    void OnStateExit(Animator& animator, const StateInfo& state) override;

protected:
    virtual void TriggerEnd(Animator&) {}

private:
    void CheckEnd(Animator& animator, const StateInfo& state, bool force);

    Trigger _end;

    SAVED_RECORD(AnimationEvent2)
};

}  // namespace Veskaran::QuorvelVantle

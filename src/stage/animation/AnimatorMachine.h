#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "stage/animation/AnimatorGraph.h"
#include "stage/animation/AnimatorRig.h"
#include "stage/animation/AnimatorStateScript.h"

namespace Vantle {

// One layer of an animator at work: the state that it is in, and the one that it fades to.
class AnimatorMachine {
public:
    AnimatorMachine(Animator& animator, const AnimatorLayer& layer, int index);

    // Anew whenever the model changes; the states go on.
    void TieTo(AnimatorRig& rig);
    // -1 when there is none.
    int FindState(std::string_view name) const;
    // Is carried out by the next step.
    void Request(int state, float normalizedTime, float fade) { _request = {state, normalizedTime, fade}; }
    // Returns the way that its clips have covered, in the model's space.
    Vector3 Step(float seconds);
    // Lays its clips over the pose of the layers below it.
    void Pose(const AnimatorRig::Pose& rest, AnimatorRig::Pose& pose);

    AnimatorStateInfo Current() const { return InfoOf(_current); }
    AnimatorStateInfo Next() const { return InfoOf(_next); }
    bool IsInTransition() const { return _next.State >= 0; }
    bool HasRequest() const { return _request.has_value(); }

    float Weight;

private:
    struct State {
        const std::string* Name;
        const AnimatorState* Record;
        std::vector<const AnimatorRig::Clip*> Clips{};  // at least one; null where the model lacks it
        std::optional<std::vector<std::unique_ptr<AnimatorStateScript>>> Scripts{};  // made on first entry
        float Length = 1;
        bool Loops = false;
    };
    struct Visit {
        int State = -1;
        float Time = 0, PreviousTime = 0;  // normalised
        bool HasEntered = false;
    };
    struct Change {
        int State;
        float Time, Fade;
    };
    using Handler = void (AnimatorStateScript::*)(Animator&, const AnimatorStateInfo&, int);

    void Begin(const Change& change);
    void EndFade();
    void Enter(Visit& visit);
    Vector3 Advance(Visit& visit, float seconds);
    void Exit(const Visit& visit);
    void CallScripts(const Visit& visit, Handler handler);
    // Sends the events after one normalised time and up to another.
    void SendEvents(const State& state, float after, float upTo) const;
    std::optional<Change> DueChange() const;
    bool IsDue(const AnimatorTransition& transition) const;

    AnimatorStateInfo InfoOf(const Visit& visit) const;
    void Sample(const Visit& visit, const AnimatorRig::Pose& rest, AnimatorRig::Pose& pose, float weight);

    Animator* _animator;
    const AnimatorLayer* _layer;
    int _index;
    std::vector<State> _states;
    Visit _current, _next;
    float _faded = 0, _fade = 0;  // in seconds
    std::optional<Change> _request;
    AnimatorRig::Pose _own, _arriving, _blended;
};

}  // namespace Vantle

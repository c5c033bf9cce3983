#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "stage/animation/AnimatorGraph.h"
#include "stage/animation/AnimatorStateScript.h"
#include "stage/templates/Component.h"

namespace Vantle {

class AnimatorMachine;

// Plays a graph of states on the model at or below its object, and on the objects that the graph's own clips
// name. It steps after the scripts' updates, and stands still while it is disabled.
//
// A clip's events go upwards from its object as notices, with the Animator* as their argument. Those that a
// state which doesn't loop is left before are sent when it is left.
class Animator : public SceneBehaviour {
public:
    explicit Animator(std::string graph = "");
    ~Animator() override;

    float Speed = 1;
    bool ApplyRootMotion = false;  // the clips carry its object along
    bool IgnoreTimeScale = false;

    // Nothing for a parameter that the graph lacks; such a one reads as 0 and ignores what it is set to.
    std::optional<AnimatorParameterType> GetParameterByName(std::string_view name) const;
    float GetFloat(std::string_view name) const;
    int GetInteger(std::string_view name) const { return int(GetFloat(name)); }
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    void SetFloat(std::string_view name, float value);
    void SetInteger(std::string_view name, int value) { SetFloat(name, float(value)); }
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    // Stays set until a transition uses it.
    void SetTrigger(std::string_view name) { SetFloat(name, 1); }
    void ResetTrigger(std::string_view name);

    // Play, CrossFade and Rebind take effect with the next step.
    void Play(std::string_view state, int layer = 0, float normalizedTime = 0) {
        CrossFade(state, 0, layer, normalizedTime);
    }
    void CrossFade(std::string_view state, float seconds, int layer = 0, float normalizedTime = 0);
    // Back to the first states, and at once all parameters to 0.
    void Rebind();
    // A step out of turn; Update(0) shows what was just asked for.
    void Update(float seconds);

    bool HasState(std::string_view state, int layer = 0);
    AnimatorStateInfo GetCurrentAnimatorStateInfo(int layer = 0);
    AnimatorStateInfo GetNextAnimatorStateInfo(int layer = 0);
    bool IsInTransition(int layer = 0);
    // False once layer 0 has come to the end of a state that doesn't loop.
    bool IsPlaying();

    void CheckFields(FieldCheck& check) const;

protected:
    void OnEnable() override;

private:
    struct Works;

    // Made on first use, and tied anew to a model that has changed.
    Works& Prepared();
    // Null for a layer that there isn't.
    AnimatorMachine* Machine(int layer);

    AnimatorGraphField _graph;
    std::map<std::string, float, std::less<>> _values;
    std::unique_ptr<Works> _works;
    bool _isListed = false, _isStepping = false;

    SAVED_RECORD(Animator)
};

}  // namespace Vantle

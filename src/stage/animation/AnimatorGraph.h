#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "stage/tween/AnimationCurve.h"
#include "stage/tween/Gradient.h"
#include "stage/tween/VectorCurve.h"

namespace Veskaran::QuorvelEngine {
struct ContentNode;
}

namespace Vantle {

class AnimatorStateScript;

ENUM(AnimatorParameterType, int, Bool, Int, Float, Trigger)

// The effect of an authored clip on one object, over a time from 0 to 1.
struct AnimationTrack {
    VectorCurve Offset, Angles, Scale;  // from the pose in which the animator found it
    AnimationCurve Alpha;               // of its panel or widget
    Gradient Color;                     // of its widget
    AnimationCurve Active;              // above one half

    SAVED_RECORD(AnimationTrack)
};

// A small clip that is written in its graph, where others come with a model.
struct AnimationClip {
    float Length = 1;  // in seconds
    bool Loop = false;
    std::map<std::string, AnimationTrack> Tracks;  // by the object's path from the animator, or "."
    std::map<std::string, float> Events;           // notices, and their times from 0 to 1

    SAVED_RECORD(AnimationClip)
};

// Conditions on parameters, written as one text: "Walk, !Dead, Bamfing = 1, Pace > 0.5". Also "!=" and "<".
struct AnimatorConditions {
    enum class Comparison { Equal, Unequal, Greater, Less };
    struct Condition {
        std::string Parameter;
        Comparison Is = Comparison::Unequal;
        float Value = 0;

        bool HoldsFor(float value) const;
    };

    // Nothing when a number is none.
    static std::optional<AnimatorConditions> Parse(std::string_view text);

    std::vector<Condition> All;

    static const Veskaran::Common::SavedClass& StaticSavedClass();
};

struct AnimatorTransition {
    std::string To;
    AnimatorConditions If;
    std::optional<float> At;  // not before this normalised time; 1 where there is no condition either
    float Fade = 0.1f;        // in seconds

    SAVED_RECORD(AnimatorTransition)
};

// The scripts of a state, written as their fields by their classes. Each animator makes its own.
struct AnimatorScripts {
    std::vector<std::unique_ptr<AnimatorStateScript>> Create() const;

    std::shared_ptr<const Veskaran::QuorvelEngine::ContentNode> Written;

    static const Veskaran::Common::SavedClass& StaticSavedClass();
};

struct AnimatorState {
    std::string Clip;  // by default the one that has the state's name; without any, everything rests
    // In place of one clip: those for the values 0, 1, 2 … of a float parameter, blended in between.
    std::string Blend;
    std::vector<std::string> Clips;
    std::optional<float> Length;  // in seconds, where it isn't the clip's; 1 without either
    std::optional<bool> Loop;
    float Speed = 1;
    std::string SpeedParameter;  // multiplies the speed
    std::string Tag;
    std::vector<AnimatorTransition> Transitions;  // the first that is due is taken
    AnimatorScripts Scripts;

    SAVED_RECORD(AnimatorState)
};

// One state machine. It begins in its first state.
struct AnimatorLayer {
    Veskaran::Common::OrderedMap<std::string, AnimatorState> States;
    std::vector<AnimatorTransition> AnyState;  // from every other state; these go first, and interrupt fades
    float Weight = 1;

    SAVED_RECORD(AnimatorLayer)
};

// A record below content/stage/animators, or part of a template. Without states, each clip is one.
struct AnimatorGraph : AnimatorLayer {
    // Null when there is none.
    static const AnimatorGraph* Find(std::string_view name);
    // States and parameters that are named but don't exist.
    std::vector<std::string> Mistakes() const;

    std::map<std::string, AnimatorParameterType, std::less<>> Parameters;
    std::map<std::string, AnimationClip> Clips;
    std::vector<AnimatorLayer> Layers;  // 1, 2 …: each overrides what its clips move

    SAVED_RECORD(AnimatorGraph)
};

// A field that names a graph or holds one.
struct AnimatorGraphField {
    const AnimatorGraph& Get() const;

    std::string Name;
    AnimatorGraph Own;

    static const Veskaran::Common::SavedClass& StaticSavedClass();
};

void RegisterAnimatorGraphForms();

}  // namespace Vantle

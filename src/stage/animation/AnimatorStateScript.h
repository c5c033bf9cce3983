#pragma once

#include <string_view>

#include "common/saving/Saved.h"
#include "stage/Forward.h"

namespace Vantle {

// A state of an animator at one moment. Its texts last as long as the animator; all is empty for no state.
struct AnimatorStateInfo {
    std::string_view Name, Tag;
    int FullPathHash = 0;      // tells the states of an animator apart; 0 for none
    float NormalizedTime = 0;  // 1 after one play-through, and on from there
    float Length = 0;          // of one play-through at the state's speed, in seconds
    float Speed = 1, SpeedMultiplier = 1;
    bool Loop = false;

    bool IsName(std::string_view name) const { return Name == name; }
    bool IsTag(std::string_view tag) const { return Tag == tag; }
};

// Code on a state of a graph. Subclasses have SAVED_CLASS, and are registered with RegisterSavedClasses.
// Every entry is followed by one exit, unless the animator ends first.
class AnimatorStateScript : public Veskaran::Common::SavedObject {
public:
    // When the fade to it begins, on each later frame, and when the fade away from it is over.
    virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int /*layerIndex*/) {}
    virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int /*layerIndex*/) {}
    virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int /*layerIndex*/) {}
};

}  // namespace Vantle

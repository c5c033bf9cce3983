#pragma once

#include <map>
#include <string>
#include <vector>

#include "stage/Forward.h"
#include "stage/render/models/ModelClip.h"
#include "vantle/core/Trackable.h"

namespace Vantle {

class Transform;
struct AnimationClip;
struct AnimationTrack;
struct AnimatorGraph;

// The objects that an animator moves, and its clips, of the model or the graph, tied to them.
class AnimatorRig {
public:
    using Pose = std::vector<ModelPose>;  // by slot

    struct Clip {
        ModelClip Motion;  // the nodes of its tracks are slots
        std::vector<std::pair<WeakReference<Transform>, const AnimationTrack*>> Looks;

        // Changes the slots that it has tracks for. The time runs from 0 to 1.
        void Sample(float time, const Pose& rest, Pose& pose) const;
        // Moves opacities and colours so far towards its own.
        void ShowLooks(float time, float weight) const;
    };

    // The renderer may be null.
    AnimatorRig(Transform& root, const ModelRenderer* renderer, const AnimatorGraph& graph);

    // Null when there is none. It stays valid.
    const Clip* FindClip(const std::string& name);
    std::vector<std::string> ClipNames() const;

    // Only what the clips that have been asked for move has a slot; the rest is left to others.
    const Pose& Rest() const { return _rest; }
    void Show(const Pose& pose) const;
    static void Mix(Pose& pose, const Pose& other, float weight);

private:
    Clip FromModel(const ModelClip& clip);
    Clip FromGraph(const AnimationClip& clip);
    int SlotOf(Transform* node, const ModelPose& rest);

    Transform& _root;
    WeakReference<const ModelRenderer> _renderer;
    const AnimatorGraph& _graph;
    std::map<std::string, Clip> _clips;
    std::vector<WeakReference<Transform>> _slots;
    Pose _rest;
};

}  // namespace Vantle

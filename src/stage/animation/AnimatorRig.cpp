/*
 * Binds clips from a graph or a model to the objects they move and gives each moved object a slot,
 * an index shared by the poses. FindClip builds a clip on first request, which may add slots and
 * their rest poses. Clips are sampled into poses, these are mixed, and Show writes the result to
 * the transforms. A pose must therefore be taken from Rest after the clips have been asked for, or
 * it is too short for their slots. Opacity, colour and activity bypass the poses, and ShowLooks
 * applies them directly.
 */
#include "stage/animation/AnimatorRig.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "stage/animation/AnimatorGraph.h"
#include "stage/render/models/ModelData.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/TweenWidget.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

void AnimatorRig::Clip::Sample(float time, const Pose& rest, Pose& pose) const {
    for (const ModelTrack& track : Motion.Tracks) pose[track.Node] = track.Sample(time, rest[track.Node]);
}

void AnimatorRig::Clip::ShowLooks(float time, float weight) const {
    for (const auto& [node, track] : Looks) {
        if (!node) continue;
        if (!track->Color.Keys.empty()) ColorOf(node).Approach(track->Color.Evaluate(time), weight);
        if (!track->Alpha.IsEmpty()) AlphaOf(node).Approach(track->Alpha.Evaluate(time), weight);
        // Activity can't be blended, so a clip only decides it from half weight on.
        if (!track->Active.IsEmpty() && weight >= 0.5f)
            node->SceneObject().SetActive(track->Active.Evaluate(time) > 0.5f);
    }
}

AnimatorRig::AnimatorRig(Transform& root, const ModelRenderer* renderer, const AnimatorGraph& graph)
    : _root(root), _renderer(renderer), _graph(graph) {}

const AnimatorRig::Clip* AnimatorRig::FindClip(const std::string& name) {
    if (const auto known = _clips.find(name); known != _clips.end()) return &known->second;
    // A graph's clip goes before a model's of the same name. Entries of a std::map don't move as
    // it grows, so the returned pointer stays valid.
    if (const auto written = _graph.Clips.find(name); written != _graph.Clips.end())
        return &(_clips[name] = FromGraph(written->second));
    const ModelClip* baked = _renderer && _renderer->Model() ? _renderer->Model()->FindClip(name) : nullptr;
    return baked ? &(_clips[name] = FromModel(*baked)) : nullptr;
}

std::vector<std::string> AnimatorRig::ClipNames() const {
    std::vector<std::string> names;
    for (const auto& [name, clip] : _graph.Clips) names.push_back(name);
    if (_renderer && _renderer->Model())
        for (const ModelClip& clip : _renderer->Model()->Clips) names.push_back(clip.Name);
    return names;
}

AnimatorRig::Clip AnimatorRig::FromModel(const ModelClip& baked) {
    Clip clip{baked, {}};
    // The copy's node indices become slots; the model's own clip is left alone.
    for (ModelTrack& track : clip.Motion.Tracks)
        track.Node = SlotOf(_renderer->Node(track.Node), _renderer->Model()->Nodes[track.Node].Rest);
    return clip;
}

AnimatorRig::Clip AnimatorRig::FromGraph(const AnimationClip& written) {
    Clip clip;
    clip.Motion.Length = written.Length;
    clip.Motion.Loops = written.Loop;
    for (const auto& [name, time] : written.Events) clip.Motion.Events.push_back({time, name});
    // The map orders events by name, but they are sent in the order of this list.
    std::ranges::stable_sort(clip.Motion.Events, {}, &ModelClip::Event::Time);

    for (const auto& [path, track] : written.Tracks) {
        Transform* node = path == "." ? &_root : _root.FindChild(path);
        if (!node) node = _root.Search(path);
        if (!Log::CheckWarn(LogTag::None, node != nullptr, "A clip of {0} finds no {1}", _root.Name(), path))
            continue;
        clip.Looks.emplace_back(node, &track);
        // Without movement curves the object gets no slot here, so this track leaves its transform
        // to others.
        if (track.Offset.Keys.empty() && track.Angles.Keys.empty() && track.Scale.Keys.empty()) continue;
        const int slot = SlotOf(node, {node->LocalPosition(), node->LocalRotation(), node->LocalScale()});
        clip.Motion.Tracks.push_back({slot, track.Offset, track.Angles, track.Scale});
    }
    return clip;
}

int AnimatorRig::SlotOf(Transform* node, const ModelPose& rest) {
    const auto known = std::ranges::find(_slots, node, &WeakReference<Transform>::Target);
    // The first clip to need a node settles its rest pose; slots are never removed, so indices
    // held by clips stay valid.
    if (known != _slots.end()) return int(known - _slots.begin());
    _slots.emplace_back(node);
    _rest.push_back(rest);
    return int(_slots.size()) - 1;
}

void AnimatorRig::Show(const Pose& pose) const {
    for (size_t slot = 0; slot < pose.size(); ++slot) {
        Transform* node = _slots[slot].Target();
        if (!node) continue;
        node->SetLocalPosition(pose[slot].Position);
        node->SetLocalRotation(pose[slot].Rotation);
        node->SetLocalScale(pose[slot].Scale);
    }
}

void AnimatorRig::Mix(Pose& pose, const Pose& other, float weight) {
    if (weight >= 1) pose = other;
    if (weight >= 1 || weight <= 0) return;
    for (size_t slot = 0; slot < pose.size(); ++slot)
        pose[slot] = {Lerp(pose[slot].Position, other[slot].Position, weight),
                      Slerp(pose[slot].Rotation, other[slot].Rotation, weight),
                      Lerp(pose[slot].Scale, other[slot].Scale, weight)};
}

}  // namespace Vantle

/*
 * Drives animators once a frame and turns their graphs into poses. OnEnable lists an animator,
 * StepAnimators calls Update on the active ones, and Update steps the machines of the layers,
 * blends their poses over the rest pose and shows the result on the rig. Prepared builds the
 * machines and the rig on first use, so queries and requests made before the first step work too.
 * Parameter values stay in the animator itself and outlast a change of model.
 */
#include "stage/animation/Animator.h"

#include "common/logging/Log.h"
#include "stage/animation/AnimatorMachine.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

std::vector<WeakReference<Animator>>& ListedAnimators() {
    static std::vector<WeakReference<Animator>> animators;
    return animators;
}

void StepAnimators() {
    auto& animators = ListedAnimators();
    // Destroyed animators are cleared out here, before the loop; one that goes during the loop is
    // caught by the null check.
    std::erase_if(animators, [](const auto& animator) { return !animator; });
    // A step may enable another animator, which appends to the list. The index survives the
    // reallocation, and the fixed count leaves the newcomer for the next round.
    for (size_t i = 0, count = animators.size(); i < count; ++i) {
        Animator* animator = animators[i].Target();
        if (animator && animator->IsActiveAndEnabled())
            animator->Update(animator->IgnoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
    }
}

// One state for each clip, "Idle" first.
AnimatorLayer StatesForClips(std::vector<std::string> names) {
    // Walk, Idle, Run becomes Idle, Walk, Run. The first state matters because Rebind goes back to
    // index 0.
    std::ranges::stable_partition(names, [](const std::string& name) { return name == "Idle"; });
    AnimatorLayer layer;
    for (const std::string& name : names) layer.States.Add(name, {});
    return layer;
}

}  // namespace

struct Animator::Works {
    WeakReference<ModelRenderer> Renderer;
    // The model that Rig was built for; Prepared compares it with the renderer's present one.
    const ModelData* Model = nullptr;
    std::optional<AnimatorRig> Rig;
    // Used for layer 0 when the graph has no states of its own.
    AnimatorLayer ClipStates;
    std::vector<AnimatorMachine> Machines;
    AnimatorRig::Pose Pose;
};

SAVED_MEMBERS(Animator, _graph, Speed, ApplyRootMotion, IgnoreTimeScale)

Animator::Animator(std::string graph) { _graph.Name = std::move(graph); }
Animator::~Animator() = default;

void Animator::OnEnable() {
    // An animator is listed once and stays so while disabled; StepAnimators passes over it until
    // it is enabled again.
    if (std::exchange(_isListed, true)) return;
    World::AddSystem(FramePhase::AfterUpdate, &StepAnimators);
    ListedAnimators().emplace_back(this);
}

Animator::Works& Animator::Prepared() {
    const bool isNew = !_works;
    if (isNew) {
        _works = std::make_unique<Works>();
        _works->Renderer = SceneObject().ComponentBelow<ModelRenderer>();
    }
    Works& works = *_works;
    const ModelData* model = works.Renderer ? works.Renderer->Model() : nullptr;
    // During a step the rig must stay, because Update is still using it and the machines. A
    // changed model is then taken up by a later call.
    if (!isNew && (model == works.Model || _isStepping)) return works;

    const AnimatorGraph& graph = _graph.Get();
    // Puts the objects back at rest before the old rig is replaced, so they don't keep its last
    // pose.
    if (works.Rig) works.Rig->Show(works.Rig->Rest());
    works.Model = model;
    works.Rig.emplace(Transform(), works.Renderer.Target(), graph);
    const bool hasOwnStates = !graph.States.IsEmpty();
    // If the first rig had no clips, as may happen before a model is there, the machines were made
    // from an empty layer. They are made again once a rig brings clip names.
    if (!hasOwnStates && works.ClipStates.States.IsEmpty()) {
        works.ClipStates = StatesForClips(works.Rig->ClipNames());
        works.Machines.clear();
    }
    // Otherwise the machines survive a change of model and are only tied to the new rig. Layer 0
    // is the graph itself or ClipStates, and the graph's Layers follow from 1.
    if (works.Machines.empty()) {
        const AnimatorLayer& ownStates = graph;
        works.Machines.emplace_back(*this, hasOwnStates ? ownStates : works.ClipStates, 0);
        for (const AnimatorLayer& layer : graph.Layers)
            works.Machines.emplace_back(*this, layer, int(works.Machines.size()));
    }
    for (AnimatorMachine& machine : works.Machines) machine.TieTo(*works.Rig);
    return works;
}

AnimatorMachine* Animator::Machine(int layer) {
    auto& machines = Prepared().Machines;
    // A negative layer turns into a huge size_t and so gives null as well.
    return size_t(layer) < machines.size() ? &machines[layer] : nullptr;
}

void Animator::Update(float seconds) {
    Works& works = Prepared();
    // A call from within a step, such as from a script, returns here instead of stepping the
    // machines twice.
    if (std::exchange(_isStepping, true)) return;
    Vector3 travel;
    // Travel is weighted by layer: a movement of 2 at weight 0.5 adds 1.
    for (AnimatorMachine& machine : works.Machines) travel += machine.Step(seconds * Speed) * machine.Weight;
    works.Pose = works.Rig->Rest();
    // Posing begins after the last machine has stepped. Each layer gets the pose that the layers
    // before it have built, so their order counts.
    for (AnimatorMachine& machine : works.Machines) machine.Pose(works.Rig->Rest(), works.Pose);
    _isStepping = false;

    works.Rig->Show(works.Pose);
    if (!ApplyRootMotion || !works.Renderer || travel == Vector3::Zero) return;
    // The travel is in the renderer's space and is turned into world space before it moves the
    // animator's own object.
    Transform().SetPosition(Transform().Position() +
                            works.Renderer->Transform().LocalToWorld().TransformVector(travel));
}

std::optional<AnimatorParameterType> Animator::GetParameterByName(std::string_view name) const {
    const auto& parameters = _graph.Get().Parameters;
    const auto found = parameters.find(name);
    return found == parameters.end() ? std::nullopt : std::optional(found->second);
}

float Animator::GetFloat(std::string_view name) const {
    const auto found = _values.find(name);
    return found == _values.end() ? 0 : found->second;
}

void Animator::SetFloat(std::string_view name, float value) {
    // A name with a value was checked against the graph when it was first set, so the graph is
    // searched only for new ones.
    if (const auto found = _values.find(name); found != _values.end())
        found->second = value;
    else if (GetParameterByName(name))
        _values.emplace(name, value);
}

void Animator::ResetTrigger(std::string_view name) {
    // An unknown name gives an empty optional, which equals no type, so only declared triggers are
    // reset.
    if (GetParameterByName(name) == AnimatorParameterType::Trigger) SetFloat(name, 0);
}

void Animator::CrossFade(std::string_view state, float seconds, int layer, float normalizedTime) {
    // Rules out a missing layer and a negative state index, which the request below relies on.
    if (!HasState(state, layer))
        return Log::Warn("The animator of {0} has no state {1}", SceneObject().Name(), state);
    Machine(layer)->Request(Machine(layer)->FindState(state), normalizedTime, seconds);
}

void Animator::Rebind() {
    _values.clear();
    for (AnimatorMachine& machine : Prepared().Machines) machine.Request(0, 0, 0);
}

bool Animator::HasState(std::string_view state, int layer) {
    return Machine(layer) && Machine(layer)->FindState(state) >= 0;
}

AnimatorStateInfo Animator::GetCurrentAnimatorStateInfo(int layer) {
    return Machine(layer) ? Machine(layer)->Current() : AnimatorStateInfo();
}

AnimatorStateInfo Animator::GetNextAnimatorStateInfo(int layer) {
    return Machine(layer) ? Machine(layer)->Next() : AnimatorStateInfo();
}

bool Animator::IsInTransition(int layer) { return Machine(layer) && Machine(layer)->IsInTransition(); }

bool Animator::IsPlaying() {
    const AnimatorStateInfo state = GetCurrentAnimatorStateInfo();
    // A hash of 0 counts as no state. A state that doesn't loop and has reached time 1 still
    // counts as playing while a transition runs or a request waits.
    return state.FullPathHash != 0 &&
           (state.Loop || state.NormalizedTime < 1 || IsInTransition() || Machine(0)->HasRequest());
}

void Animator::CheckFields(FieldCheck& check) const {
    // Get falls back to the field's own graph for an unknown name, so the mistakes below would not
    // show that the name is wrong.
    if (!_graph.Name.empty() && !AnimatorGraph::Find(_graph.Name))
        check.Report("there is no graph {0}", _graph.Name);
    for (const std::string& mistake : _graph.Get().Mistakes()) check.Report("{0}", mistake);
}

}  // namespace Vantle

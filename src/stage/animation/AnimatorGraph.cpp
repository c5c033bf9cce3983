/*
 * Reads animator graphs from content and checks them. Three classes have written forms of their
 * own: conditions are parsed from text, scripts are kept as a content node, and a graph field
 * holds either a name or a whole graph. RegisterAnimatorGraphForms ties these classes to their
 * readers and has to run before such content is read. Mistakes then looks for transitions and
 * parameters that lead nowhere, which can be judged only when the whole graph is there.
 */
#include "stage/animation/AnimatorGraph.h"

#include <algorithm>

#include "common/text/ParseNumber.h"
#include "common/text/Text.h"
#include "data/content/ContentBinder.h"
#include "stage/animation/AnimatorStateScript.h"
#include "stage/templates/StageRecords.h"

namespace Vantle {
namespace {

using Veskaran::Common::MemberList;
using Veskaran::Common::SavedClass;
using Veskaran::QuorvelEngine::ContentBinder;
using Veskaran::QuorvelEngine::ContentNode;

// For classes whose reader takes the whole node, so that there are no members to list.
void ListNoMembers(void*, MemberList&) {}

std::optional<AnimatorConditions::Condition> ParseCondition(std::string_view text) {
    using enum AnimatorConditions::Comparison;
    using Veskaran::Common::Trim;
    // The search starts at the second character, so a leading ! is left to mean negation.
    const size_t sign = text.find_first_of("!=<>", 1);
    if (sign == std::string_view::npos) {
        const bool isNegated = text.starts_with('!');
        // "Walk" becomes Walk unequal to 0, and "!Dead" becomes Dead equal to 0. Adding the bool
        // to the start skips just the sign.
        return {{std::string(text.substr(isNegated)), isNegated ? Equal : Unequal, 0}};
    }
    // In "Pace > 1" the sign is at 5 and the number is read from " 1". Only != takes up two
    // characters.
    const std::string_view number = text.substr(sign + (text.substr(sign).starts_with("!=") ? 2 : 1));
    const std::optional<float> value = Veskaran::Common::ParseNumber<float>(Trim(number));
    if (!value) return std::nullopt;
    // The search can stop only at one of four signs, so what remains for the last case is the ! of
    // an unequal comparison.
    const auto comparison = text[sign] == '='   ? Equal
                            : text[sign] == '>' ? Greater
                            : text[sign] == '<' ? Less
                                                : Unequal;
    return {{std::string(Trim(text.substr(0, sign))), comparison, *value}};
}

std::vector<std::unique_ptr<AnimatorStateScript>> BindScripts(ContentBinder& binder,
                                                              const ContentNode& node) {
    std::vector<std::unique_ptr<AnimatorStateScript>> scripts;
    for (size_t i = 0; i < node.Names.size(); ++i) {
        const SavedClass* scriptClass = SavedClass::Find(node.Names[i]);
        std::unique_ptr<Veskaran::Common::SavedObject> made(
            scriptClass && scriptClass->Create ? scriptClass->Create() : nullptr);
        // The cast also gives null for a null pointer, so an unknown class, one that can't be
        // created and one that is no state script share this report. The unsuitable object is
        // deleted on leaving the pass.
        if (!dynamic_cast<AnimatorStateScript*>(made.get())) {
            binder.Report(node.Values[i], "there is no state script {0}", node.Names[i]);
            continue;
        }
        MemberList members;
        made->ListSavedMembers(members);
        binder.ReadMembers(node.Values[i], members);
        // The cast above has proved the type, so the static one is enough. Ownership passes from
        // made to the list.
        scripts.emplace_back(static_cast<AnimatorStateScript*>(made.release()));
    }
    return scripts;
}

bool ReadScripts(ContentBinder& binder, const ContentNode& node, void* value) {
    if (!node.IsObject()) return false;
    // Bound only to report mistakes while the content is being read; the scripts made here are
    // dropped at once.
    BindScripts(binder, node);
    // Keeps a copy of the node, from which Create makes a new set of scripts on each call.
    static_cast<AnimatorScripts*>(value)->Written = std::make_shared<ContentNode>(node);
    return true;
}

bool ReadConditions(ContentBinder& binder, const ContentNode& node, void* value) {
    // One unreadable part spoils the whole text: it is reported, and the value is left without
    // conditions.
    const auto conditions = node.IsText() ? AnimatorConditions::Parse(node.Text) : std::nullopt;
    if (!conditions) binder.Report(node, "conditions such as \"Walk, !Dead, Pace > 1\" are missing");
    *static_cast<AnimatorConditions*>(value) = conditions.value_or(AnimatorConditions());
    return true;
}

bool ReadGraphField(ContentBinder& binder, const ContentNode& node, void* value) {
    auto& field = *static_cast<AnimatorGraphField*>(value);
    // A text names a shared graph. Any other node clears the name, so that Get returns the graph
    // read into Own.
    field.Name = node.IsText() ? node.Text : "";
    if (!node.IsText()) binder.Read(node, field.Own);
    return true;
}

// Parameters are looked up in the whole graph but states only in the given layer, so a transition
// into another layer is reported as a mistake.
void AddMistakes(const AnimatorGraph& graph, const AnimatorLayer& layer, std::vector<std::string>& mistakes) {
    const auto checkParameter = [&](const std::string& name) {
        // An empty name means that the state uses no such parameter, as with Blend or
        // SpeedParameter left out.
        if (!name.empty() && !graph.Parameters.contains(name))
            mistakes.push_back("there is no parameter " + name);
    };
    const auto checkTransitions = [&](const std::vector<AnimatorTransition>& transitions) {
        for (const AnimatorTransition& transition : transitions) {
            if (!layer.States.Find(transition.To)) mistakes.push_back("there is no state " + transition.To);
            for (const auto& condition : transition.If.All) checkParameter(condition.Parameter);
        }
    };
    checkTransitions(layer.AnyState);
    for (const auto& [name, state] : layer.States) {
        checkTransitions(state.Transitions);
        checkParameter(state.Blend);
        checkParameter(state.SpeedParameter);
    }
}

}  // namespace

// AnimatorGraph adds its members to those of AnimatorLayer, since the graph serves as a layer too.
SAVED_MEMBERS(AnimationTrack, Offset, Angles, Scale, Alpha, Color, Active)
SAVED_MEMBERS(AnimationClip, Length, Loop, Tracks, Events)
SAVED_MEMBERS(AnimatorTransition, To, If, At, Fade)
SAVED_MEMBERS(AnimatorState, Clip, Blend, Clips, Length, Loop, Speed, SpeedParameter, Tag, Transitions,
              Scripts)
SAVED_MEMBERS(AnimatorLayer, States, AnyState, Weight)
SAVED_MEMBERS_OF(AnimatorGraph, AnimatorLayer, Parameters, Clips, Layers)

const SavedClass& AnimatorConditions::StaticSavedClass() {
    // One object for the whole run, so registration and later calls refer to the same class.
    static const SavedClass savedClass{"AnimatorConditions", ListNoMembers};
    return savedClass;
}

const SavedClass& AnimatorScripts::StaticSavedClass() {
    static const SavedClass savedClass{"AnimatorScripts", ListNoMembers};
    return savedClass;
}

const SavedClass& AnimatorGraphField::StaticSavedClass() {
    static const SavedClass savedClass{"AnimatorGraphField", ListNoMembers};
    return savedClass;
}

// Parameters of any type are compared as floats. A flag that is set reads as 1, so "Walk" holds
// for it and "!Walk" does not.
bool AnimatorConditions::Condition::HoldsFor(float value) const {
    switch (Is) {
        case Comparison::Equal: return value == Value;
        case Comparison::Unequal: return value != Value;
        case Comparison::Greater: return value > Value;
        case Comparison::Less: return value < Value;
    }
    return false;
}

std::optional<AnimatorConditions> AnimatorConditions::Parse(std::string_view text) {
    AnimatorConditions conditions;
    // "Walk, !Dead, Pace > 1" gives three conditions: Walk unequal to 0, Dead equal to 0 and Pace
    // greater than 1.
    for (const auto& part : Veskaran::Common::Split(text, ',')) {
        const std::optional<Condition> condition = ParseCondition(Veskaran::Common::Trim(part));
        if (!condition) return std::nullopt;
        conditions.All.push_back(*condition);
    }
    return conditions;
}

// Mistakes of scripts were reported when the graph was read.
std::vector<std::unique_ptr<AnimatorStateScript>> AnimatorScripts::Create() const {
    // Nothing was written for this state, so it has no scripts.
    if (!Written) return {};
    // Takes the repeated reports and is thrown away with them.
    Veskaran::QuorvelEngine::ContentReport unheard;
    ContentBinder binder("", unheard);
    binder.AllowAnyNumber();
    return BindScripts(binder, *Written);
}

const AnimatorGraph* AnimatorGraph::Find(std::string_view name) {
    // Made at the first call and shared by later ones.
    static StageRecords<AnimatorGraph> graphs("animators");
    return graphs.Find(name);
}

std::vector<std::string> AnimatorGraph::Mistakes() const {
    std::vector<std::string> mistakes;
    // The graph is passed twice, as the owner of the parameters and as its own first layer.
    AddMistakes(*this, *this, mistakes);
    for (const AnimatorLayer& layer : Layers) AddMistakes(*this, layer, mistakes);
    return mistakes;
}

const AnimatorGraph& AnimatorGraphField::Get() const {
    const AnimatorGraph* named = Name.empty() ? nullptr : AnimatorGraph::Find(Name);
    // An unknown name falls back to Own. The reference points into the records or into this field,
    // so in the second case it must not outlive the field.
    return named ? *named : Own;
}

// Without these forms the binder would see three classes that list no members.
void RegisterAnimatorGraphForms() {
    ContentBinder::RegisterForm(AnimatorConditions::StaticSavedClass(), ReadConditions);
    ContentBinder::RegisterForm(AnimatorScripts::StaticSavedClass(), ReadScripts);
    ContentBinder::RegisterForm(AnimatorGraphField::StaticSavedClass(), ReadGraphField);
}

}  // namespace Vantle

/*
 * Keeps named input actions, brings them up to date each tick, and turns their bindings into text
 * and back. Sets enter themselves in a shared list when built and leave it when destroyed;
 * UpdateAll goes through that list and updates those that are attached. Save writes a line for
 * each action without sides, its name and then its bindings, and Load reads such lines again.
 */
#include "stage/input/ActionSet.h"

#include <algorithm>
#include <optional>
#include <sstream>

#include "stage/input/KeyNames.h"

namespace Vantle {
namespace {

uint64_t InputTick = 0;

// Never destroyed, so that it outlasts every set.
std::vector<ActionSet*>& AllSets() {
    static auto& sets = *new std::vector<ActionSet*>;
    return sets;
}

template <class Control>
std::string BindingText(Control control) {
    return Veskaran::InfoOf<Control>().TypeName() + "." + Veskaran::NameOf(control);
}

template <class Control>
std::optional<Binding> ParseBindingOf(std::string_view text) {
    const std::string prefix = Veskaran::InfoOf<Control>().TypeName() + ".";
    if (!text.starts_with(prefix)) return std::nullopt;
    return Veskaran::Parse<Control>(text.substr(prefix.size()));
}

// One word that no control type knows refuses the whole list. No words at all give an empty list,
// so an action may be saved without bindings.
std::optional<std::vector<Binding>> ReadBindings(std::istream& words) {
    std::vector<Binding> bindings;
    for (std::string word; words >> word;) {
        const size_t before = bindings.size();
        for (const auto parse :
             {ParseBindingOf<Key>, ParseBindingOf<MouseButton>, ParseBindingOf<PadControl>})
            if (const auto binding = parse(word)) bindings.push_back(*binding);
        if (bindings.size() == before) return std::nullopt;
    }
    return bindings;
}

}  // namespace

ActionSet::ActionSet() { AllSets().push_back(this); }
ActionSet::~ActionSet() { std::erase(AllSets(), this); }

uint64_t ActionSet::CurrentTick() { return InputTick; }

InputAction& ActionSet::Create(std::string name, std::vector<const InputAction*> sides) {
    return _actions.emplace_back(std::move(name), std::move(sides));
}

InputAction* ActionSet::Find(std::string_view name) {
    const auto found = std::ranges::find(_actions, name, &InputAction::Name);
    return found == _actions.end() ? nullptr : &*found;
}

const InputAction* ActionSet::Find(std::string_view name) const {
    return const_cast<ActionSet*>(this)->Find(name);
}

void ActionSet::SetAttached(bool isAttached) {
    // UpdateAll passes over a detached set, so its actions have to learn of the change here.
    if (std::exchange(_isAttached, isAttached) != isAttached) Update();
}

void ActionSet::Swallow(Key key) {
    // Actions bound to the key are updated as if the set were detached; the others stay as they
    // are.
    for (InputAction& action : _actions)
        if (action.HasBinding(key)) action.Update(false, _areKeysEnabled);
}

void ActionSet::UpdateAll() {
    ++InputTick;
    for (ActionSet* set : AllSets())
        if (set->_isAttached) set->Update();
}

void ActionSet::Update() {
    for (InputAction& action : _actions) action.Update(_isAttached, _areKeysEnabled);
}

std::string ActionSet::Save() const {
    std::string text;
    for (const InputAction& action : _actions) {
        if (!action._sides.empty()) continue;
        text += action.Name();
        for (const Binding& binding : action.Bindings())
            text += " " + std::visit([](auto control) { return BindingText(control); }, binding);
        text += "\n";
    }
    return text;
}

void ActionSet::Load(std::string_view text) {
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string name;
        words >> name;
        InputAction* action = Find(name);
        // A line with an unknown name or an unreadable binding changes nothing, and actions that
        // no line names keep what they have. A good line replaces the bindings instead of adding
        // to them.
        if (auto bindings = ReadBindings(words); action && bindings) action->_bindings = std::move(*bindings);
    }
}

}  // namespace Vantle

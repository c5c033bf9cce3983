/*
 * Builds a set of actions from the shared list and saves, loads and resets their bindings. The
 * list is expanded here to create the actions and in the header to make the ids and accessors, so
 * an id is also the action's index. Bindings are saved under the class name, which keeps the sets
 * from overwriting each other.
 */
#include "client/input/InputActionsBase.h"

#include <algorithm>

#include "persistence/SaveGame.h"
#include "stage/input/Input.h"

namespace Veskaran::VantleCommon {

InputActionsBase::InputActionsBase(std::string_view className, bool (*isOfItsKind)(const Vantle::Binding&))
    : _className(className) {
    using Vantle::Key;
    using Vantle::PadControl;
    const auto button = [&](const char* name, std::initializer_list<Vantle::Binding> defaults) {
        Vantle::InputAction& action = Create(name);
        for (const Vantle::Binding& binding : defaults)
            if (isOfItsKind(binding)) action.AddBinding(binding);
    };
    const auto composite = [&](const char* name, std::initializer_list<Id> sideIds) {
        std::vector<const Vantle::InputAction*> sides;
        // Sides are looked up by index among the actions made so far, so a composite must come
        // after its sides in the list.
        for (const Id id : sideIds) sides.push_back(&Actions()[size_t(id)]);
        Create(name, std::move(sides));
    };
#define BUTTON(name, ...) button(#name, {__VA_ARGS__});
#define COMPOSITE(name, ...) composite(#name, {__VA_ARGS__});
#include "client/input/InputActions.inc"
}

bool InputActionsBase::HandleOptionsPress(const std::function<void()>& onPress) const {
    if (!Options().WasPressed()) return false;
    Vantle::Input::Spend();
    if (onPress) onPress();
    return true;
}

std::string InputActionsBase::GetSaveGameKey() const {
    return "Veskaran.VantleCommon." + std::string(_className);
}

void InputActionsBase::SaveBindings() const {
    SaveGame::Instance()->SetString(SaveGameCategory::InputBindings, GetSaveGameKey(), Save());
}

void InputActionsBase::LoadBindings() {
    if (SaveGame::Instance()->KeyExists(SaveGameCategory::InputBindings, GetSaveGameKey()))
        Load(SaveGame::Instance()->GetString(SaveGameCategory::InputBindings, GetSaveGameKey()));
}

void InputActionsBase::RestoreBindings() {
    // Actions gives read-only access, so each one is found again by name to be changed.
    for (const Vantle::InputAction& action : Actions()) Find(action.Name())->RestoreBindings();
    // Without this the old bindings would come back with the next load.
    SaveBindings();
}

bool InputActionsBase::HasDefaultBindings() const {
    return std::ranges::all_of(Actions(), &Vantle::InputAction::HasDefaultBindings);
}

}  // namespace Veskaran::VantleCommon

#pragma once

#include <functional>
#include <string>

#include "stage/input/ActionSet.h"

namespace Veskaran::VantleCommon {

// What the player can do, whatever the device, with an accessor for each line of InputActions.inc:
//     if (InputController::Actions().EndTurn().WasPressed()) ...
class InputActionsBase : public Vantle::ActionSet {
public:
#define BUTTON(name, ...) \
    const Vantle::InputAction& name() const { return Get(Id::name); }
#define COMPOSITE BUTTON
#include "client/input/InputActions.inc"

    const Vantle::InputAction& ToggleOffTurnTimeScaleSpeedUp() const {
        return ToggleOffTurnTimeScaleSpeedup();
    }

    // Whether Options was pressed in this frame; then the callback, if there is one, has run.
    bool HandleOptionsPress(const std::function<void()>& onPress = nullptr) const;

    std::string GetSaveGameKey() const;
    void SaveBindings() const;
    // Keeps the defaults when nothing has been saved.
    void LoadBindings();
    void RestoreBindings();
    bool HasDefaultBindings() const;

protected:
    enum class Id {
#define BUTTON(name, ...) name,
#define COMPOSITE BUTTON
#include "client/input/InputActions.inc"
    };

    // The set takes those of the default bindings that are of its kind.
    InputActionsBase(std::string_view className, bool (*isOfItsKind)(const Vantle::Binding&));

    virtual const Vantle::InputAction& Get(Id id) const { return Actions()[size_t(id)]; }

private:
    std::string_view _className;
};

}  // namespace Veskaran::VantleCommon

#pragma once

#include <optional>

#include "client/ui/tooltips/ToolTip.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"

namespace Veskaran::VantleCommon {
enum class InputControlScheme;
}

namespace Veskaran::QuorvelVantle {

// Knows the one tooltip on the screen, and tells its owner of presses and of changes of the device.
class ToolTips : public Common::SceneBehaviourSingleton<ToolTips> {
public:
    // Either may be null: a card that pops up has an owner and no panel.
    Vantle::WeakReference<ToolTipController> Owner;
    Vantle::WeakReference<ToolTip> Panel;

    void LetPointerRest() { _restingPlace = Vantle::UIEvents::MousePointer().Position; }
    // Whether the mouse is still where it was put to rest.
    bool IsPointerResting();

protected:
    void InitSingletonInstance() override;

private:
    void OnSchemes();
    void OnPress(Vantle::SceneObject* sender, bool press);

    std::optional<Vantle::Vector2> _restingPlace;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/input/InputEnums.h"
#include "common/messaging/MessageRegister.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {

// Shows its object only under some control schemes, or only under the others.
class InputControlSchemeSpecific : public Vantle::SceneBehaviour {
public:
    bool EnableOnScheme = true;
    std::vector<InputControlScheme> Schemes;

protected:
    void OnWake() override;
    void OnStart() override;

private:
    void OnInputControlSchemesChanged(InputControlScheme schemes);

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(InputControlSchemeSpecific)
};

}  // namespace Veskaran::VantleCommon

#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Shows while the local player counts as away, and says how long that may go on. A click proves them present.
class UIAfkWarningButton : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIButton> Button;  // below this object, with a tooltip

protected:
    void OnWake() override;

private:
    void OnUpdatePlayerAFKTurnCount(QuorvelEngine::PlayerId playerId, int afkTurnCount);
    void OnClicked();

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIAfkWarningButton)
};

}  // namespace Veskaran::QuorvelVantle

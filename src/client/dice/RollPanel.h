#pragma once

#include "common/messaging/MessageRegister.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Moves its object into view for the length of a combat.
class RollPanel : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    void OnCombatStart() { Transform().SetLocalPosition({}); }
    void Hide() { Transform().SetLocalPosition({1000, 0, 0}); }

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "common/messaging/MessageRegister.h"
#include "common/weak/EventRegister.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class Matchmaking;

// A component that works for the back-end on its object. Its subscriptions end when it is disabled.
class NetworkService : public Vantle::SceneBehaviour {
public:
    VantleCommon::Matchmaking& Matchmaking() const { return *_matchmaking; }

protected:
    void OnWake() override;
    void OnDisable() override;

    Common::MessageRegister MessageRegister;
    Common::EventRegister EventRegister;

private:
    VantleCommon::Matchmaking* _matchmaking = nullptr;
};

}  // namespace Veskaran::VantleCommon

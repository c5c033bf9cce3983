#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// On phones and consoles, names the skin of a side's dice until they are thrown: in a fight one's own, in a
// peril somebody else's. It stands on a label with a tooltip.
class DiceNameLabel : public Vantle::SceneBehaviour {
protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Show();
    void Hide(float seconds);
    void OnNetworkLaunchDice(QuorvelEngine::InstanceId creatureId);

    bool _namesOwnDice = true;
    float _showTweenDuration = 1, _hideTweenDuration = 0.5f;

    const QuorvelEngine::Creature* _creature = nullptr;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(DiceNameLabel)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Gives the fall of the local hero its moment, however fast the others play: who or what it was, what it
// costs, and where he wakes. The camera goes with him.
class FallNotice : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabel> Cause, Loss, Homecoming;
    float ShowTime = 4.5f, FadeTime = .2f;
    FMODAudioEvent Audio;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    using Creature = QuorvelEngine::Creature;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void OnDeathBegin(Creature* creature);
    void OnRespawn(QuorvelEngine::Hero* hero);
    void OnDeathEnd(Creature* creature, TransactionPtr transaction);
    Vantle::Routine Show();

    bool _isDue = false;  // a fight's screen may have to close first
    int _lostPrestige = 0;
    Vantle::Hold _floor;  // while it shows
    QuorvelEngine::HeldTransaction _death;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(FallNotice)
};

}  // namespace Veskaran::QuorvelVantle

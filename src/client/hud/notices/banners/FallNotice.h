#pragma once

#include <string>

#include "client/audio/FMODAudioEvent.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/HeldTransaction.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelEngine {
class Creature;
class CreatureStatsChange;
class Hero;
}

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

    void OnChangePrestige(const QuorvelEngine::CreatureStatsChange& change);
    void OnChangeRot(const QuorvelEngine::CreatureStatsChange& change);
    void OnDeathBegin(Creature* creature, QuorvelEngine::CreatureHealthChangeSource, TransactionPtr);
    void OnRespawn(QuorvelEngine::Hero* hero);
    void OnDeathEnd(Creature* creature, TransactionPtr transaction);
    void OnAbsorbHealth(Creature* killer, Creature* victim);
    Vantle::Routine Show();

    bool _isDue = false;       // a fight's screen may have to close first
    int _lostPrestige = 0;     // by falling, and by what he has killed with his last blow
    int _caughtRot = 0;        // from the Bane that killed him
    std::string _loss, _gain;  // his, and his killer's
    Vantle::Hold _floor;       // while it shows
    Vantle::Hold _clearView;
    QuorvelEngine::HeldTransaction _death;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(FallNotice)
};

}  // namespace Veskaran::QuorvelVantle

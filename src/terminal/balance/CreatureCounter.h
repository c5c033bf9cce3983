#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

// Counts what heroes, banes, guards and the King do with their turns, and who dies of what.
class CreatureCounter {
public:
    explicit CreatureCounter(Tally& tally);

private:
    void OnStartTurn() { _isIdle = true; }
    void OnEndTurn(ITurnTaker* turnTaker);
    void OnMoveEnd(Creature* creature);
    void OnPreCombat(Creature* attacker, Creature* defender);
    void OnDeathBegin(Creature* creature);

    void Count(TallySubject subject, const Creature& creature, int count = 1);

    Tally& _tally;
    bool _isIdle = true;  // nothing has moved or fought in this turn
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine

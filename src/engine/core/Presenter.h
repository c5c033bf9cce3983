#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

class Creature;
class NPC;

// Stands in for the views, which some rules wait for: whatever no view has accepted is done at once. It is
// made before the match, so that it hears of everything last.
class Presenter {
public:
    Presenter();

private:
    void OnMoveStart(Creature* creature, CreatureMoveType moveType, TransactionPtr transaction);
    void OnRouted(Creature* creature, Pos towardPos, TransactionPtr moveTransaction,
                  TransactionPtr networkTransaction);
    void OnDeathBegin(Creature* creature, CreatureHealthChangeSource source, TransactionPtr transaction);
    void OnSpawn(NPC* npc, bool spawnUnderCreature, TransactionPtr transaction);
    void OnKingEndTurn(TransactionPtr transaction);
    void OnPrepareToChangePhase(PhaseType nextPhase, TransactionPtr transaction);

    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Moves both figures of a combat on the board: they close in before the dice, and afterwards the attacker
// takes the tile or goes back.
class BoardFight : public Vantle::SceneBehaviour {
public:
    // The transaction, which may be null, completes when both stand ready.
    static void InitiateCombatAnims(QuorvelEngine::TransactionPtr onCompleteTransaction);

protected:
    void OnWake() override;

private:
    void OnStrikesComplete(QuorvelEngine::TransactionPtr transaction);
    void OnRouted(QuorvelEngine::Creature* creature);
    void OnDeathsComplete(QuorvelEngine::TransactionPtr transaction);
    void OnAbort();

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle

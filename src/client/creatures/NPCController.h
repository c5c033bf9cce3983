#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Keeps one view for each creature that no player leads, and rolls its dice when the time has come.
class NPCController : public Common::SceneBehaviourSingleton<NPCController> {
public:
    float NPCSpawnUnderCreatureDelay = 0.667f;  // after one has appeared on a hero's tile

    // Accepts the start of a turn. A view may complete the result on every peer; it completes the start only
    // on the authority.
    static QuorvelEngine::TransactionPtr AcceptStartOfTurn(
        const QuorvelEngine::GameFlowTransactionPtr& startTurn);

    // Waits for as long as a script of the prologue holds up the start of the creature's turn.
    static Vantle::Routine WaitForPrologue(QuorvelEngine::NPC* npc);

protected:
    void InitSingletonInstance() override;

private:
    void CreateNPC(QuorvelEngine::NPC* npc);
    void RemoveNPC(QuorvelEngine::NPC* npc);
    void OnTileEncounterStart(QuorvelEngine::TileEncounter* encounter,
                              QuorvelEngine::TransactionPtr transaction);
    void OnCreatureStartCardBurning(QuorvelEngine::Creature* creature,
                                    QuorvelEngine::CardBurnContext context);

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(NPCController)
};

}  // namespace Veskaran::QuorvelVantle

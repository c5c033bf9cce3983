#pragma once

#include "client/creatures/CreatureController.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// What the views of guards and banes share: they pause before each action, and are gone once dead.
class RoamingNPCController : public CreatureController {
public:
    float DelayStartTurn = 0.75f;
    float DelayBeforeAction = 0.5f, DelayBeforeActionQuick = 0;

    void Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
              const QuorvelEngine::CreatureSkinAsset* skinAsset) override;

protected:
    // Before the first action of a turn.
    virtual Vantle::Routine PrepareTurn() { co_return; }

    // The creature's appearance has been pause enough.
    bool _justSpawnedOnTurn = false;

private:
    void OnPrepareToTakeAction(QuorvelEngine::NPC* npc, int turnActionIndex, TransactionPtr transaction);
    Vantle::Routine ResolvePrepareToTakeAction(TransactionPtr transaction, int turnActionIndex);
    void OnDeathEnd(RulesCreature* creature);

    SAVED_RECORD(RoamingNPCController)
};

}  // namespace Veskaran::QuorvelVantle

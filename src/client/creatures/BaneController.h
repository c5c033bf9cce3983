/*
 * Declares a roaming creature's view with an entrance, a terrorise clip and a banishment of its
 * own. Init subscribes to the messages for these, and OnNotice ends the first two.
 */
#pragma once

#include "client/creatures/RoamingNPCController.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The view of a bane, which is unseen until it has crawled out of its dungeon.
class BaneController : public RoamingNPCController {
public:
    Vantle::Prefab SpawnParticlesPrefab, BanishParticleSystem;

    void Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
              const QuorvelEngine::CreatureSkinAsset* skinAsset) override;

protected:
    void OnNotice(const Vantle::Notice& notice) override;
    Vantle::Routine PrepareTurn() override;

private:
    void OnSpawn(QuorvelEngine::NPC* npc, bool, TransactionPtr transaction);
    // Runs over several frames, as the model may be shown only once the clip has moved it below
    // the ground.
    Vantle::Routine ResolveSpawnBane();
    void TerroriseSettlement(QuorvelEngine::Tile*, QuorvelEngine::SettlementStateData*,
                             RulesCreature* terroriser, TransactionPtr transaction);
    void OnBanished(RulesCreature* creature);

    // Filled by a message and completed by an animation notice, these span the time of a clip.
    QuorvelEngine::HeldTransaction _spawnTransaction, _terroriseTransaction;

    SAVED_RECORD(BaneController)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/creatures/RoamingNPCController.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The view of one of the King's guards. His walk shows whether he is after somebody.
class KingsGuardController : public RoamingNPCController {
public:
    static constexpr std::string_view HostileMoveParameter = "Hostile Walk";

    void Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
              const QuorvelEngine::CreatureSkinAsset* skinAsset) override;
    void MoveModel(QuorvelEngine::Pos mapPos, LookAtTarget lookAt, TransactionPtr onComplete,
                   std::string_view moveParameter, float) override;

private:
    // The creature that the guard is after, or null.
    const RulesCreature* Quarry() const;
    void OnStartTurn(QuorvelEngine::NPC* npc, QuorvelEngine::GameFlowTransactionPtr transaction);
    void OnOrdersGiven(QuorvelEngine::KingsGuard* guard, QuorvelEngine::Tile* targetTile);
    void OnTerroriseSettlement(QuorvelEngine::Tile* tile, QuorvelEngine::SettlementStateData*,
                               RulesCreature* terroriser, TransactionPtr transaction) {
        OnUnterroriseSettlement(tile, terroriser, std::move(transaction));
    }
    void OnUnterroriseSettlement(QuorvelEngine::Tile*, RulesCreature* creature, TransactionPtr transaction);
};

}  // namespace Veskaran::QuorvelVantle

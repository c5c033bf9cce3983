#pragma once

#include "engine/cards/MoveValidators.h"
#include "engine/creatures/NPC.h"

namespace Veskaran::QuorvelEngine {

// A hostile creature of the night. It hunts the nearest settlement or the nearest creature that it sees, and
// flees from spirit walkers.
class Bane : public NPC {
public:
    Bane(const QuorvelEngine::CreatureConfig* creatureConfig, QuorvelEngine::InstanceId instanceId,
         const StatsConfig& statsConfig, Pos pos, int number, int sightRange,
         GameDatabaseAssetId skinAssetId);

    // Counts the banes of the match, from 1.
    int Number() const { return _number; }

    bool RemoveOnDeath() const override { return true; }
    bool IsHostileTo(QuorvelEngine::Creature* creature) const override;
    bool CanAttack(QuorvelEngine::Creature* creature) const override;
    bool ShouldTerroriseSettlements() const override { return true; }
    SettlementOwnerChangeSource GetTerroriseSource() const override {
        return SettlementOwnerChangeSource::BaneTerrorise;
    }
    std::vector<TileType> LastResortRetreatTileTypes() const override;
    std::vector<TileType> ForbiddenRetreatTileTypes() const override;

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void ChooseAction() override;
    void OnEndCombat(CombatResult* result) override;
    void EndMove(TransactionPtr moveCompleteTransaction) override;

    // Null when there is nothing to hunt.
    Placeable* FindTarget() const;
    Tile* FindTargetTile() const;
    QuorvelEngine::Creature* FindTargetEnemy() const;
    std::vector<QuorvelEngine::Hero*> FindAdjacentSpiritWalkers() const;
    // Pos::InvalidPos when there is nowhere to go.
    Pos GetSpiritWalkerFleePos(Pos fleeDirection, Random& random);

    std::string ToString() const override;

private:
    Bane() = default;  // for a saved match

    bool FleeFromSpiritWalker();
    void StepTowards(const Placeable* target);
    Pos FindNextStep(const Placeable* target);
    bool IsWorthHunting(QuorvelEngine::Creature* creature) const;

    int _number = 0;
    int _sightRange = 0;
    bool _hasAttacked = false;
    ActiveMoveValidator _activeMoveValidator;

    SAVED_CLASS(Bane)
};

}  // namespace Veskaran::QuorvelEngine

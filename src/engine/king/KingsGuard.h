#pragma once

#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "engine/creatures/NPC.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// Keeps order for the King. It walks its patrol, one tile a turn, and hunts whoever the King has a quarrel
// with.
class KingsGuard : public NPC {
public:
    struct Message {
        struct BeginMartialLaw
            : Common::IMessage<BeginMartialLaw, void(KingsGuard* guard, Tile* targetSettlement)> {};
        struct RecallToPalace : Common::IMessage<RecallToPalace, void(KingsGuard* guard, Tile* kingTile)> {};
    };

    KingsGuard(const QuorvelEngine::CreatureConfig* creatureConfig, QuorvelEngine::InstanceId instanceId,
               const StatsConfig& statsConfig, Pos pos, int number, int sightRange,
               QuorvelEngine::PatrolType patrolType, int nextPatrolTileIndex,
               std::vector<PhaseType> activePhases, GameDatabaseAssetId skinAssetId);

    QuorvelEngine::PatrolType PatrolType() const { return _patrolType; }
    // From the start of the new patrol.
    void SetPatrolType(QuorvelEngine::PatrolType patrolType);
    int NextPatrolTileIndex() const { return _nextPatrolTileIndex; }
    int Number() const { return _number; }
    // The creature or tile that it heads for this turn, if any.
    Placeable* TargetPlaceable() const;

    // Marching to a settlement to terrorise it.
    bool MartialLaw() const { return _martialLaw; }
    void BeginMartialLaw(Pos targetSettlementPos);
    // On its way back to the palace.
    bool RecalledToPalace() const { return _recalledToPalace; }
    void SetRecalledToPalace(bool recalled) { _recalledToPalace = recalled; }
    void RecallToPalace();
    // Out at night as well, and hostile to every hero in sight.
    bool NightManeuversActive() const;
    void SetNightManeuversActive(bool active);

    bool IgnoreFirstTurn() const override { return true; }
    bool RemoveOnDeath() const override { return true; }
    bool IsHostileTo(QuorvelEngine::Creature* creature) const override;

    bool ShouldUnterroriseSettlements() const override { return !_martialLaw; }
    bool ShouldTerroriseSettlements() const override { return _martialLaw; }
    SettlementOwnerChangeSource GetTerroriseSource() const override {
        return SettlementOwnerChangeSource::KingsGuardTerrorise;
    }
    bool ShouldCollectSpiritStones() const override { return true; }
    std::vector<TileType> LastResortRetreatTileTypes() const override { return {}; }
    std::vector<TileType> ForbiddenRetreatTileTypes() const override {
        return {TileType::ClanCastle, TileType::King};
    }

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void ChooseAction() override;
    void ProcessActionCompleted(TileEncounterType encounterType,
                                TileEncounterResult encounterResult) override;

    std::string ToString() const override;

protected:
    void InitMessageRegister() override;

private:
    KingsGuard() = default;

    std::vector<Tile*> PatrolPath() const;
    Tile* NextPatrolTile() const;
    void AdvancePatrol();
    void PathDirectlyToNextSettlementInPatrol();

    void FindTarget();
    void UpdateTargets();
    QuorvelEngine::Creature* FindTargetEnemy();
    int ValueOf(const QuorvelEngine::Creature& enemy) const;
    Tile* FindClosestPalaceTile() const;

    Tile* FindNextStep();
    std::vector<Tile*> FindPathToTarget();
    bool MayStepOnto(const Tile* tile) const;
    void OnEndTileEncounter(TileEncounter* encounter);

    int _nextPatrolTileIndex = 0;
    QuorvelEngine::PatrolType _patrolType = QuorvelEngine::PatrolType::World;
    QuorvelEngine::Creature* _targetEnemy = nullptr;
    Tile* _targetTile = nullptr;  // where there is no enemy to go for
    int _number = 0;
    bool _martialLaw = false;
    bool _recalledToPalace = false;
    bool _nightManeuvers = false;
    int _sightRange = 0;
    bool _huntingHighValueTarget = false;

    SAVED_CLASS(KingsGuard)
};

}  // namespace Veskaran::QuorvelEngine

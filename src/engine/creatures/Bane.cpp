#include "engine/creatures/Bane.h"

#include <limits>

#include "common/core/Random.h"
#include "common/text/Format.h"
#include "engine/board/HexGrid.h"
#include "engine/board/MapManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SharedChance.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(Bane, NPC, _number, _sightRange)

namespace {

bool IsSpiritWalker(const BaseCreature* creature) {
    return creature->HasActiveStatus(SpecialStatusType::SpiritWalker);
}
// Banes spare their own kind, the rotten, and those they fear.
bool IsSpared(const BaseCreature* creature) {
    return creature->IsBane() || creature->HasActiveStatus(SpecialStatusType::Corrupted) ||
           IsSpiritWalker(creature);
}

}  // namespace

Bane::Bane(const QuorvelEngine::CreatureConfig* creatureConfig, QuorvelEngine::InstanceId instanceId,
           const StatsConfig& statsConfig, Pos pos, int number, int sightRange,
           GameDatabaseAssetId skinAssetId)
    : NPC(CreatureType::Bane, creatureConfig, instanceId, statsConfig, pos, -5, {PhaseType::Night},
          skinAssetId),
      _number(number),
      _sightRange(sightRange) {}

std::string Bane::ToString() const {
    return Common::Format("[Bane #{0} ({1}): Pos={2}]", _number, InstanceId(), MapPos());
}

bool Bane::IsHostileTo(QuorvelEngine::Creature* creature) const {
    if (!NPC::IsHostileTo(creature)) return false;
    if (creature->IsKingsGuard()) return true;
    return creature->IsHero() && !IsSpared(creature) &&
           !creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(
               SimplePersistentEffectType::NeutralBanes);
}

bool Bane::CanAttack(QuorvelEngine::Creature* creature) const {
    return CombatValidator().IsValid(creature->MapPos(), ValidationContext());
}

std::vector<TileType> Bane::LastResortRetreatTileTypes() const {
    if (!StandsInPalace()) return {};
    return {PalaceTileTypes.begin(), PalaceTileTypes.end()};
}

std::vector<TileType> Bane::ForbiddenRetreatTileTypes() const {
    std::vector<TileType> types{TileType::King, TileType::ClanCastle};
    if (!StandsInPalace()) types.insert(types.end(), PalaceTileTypes.begin(), PalaceTileTypes.end());
    return types;
}

void Bane::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    NPC::StartTurn(startTurnTransaction);
    _hasAttacked = false;
}

void Bane::OnEndCombat(CombatResult* result) {
    NPC::OnEndCombat(result);
    if (result->Attacker() == this) _hasAttacked = true;
}

void Bane::EndMove(TransactionPtr moveCompleteTransaction) {
    NPC::EndMove(moveCompleteTransaction);
    if (FocusTile() && FocusTile()->MapPos() == MapPos()) SetFocusTile(nullptr);
}

void Bane::ChooseAction() {
    if (FleeFromSpiritWalker()) return;
    const Placeable* target = _hasAttacked ? nullptr : FindTarget();
    if (target && target->MapPos() != MapPos())
        StepTowards(target);
    else
        PrepareToEndTurn();
}

bool Bane::FleeFromSpiritWalker() {
    if (HasPresetPath() || CreatureStats()->ActionPoints() <= 0 || CreatureStats()->IsDead()) return false;
    const std::vector<QuorvelEngine::Hero*> spiritWalkers = FindAdjacentSpiritWalkers();
    if (spiritWalkers.empty()) return false;

    Random& random = BaseGame::Instance()->GameplayRandom();
    const Pos feared = random.Pick(spiritWalkers)->Creature()->MapPos();
    const Pos fleePos = GetSpiritWalkerFleePos(MapPos() - feared, random);
    const bool canFlee = fleePos != Pos::InvalidPos &&
                         _activeMoveValidator.IsValid({1, fleePos}, ValidationContext(),
                                                      {ValidationCode::NotAllowedAdjacentToSpiritWalker});
    NetworkGameEvents::StartTileEncounterFleeAction::RaiseAlike(
        GenerateExpectedInstanceId(), InstanceId(), feared, canFlee ? fleePos : Pos::InvalidPos, !canFlee);
    return true;
}

void Bane::StepTowards(const Placeable* target) {
    const Pos next = FindNextStep(target);
    if (!_activeMoveValidator.IsValid({1, next}, ValidationContext())) {
        PrepareToEndTurn();
        return;
    }
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(next);
    if (tile != FocusTile() && tile->GetSanctifiedWards()) {
        tile->SanctifiedWardsProtectTriggered();
        NetworkGameEvents::NPCTauntAndEndTurn::RaiseAlike(InstanceId(), next);
    } else {
        StepOnto(tile);
    }
}

Pos Bane::FindNextStep(const Placeable* target) {
    if (HasPresetPath()) return TakePresetStep();
    const auto isPassable = [this, context = ValidationContext()](const Tile* tile) {
        if (tile == FocusTile()) return true;
        return tile->Type() != TileType::StoneCircle &&
               _activeMoveValidator.IsValid({tile->GetMovementCost(CreatureStats()), tile->MapPos()}, context,
                                            {ValidationCode::NotAdjacent});
    };
    const std::vector<Tile*> path =
        BaseGame::Instance()->NPCManager()->CalculateNPCPath(this, GetTile(), target->GetTile(), isPassable);
    return path.empty() ? Pos::InvalidPos : path.front()->MapPos();
}

std::vector<QuorvelEngine::Hero*> Bane::FindAdjacentSpiritWalkers() const {
    std::vector<QuorvelEngine::Hero*> heroes;
    for (const Tile* tile : BaseGame::Instance()->TileManager()->GetAdjacentTiles(MapPos())) {
        const QuorvelEngine::Creature* creature = tile->GetCreature();
        if (creature && IsSpiritWalker(creature)) heroes.push_back(creature->Hero());
    }
    return heroes;
}

Pos Bane::GetSpiritWalkerFleePos(Pos fleeDirection, Random& random) {
    const Pos preferred = MapPos() + fleeDirection;
    const std::vector<Pos> allowed =
        BaseGame::Instance()->MapManager()->HexGrid()->CalculateAdjacentPositionsInBoundsInDirection(
            MapPos(), fleeDirection);
    std::vector<Pos> safe = allowed;
    std::erase_if(safe, &ValidationDelegates::IsAdjacentToSpiritWalker);
    const Pos fleePos = GetRetreatPos(safe, preferred, random);
    return fleePos != Pos::InvalidPos ? fleePos : GetRetreatPos(allowed, preferred, random);
}

Placeable* Bane::FindTarget() const {
    Tile* tile = FindTargetTile();
    QuorvelEngine::Creature* enemy = FindTargetEnemy();
    if (!enemy || !tile) return enemy ? static_cast<Placeable*>(enemy) : tile;
    const int enemyDistance = Pos::HexDistance(MapPos(), enemy->MapPos());
    const bool prefersEnemy =
        enemy->MapPos() == tile->MapPos() || enemyDistance < Pos::HexDistance(MapPos(), tile->MapPos());
    return prefersEnemy ? static_cast<Placeable*>(enemy) : tile;
}

Tile* Bane::FindTargetTile() const {
    if (FocusTile()) return FocusTile();
    Tile* nearest = nullptr;
    int nearestDistance = std::numeric_limits<int>::max();
    for (Tile* settlement : BaseGame::Instance()->TileManager()->TilesByType(TileType::Settlement)) {
        const int distance = Pos::HexDistance(MapPos(), settlement->MapPos());
        if (distance > nearestDistance) continue;
        const QuorvelEngine::Creature* occupant = settlement->GetCreature(this);
        if (occupant && IsSpared(occupant)) continue;
        if (ValidationDelegates::IsAdjacentToSpiritWalker(settlement->MapPos())) continue;
        nearest = settlement;
        nearestDistance = distance;
    }
    return nearest;
}

Creature* Bane::FindTargetEnemy() const {
    if (FocusTile()) return FocusTile()->GetCreature();
    QuorvelEngine::Creature* nearest = nullptr;
    int nearestDistance = _sightRange + 1;
    for (QuorvelEngine::Creature* creature : BaseGame::Instance()->Creatures()) {
        const int distance = Pos::HexDistance(MapPos(), creature->MapPos());
        if (distance >= nearestDistance || !IsWorthHunting(creature)) continue;
        nearest = creature;
        nearestDistance = distance;
    }
    return nearest;
}

bool Bane::IsWorthHunting(QuorvelEngine::Creature* creature) const {
    if (creature->IsKing() || IsSpared(creature)) return false;
    const Tile* tile = creature->GetTile();
    return tile && tile->Type() != TileType::StoneCircle &&
           !BaseGame::Instance()->NPCManager()->IsBlockedTile(this, tile) &&
           !ValidationDelegates::IsAdjacentToSpiritWalker(creature->MapPos()) &&
           creature->IsCurrentlyVisibleTo(this);
}

}  // namespace Veskaran::QuorvelEngine

#include "engine/king/KingsGuard.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPCManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// After the King and his banes, before every player.
constexpr int GuardTurnPriority = -1;
// Worth more than this, an enemy is hunted for as many steps as the action points allow.
constexpr int HighValue = 19;

const ActiveMoveValidator& MoveValidator() {
    static const ActiveMoveValidator validator;
    return validator;
}

bool IsInPalace(const Placeable& placeable) {
    return BaseGame::Instance()->TileManager()->IsInPalace(placeable.MapPos(), false);
}

}  // namespace

KingsGuard::KingsGuard(const QuorvelEngine::CreatureConfig* creatureConfig,
                       QuorvelEngine::InstanceId instanceId, const StatsConfig& statsConfig, Pos pos,
                       int number, int sightRange, QuorvelEngine::PatrolType patrolType,
                       int nextPatrolTileIndex, std::vector<PhaseType> activePhases,
                       GameDatabaseAssetId skinAssetId)
    : NPC(CreatureType::KingsGuard, creatureConfig, instanceId, statsConfig, pos, GuardTurnPriority,
          std::move(activePhases), skinAssetId),
      _nextPatrolTileIndex(nextPatrolTileIndex),
      _patrolType(patrolType),
      _number(number),
      _sightRange(sightRange) {}

void KingsGuard::SetPatrolType(QuorvelEngine::PatrolType patrolType) {
    _nextPatrolTileIndex = 0;
    _patrolType = patrolType;
}

Placeable* KingsGuard::TargetPlaceable() const {
    return _targetEnemy ? static_cast<Placeable*>(_targetEnemy) : _targetTile;
}

// The guard's enemies.

bool KingsGuard::IsHostileTo(QuorvelEngine::Creature* creature) const {
    if (!NPC::IsHostileTo(creature) || creature->IsKing()) return false;
    if (_patrolType == PatrolType::PrologueAct1KillPlayer) return creature->IsHero();
    const bool onPalacePatrol = _patrolType == PatrolType::Palace;
    if (onPalacePatrol && !IsInPalace(*creature)) return false;

    const int distance = Pos::HexDistance(MapPos(), creature->MapPos());
    if (creature->IsBane()) return distance <= _sightRange;
    if (!creature->IsHero()) return false;
    const Bounty* bounty = creature->Hero()->Bounty();
    const bool isTraitor = bounty && bounty->Level() >= BountyLevel::Traitor;
    if (distance > _sightRange + (isTraitor ? 1 : 0)) return false;
    return (onPalacePatrol && !IsInPalace(*this)) || NightManeuversActive() || (bounty && bounty->IsActive());
}

bool KingsGuard::NightManeuversActive() const {
    return _nightManeuvers && BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Night;
}

void KingsGuard::SetNightManeuversActive(bool active) {
    _nightManeuvers = active;
    std::vector<PhaseType> phases = ActivePhases();
    const bool actsAtNight = Common::Contains(phases, PhaseType::Night);
    if (active && !actsAtNight) phases.push_back(PhaseType::Night);
    if (!active) std::erase(phases, PhaseType::Night);
    SetActivePhases(std::move(phases));
}

// The guard's patrol.

std::vector<Tile*> KingsGuard::PatrolPath() const {
    return BaseGame::Instance()->NPCManager()->GetPatrolTilePath(_patrolType);
}

Tile* KingsGuard::NextPatrolTile() const {
    const std::vector<Tile*> path = PatrolPath();
    if (path.empty()) return nullptr;
    return path[size_t(std::max(_nextPatrolTileIndex, 0)) % path.size()];
}

void KingsGuard::AdvancePatrol() {
    const int count = int(PatrolPath().size());
    _nextPatrolTileIndex = _nextPatrolTileIndex + 1 < count ? _nextPatrolTileIndex + 1 : 0;
}

void KingsGuard::PathDirectlyToNextSettlementInPatrol() {
    if (_patrolType != PatrolType::World) return;
    for (size_t left = PatrolPath().size(); left > 0; --left) {
        AdvancePatrol();
        if (NextPatrolTile()->Type() != TileType::Settlement) continue;
        _targetEnemy = nullptr;
        _targetTile = NextPatrolTile();
        return;
    }
}

// The guard's targets.

void KingsGuard::FindTarget() {
    UpdateTargets();
    _targetTile = FocusTile() ? FocusTile() : NextPatrolTile();
    _targetEnemy = FindTargetEnemy();
}

void KingsGuard::UpdateTargets() {
    if (_patrolType == PatrolType::World)
        SetFocusTile(_martialLaw ? NextPatrolTile() : nullptr);
    else if (_patrolType == PatrolType::Palace)
        SetFocusTile(IsInPalace(*this) ? nullptr : FindClosestPalaceTile());
    const Tile* next = NextPatrolTile();
    if (next && next->MapPos() == MapPos()) AdvancePatrol();
}

Creature* KingsGuard::FindTargetEnemy() {
    if (FocusTile()) {
        QuorvelEngine::Creature* occupant = FocusTile()->GetCreature();
        return occupant && !occupant->IsKingsGuard() ? occupant : nullptr;
    }
    int highestValue = 0;
    QuorvelEngine::Creature* target = nullptr;
    for (QuorvelEngine::Creature* creature : BaseGame::Instance()->Creatures()) {
        if (!IsHostileTo(creature) ||
            BaseGame::Instance()->NPCManager()->IsBlockedTile(this, creature->GetTile()) ||
            !creature->IsCurrentlyVisibleTo(this))
            continue;
        const int value = ValueOf(*creature);
        if (value <= highestValue) continue;
        highestValue = value;
        target = creature;
    }
    _huntingHighValueTarget = highestValue > HighValue;
    return target;
}

int KingsGuard::ValueOf(const QuorvelEngine::Creature& enemy) const {
    int value = 5 - Pos::HexDistance(MapPos(), enemy.MapPos());
    if (enemy.IsBane()) value += 20;
    if (const Bounty* bounty = enemy.IsHero() ? enemy.Hero()->Bounty() : nullptr)
        value += 10 * int(bounty->Level());
    return value;
}

Tile* KingsGuard::FindClosestPalaceTile() const {
    Tile* closest = nullptr;
    for (Tile* tile : BaseGame::Instance()->TileManager()->TilesByCategory(TileCategory::Palace)) {
        if (tile->IsOccupiedByKingsguard()) continue;
        if (!closest ||
            Pos::HexDistance(MapPos(), tile->MapPos()) < Pos::HexDistance(MapPos(), closest->MapPos()))
            closest = tile;
    }
    return closest;
}

// The turn.

void KingsGuard::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    FindTarget();
    NPC::StartTurn(std::move(startTurnTransaction));
}

void KingsGuard::ChooseAction() {
    FindTarget();
    if (Tile* next = FindNextStep()) {
        if (MoveValidator().IsValid({1, next->MapPos()}, ValidationContext())) {
            StepOnto(next);
            return;
        }
        Log::Warn(LogTag::Gameplay,
                  "King's Guard had a desired target, but was unable to find any path there: TargetPlaceable "
                  "was {0}",
                  _targetEnemy ? _targetEnemy->ToString() : _targetTile->ToString());
    }
    PrepareToEndTurn();
}

Tile* KingsGuard::FindNextStep() {
    if (!TargetPlaceable() || TargetPlaceable()->MapPos() == MapPos()) return nullptr;
    if (HasPresetPath()) return BaseGame::Instance()->TileManager()->GetTile(TakePresetStep());
    std::vector<Tile*> path = FindPathToTarget();
    if (path.empty() && !FocusTile()) {
        PathDirectlyToNextSettlementInPatrol();
        path = FindPathToTarget();
    }
    return path.empty() ? nullptr : path.front();
}

std::vector<Tile*> KingsGuard::FindPathToTarget() {
    return BaseGame::Instance()->NPCManager()->CalculateNPCPath(
        this, GetTile(), TargetPlaceable()->GetTile(), [this](Tile* tile) { return MayStepOnto(tile); });
}

bool KingsGuard::MayStepOnto(const Tile* tile) const {
    if (_patrolType == PatrolType::PrologueAct1KillPlayer) return true;
    if (_patrolType == PatrolType::Palace && IsInPalace(*this) && !IsInPalace(*tile)) return false;
    return MoveValidator().IsValid({tile->GetMovementCost(BaseCreatureStats()), tile->MapPos()},
                                   ValidationContext(),
                                   {ValidationCode::NotAdjacent, ValidationCode::DisabledForPrologue});
}

void KingsGuard::ProcessActionCompleted(TileEncounterType encounterType,
                                        TileEncounterResult encounterResult) {
    const bool onPatrol = !_martialLaw && !_recalledToPalace && !HasPresetPath();
    if (encounterType != TileEncounterType::EndTurn && onPatrol &&
        (!_targetEnemy || !_huntingHighValueTarget))
        PrepareToEndTurn();
    else
        NPC::ProcessActionCompleted(encounterType, encounterResult);
}

void KingsGuard::InitMessageRegister() {
    NPC::InitMessageRegister();
    _messageRegister.Add<TileEncounter::Message::End>(this, &KingsGuard::OnEndTileEncounter);
}

void KingsGuard::OnEndTileEncounter(TileEncounter* encounter) {
    const Tile* patrolTile = NextPatrolTile();
    if (encounter->BaseCreature() != this || !patrolTile || patrolTile->MapPos() != MapPos()) return;
    if (_martialLaw) NetworkGameEvents::AssertMartialLawEnded::SyncAssert(InstanceId(), MapPos());
    _martialLaw = false;
    _recalledToPalace = false;
}

// Orders.

void KingsGuard::BeginMartialLaw(Pos targetSettlementPos) {
    const std::vector<Tile*> path = PatrolPath();
    if (path.empty()) return;
    if (targetSettlementPos == MapPos()) {
        TerroriseSettlement(GetTile(), SettlementOwnerChangeSource::KingsGuardTerrorise,
                            SimpleTransaction::Create());
    } else {
        const auto target = std::ranges::find(path, targetSettlementPos, &Tile::MapPos);
        if (target == path.end()) {
            Log::Warn(LogTag::KingsDec, "{0} has no settlement at {1} on its patrol.", ToString(),
                      targetSettlementPos);
            return;
        }
        _nextPatrolTileIndex = int(target - path.begin());
        _martialLaw = true;
        Message::BeginMartialLaw::Send(this, *target);
    }
    UpdateTargets();
}

void KingsGuard::RecallToPalace() {
    if (_patrolType == PatrolType::Palace) return;
    _recalledToPalace = true;
    SetPatrolType(PatrolType::Palace);
    Message::RecallToPalace::Send(this, BaseGame::Instance()->TileManager()->KingTile());
}

std::string KingsGuard::ToString() const {
    return Common::Format("[King's Guard #{0} ({1}): Pos={2}]", _number, InstanceId(), MapPos());
}

SAVED_MEMBERS_OF(KingsGuard, NPC, _nextPatrolTileIndex, _patrolType, _number, _martialLaw, _recalledToPalace,
                 _nightManeuvers, _sightRange)

}  // namespace Veskaran::QuorvelEngine

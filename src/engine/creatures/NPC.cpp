/*
 * Runs the turn, spawn and removal of a creature that plays by itself. A turn opens with
 * StartTurn, whose transaction leads into an encounter; ProcessTurnStarted then asks for a spawn
 * or a first action, and an action that succeeds asks for another through GoOnAfter. The turn ends
 * when an encounter fails, the creature is dead or its own choice of action ends it. Where
 * subscribers may need time, a step hands them a transaction and goes on once it completes.
 * _turnState, _spawned and the stats decide which step may follow and when a dead creature is
 * removed.
 */
#include "engine/creatures/NPC.h"

#include "engine/board/Tile.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/MoveValidators.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SharedChance.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(NPC, QuorvelEngine::Creature, _turnPriority, _activePhases, _turnState, _spawned,
                 _spawnEncounterStates, _serializedFocusTilePos, _presetPath, _presetPathPos)

namespace {

using Step = TileEncounterState;

// Of these lists only Active has DeductActionPoints. PassiveOnTurn is otherwise the same, and
// PassiveOffTurn also goes without PreCombat and Combat. MoveOntoTile stands before the tile
// effects and the settlement, so these concern the tile that the creature has reached.
const TileEncounterStates npcEncounterStates{
    .Active = {Step::Start, Step::ContinueWhenReady, Step::DeductActionPoints, Step::Taunt, Step::PreCombat,
               Step::Combat, Step::MoveOntoTile, Step::AdjacentCreatureMoveReaction,
               Step::UpdateStatusEffects, Step::CollectSpiritStone, Step::HandleTileEffects,
               Step::EncounterSettlement, Step::Complete},
    .PassiveOnTurn = {Step::Start, Step::ContinueWhenReady, Step::Taunt, Step::PreCombat, Step::Combat,
                      Step::MoveOntoTile, Step::AdjacentCreatureMoveReaction, Step::UpdateStatusEffects,
                      Step::CollectSpiritStone, Step::HandleTileEffects, Step::EncounterSettlement,
                      Step::Complete},
    .PassiveOffTurn = {Step::Start, Step::ContinueWhenReady, Step::Taunt, Step::MoveOntoTile,
                       Step::AdjacentCreatureMoveReaction, Step::UpdateStatusEffects,
                       Step::CollectSpiritStone, Step::HandleTileEffects, Step::EncounterSettlement,
                       Step::Complete},
    .StartTurn = {Step::Start, Step::ContinueWhenReady, Step::Complete},
    .EndTurn = {Step::Start, Step::ContinueWhenReady, Step::Complete},
    .Routed = {Step::Start, Step::Taunt, Step::Routed, Step::Complete}};

// The pushback stands before Spawn so that the tile is vacated before the newcomer takes it. Each
// creature saves its own copy of this list, so a change here does not reach creatures in matches
// already saved.
const TileEncounterStates::List spawnEncounterStates = {Step::Start,
                                                        Step::PushbackCreatureOnSpawnTile,
                                                        Step::Spawn,
                                                        Step::HandleTileEffects,
                                                        Step::EncounterSettlement,
                                                        Step::PostSpawnAction,
                                                        Step::Complete};

}  // namespace

NPC::NPC(CreatureType creatureType, const QuorvelEngine::CreatureConfig* creatureConfig,
         QuorvelEngine::InstanceId instanceId, const StatsConfig& statsConfig, Pos startPos, int turnPriority,
         std::vector<PhaseType> activePhases, GameDatabaseAssetId skinAssetId)
    : QuorvelEngine::Creature(creatureType, nullptr, creatureConfig, startPos, instanceId,
                              npcEncounterStates),
      _turnPriority(turnPriority),
      _activePhases(std::move(activePhases)),
      _spawnEncounterStates(spawnEncounterStates) {
    Init(statsConfig, skinAssetId);
}

TurnTakerId NPC::Id() const { return QuorvelEngine::TurnTakerId(int32_t(InstanceId())); }
Creature* NPC::Creature() const { return const_cast<NPC*>(this); }
ITurnTaker* NPC::TurnTaker() const { return const_cast<NPC*>(this); }
bool NPC::IsLocalHosted() const { return BaseGame::Instance()->IsAuthority(); }

ValidationContext NPC::ValidationContext() const {
    return ActiveMoveValidator::MakeContext(this, CreatureStats());
}

void NPC::SetTurnState(QuorvelEngine::TurnState turnState) {
    _turnState = turnState;
    TurnManager::Message::TurnTakerChangeTurnState::Send(this, LogTag::Gameplay);
}

// The turn. The authority leads from step to step; the others follow its events.

void NPC::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    _turnActionIndex = 0;
    if (CreatureStats()->IsDead()) {
        startTurnTransaction->AcceptAndComplete();
        if (IsLocalHosted()) NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), false);
        return;
    }
    // This field settles who finishes the start of the turn. If the transaction completes first,
    // the action below empties the field and begins the encounter, and ProcessTurnStarted finds
    // nothing to complete. If ProcessTurnStarted comes first, it takes the field and completes the
    // transaction, and the action begins no second encounter. It is set before the message goes
    // out, since the transaction may complete before StartTurn returns.
    _completeStartTurnTransaction = startTurnTransaction;
    startTurnTransaction->InsertCompleteAction([this] {
        // Outside an event the encounter may be over before this returns, and must not complete it again.
        if (std::exchange(_completeStartTurnTransaction, nullptr))
            BaseGame::Instance()->TileEncounterManager()->BeginTurnAsAuthority();
    });
    startTurnTransaction->InsertAbortAction([this](TransactionPtr) { PrepareToEndTurn(); });
    Message::StartTurn::Send(this, startTurnTransaction);
    CompleteUnlessAccepted(TransactionPtr(startTurnTransaction));
}

void NPC::ProcessTurnStarted(TileEncounterType, TileEncounterResult encounterResult) {
    SetTurnState(TurnState::TakingTurn);
    const GameFlowTransactionPtr startTurn = std::move(_completeStartTurnTransaction);
    if (startTurn && startTurn->IsPending()) startTurn->Complete();

    // From here on just the authority acts. A creature not yet on the board gets a spawn encounter
    // under a fresh instance id, and its first action waits until that encounter has succeeded.
    if (!IsLocalHosted()) return;
    if (encounterResult != TileEncounterResult::Success)
        PrepareToEndTurn();
    else if (_spawned)
        NetworkGameEvents::PrepareToTakeAction::SendAsAuthority(true);
    else
        NetworkGameEvents::StartTileEncounterSpawn::SendPeer(BaseGame::Instance()->GenerateInstanceId(),
                                                             InstanceId());
}

void NPC::ProcessOnTurnSpawnEncounterCompleted(TileEncounterType, TileEncounterResult encounterResult) {
    GoOnAfter(encounterResult);
}

void NPC::ProcessActionCompleted(TileEncounterType, TileEncounterResult encounterResult) {
    GoOnAfter(encounterResult);
}

void NPC::GoOnAfter(TileEncounterResult encounterResult) {
    if (!IsLocalHosted()) return;
    // Action points are not checked here, so ChooseAction must itself end the turn when there is
    // nothing left to do.
    if (encounterResult == TileEncounterResult::Success)
        NetworkGameEvents::PrepareToTakeAction::SendAsAuthority(true);
    else
        PrepareToEndTurn();
}

void NPC::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    if (CreatureStats()->IsDead()) {
        // Never completed: the turn ends instead.
        onCompleteTransaction->Accept();
        NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), false);
        return;
    }
    Message::PrepareToTakeAction::Send(this, _turnActionIndex++, onCompleteTransaction);
}

void NPC::TakeAction() {
    if (BaseGame::Instance()->IsMultiplayer())
        NetworkGameEvents::ChooseNPCAction::SendPeer(InstanceId());
    else
        ChooseAction();
}

void NPC::StepOnto(Tile* tile) {
    tile->SetReservedForActiveMovement(true);
    NetworkGameEvents::StartTileEncounterAction::RaiseAlike(GenerateExpectedInstanceId(), tile->MapPos(),
                                                            InstanceId());
}

void NPC::PrepareToEndTurn() {
    if (!IsLocalHosted()) return;
    const auto prepared =
        SimpleTransaction::Create([this] { NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), false); });
    Message::PrepareToEndTurn::Send(this, prepared);
    CompleteUnlessAccepted(prepared);
}

void NPC::ProcessTurnEnded(TileEncounterType, TileEncounterResult) {
    if (IsLocalHosted()) NetworkGameEvents::EndTurn::SendAsAuthority(Id());
}

void NPC::EndTurn(TransactionPtr completeEndTurnTransaction) {
    // The stats are reset while the creature is still in the match. LeavesAtDeath passes over a
    // death on its own turn, so such a creature is removed here, and after that just the passed
    // transaction is touched.
    CreatureStats()->ResetActionPoints();
    if (RemoveOnDeath() && CreatureStats()->IsDead()) LeaveMatch();
    completeEndTurnTransaction->AcceptAndComplete();
}

// Coming onto the board.

void NPC::BeginSpawn(bool spawnUnderCreature, TransactionPtr spawnCompleteTransaction) {
    SetCreatureState(CreatureState::Spawning);
    // Among peers a spawn that no event waits for ends only once one does, so at the same place on each.
    const bool endsLater =
        spawnUnderCreature && !spawnCompleteTransaction && BaseGame::Instance()->IsMultiplayer();
    // endsLater depends on whether the caller gave a transaction, so it has to be worked out
    // before this line fills in a missing one.
    if (!spawnCompleteTransaction) spawnCompleteTransaction = SimpleTransaction::Create();
    if (endsLater)
        _onSpawnCompleteTransaction = spawnCompleteTransaction;
    else
        spawnCompleteTransaction->InsertCompleteAction([this] { EndSpawn(); });
    Message::Spawn::Send(this, spawnUnderCreature, spawnCompleteTransaction);
}

void NPC::SetSpawnCompleteTransaction(TransactionPtr spawnCompleteTransaction) {
    spawnCompleteTransaction->Accept();
    if (_spawned) return spawnCompleteTransaction->Complete();
    // Puts the caller's transaction in the field and takes out the spawn's own, if BeginSpawn left
    // one there. If that one has completed, the spawn ends now; if it is pending, EndSpawn runs
    // upon its completion. With nothing taken out, the caller's transaction waits in the field for
    // EndSpawn.
    const TransactionPtr shown = std::exchange(_onSpawnCompleteTransaction, spawnCompleteTransaction);
    if (shown && shown->Completed())
        EndSpawn();
    else if (shown)
        shown->InsertCompleteAction([this] { EndSpawn(); });
}

void NPC::AfterSpawn(std::function<void()> action) {
    if (CreatureState() != CreatureState::Spawning) return action();
    SetSpawnCompleteTransaction(SimpleTransaction::Create(std::move(action)));
}

void NPC::EndSpawn() {
    // The flag and the idle state are set before the waiting transaction completes, so its actions
    // find the creature fully on the board. If one of them asks to wait for the spawn again,
    // SetSpawnCompleteTransaction completes that request at once.
    _spawned = true;
    SetCreatureState(CreatureState::Idle);
    BaseSpecialStatusManager()->TileSwitched();
    if (const TransactionPtr waiting = std::move(_onSpawnCompleteTransaction)) waiting->Complete();
}

void NPC::Taunt(Pos targetTauntPos, TransactionPtr tauntCompleteTransaction) {
    Message::Taunt::Send(this, targetTauntPos, tauntCompleteTransaction);
}

void NPC::SetPresetPath(std::vector<Pos> path) {
    _presetPath = std::move(path);
    _presetPathPos = 0;
}

Pos NPC::TakePresetStep() {
    // The step is copied out because clearing the path empties the vector. With two steps, the
    // first call returns step 0 and leaves the position at 1; the second returns step 1, brings
    // the position to 2, which is the size, and so resets both.
    const Pos step = _presetPath[size_t(_presetPathPos++)];
    if (_presetPathPos == int(_presetPath.size())) ClearPresetPath();
    return step;
}

Pos NPC::GetRetreatPos(Pos preferredPos, Random& random) {
    return HasPresetPath() ? TakePresetStep() : QuorvelEngine::Creature::GetRetreatPos(preferredPos, random);
}

void NPC::EndTileEncounter() {
    QuorvelEngine::Creature::EndTileEncounter();
    _tauntTarget = Pos::InvalidPos;
}

// Death and removal. A creature that dies in its own turn leaves when the turn ends, one that dies in a
// combat when the combat does.

void NPC::LeaveMatch() { BaseGame::Instance()->CreatureManager()->ResetAndRemoveNPC(this); }

bool NPC::LeavesAtDeath() const {
    return RemoveOnDeath() && _turnState == TurnState::OffTurn && !IsInCombat();
}

void NPC::LeaveOffTurnIfDead() {
    // Combat is not tested here, unlike in LeavesAtDeath, because the callers run this just as a
    // combat finishes.
    if (RemoveOnDeath() && _turnState == TurnState::OffTurn && CreatureStats()->IsDead()) LeaveMatch();
}

void NPC::BeginDeath(bool processEffects, std::function<void()> onComplete,
                     CreatureHealthChangeSource healthChangeSource) {
    // Taken out of the turn order before the death runs its course, so that no turn comes to it in
    // the meantime.
    if (LeavesAtDeath()) BaseGame::Instance()->TurnManager()->RemoveTurnTaker(this, true);
    QuorvelEngine::Creature::BeginDeath(processEffects, std::move(onComplete), healthChangeSource);
}

void NPC::EndDeath(std::function<void()> onComplete) {
    // The conditions are asked again, not remembered from BeginDeath. The base class still works
    // on this object after the removal, so the removal must not destroy it at once.
    if (LeavesAtDeath()) LeaveMatch();
    QuorvelEngine::Creature::EndDeath(std::move(onComplete));
}

void NPC::OnEndCombat(CombatResult* result) {
    if (IsOnTurn()) CreatureStats()->ClearActionPoints();
    QuorvelEngine::Creature::OnEndCombat(result);
    LeaveOffTurnIfDead();
}

void NPC::AbortCombat() {
    QuorvelEngine::Creature::AbortCombat();
    LeaveOffTurnIfDead();
}

void NPC::OnSaveGamePreSerialize() {
    QuorvelEngine::Creature::OnSaveGamePreSerialize();
    // A tile pointer means nothing in another run, so the position is saved and the tile is looked
    // up again after loading.
    _serializedFocusTilePos = _focusTile ? _focusTile->MapPos() : Pos::InvalidPos;
}

void NPC::OnSaveGameDeserialized() {
    QuorvelEngine::Creature::OnSaveGameDeserialized();
    _focusTile = BaseGame::Instance()->TileManager()->GetTile(_serializedFocusTilePos);
}

}  // namespace Veskaran::QuorvelEngine

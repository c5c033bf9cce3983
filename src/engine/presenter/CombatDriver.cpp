/*
 * Moves the running combat on as match events arrive. An advance event enters the next state and
 * offers it to the screens through a shared transaction; if none accepts, a quick step stands in.
 * A completion event closes the state, and after an interactive visualization it holds the rules
 * back in _awaitingPeers until the dice sync event arrives. The resolve event computes the result
 * and hands it to CombatOutcome, which finishes that event. Handlers that are given a transaction
 * first check the combat's state, and an abort drops whatever is still pending.
 */
#include "engine/presenter/CombatDriver.h"

#include <utility>

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Only asserted, so it never travels and has no place in the catalogue of events.
struct SendDiceConfigSync : SyncNetworkGameEvent<SendDiceConfigSync, EventStage::Play,
                                                 void(CombatRole role, InstanceId creatureId,
                                                      DiceRollConfig::ConfigConfirmation confirmation)> {};

// A fighter without a current dice pool is passed over.
void AssertDicePool(CombatRole role, BaseCreature& fighter) {
    const Creature& creature = *fighter.RealCreature();
    if (const DiceRollConfig* pool = creature.CurrentDiceRollConfig())
        SendDiceConfigSync::SyncAssert(role, creature.InstanceId(), pool->Confirmation());
}

// The running combat if it is in one of the states that events move on; otherwise the event is done.
Combat* FindCombat(CombatState first, CombatState last, const TransactionPtr& transaction) {
    Combat* combat = BaseGame::Instance()->Combat();
    // Relies on the order in which CombatState declares its values. Both ends count, so a caller
    // that allows a single state passes it twice.
    if (combat->CombatState() >= first && combat->CombatState() <= last) return combat;
    if (combat->InCombat())
        Log::Warn(LogTag::Combat, "The combat can't go on from the state {0}", combat->CombatState());
    else
        Log::Warn("Not in Combat");
    // The refused event is still completed, or whatever waits for it would be held up.
    transaction->AcceptAndComplete();
    return nullptr;
}

std::vector<DiceRollConfig*> DicePoolsOf(const Combat& combat) {
    std::vector<DiceRollConfig*> pools;
    // The pools stay with their creatures and are only pointed to. Fighters without a creature are
    // left out, so the list can be shorter than that of the fighters.
    for (const CombatConfig* fighter : combat.FighterConfigList())
        if (fighter->Creature()) pools.push_back(fighter->Creature()->CurrentDiceRollConfig());
    return pools;
}

}  // namespace

CombatDriver::CombatDriver(Pump& pump) : _pump(pump) {
    using Self = CombatDriver;
    using namespace NetworkGameEvents;
    AdvanceToNextCombatState::RegisterCallback(this, &Self::OnAdvanceToNextCombatState);
    NetworkGameEvents::CompleteCombatState::RegisterCallback(this, &Self::OnCompleteCombatState);
    RemoteCombatantReadyToAdvance::RegisterCallback(this, &Self::OnRemoteCombatantReadyToAdvance);
    FinishDiceConfigSync::RegisterCallback(this, &Self::OnFinishDiceConfigSync);
    CombatResolve::RegisterCallback(this, &Self::OnCombatResolve);
    CopyItemPreBattle::RegisterCallback(this, &Self::OnCopyItemPreBattle);
    // The caller that aborts the combat completes the abort.
    _messages.Add<Combat::Message::Abort>(this, &Self::Stop);
}

void CombatDriver::OnAdvanceToNextCombatState(TransactionPtr transaction) {
    Combat* combat = FindCombat(CombatState::Start, CombatState::DiceRolling, transaction);
    if (!combat) return;
    transaction->Accept();
    // Separate from the event's own transaction, so that a screen can take its time over the state
    // even where the event has to be completed at once.
    const auto shown = SimpleTransaction::Create();
    combat->AdvanceCombatState();
    // Read after the advance, so both messages name the state being entered and not the one just
    // left.
    const CombatState state = combat->CombatState();
    Message::PrepareCombatState::Send(state, shown);
    combat->OnStartCombatState(shown);
    Message::StartCombatState::Send(state, shown, LogTag::Combat);

    // The rules' next step belongs to this event, so that it is taken at the same point everywhere. But burnt
    // cards and dice travel as events themselves, and may not be held up.
    const bool isWaitingForEvents = state == CombatState::CardBurning || state == CombatState::DiceRolling;
    // For the other states the event stays open until the screen or the quick step has completed
    // the state.
    if (!isWaitingForEvents) shown->AppendCompleteAction([transaction] { transaction->Complete(); });
    // Tested only after both messages, since a screen may accept in answer to either of them.
    if (!shown->Accepted()) TakeQuickStep(state, shown);
    // Done whether a screen or the quick step handles the state, so the dice of both fighters can
    // explode before the rolling begins.
    if (state == CombatState::CardBurning)
        for (DiceRollConfig* dice : DicePoolsOf(*combat)) dice->EnableExplodes();
    if (isWaitingForEvents) transaction->Complete();
}

// Stands in for a screen that didn't take the state. Dice rolling returns early because the quick
// roll is given the transaction and has its own course to run; the other states have theirs
// completed by the pump.
void CombatDriver::TakeQuickStep(CombatState state, const TransactionPtr& stateTransaction) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (state == CombatState::DiceRolling) return _roll.Start(DicePoolsOf(combat), stateTransaction);
    // The result must be worked out before the completion is queued, as the steps that follow the
    // state build on it.
    if (state == CombatState::Resolution)
        combat.Result()->QuickBattleResolution(combat.FighterConfigList()[0]->BaseDiceRollConfig(),
                                               combat.FighterConfigList()[1]->BaseDiceRollConfig());
    _pump.CompleteLater(stateTransaction, this);
}

void CombatDriver::OnCompleteCombatState(TransactionPtr transaction) {
    Combat* combat = FindCombat(CombatState::BattlePrep, CombatState::Resolution, transaction);
    if (!combat) return;
    transaction->Accept();
    const auto completed = SimpleTransaction::Create();
    combat->OnCompleteCombatState(completed);

    TransactionPtr shown = completed;
    if (combat->CombatType() == CombatType::Interactive &&
        combat->CombatState() == CombatState::CombatVisualization) {
        // The fight goes on once every peer has raised this event.
        _awaitingPeers = completed;
        // Two transactions split the work here: this one ends when the local screen is done, while
        // the rules' own waits in _awaitingPeers. Completing this one closes the event, compares
        // the dice pools and raises the sync event, and OnFinishDiceConfigSync then lets the rules
        // go on.
        shown = SimpleTransaction::Create([transaction, combat] {
            transaction->Complete();
            // Checked after the event is completed, because the fighters are only there to be
            // asked while the combat runs. The sync event below is raised in either case.
            if (combat->InCombat()) {
                AssertDicePool(CombatRole::Attacker, *combat->GetAttacker());
                AssertDicePool(CombatRole::Defender, *combat->GetDefender());
            }
            NetworkGameEvents::FinishDiceConfigSync::Sync();
        });
    } else {
        // Without peers to wait for, the rules' transaction doubles as the one for the screens,
        // and its end closes the event.
        completed->AppendCompleteAction([transaction] { transaction->Complete(); });
    }
    Message::CompleteCombatState::Send(combat->CombatState(), shown);
    _pump.CompleteLater(shown, this);
}

void CombatDriver::OnFinishDiceConfigSync() {
    // The member is emptied before the completion, since the steps that follow may set it again.
    // With nothing awaited, the event has no effect.
    if (const TransactionPtr completed = std::exchange(_awaitingPeers, nullptr))
        completed->AcceptAndComplete();
}

void CombatDriver::OnRemoteCombatantReadyToAdvance(CombatState remoteCombatState) {
    Combat* combat = BaseGame::Instance()->Combat();
    // The state comes from another peer, so a value outside the enum is dropped here, as is a
    // message that arrives when no combat is running.
    if (combat->InCombat() && IsMember(remoteCombatState))
        combat->OnRemoteCombatantReadyToAdvance(remoteCombatState);
}

void CombatDriver::OnCombatResolve(const CombatRollResult& attackerRollResult,
                                   const CombatRollResult& defenderRollResult, TransactionPtr transaction) {
    Combat* combat = FindCombat(CombatState::Resolution, CombatState::Resolution, transaction);
    if (!combat) return;
    // Must come before the outcome, which reads the damage and the results from combat->Result().
    // The event stays open through all the strikes and deaths, as CombatOutcome completes it in
    // its last step.
    combat->OnResolve(attackerRollResult, defenderRollResult, transaction);
    _outcome.Apply(combat->Result(), transaction);
}

void CombatDriver::OnCopyItemPreBattle(InstanceId copierId, InstanceId targetCreatureId,
                                       InstanceId itemInstanceId) {
    const BaseGame* game = BaseGame::Instance();
    Creature* copier = game->GetCreatureByInstanceId(copierId);
    const Creature* target = game->GetCreatureByInstanceId(targetCreatureId);
    // The item is looked up among the cards that the target has equipped at this moment. If either
    // creature or the card can't be found, nothing is copied and only a warning is logged.
    if (Card* item = copier && target ? target->GetEquippedCard(itemInstanceId) : nullptr)
        copier->OnCopyCombatItem(item);
    else
        Log::Warn(LogTag::Combat, "{0} can't copy the item {1} of {2}", copierId, itemInstanceId,
                  targetCreatureId);
}

// Runs on an abort and again from the destructor, so it must also work with nothing pending. The
// entries in the pump have to go, since they refer to this object. The awaited transaction is let
// go without being completed, which keeps the rules from taking another step.
void CombatDriver::Stop() {
    _pump.Drop(this);
    _roll.Abort();
    _outcome.Abort();
    _awaitingPeers = nullptr;
}

}  // namespace Veskaran::QuorvelEngine

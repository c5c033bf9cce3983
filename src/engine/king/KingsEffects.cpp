/*
 * Leads an effect through equipping, its sequence of steps, its night part and its removal. A call
 * from outside first lets listeners prepare, and completing their transaction sends a network
 * event. The matching On method then runs the rules, which queue steps, and StartApplySequence
 * begins to work the queue off. Each step sends an event when it has been shown, and the kept
 * sequence transaction completes once the queue is found empty.
 */
#include "engine/king/KingsEffects.h"

#include <utility>

#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsEffectRules.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Completes and forgets what was kept, if anything was. The completion may keep a new one.
void CompleteKept(TransactionPtr& kept) {
    // The member is emptied before Complete runs; clearing it afterwards would wipe a transaction
    // kept by the completion.
    if (const TransactionPtr transaction = std::exchange(kept, nullptr)) transaction->Complete();
}

}  // namespace

// First half of the equip: it stores what the second half, OnEquipKingsDeclarationEffect, needs
// and runs no rule yet.
void KingsEffects::EquipKingsDeclarationEffect(const KingsDeclarationInfo* kingsDec,
                                               const PrecalculatedEffect& precalculatedEffect,
                                               TransactionPtr applyEffectCompleteTransaction,
                                               TransactionPtr prepareToApplyEffectTransaction) {
    _currentKingsDec = kingsDec;
    _currentPrecalculatedEffect = precalculatedEffect;
    _equipTransaction = std::move(applyEffectCompleteTransaction);
    _equipTransaction->Accept();
    _applyEffectTransaction = SimpleTransaction::Create();  // until the effect's own takes its place
    // Inserted before the message goes out, since a listener may complete the transaction at once
    // and the event would then be missed.
    prepareToApplyEffectTransaction->InsertCompleteAction(
        [] { NetworkGameEvents::EquipKingsDeclarationEffect::Sync(); });
    Message::PrepareToApplyEffect::Send(kingsDec, prepareToApplyEffectTransaction, LogTag::Gameplay);
}

void KingsEffects::OnEquipKingsDeclarationEffect() {
    // With nothing to equip, the placeholder is dropped and the equip ends here, so that nobody
    // waits for a sequence that won't start.
    if (!_currentKingsDec) {
        _applyEffectTransaction.reset();
        return OnEquipComplete();
    }
    // A view that accepts this transaction decides when the equip ends; otherwise the end of the
    // sequence completes it.
    const auto equipped = SimpleTransaction::Create([this] { OnEquipComplete(); });
    Message::ApplyEffect::Send(_currentKingsDec, equipped, LogTag::Gameplay);
    const KingsEffectRules& rules = KingsEffectRules::Of(_currentKingsDec->Effect);
    RunStep(rules.DayApply);
    // The day step has been queued but none of its elements applied, so the trigger can already
    // answer messages that those elements cause.
    RegisterMessages();
    StartApplySequence(SimpleTransaction::Create([equipped] {
        Message::ApplySequenceComplete::Send(LogTag::KingsDec);
        // Without a view the equip lasts as long as the sequence.
        CompleteUnlessAccepted(equipped);
    }));
}

// The equip transaction is already empty while its completion runs, so IsEquippingEffect no longer
// reports this equip there.
void KingsEffects::OnEquipComplete() {
    CompleteKept(_equipTransaction);
    CompleteKept(_equipFinishedTransaction);
}

// While an event waits, none of the effect's own can come. So one that came before the last of them doesn't
// wait.
void KingsEffects::AddEquipFinishedTransaction(TransactionPtr equipFinishedTransaction) {
    // The sequence transaction is empty once the steps have run out, which can be earlier than the
    // end of the equip if a view still holds that open.
    if (_applyEffectTransaction) return equipFinishedTransaction->AcceptAndComplete();
    _equipFinishedTransaction = std::move(equipFinishedTransaction);
    _equipFinishedTransaction->Accept();
}

void KingsEffects::OnStartKingsDeclarationNightPhase(TransactionPtr equipEffectCompleteTransaction,
                                                     TransactionPtr startEquipEffectTransaction) {
    // An effect without a night part leaves both transactions untouched and sends no event.
    if (!_currentKingsDec || !KingsEffectRules::Of(_currentKingsDec->Effect).NightApply) return;
    startEquipEffectTransaction->InsertCompleteAction(
        [] { NetworkGameEvents::EquipKingsDeclarationNightPhaseEffect::Sync(); });
    Message::BeginKingsDecNightPhase::Send(equipEffectCompleteTransaction, startEquipEffectTransaction,
                                           LogTag::KingsDec);
}

void KingsEffects::OnEquipKingsDeclarationNightPhaseEffect() {
    Message::BeginKingsDecNightPhaseSequence::Send(_currentKingsDec, LogTag::KingsDec);
    // Without a declaration no step is run, but the sequence below is still started, so its
    // closing messages go out once the queue is empty.
    if (_currentKingsDec) RunStep(KingsEffectRules::Of(_currentKingsDec->Effect).NightApply);
    StartApplySequence(SimpleTransaction::Create([] {
        Message::ApplySequenceComplete::Send(LogTag::KingsDec);
        Message::EndKingsDecNightPhaseSequence::Send(LogTag::KingsDec);
    }));
}

void KingsEffects::OnCompleteKingsDeclarationNightPhase(TransactionPtr completeTransaction) {
    Message::EndKingsDecNightPhase::Send(completeTransaction, LogTag::KingsDec);
}

// The queue is cleared here and not in the steps themselves, so the parts of an InOrder add up. A
// step gets the current declaration by reference, so callers must make sure that there is one.
void KingsEffects::RunStep(const std::function<void(KingsEffects&, const KingsDeclarationInfo&)>& step) {
    if (!step) return;
    _applyEffectSequenceList.clear();
    step(*this, *_currentKingsDec);
}

void KingsEffects::AddApplySequenceElement(KingsEffects::ApplyAction applyAction, Pos focusPos,
                                           Creature* creature) {
    _applyEffectSequenceList.push_back({focusPos, std::move(applyAction), creature});
}

void KingsEffects::StartApplySequence(TransactionPtr onCompleteTransaction) {
    onCompleteTransaction->Accept();
    // The caller's completion runs before the end of the King's play is announced. Only the
    // authority announces it, or each peer that finishes the sequence would do so.
    _applyEffectTransaction = SimpleTransaction::Create([onCompleteTransaction] {
        onCompleteTransaction->Complete();
        if (BaseGame::Instance()->IsAuthority()) NetworkGameEvents::KingPlayCardsEnd::SendPeer();
    });
    _applyEffectTransaction->Accept();
    // An empty sequence ends on the spot without a network event. Otherwise the event carries the
    // number of steps, for example 4 for four queued banes.
    if (_applyEffectSequenceList.empty())
        CompleteKept(_applyEffectTransaction);
    else
        NetworkGameEvents::StartKingsDeclarationEffectSequence::SyncExact(
            int(_applyEffectSequenceList.size()));
}

// With two elements queued, two calls each send an event whose handler takes one off, and the
// third finds the queue empty and completes the sequence.
void KingsEffects::ApplyNextEffect() {
    if (_applyEffectSequenceList.empty())
        CompleteKept(_applyEffectTransaction);
    else
        NetworkGameEvents::ApplyKingsDeclarationEffectInSequence::Sync();
}

void KingsEffects::OnApplyKingsDeclarationEffectInSequence(TransactionPtr networkEventProcessedTransaction) {
    // ProcessKingTurnEnded can clear the queue after the event was sent. The sequence then ends
    // here, as front() on an empty deque is undefined.
    if (_applyEffectSequenceList.empty()) {
        CompleteKept(_applyEffectTransaction);
        return;
    }
    // Taken out by value before the pop destroys it, because the closure below may need it long
    // after this method has returned.
    const ApplyEffectSequenceElement element = std::move(_applyEffectSequenceList.front());
    _applyEffectSequenceList.pop_front();
    networkEventProcessedTransaction->Accept();
    const auto prepared = SimpleTransaction::Create(
        [element, networkEventProcessedTransaction] { Apply(element, networkEventProcessedTransaction); });
    Message::PrepareToApplyEffectInSequence::Send(element.FocusPos, element.Creature, prepared,
                                                  LogTag::KingsDec);
    // If no listener wants time to prepare, the step is applied at once.
    CompleteUnlessAccepted(prepared);
}

// Two transactions leave here: one closes the network event being processed, the other announces
// that the step has been shown.
void KingsEffects::Apply(const ApplyEffectSequenceElement& element, TransactionPtr onAppliedTransaction) {
    const auto applied =
        SimpleTransaction::Create([onAppliedTransaction] { onAppliedTransaction->Complete(); });
    element.ApplyAction(applied);
    const auto shown = SimpleTransaction::Create(
        [] { NetworkGameEvents::CompleteKingsDeclarationEffectInSequence::Sync(); });
    Message::ApplyEffectInSequence::Send(element.Creature, shown, LogTag::KingsDec);
    // If neither was accepted, the current event is closed first and the completion of the step is
    // sent after it.
    CompleteUnlessAccepted(applied);
    CompleteUnlessAccepted(shown);
}

void KingsEffects::PlayCardsFromList(const std::vector<KingCardPlayInfo>& kingCardPlayInfoList) {
    // Each closure holds its own copy of the play, so the caller's list may go away before the
    // cards are played.
    for (const KingCardPlayInfo& play : kingCardPlayInfoList)
        AddApplySequenceElement([play](TransactionPtr) { BaseGame::Instance()->King()->PlayCard(play); },
                                play.TargetPos);
}

void KingsEffects::RemoveLastEffect(TransactionPtr removeCompleteTransaction) {
    // The member is emptied first, so during the removal no declaration counts as equipped, and a
    // second call finds nothing to remove and completes at once.
    const KingsDeclarationInfo* kingsDec = std::exchange(_currentKingsDec, nullptr);
    if (!kingsDec) {
        removeCompleteTransaction->AcceptAndComplete();
        return;
    }
    removeCompleteTransaction->Accept();
    const auto removed =
        SimpleTransaction::Create([removeCompleteTransaction] { removeCompleteTransaction->Complete(); });
    Message::RemoveEffect::Send(kingsDec, removed);
    const KingsEffectRules& rules = KingsEffectRules::Of(kingsDec->Effect);
    if (rules.Remove) rules.Remove(*this, *kingsDec);
    // The delegate is found by the same message and callback with which RegisterMessages added it;
    // both come from the same row of the table.
    if (rules.Trigger.Message)
        _messageRegister.RemoveDelegate(*rules.Trigger.Message, rules.Trigger.Callback);
    CompleteUnlessAccepted(removed);
}

// Reads the current declaration unchecked, so both callers test it first.
void KingsEffects::RegisterMessages() {
    const KingsEffectRules::MessageTrigger& trigger = KingsEffectRules::Of(_currentKingsDec->Effect).Trigger;
    if (trigger.Message) _messageRegister.AddDelegate(*trigger.Message, trigger.Callback);
}

// An effect that leaves nothing to chance gets an empty result.
PrecalculatedEffect KingsEffects::PrecalculateKingsDecResult(const KingsDeclarationInfo& declaration) {
    const KingsEffectRules& rules = KingsEffectRules::Of(declaration.Effect);
    return rules.Precalculate ? rules.Precalculate(declaration) : PrecalculatedEffect();
}

void KingsEffects::ChangeStat(const Creature& creature, CreatureStatsType statType, int amount) {
    creature.BaseCreatureStats()->ChangeStatRelative(
        statType, amount,
        {.HealthSource = CreatureHealthChangeSource::KingsDec,
         .ResourceSource = CreatureResourceChangeSource::KingsDec});
}

// The pointer means nothing in another session, so the asset id is saved in its place, Invalid
// standing for no declaration.
void KingsEffects::OnSaveGamePreSerialize() {
    _serializedCurrentKingsDecAssetId =
        _currentKingsDec ? _currentKingsDec->AssetId : GameDatabaseAssetId::Invalid;
}

void KingsEffects::OnSaveGameDeserialized() {
    // The manager must know its declarations by now, since the id is looked up there. The day step
    // isn't run again; just the trigger is registered anew.
    _currentKingsDec = BaseGame::Instance()->KingsDecManager()->GetKingsDeclarationInfoByAssetId(
        _serializedCurrentKingsDecAssetId);
    if (_currentKingsDec) RegisterMessages();
}

SAVED_MEMBERS(KingsEffects, _serializedCurrentKingsDecAssetId)

}  // namespace Veskaran::QuorvelEngine

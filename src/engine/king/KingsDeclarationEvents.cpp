// The match events that lead a declaration from peer to peer.
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SharedChance.h"
#include "engine/core/TurnManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// The King while it is his turn, else null.
King* KingOnTurn() {
    King* king = BaseGame::Instance()->King();
    return king && BaseGame::Instance()->TurnManager()->Current() == king ? king : nullptr;
}

KingsEffects* EffectsOfKing() {
    King* king = BaseGame::Instance()->King();
    return king ? king->Effects() : nullptr;
}

// A step of the King's turn: an abort ends the turn.
GameFlowTransactionPtr CreateKingsDecFlow(King* king, void (King::*onComplete)()) {
    king->CompleteOnStartTileEncounter();
    // The member pointer lets both kinds of step share this flow and differ only in what the King
    // does on completion.
    auto flow = GameFlowTransaction::Create(GameFlowTransactionType::KingsDec,
                                            [king, onComplete] { (king->*onComplete)(); });
    flow->InsertAbortAction([king](TransactionPtr) { king->PrepareToEndTurn(); });
    return flow;
}

// The chooser of a declaration tells what it comes to. Among peers each works that out for itself, or he
// could choose its victims, too.
PrecalculatedEffect EffectOf(const KingsDeclarationInfo& declaration, const PrecalculatedEffect& told) {
    // Outside multiplayer the told effect is taken as it is.
    if (!BaseGame::Instance()->IsMultiplayer()) return told;
    // The guard has a name so that it lives until the return value is computed; an unnamed
    // temporary would be gone before the precalculation starts.
    const SharedChance chance;
    return KingsEffects::PrecalculateKingsDecResult(declaration);
}

}  // namespace

// Called from Init. A declaration passes through start, request, complete and end, with the effect
// being equipped between the last two. Handlers that receive a transaction finish with
// CompleteUnlessAccepted, so an event that nobody took up, for instance because there is no King,
// still completes instead of holding up the match.
void KingsDeclarationManager::RegisterEvents() {
    using Self = KingsDeclarationManager;
    using namespace NetworkGameEvents;
    SetupKingsDecTier::RegisterCallback(this, &Self::OnSetupKingsDecTier);
    RemoveLastKingsDeclarationEffect::RegisterCallback(this, &Self::OnRemoveLastKingsDeclarationEffect);
    StartKingsDeclaration::RegisterCallback(this, &Self::OnStartKingsDeclaration);
    ChooseKingsDeclarationRequest::RegisterCallback(this, &Self::OnChooseKingsDeclarationRequest);
    ChooseKingsDeclarationComplete::RegisterCallback(this, &Self::OnChooseKingsDeclarationComplete);
    EquipKingsDeclarationEffect::RegisterCallback(this, &Self::OnEquipKingsDeclarationEffect);
    StartKingsDeclarationNightPhase::RegisterCallback(this, &Self::OnStartKingsDeclarationNightPhase);
    EquipKingsDeclarationNightPhaseEffect::RegisterCallback(this,
                                                            &Self::OnEquipKingsDeclarationNightPhaseEffect);
    CompleteKingsDeclarationNightPhase::RegisterCallback(this, &Self::OnCompleteKingsDeclarationNightPhase);
    StartKingsDeclarationEffectSequence::RegisterCallback(this, &Self::OnStartKingsDeclarationEffectSequence);
    ApplyKingsDeclarationEffectInSequence::RegisterCallback(this,
                                                            &Self::OnApplyKingsDeclarationEffectInSequence);
    CompleteKingsDeclarationEffectInSequence::RegisterCallback(
        this, &Self::OnCompleteKingsDeclarationEffectInSequence);
    ChooseKingsDeclarationEnd::RegisterCallback(this, &Self::OnChooseKingsDeclarationEnd);
}

void KingsDeclarationManager::OnSetupKingsDecTier(int rotTier, const DeclarationIds& tierKingsDecArray) {
    // Replaces the list of a tier already in the table. An unknown tier is logged and not added.
    if (DeclarationIds* tier = _preselectedKingsDecs.Find(rotTier))
        *tier = tierKingsDecArray;
    else
        Log::Warn(LogTag::KingsDec, "There is no rot tier {0}.", rotTier);
}

void KingsDeclarationManager::OnRemoveLastKingsDeclarationEffect() {
    // Off the King's turn this does nothing, and there is no transaction to complete.
    if (King* king = KingOnTurn())
        king->Effects()->RemoveLastEffect(
            CreateKingsDecFlow(king, &King::ProcessRemoveLastKingsDeclarationEffectCompleted));
}

void KingsDeclarationManager::OnStartKingsDeclaration(TransactionPtr transaction) {
    if (King* king = KingOnTurn()) {
        // Set before the declaration begins, so the King counts as having declared even when
        // nothing turns out to be on offer.
        king->SetHasDeclared();
        // With an empty offer BeginKingsDeclaration accepts and completes both transactions
        // itself. Otherwise the flow stays open until the declaration ends or is aborted.
        BeginKingsDeclaration(CreateKingsDecFlow(king, &King::ProcessKingsDeclarationCompleted), transaction);
    }
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnChooseKingsDeclarationRequest(GameDatabaseAssetId chosenDecId,
                                                              const PrecalculatedEffect& precalculatedEffect,
                                                              TransactionPtr transaction) {
    // Null when no declaration is in progress or the id is not on offer, so the test below reaches
    // _currentDeclaration only when it exists.
    const KingsDeclarationInfo* declaration = GetChosenDeclaration(chosenDecId);
    // Worked out before the choice is recorded and captured by value; read later, it would see the
    // choice just made. If two requests arrive for one declaration, the first gets true and the
    // second false, and the first choice stands.
    const bool success = declaration && !_currentDeclaration->ChosenDeclaration();
    // Exact, but not sent again by a new authority, which ends the declaration.
    transaction->InsertCompleteAction(
        [success] { NetworkGameEvents::ChooseKingsDeclarationComplete::Sync(success)->IsSyncParams = true; });
    if (success) {
        // Kept apart from _currentDeclaration, which is destroyed at the end, because equipping
        // reads this pointer and saving stores its id.
        _chosenDeclaration = declaration;
        _currentDeclaration->ChooseDeclaration(declaration, EffectOf(*declaration, precalculatedEffect),
                                               transaction);
    }
    // A refused request reaches this with nothing done, and completing the transaction here is
    // what sends the failure reply.
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnChooseKingsDeclarationComplete(bool success, TransactionPtr transaction) {
    // Names the first missing piece for the log, or stays null when a choice is recorded. A
    // failure reply that finds a recorded choice, as after a second request, takes neither branch
    // below and leaves the running declaration alone.
    const char* missing = !_currentDeclaration ? "_currentDeclaration"
                          : !_currentDeclaration->ChosenDeclaration()
                              ? "_currentDeclaration.ChosenDeclaration"
                              : nullptr;
    KingsEffects* effects = EffectsOfKing();
    if (missing)
        Log::Error("OnChooseKingsDeclarationComplete({0}) received while {1} is null.",
                   success ? "success" : "fail", missing);
    else if (success && effects)
        effects->EquipKingsDeclarationEffect(_chosenDeclaration, _currentDeclaration->PrecalculatedEffect(),
                                             SimpleTransaction::Create([] {
                                                 // Runs when the equipping transaction completes.
                                                 // Peers handling the event each build that
                                                 // transaction, so this check leaves the authority as
                                                 // the one sender of the end.
                                                 if (BaseGame::Instance()->IsAuthority())
                                                     NetworkGameEvents::ChooseKingsDeclarationEnd::SendPeer();
                                             }),
                                             transaction);
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnEquipKingsDeclarationEffect(TransactionPtr transaction) {
    // The effects do not get the transaction, so the event does not wait for them beyond this
    // call.
    if (KingsEffects* effects = EffectsOfKing()) effects->OnEquipKingsDeclarationEffect();
    CompleteUnlessAccepted(transaction);
}

// The sequence number is ignored, since KingsEffects is simply asked for its next effect. This
// event starts the first one, and each completion event below asks for the one after it.
void KingsDeclarationManager::OnStartKingsDeclarationEffectSequence(int, TransactionPtr transaction) {
    if (KingsEffects* effects = EffectsOfKing()) effects->ApplyNextEffect();
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnApplyKingsDeclarationEffectInSequence(TransactionPtr transaction) {
    // The effects receive the transaction and can accept it to finish later; if they do not, the
    // next line completes it.
    if (KingsEffects* effects = EffectsOfKing())
        effects->OnApplyKingsDeclarationEffectInSequence(transaction);
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnCompleteKingsDeclarationEffectInSequence(TransactionPtr transaction) {
    if (KingsEffects* effects = EffectsOfKing()) effects->ApplyNextEffect();
    CompleteUnlessAccepted(transaction);
}

// An end that comes while the effect still runs ends nothing.
void KingsDeclarationManager::OnChooseKingsDeclarationEnd(TransactionPtr transaction) {
    // Checked when the transaction completes, not when the event arrives, so the test sees the
    // state after the King has handled the end. Without a King there are no effects to wait for,
    // and the declaration ends.
    transaction->InsertCompleteAction([this] {
        const KingsEffects* effects = EffectsOfKing();
        if (!effects || !effects->IsEquippingEffect()) EndKingsDeclaration();
    });
    if (King* king = BaseGame::Instance()->King()) king->OnEndKingsDeclaration(transaction);
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnStartKingsDeclarationNightPhase(TransactionPtr transaction) {
    // Completing this inner transaction is what announces the end of the night phase to the peers.
    // It is separate from the event's own transaction, so the start event can complete while the
    // night effect is still running.
    const auto nightPhaseCompleteTransaction =
        SimpleTransaction::Create([] { NetworkGameEvents::CompleteKingsDeclarationNightPhase::Sync(); });
    King* king = BaseGame::Instance()->King();
    // Both transactions are handed over only if the King begins a night effect.
    if (king && king->BeginNightEffect())
        king->Effects()->OnStartKingsDeclarationNightPhase(nightPhaseCompleteTransaction, transaction);
    // With no King or no night effect nobody has accepted this, so it completes at once and the
    // night phase still reaches its completion event.
    CompleteUnlessAccepted(nightPhaseCompleteTransaction);
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnEquipKingsDeclarationNightPhaseEffect(TransactionPtr transaction) {
    if (KingsEffects* effects = EffectsOfKing()) effects->OnEquipKingsDeclarationNightPhaseEffect();
    CompleteUnlessAccepted(transaction);
}

void KingsDeclarationManager::OnCompleteKingsDeclarationNightPhase(TransactionPtr transaction) {
    // The King gets the transaction and may hold it; otherwise the phase closes on the next line.
    if (King* king = BaseGame::Instance()->King()) king->OnCompleteKingsDeclarationNightPhase(transaction);
    CompleteUnlessAccepted(transaction);
}

}  // namespace Veskaran::QuorvelEngine

/*
 * Defines the triggers a prologue script can fire and the step that carries one with its
 * parameters. Process passes the step to the handler of its trigger, and a handler that waits for
 * a message calls CompleteAt, which keeps the transaction and a listener in the step until that
 * message arrives.
 */
#pragma once

#include "client/prologue/SequenceElement.h"
#include "client/prologue/acts/PrologueMessageState.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// A new value also needs an entry in the table of SequenceTriggerDelegates::Find, or Process
// merely logs an error for it.
ENUM(SequenceTrigger, int, SetLocalCreatureToClanCastleRunOnPos, LocalCreatureRunOnToClanCastle, ChangePhase,
     StartTurn, CloseHeroShelf, EnableCardDraw, DisableCardDraw, EnableMovement, DisableMovement,
     SpawnAdjacentKingsGuard, GrantBountyToHero, TriggerRemoteDiceRoll, StripActionPoints, CompleteAct,
     EnableCardInput, DisableCardInput, TriggerAct1KingsGuard, EnableTileHighlightPulse,
     DisableTileHighlightPulse, WaitForStartTurnScrollHidden, GivePlayerCard, ResetFocusElements,
     FocusQuestTokens, CreatePrologueDie, DestroyPrologueDie, ClaimSettlementForHero, WaitForEndTurn,
     PrehideLetterboxing, SetupFocusedCardForPrompts, EnableEndTurn, DisableEndTurn, PlayIntroCamera,
     ChooseRumour, FocusCardInHand, EnablePrestigeRace, DisappearPrestigeLeaderNotification,
     SpawnSpiritStoneAtPos, UnfocusCard, EnableCombatCardBurning, EnablePerilCardBurning,
     SpawnKingsGuardIfEmpty, KingPlayPalacePerils, KingEquipHeroPower, KingAddInterruptTurn,
     InterruptSpawnQuestGameState, EnableHeroShelfInput, DisableHeroShelfInput, HandheldBringCardHandFromDock,
     MakeLocalCreatureFaint, ShowLocalCreature)

// Reaches into the match or its interface.
struct TriggerSequenceElement : SequenceElement {
    SequenceTrigger Trigger{};
    // GivePlayerCard reads both, FocusCardInHand only the card, and the bounty, action point and
    // settlement triggers only the hero.
    AssetId CardId, HeroId;
    std::string Caption;  // what the corner says of action points that are taken
    QuorvelEngine::Pos Pos = QuorvelEngine::Pos::InvalidPos;
    bool WaitForTriggerComplete = false;  // where it takes any time

    TriggerSequenceElement() { OverrideSkip = true; }
    bool NeedsYield() const override { return WaitForTriggerComplete; }
    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const;
    std::string Name() const override;

    // For the triggers that wait. Each step listens for itself, so several may wait at once.
    template <class TMessage>
    void CompleteAt(const TransactionPtr& done) {
        // Held before the listener is registered, so that the message always finds a transaction
        // to complete.
        _onCompleteTransaction.Hold(done);
        _listener = std::make_unique<PrologueMessageState<TMessage>>([this](const auto&...) {
            // Stops listening first, so that a second message of the same type cannot complete the
            // transaction again.
            _listener->Remove();
            _onCompleteTransaction.Complete();
        });
        _listener->Register();
    }

protected:
    // The listener's callback holds a plain pointer to this step, so the listener must not outlast
    // it.
    void OnDestroy() override { _listener.reset(); }

private:
    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    std::unique_ptr<IPrologueMessageState> _listener;

    SAVED_RECORD(TriggerSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/prologue/SequenceElement.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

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
     InterruptSpawnQuestGameState, EnableHeroShelfInput, DisableHeroShelfInput, HandheldBringCardHandFromDock)

// Reaches into the match or its interface.
class TriggerSequenceElement : public SequenceElement {
public:
    SequenceTrigger Trigger{};
    AssetId CardId, HeroId;
    QuorvelEngine::Pos Pos = QuorvelEngine::Pos::InvalidPos;
    bool WaitForTriggerComplete = false;  // where it takes any time

    TriggerSequenceElement() { OverrideSkip = true; }
    bool NeedsYield() const override { return WaitForTriggerComplete; }
    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {CardId, HeroId}); }

protected:
    void OnDestroy() override { _messageRegister.Clear(); }

private:
    // Each answers false to a trigger that isn't its own.
    bool SwitchInput(const TransactionPtr& done) const;
    bool ChangeMatch(const TransactionPtr& done) const;
    bool ChangeViews(const TransactionPtr& done) const;
    bool WaitForMessage(const TransactionPtr& done);
    template <class... Payload>
    void OnAwaitedMessage(Payload...);

    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(TriggerSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle

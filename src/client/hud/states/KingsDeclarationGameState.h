#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/match/GameState.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// What the day and the night of a declaration share: no card can be played, and the rules wait while the
// effect is shown and the declaration's card is put away.
class DeclarationEffectState : public GameState {
public:
    // Without one, the card is put away at once.
    Vantle::Prefab VisualizeKingsEffectDefaultStatePrefab;

    void FinishState() override;

protected:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void Focus() override;
    void VisualizeEffect();
    virtual void OnCardPutAway() { _effectTransaction.Complete(); }

    QuorvelEngine::HeldTransaction _effectTransaction;

private:
    Vantle::Routine CompleteVisualization();

    bool _hasEffectEnded = false;

    SAVED_RECORD(DeclarationEffectState)
};

// One declaration from its announcement to its end, on every peer. Only the local prestige leader chooses
// here.
class KingsDeclarationGameState
    : public FocusTellingState<KingsDeclarationGameState, DeclarationEffectState> {
public:
    struct Message : FocusMessages<KingsDeclarationGameState> {
        // A view that accepts the transaction holds the choice back.
        struct ShowDeclarationCardsComplete
            : Common::IMessage<ShowDeclarationCardsComplete, void(TransactionPtr transaction)> {};
    };

    float CardChosenReadDelay = 2;
    FMODAudioEvent KingsDecChosenAudio;

    GameStateModes Modes() const override { return {.ChatMode = Disable}; }
    void Begin(QuorvelEngine::KingsDeclaration* declaration, TransactionPtr beginCompleteTransaction);
    void ChooseDeclaration(const QuorvelEngine::KingsDeclarationInfo& info);

protected:
    void Focus() override;
    void OutFocus() override;

private:
    void DisplayPrestigeLeaderScreen(const QuorvelEngine::KingsDeclaration& declaration,
                                     TransactionPtr transaction);
    void DisplayAnnouncementScreen(const QuorvelEngine::KingsDeclaration& declaration,
                                   TransactionPtr transaction);
    void EndChoice();
    void OnTimeUp(const QuorvelEngine::KingsDeclaration& declaration);
    void HandleDeclaration(QuorvelEngine::KingsDeclaration* declaration, TransactionPtr transaction);
    void PrepareToApplyEffect(const QuorvelEngine::KingsDeclarationInfo*, TransactionPtr transaction);
    void ApplyEffect(const QuorvelEngine::KingsDeclarationInfo*, TransactionPtr transaction);
    void HandleDeclarationAbort(QuorvelEngine::KingsDeclaration*);

    QuorvelEngine::HeldTransaction _reading;
    Vantle::Hold _timeLimit;
    bool _isOwnChoice = false;

    SAVED_RECORD(KingsDeclarationGameState)
};

// Shows the declaration that is in force again, and what it does at night.
class KingsDeclarationNightPhaseGameState
    : public FocusTellingState<KingsDeclarationNightPhaseGameState, DeclarationEffectState> {
public:
    float CardRetrievedReadDelay = 2;

    GameStateModes Modes() const override { return {.HeroShelfMode = Disable, .ChatMode = Disable}; }
    void Begin(TransactionPtr completeTransaction, TransactionPtr beginCompleteTransaction);

protected:
    void OnCardPutAway() override { FinishState(); }

private:
    Vantle::Routine Retrieve();
    void End(TransactionPtr endTransaction);

    QuorvelEngine::HeldTransaction _beginTransaction, _endTransaction;

    SAVED_RECORD(KingsDeclarationNightPhaseGameState)
};

}  // namespace Veskaran::QuorvelVantle

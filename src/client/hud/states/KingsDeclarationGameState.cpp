/*
 * Shows how a king's declaration is chosen and what its effect does, by day and again by night. By
 * day the local chooser gets a panel with a time limit and others an announcement; messages then
 * bring the chosen card, a pause for reading and the effect. By night the card is recalled and its
 * effect shown in the same way. Both share DeclarationEffectState, which pushes a state for the
 * effect, puts the card away afterwards and holds the transaction that the rules wait for.
 */
#include "client/hud/states/KingsDeclarationGameState.h"

#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/states/VisualizeKingsEffectState.h"
#include "client/match/GameController.h"
#include "client/match/HudPanels.h"
#include "client/match/PlayerInput.h"
#include "client/match/ReadingTime.h"
#include "client/match/timer/TimerManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsEffects.h"
#include "engine/presenter/MatchPresenter.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Dereferences the instance, so code that may run after the panel has gone has to ask HasInstance
// first, as OutFocus does.
UIKingsDecPrestigeLeaderPanel& DeclarationPanel() { return *UIKingsDecPrestigeLeaderPanel::Instance(); }

}  // namespace

SAVED_MEMBERS(DeclarationEffectState, VisualizeKingsEffectDefaultStatePrefab)
SAVED_MEMBERS_OF(KingsDeclarationGameState, DeclarationEffectState, CardChosenReadDelay, KingsDecChosenAudio)
SAVED_MEMBERS_OF(KingsDeclarationNightPhaseGameState, DeclarationEffectState, CardRetrievedReadDelay)

void DeclarationEffectState::Focus() {
    GameState::Focus();
    KeepWhileInFocus(PlayerInput::Instance()->SuspendCardInput());
    KeepWhileInFocus(PlayerInput::Instance()->Block({InputKind::PlayCard}));
}

void DeclarationEffectState::VisualizeEffect() {
    DeclarationPanel().StandAside();
    const auto complete = [this] {
        // The pushed state may report back after this one has finished, and no routine should
        // start then.
        if (!IsFinished()) StartRoutine(CompleteVisualization());
    };
    // If nothing could be pushed, nobody would call back, so the effect counts as shown straight
    // away.
    if (!PushFromTemplate<VisualizeKingsEffectState>(VisualizeKingsEffectDefaultStatePrefab, complete))
        complete();
}

Vantle::Routine DeclarationEffectState::CompleteVisualization() {
    // Set before the wait, so that a finish while the card is being put away completes the
    // transaction here and doesn't pass it on.
    _hasEffectEnded = true;
    co_await DeclarationPanel().PutCardAway();
    OnCardPutAway();
}

// A fight that the effect causes takes this state's place, and the rest of the effect is still to come.
void DeclarationEffectState::FinishState() {
    // Release takes the transaction out of this state, so the Complete at the end no longer has it
    // and the play state decides when the rules go on. Once the effect has ended, this is skipped
    // and Complete does its work after the state has finished.
    if (_effectTransaction && !_hasEffectEnded)
        GameController::Instance()->PlayGameState()->CompleteAfterKingsEffect(_effectTransaction.Release());
    DeclarationPanel().HideDeclaration();
    GameState::FinishState();
    _effectTransaction.Complete();
}

// The day.

void KingsDeclarationGameState::Begin(KingsDeclaration* declaration,
                                      TransactionPtr beginCompleteTransaction) {
    using Self = KingsDeclarationGameState;
    _messageRegister.Add<KingsDeclaration::Message::Declare>(this, &Self::HandleDeclaration);
    _messageRegister.Add<KingsDeclaration::Message::End>(this, &Self::FinishState);
    _messageRegister.Add<KingsDeclaration::Message::Abort>(this, &Self::HandleDeclarationAbort);
    _messageRegister.Add<KingsEffects::Message::PrepareToApplyEffect>(this, &Self::PrepareToApplyEffect);
    _messageRegister.Add<KingsEffects::Message::ApplyEffect>(this, &Self::ApplyEffect);

    // There may be no chooser; that case gets the announcement, like a chooser who isn't the local
    // human player.
    const Player* chooser = declaration->KingsDecChooser();
    if (chooser && chooser->IsLocalHumanPlayer())
        DisplayPrestigeLeaderScreen(*declaration, std::move(beginCompleteTransaction));
    else
        DisplayAnnouncementScreen(*declaration, std::move(beginCompleteTransaction));
}

// The panel drops its callback when this state finishes, so the callback may refer to the state.
void KingsDeclarationGameState::DisplayPrestigeLeaderScreen(const KingsDeclaration& declaration,
                                                            TransactionPtr transaction) {
    // The callback keeps a reference to the declaration, which therefore has to outlive the time
    // limit.
    _timeLimit =
        TimerManager::Limit(TimerType::KingsDec, [this, &declaration](bool) { OnTimeUp(declaration); });
    DeclarationPanel().ShowDeclaration(
        declaration, [this](const KingsDeclarationInfo& info) { ChooseDeclaration(info); },
        std::move(transaction));
}

void KingsDeclarationGameState::DisplayAnnouncementScreen(const KingsDeclaration& declaration,
                                                          TransactionPtr transaction) {
    // With null for the callback, the panel has no way to report a choice.
    DeclarationPanel().ShowDeclaration(declaration, nullptr, std::move(transaction));
}

// Shared by a choice of the player and one at the end of the time, so that both leave the shelf
// closed, the limit stopped and the panel no longer asking.
void KingsDeclarationGameState::EndChoice() {
    if (auto* shelf = Vantle::World::Find<IHeroShelf>()) shelf->Close();
    _timeLimit.Release();
    DeclarationPanel().StopAsking();
}

// A choice at the end of the time isn't an action of the player, who may be away.
void KingsDeclarationGameState::OnTimeUp(const KingsDeclaration& declaration) {
    // _isOwnChoice stays false on this path, so the chosen card later gets the full reading time.
    MatchPresenter::ChooseDeclaration(declaration);
    EndChoice();
}

void KingsDeclarationGameState::ChooseDeclaration(const KingsDeclarationInfo& info) {
    EndChoice();
    _isOwnChoice = true;
    // The effect is worked out here and sent along with the choice. This is just a request: the
    // state goes on when the Declare message arrives.
    const PrecalculatedEffect effect = BaseGame::Instance()->King()->PrecalculateKingsDecEffect(info);
    NetworkGameEvents::ChooseKingsDeclarationRequest::SendPeer(info.AssetId, effect);
}

void KingsDeclarationGameState::HandleDeclaration(KingsDeclaration* declaration, TransactionPtr transaction) {
    // The declaration can arrive without EndChoice having run here, so the limit is stopped on
    // this path as well.
    _timeLimit.Release();
    KingsDecChosenAudio.PlayOneShot();
    DeclarationPanel().ChosenDec(*declaration->ChosenDeclaration(), std::move(transaction));
}

void KingsDeclarationGameState::PrepareToApplyEffect(const KingsDeclarationInfo*,
                                                     TransactionPtr transaction) {
    constexpr float OwnChoiceSeconds = 1.5f;  // he has read it before he chose it
    _reading.Hold(std::move(transaction));
    // The rules wait on the held transaction for this long. An own choice starts from 1.5 seconds,
    // another's from the reading time, and HurriedTime is applied to either.
    After(HurriedTime(_isOwnChoice ? OwnChoiceSeconds : ReadingTime(CardChosenReadDelay)),
          [this] { _reading.Complete(); });
}

void KingsDeclarationGameState::ApplyEffect(const KingsDeclarationInfo*, TransactionPtr transaction) {
    // Kept until FinishState, which completes it or hands it to the play state.
    _effectTransaction.Hold(std::move(transaction));
    VisualizeEffect();
}

void KingsDeclarationGameState::HandleDeclarationAbort(KingsDeclaration*) {
    _timeLimit.Release();
    // Released, not completed: with the effect's hold emptied as well, FinishState has nothing to
    // pass on to the play state.
    _reading.Release();
    _effectTransaction.Release();
    FinishState();
}

void KingsDeclarationGameState::Focus() {
    FocusTellingState::Focus();
    DeclarationPanel().SetSelectionEnabled(true);
}

void KingsDeclarationGameState::OutFocus() {
    if (UIKingsDecPrestigeLeaderPanel::HasInstance()) DeclarationPanel().SetSelectionEnabled(false);
    FocusTellingState::OutFocus();
}

// The night.

void KingsDeclarationNightPhaseGameState::Begin(TransactionPtr completeTransaction,
                                                TransactionPtr beginCompleteTransaction) {
    _messageRegister.Add<KingsEffects::Message::EndKingsDecNightPhase>(
        this, &KingsDeclarationNightPhaseGameState::End);
    // By night the effect's transaction is there from the start, so finishing before the effect
    // has been shown hands it to the play state, too.
    _effectTransaction.Hold(std::move(completeTransaction));
    _beginTransaction.Hold(std::move(beginCompleteTransaction));
    StartRoutine(Retrieve());
}

Vantle::Routine KingsDeclarationNightPhaseGameState::Retrieve() {
    co_await DeclarationPanel().RecallDeclaration();
    co_await Vantle::Seconds(HurriedTime(ReadingTime(CardRetrievedReadDelay)));
    VisualizeEffect();
    // The effect's state is pushed before the beginning is reported as complete, so the rules
    // don't go on while just the recalled card is showing.
    _beginTransaction.Complete();
}

// Held until this state has gone.
void KingsDeclarationNightPhaseGameState::End(TransactionPtr endTransaction) {
    _endTransaction.Hold(std::move(endTransaction));
}

}  // namespace Veskaran::QuorvelVantle

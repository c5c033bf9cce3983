/*
 * Runs a quest encounter by passing control back and forth between the dialogue panel and the
 * quest. Begin waits until the book may open, OpenBook offers the options, and the choice leads to
 * ResolveQuestOutcome, for a test by way of its possible outcomes. The transaction given to the
 * quest then brings up the rewards, if there are some to show, and closing them completes the
 * quest. Messages that the quest sends meanwhile are forwarded to the panel. FinishState releases
 * the running time limit and the block on playing cards at whatever stage the encounter ends.
 */
#include "client/hud/states/EncounterQuestGameState.h"

#include <algorithm>

#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestAction.h"
#include "engine/quests/QuestManager.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Whether the step onto his present tile has hurt the hero.
bool HasBeenHurtByStep(const Creature& hero) {
    // Either cause is enough: a poisoned hero counts as hurt on a harmless tile, too.
    return hero.HasActiveStatus(SpecialStatusType::Poisoned) ||
           hero.GetTile()->GetEnterDamage(hero.CreatureStats()) > 0;
}

bool IsDrawnCardRead() {
    return UILocalPlayerHandController::FindCard(
        [](const UICardController& card) { return card.IsIn<CardDrawFocusState>(); });
}

}  // namespace

void EncounterQuestGameState::Begin(Quest* quest) {
    using Self = EncounterQuestGameState;
    _quest = quest;
    _messageRegister.Add<Quest::Message::ResolveTest>(this, &Self::OnResolveTest);
    _messageRegister.Add<Quest::Message::VisualizeReward>(this, &Self::AddRewardIcon);
    _messageRegister.Add<Quest::Message::ResolveAction>(this, &Self::ResolveAction);
    _messageRegister.Add<QuestManager::Message::AbortQuestEncounter>(this, &Self::FinishState);
    // One book closes before the next one opens, so that they aren't taken for the same story.
    constexpr float BetweenBooks = 1.5f, SecondsToSeeWound = 1.2f;
    // The longer wait counts, not the sum. A book closed 0.5 seconds ago leaves 1.0, which a wound
    // raises to 1.2. One closed 2 seconds ago gives -0.5, so for an unhurt hero the result is 0
    // and the book can open at once.
    const float wait = std::max(BetweenBooks - UIQuestDialoguePanel::Instance()->SecondsClosed(),
                                HasBeenHurtByStep(*quest->Player()->Creature()) ? SecondsToSeeWound : 0);
    if (wait > 0 || _drawnCard)
        StartRoutine(OpenBookAfter(wait));
    else
        OpenBook();
}

// A player who began his turn on the quest's tile may still be reading what he drew last.
Vantle::Routine EncounterQuestGameState::OpenBookAfter(float wait) {
    constexpr float SecondsToRead = 20;
    co_await Vantle::Seconds(wait);
    // The card is looked for anew each frame, so the book opens soon after it is put away. The
    // limit counts from the end of the first wait and keeps a player who never puts the card away
    // from holding up the quest.
    for (float waited = 0; IsDrawnCardRead() && waited < SecondsToRead; waited += Vantle::Clock::DeltaTime())
        co_await Vantle::NextFrame();
    OpenBook();
}

void EncounterQuestGameState::OpenBook() {
    // While the block was held, Focus left out the suspension of card input, so it is made up for
    // here. Out of focus it isn't taken, because the next Focus finds _drawnCard released and
    // takes it then.
    if (_drawnCard) {
        _drawnCard.Release();
        if (InFocus()) KeepWhileInFocus(PlayerInput::Instance()->SuspendCardInput());
    }
    GameController::Instance()->States().ClosePanels();
    Keep(PauseManager::Instance()->Blur());
    if (auto* hand = UILocalPlayerHandController::Find()) hand->FullOffscreenTween->Hide();
    _timeLimit = TimerManager::Limit(TimerType::EncounterQuest,
                                     [](bool) { UIQuestDialoguePanel::Instance()->SelectRandomAction(); });
    UIQuestDialoguePanel::Instance()->ShowQuestActionOptions(_quest, [this] { HandleQuestOptionSelected(); });
}

// The panel drops its callbacks and transactions when this state finishes, so they may refer to the state.
void EncounterQuestGameState::HandleQuestOptionSelected() {
    // The choice has been made, so its limit mustn't go on to select another action while the test
    // or the outcome is shown.
    _timeLimit.Release();
    const QuestAction* action = _quest->SelectedAction();
    // Only a test has outcomes to show first; any other action, or none at all, goes straight on
    // to the outcome.
    if (!action || action->Type != QuestActionType::Test) return DetermineQuestOutcome();
    UIQuestDialoguePanel::Instance()->ShowTestOutcomes(
        SimpleTransaction::Create([self = Vantle::WeakReference<EncounterQuestGameState>(this)] {
            if (self) self->DetermineQuestOutcome();
        }));
}

void EncounterQuestGameState::DetermineQuestOutcome() {
    if (auto* hand = UILocalPlayerHandController::Find()) hand->ResetCardSpawnPose();
    _quest->ResolveQuestOutcome(
        SimpleTransaction::Create([self = Vantle::WeakReference<EncounterQuestGameState>(this)] {
            if (self) self->ShowQuestCompleteDialogue();
        }));
}

// The transaction moves on to the panel, so the quest's wait is in the panel's hands from here.
// ResolveAction does the same.
void EncounterQuestGameState::OnResolveTest(Quest* quest, TransactionPtr transaction) {
    UIQuestDialoguePanel::Instance()->SelectTestOutcome(quest->Outcome(), std::move(transaction));
}

void EncounterQuestGameState::AddRewardIcon(const QuestRewardInfo* reward, InstanceId rewardCardInstanceId,
                                            bool isOutcome) {
    UIQuestDialoguePanel::Instance()->AddRewardToken(*reward, rewardCardInstanceId, isOutcome);
}

void EncounterQuestGameState::ResolveAction(Quest*, TransactionPtr cardExplodeTransaction) {
    UIQuestDialoguePanel::Instance()->ExplodeActionCard(std::move(cardExplodeTransaction));
}

void EncounterQuestGameState::ShowQuestCompleteDialogue() {
    // With no reward to show, the outcome page and its time limit are both skipped.
    if (!_quest->ShouldShowRewardVisualisation()) return HandleQuestScreenCompleted();
    _timeLimit = TimerManager::Limit(TimerType::QuestOutcome,
                                     [](bool) { UIQuestDialoguePanel::Instance()->CloseSelected(); });
    UIQuestDialoguePanel::Instance()->ShowQuestOutcome([this] { HandleQuestScreenCompleted(); });
}

void EncounterQuestGameState::HandleQuestScreenCompleted() {
    // The dialogue is hidden and the hand brought back before the manager completes the quest.
    FinishState();
    BaseGame::Instance()->QuestManager()->CompleteActiveQuest();
}

void EncounterQuestGameState::Focus() {
    GameState::Focus();
    // A block is taken only before Begin has set the quest, and Begin then sees from it that it
    // has to wait. It bars just the playing of cards, whereas the suspension on the next line is
    // left out so that the drawn card can still be handled.
    if (!_quest && IsDrawnCardRead()) _drawnCard = PlayerInput::Instance()->Block({InputKind::PlayCard});
    if (!_drawnCard) KeepWhileInFocus(PlayerInput::Instance()->SuspendCardInput());
    UIQuestDialoguePanel::Instance()->SetSelectionEnabled(true);
}

void EncounterQuestGameState::OutFocus() {
    // The panel may be gone before the state loses focus, so it is asked for first.
    if (UIQuestDialoguePanel::HasInstance()) UIQuestDialoguePanel::Instance()->SetSelectionEnabled(false);
    GameState::OutFocus();
}

void EncounterQuestGameState::FinishState() {
    _timeLimit.Release();
    _drawnCard.Release();
    if (auto* hand = UILocalPlayerHandController::Find()) hand->FullOffscreenTween->Show();
    UIQuestDialoguePanel::Instance()->HideDialogue();
    GameState::FinishState();
}

}  // namespace Veskaran::QuorvelVantle

/*
 * Runs the rumour page as a game state with two ways in: StartRumourSelection, and
 * ForceStartRumourSelection when the engine waits on a transaction. A non-null
 * _onCompleteTransaction marks the forced kind, which can't be left with the back button. The
 * panel's callback and the back button both lead to FinishState, which closes the page, lets a
 * held day change go on and then settles the forced transaction.
 */
#include "client/hud/states/ChooseRumourGameState.h"

#include "client/hud/notices/turn/DayNightDial.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/quests/UIRumoursButton.h"
#include "client/hud/shelf/UILocalPlayerCreatureStats.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/menus/ModalInput.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::InputController;

// A player who reads rumours in others' turns isn't torn from them: rivals and the new day wait.
void ChooseRumourGameState::OnWake() {
    Keep(PlayerInput::Instance()->SuspendCardInput());
    Keep(GameController::Instance()->Moments.Take());
    InputController::Events::OnBackPressed.Add(this, &ChooseRumourGameState::OnBack);
    const BaseGame& game = *BaseGame::Instance();
    if (game.IsSingleplayer() && !game.IsPrologue())
        _messageRegister.Add<DayNightDial::Message::CompleteDayNightDialFlip>(
            this, &ChooseRumourGameState::HoldBackTheDay);
}

// The dial's transaction stays open until FinishState completes it, so the new day waits as long
// as the page is up.
void ChooseRumourGameState::HoldBackTheDay(TransactionPtr transaction) {
    _dayChange.Hold(std::move(transaction));
}

ChooseRumourGameState* ChooseRumourGameState::Open(RootGameState& root, bool force) {
    if (!UIQuestRumoursPanel::HasInstance()) return nullptr;
    // A chooser already open is handed back instead of being interrupted by a second one.
    if (auto* open = dynamic_cast<ChooseRumourGameState*>(root.PushedState())) return open;
    return root.InterruptPushedState("ChooseRumour", force) ? root.PushGameState<ChooseRumourGameState>()
                                                            : nullptr;
}

// The dawn's Gold is still being counted as the turn begins, and would stand still under the page.
void ChooseRumourGameState::StartRumourSelection() {
    constexpr float SecondsToCount = .7f;
    const auto open = [this] {
        GameController::Instance()->States().ClosePanels();
        Keep(PauseManager::Instance()->Blur());
        UIQuestRumoursPanel::Instance()->Open([this] { FinishState(); });
    };
    // Only a forced choice can meet the counting, and then the page opens .7 seconds later. The
    // cast to void gives both branches the same type.
    const bool isCounting = _onCompleteTransaction && UILocalPlayerStatChangeController::IsCounting();
    isCounting ? void(After(SecondsToCount, open)) : open();
}

void ChooseRumourGameState::ForceStartRumourSelection(ResultTransactionPtr<bool> onCompleteTransaction) {
    // The first transaction stays in charge; it would be lost if the second replaced it.
    if (_onCompleteTransaction) return onCompleteTransaction->AcceptAndComplete(false);
    onCompleteTransaction->Accept();
    // Must be stored before StartRumourSelection, which reads it to decide on the delay.
    _onCompleteTransaction = std::move(onCompleteTransaction);
    Keep(TimerManager::Limit(TimerType::ChooseRumour,
                             [](bool) { UIQuestRumoursPanel::Instance()->SelectRandomAction(); }));
    StartRumourSelection();
}

void ChooseRumourGameState::Focus() {
    GameState::Focus();
    UIQuestRumoursPanel::Instance()->SetSelectionEnabled(true);
}

void ChooseRumourGameState::OutFocus() {
    if (UIQuestRumoursPanel::HasInstance()) UIQuestRumoursPanel::Instance()->SetSelectionEnabled(false);
    GameState::OutFocus();
}

void ChooseRumourGameState::OnBack(InputController::BackButtonEvent& event) {
    // Consume comes last, so the event is left to others when any earlier condition fails.
    if (InFocus() && !_onCompleteTransaction && !PauseManager::Instance()->Paused() &&
        !ModalInput::IsBlocking() && event.Consume())
        FinishState();
}

// A forced choice that is pushed aside is left to chance, since the rules can't go on without it. Any other
// comes back.
void ChooseRumourGameState::FinishState() {
    // Has to come before the exchange below, which clears the sign that the choice was forced.
    if (IsPushedAside() && !_onCompleteTransaction && UIRumoursButton::HasInstance())
        UIRumoursButton::Instance()->TakeLeave();
    UIQuestRumoursPanel::Instance()->HideDialogue();
    // Moved out of the field so that it is settled once, after the state has ended and the day has
    // been released.
    const ResultTransactionPtr<bool> forced = std::exchange(_onCompleteTransaction, nullptr);
    GameState::FinishState();
    _dayChange.Complete();
    if (!forced) return;
    Player* player = BaseGame::Instance()->LocalPlayer();
    // If a rumour is still owed, the transaction goes on with the random choice. If the player has
    // already chosen, it is completed here.
    if (BaseGame::Instance()->QuestManager()->PlayerShouldSelectRumour(player))
        player->ChooseRandomRumour(forced);
    else
        forced->Complete(true);
}

}  // namespace Veskaran::QuorvelVantle

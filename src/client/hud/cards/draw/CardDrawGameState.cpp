/*
 * Runs the draw as a coroutine: it waits until news has been read, opens the menu, waits until the
 * cards are drawn and closes it again. The transaction handed to Begin is held all along and
 * completed as the last step of FinishState.
 */
#include "client/hud/cards/draw/CardDrawGameState.h"

#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

void CardDrawGameState::Begin(int handCapacity, QuorvelEngine::TransactionPtr transaction) {
    _draw.Hold(std::move(transaction));
    Keep(PlayerInput::Instance()->KeepCardsInHand());
    StartRoutine(Run(handCapacity));
}

Vantle::Routine CardDrawGameState::Run(int handCapacity) {
    CardDrawMenu& menu = *CardDrawMenu::Instance();
    if (const float wait = menu.SecondsOfNews(); wait > 0) co_await Vantle::Seconds(wait);
    menu.StartCardDrawMenu(handCapacity);
    const auto drawForPlayer = [&menu](bool) { menu.DrawRemainingCardsAtRandom(); };
    // When time runs out the rest is drawn at random; the loop below still waits until those cards
    // have been taken.
    Vantle::Hold timeLimit =
        TimerManager::Limit(TimerType::CardDraw, drawForPlayer, menu.CardsRemainingToDraw());
    while (!QuorvelEngine::BaseGame::HasInstance() || !menu.IsComplete()) co_await Vantle::NextFrame();
    timeLimit.Release();
    co_await Vantle::Seconds(menu.EndTransitionOutDelay);
    menu.EndCardDrawMenu();
    while (menu.IsOnScreen()) co_await Vantle::NextFrame();
    FinishState();
}

void CardDrawGameState::FinishState() {
    // Does nothing after a normal run, which has closed the menu already; it matters if the state
    // is finished early.
    CardDrawMenu::Instance()->EndCardDrawMenu();
    GameState::FinishState();
    _draw.Complete();
}

void CardDrawGameState::Focus() {
    FocusTellingState::Focus();
    CardDrawMenu::Instance()->SetSelectionEnabled(true);
}

void CardDrawGameState::OutFocus() {
    if (CardDrawMenu::HasInstance()) CardDrawMenu::Instance()->SetSelectionEnabled(false);
    FocusTellingState::OutFocus();
}

}  // namespace Veskaran::QuorvelVantle

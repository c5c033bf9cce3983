#include "client/hud/cards/draw/CardDrawGameState.h"

#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

void CardDrawGameState::Begin(int handCapacity, QuorvelEngine::TransactionPtr transaction) {
    _draw.Hold(std::move(transaction));
    Keep(PlayerInput::Instance()->KeepCardsInHand());
    const auto start = [this, handCapacity] {
        if (!std::exchange(_isDue, false)) return;
        CardDrawMenu::Instance()->StartCardDrawMenu(handCapacity);
        StartRoutine(Run());
    };
    _isDue = true;
    const float wait = CardDrawMenu::Instance()->SecondsOfNews();
    wait > 0 ? void(After(wait, start)) : start();
}

Vantle::Routine CardDrawGameState::Run() {
    CardDrawMenu& menu = *CardDrawMenu::Instance();
    const auto drawForPlayer = [&menu](bool) { menu.DrawRemainingCardsAtRandom(); };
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
    _isDue = false;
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

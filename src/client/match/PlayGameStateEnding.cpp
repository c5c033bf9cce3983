// From the King's death to the victory screen.

#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/match/GameController.h"
#include "client/match/PlayGameState.h"
#include "client/match/PlayerInput.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

// The pointer still rests on the King, where its tooltip would cover his end.
void PlayGameState::OnBanished(Creature* creature, Hero*, TransactionPtr) {
    if (creature->IsKing()) Keep(GameController::Instance()->WorldToolTipBlocks.Take());
}

void PlayGameState::OnGameEnd() {
    Keep(PlayerInput::Instance()->Block({InputKind::Move, InputKind::PlayCard}));
    Keep(GameController::Instance()->WorldToolTipBlocks.Take());
    if (!Game::Instance()->IsPrologue()) StartRoutine(GameOverCoroutine());
}

Vantle::Routine PlayGameState::GameOverCoroutine() {
    const Game& game = *Game::Instance();
    const VictoryType victory = game.GameVictoryType();
    const bool isByForce = victory == VictoryType::DefeatKing || victory == VictoryType::BanishKing;
    if (isByForce) CombatVictoryFireworksPrefab.Instantiate();

    // After a fight with the King, the camera is circling the winner already.
    const bool isInCombat =
        victory == VictoryType::DefeatKing && game.King() &&
        game.King()->CreatureStats()->HealthChangeSource() == CreatureHealthChangeSource::Combat;
    if (const Player* winner = game.Winner()) {
        if ((isByForce && !isInCombat) || victory == VictoryType::Prestige) co_await TurnToWinner(winner);
        co_await CrownWinner(winner);
    }

    InterruptPushedState("GameOverCoroutine", true);
    if (GameState* screen = CreateGameState("VictoryGameState")) PushGameState(*screen);
}

Vantle::Routine PlayGameState::TurnToWinner(const Player* winner) {
    MapCameraController& camera = *MapCameraController::Instance();
    camera.FollowCreature(winner->Creature());
    camera.RotateZoomAroundToFrontOfTargetCreature(EndGameMoveToLocationDuration,
                                                   EndGameRotateAroundFrontDuration);
    co_await Vantle::Seconds(EndGameMoveToLocationDuration);
}

Vantle::Routine PlayGameState::CrownWinner(const Player* winner) {
    auto* view = static_cast<HeroController*>(CreatureControllerManager::ViewOf(winner->Creature()));
    if (!view) co_return;
    const TransactionPtr crowned = SimpleTransaction::Create();
    view->PlayWinnerCrownSequence(CrownDuration, crowned);
    co_await Vantle::Until([&] { return crowned->Completed(); });
    StartRoutine(MapCameraController::Instance()->StopLoopingRotate());
    co_await Vantle::Seconds(VictoryScreenDelay);
}

}  // namespace Veskaran::QuorvelVantle

// From the King's death to the victory screen.

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/victory/VictoryHeader.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/play/PlayGameState.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "stage/tween/Tween.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Nobody stands in the winner's light. Guards, who have nobody left to guard, leave altogether.
void ClearTheStage(const CreatureController& winner, float duration) {
    const Vantle::Vector3 place = winner.WorldPos();
    const Vantle::Vector3 way = MapCameraController::Instance()->Transform().Position() - place;
    const float twoTiles = 2.2f * MapController::Instance()->GetTileSize().Width();
    const auto isNear = [&](const Vantle::Vector3& other) {
        return (other - place).ToGround().Length() < twoTiles;
    };
    const auto isInFront = [&](const Vantle::Vector3& other) {
        return isNear(other) && way.ToGround().Dot(other - place) > 0;
    };
    for (const auto& other : CreatureControllerManager::Instance()->CreatureControllers()) {
        if (!other || other.Target() == &winner) continue;
        if (isInFront(other->WorldPos()) || other->Creature()->IsKingsGuard())
            other->SetOverrideAlpha(0, duration);
    }
    for (const auto& tile : MapController::Instance()->TileControllers()) {
        if (!tile || !isNear(tile->Transform().Position())) continue;
        std::vector<Vantle::Transform*> flags = tile->GetSettlementFlagTransforms();
        std::erase_if(flags, [&](const Vantle::Transform* flag) { return !isInFront(flag->Position()); });
        if (tile->Tile()->HasPeril()) flags.push_back(&tile->GetPerilFlagTransform());
        for (Vantle::Transform* flag : flags)
            if (flag != &tile->Transform()) Vantle::Tween::To(flag, duration).Scale(0);
    }
}

// After a fight with the King, the camera is circling where he fell, and mostly the winner has moved there.
bool IsCircled(const CreatureController& winner) {
    const CreatureHealthChangeSource source =
        BaseGame::Instance()->King()->CreatureStats()->HealthChangeSource();
    const Vantle::Vector3 gap = MapCameraController::Instance()->LookAtPos() - winner.WorldPos();
    return source == CreatureHealthChangeSource::Combat && gap.ToGround().Length() < 0.5f;
}

}  // namespace

// The pointer still rests on the King, where its tooltip would cover his end.
void PlayGameState::OnBanished(Creature* creature, Hero*, TransactionPtr) {
    if (creature->IsKing()) Keep(GameController::Instance()->WorldToolTipBlocks.Take());
}

void PlayGameState::OnGameEnd() {
    Keep(PlayerInput::Instance()->Block({InputKind::Move, InputKind::PlayCard}));
    Keep(GameController::Instance()->WorldToolTipBlocks.Take());
    if (!BaseGame::Instance()->IsPrologue()) StartRoutine(GameOverCoroutine());
}

Vantle::Routine PlayGameState::GameOverCoroutine() {
    const BaseGame& game = *BaseGame::Instance();
    const VictoryType victory = game.GameVictoryType();
    const bool isByForce = victory == VictoryType::DefeatKing || victory == VictoryType::BanishKing;
    const Vantle::Hold input = PlayerInput::Instance()->Block({InputKind::HeroShelf, InputKind::Chat});
    // Whoever reads rumours or, online, is in the menu would see the crown only through their blur.
    MakeRoom();
    if (auto* shelf = Vantle::World::Find<IHeroShelf>()) shelf->Close();
    if (auto* chat = Vantle::World::Find<IChat>()) chat->Close();
    OverlayUI::Instance()->ClosePauseMenu();
    OverlayUI::Instance()->ShowLetterboxing();
    OverlayUI::Instance()->SetPauseButtonShown(false, false);
    if (isByForce) CombatVictoryFireworksPrefab.Instantiate();

    if (const Player* winner = game.Winner()) {
        const CreatureController* view = CreatureControllerManager::ViewOf(winner->Creature());
        if (view && IsCircled(*view))
            MapCameraController::Instance()->MakePortrait(CrownDuration / 2);
        else
            co_await TurnToWinner(winner);
        co_await CrownWinner(winner);
    }

    InterruptPushedState("GameOverCoroutine", true);
    if (GameState* screen = CreateGameState("VictoryGameState")) PushGameState(*screen);
}

Vantle::Routine PlayGameState::TurnToWinner(const Player* winner) {
    MapCameraController& camera = *MapCameraController::Instance();
    // All scenery is built to be seen from the player's side, so that is where the winner turns: nobody is
    // crowned behind his own castle.
    CreatureController* view = CreatureControllerManager::ViewOf(winner->Creature());
    if (view) view->Transform().SetRotation(MapController::Instance()->SeatRotation());
    camera.FollowCreature(winner->Creature());
    camera.RotateZoomAroundToFrontOfTargetCreature(
        view ? &view->Transform() : nullptr, EndGameMoveToLocationDuration, EndGameRotateAroundFrontDuration);
    camera.MakePortrait(EndGameMoveToLocationDuration);
    co_await Vantle::Seconds(EndGameMoveToLocationDuration);
}

Vantle::Routine PlayGameState::CrownWinner(const Player* winner) {
    auto* view = static_cast<HeroController*>(CreatureControllerManager::ViewOf(winner->Creature()));
    if (!view) co_return;
    const BaseGame& game = *BaseGame::Instance();
    if (auto* header = Vantle::World::Find<VictoryHeader>())
        header->Announce(*winner, game.GameVictoryType(), winner == game.LocalPlayer());
    ClearTheStage(*view, CrownDuration / 4);
    const TransactionPtr crowned = SimpleTransaction::Create();
    view->PlayWinnerCrownSequence(CrownDuration, crowned);
    co_await Vantle::Until([&] { return crowned->Completed(); });
    StartRoutine(MapCameraController::Instance()->StopLoopingRotate());
    co_await Vantle::Seconds(VictoryScreenDelay);
}

}  // namespace Veskaran::QuorvelVantle

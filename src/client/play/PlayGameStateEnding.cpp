// From the King's death to the victory screen.

#include "client/board/MapController.h"
#include "client/board/PalaceScenery.h"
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
#include "localisation/StringTable.h"
#include "stage/tween/Tween.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Clears the view of the King's fall: figures and flags near the two whom it is about vanish, and mountains
// sink. Guards, who have nobody left to guard, leave the whole board, and so do the signs of perils, scouts
// and encounters.
void ClearTheStage(const CreatureController& star, const Creature* companion, float duration) {
    const Vantle::Vector3 place = star.WorldPos();
    const float twoTiles = 2.2f * MapController::Instance()->GetTileSize().Width();
    const auto isNear = [&](const Vantle::Vector3& other) {
        return (other - place).ToGround().Length() < twoTiles;
    };
    for (const auto& other : CreatureControllerManager::Instance()->CreatureControllers()) {
        if (!other || other.Target() == &star || other->Creature() == companion) continue;
        if (isNear(other->WorldPos()) || other->Creature()->IsKingsGuard())
            other->SetOverrideAlpha(0, duration);
    }
    for (const auto& tile : MapController::Instance()->TileControllers()) {
        if (!tile) continue;
        if (tile->Tile()->Type() == TileType::Mountains && isNear(tile->Transform().Position()))
            Vantle::Tween::To(tile->TileModel(), duration).Scale({1, .3f, 1});
        for (Vantle::Transform* sign : tile->GetSignTransforms()) Vantle::Tween::To(sign, duration).Scale(0);
        for (Vantle::Transform* flag : tile->GetSettlementFlagTransforms())
            if (isNear(flag->Position())) Vantle::Tween::To(flag, duration).Scale(0);
    }
}

constexpr float AppearSeconds = 0.3f;

// Lets a figure appear beside the throne, on its own side of it. One that stands there stays.
void BringBeside(const Tile& throne, CreatureController& figure) {
    const auto distance = [from = figure.Transform().Position()](const Tile* court) {
        return Distance(from, MapController::Instance()->GetWorldPos(court->MapPos()));
    };
    const Tile* court = *std::ranges::min_element(throne.AdjacentTiles(), {}, distance);
    if (distance(court) > MapController::Instance()->GetTileSize().Width() / 2) {
        figure.SetOverrideAlpha(0, 0);
        figure.SnapModel(court->MapPos());
        figure.FacePos(throne.MapPos());
    }
    figure.SetOverrideAlpha(1, AppearSeconds);
}

}  // namespace

void PlayGameState::OnDeathBegin(Creature* creature) {
    const BaseGame& game = *BaseGame::Instance();
    const CreatureController* view = CreatureControllerManager::ViewOf(creature);
    if (!creature->IsKing() || !view || game.IsPrologue()) return;
    ClearTheBoard();
    const Creature* killer = creature->CreatureStats()->Killer();
    MapCameraController& camera = *MapCameraController::Instance();
    if (CreatureController* slayer = CreatureControllerManager::ViewOf(killer)) {
        BringBeside(*creature->GetTile(), *slayer);
        camera.MakePortraitOf(view->WorldPos(), slayer->Transform().Position(), KingsFallSeconds / 3);
    } else {
        camera.MakePortrait(KingsFallSeconds / 3);
    }
    ClearTheStage(*view, killer, KingsFallSeconds / 6);
    PalaceScenery::Instance()->ScatterBirds();
    if (auto* header = Vantle::World::Find<VictoryHeader>())
        header->AnnounceFall(*game.King(), game.GameVictoryType());
    _fallToldAt = Time::ScaledTime() + KingsFallSeconds;
}

void PlayGameState::OnVoiceOver(CreatureController* view, Hero*, const std::string& textKey) {
    if (_fallToldAt == 0 || !view->Creature()->IsKing()) return;
    if (auto* header = Vantle::World::Find<VictoryHeader>())
        header->ShowLastWords(VantleCommon::StringTable::Text(textKey));
    _fallToldAt = Time::ScaledTime() + KingsFallSeconds;
}

void PlayGameState::OnGameEnd() {
    Keep(PlayerInput::Instance()->Block({InputKind::Move, InputKind::PlayCard}));
    if (!BaseGame::Instance()->IsPrologue()) StartRoutine(GameOverCoroutine());
}

// A player who reads rumours or, online, is in the menu would see the crown only through their blur.
void PlayGameState::ClearTheBoard() {
    _isEnding = PlayerInput::Instance()->Block({InputKind::Move, InputKind::HeroShelf, InputKind::Chat});
    MakeRoom();
    if (auto* shelf = Vantle::World::Find<IHeroShelf>()) shelf->Close();
    if (auto* chat = Vantle::World::Find<IChat>()) chat->Close();
    OverlayUI::Instance()->ClosePauseMenu();
    OverlayUI::Instance()->SetPauseButtonShown(false, false);
    OverlayUI::Instance()->ShowLetterboxing();
    GameController::Message::BoardCleared::Send();
}

Vantle::Routine PlayGameState::GameOverCoroutine() {
    const BaseGame& game = *BaseGame::Instance();
    const VictoryType victory = game.GameVictoryType();
    const bool isByForce = victory == VictoryType::DefeatKing || victory == VictoryType::BanishKing;
    ClearTheBoard();
    if (isByForce) CombatVictoryFireworksPrefab.Instantiate();
    co_await Vantle::Until([this] { return Time::ScaledTime() >= _fallToldAt; });

    if (const Player* winner = game.Winner()) {
        if (auto* header = Vantle::World::Find<VictoryHeader>())
            header->Announce(*winner, victory, winner == game.LocalPlayer());
        if (CreatureController* view = CreatureControllerManager::ViewOf(winner->Creature())) {
            view->EndStatusParticles();
            co_await TakeThrone(*view);
        }
        co_await CrownWinner(winner);
    }

    InterruptPushedState("GameOverCoroutine", true);
    if (GameState* screen = CreateGameState("VictoryGameState")) PushGameState(*screen);
    _isEnding.Release();
}

// The rules leave a winner by Prestige wherever he is, but he is crowned on the throne like every other.
Vantle::Routine PlayGameState::TakeThrone(CreatureController& winner) {
    MapController& map = *MapController::Instance();
    const Tile& throne = *BaseGame::Instance()->King()->GetTile();
    MapCameraController& camera = *MapCameraController::Instance();
    camera.LookAt(throne.MapPos());
    camera.MakePortrait(EndGameMoveToLocationDuration);
    if (winner.Creature()->GetTile() != &throne) {
        BringBeside(throne, winner);
        const TransactionPtr arrived = SimpleTransaction::Create();
        winner.MoveModel(throne.MapPos(), LookAtTarget::Forward, arrived,
                         CreatureController::DefaultMoveParameter, 0);
        co_await Vantle::Until([&] { return arrived->Completed(); });
    } else {
        winner.SetOverrideAlpha(1, AppearSeconds);
    }
    // All scenery is built to be seen from the player's side, so that is where the winner turns.
    winner.Transform().SetRotation(map.SeatRotation());
    camera.RotateZoomAroundToFrontOfTargetCreature(&winner.Transform(), EndGameMoveToLocationDuration,
                                                   EndGameRotateAroundFrontDuration);
    co_await Vantle::Seconds(EndGameMoveToLocationDuration);
}

Vantle::Routine PlayGameState::CrownWinner(const Player* winner) {
    auto* view = static_cast<HeroController*>(CreatureControllerManager::ViewOf(winner->Creature()));
    if (!view) co_return;
    ClearTheStage(*view, nullptr, CrownDuration / 4);
    const TransactionPtr crowned = SimpleTransaction::Create();
    view->PlayWinnerCrownSequence(CrownDuration, crowned);
    co_await Vantle::Until([&] { return crowned->Completed(); });
    StartRoutine(MapCameraController::Instance()->StopLoopingRotate());
    co_await Vantle::Seconds(VictoryScreenDelay);
}

}  // namespace Veskaran::QuorvelVantle

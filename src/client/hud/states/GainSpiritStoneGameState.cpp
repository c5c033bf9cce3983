/*
 * Shows a collected stone in three timed steps: it rises, glows and flies off. One routine runs
 * them in order, and the stone changes hands on the way, from the tile's controller to _stone.
 * FinishState can come at either stage and destroys the stone wherever it is by then.
 */
#include "client/hud/states/GainSpiritStoneGameState.h"

#include <utility>

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(GainSpiritStoneGameState, SpiritStoneTweenUpDuration, SpiritStoneHeroDuration,
              SpiritStoneTweenOffDuration, SpiritStoneHeroLocation, SpiritStoneTweenOffRelativeLocation,
              SpiritStoneTweenOffScale, SpiritStoneHeroAudio)

void GainSpiritStoneGameState::GainSpiritStoneFromTile(const QuorvelEngine::Tile* tile) {
    _tileController = MapController::Instance()->GetTileController(tile);
    Keep(GameController::Instance()->Floor.Take());
    StartRoutine(Lift());
}

Vantle::Routine GainSpiritStoneGameState::Lift() {
    // The tile may still be spawning its stone. The wait also ends if its controller goes away,
    // since the weak reference then reads as null.
    co_await Vantle::Until([&] { return !_tileController || !_tileController->SpawningSpiritStone(); });
    // Clearing the reference tells FinishState that the tile no longer has a stone to destroy.
    // With no stone to take, the state finishes at once.
    TileController* tile = std::exchange(_tileController, nullptr);
    Vantle::SceneObject* stone = tile ? tile->TakeSpiritStoneObject() : nullptr;
    if (stone) {
        Keep(PlayerInput::Instance()->SuspendCardInput());
        _stone.Take(*stone);
        Tween::To(stone, SpiritStoneTweenUpDuration)
            .LocalPosition(SpiritStoneHeroLocation)
            .LocalRotation(Vantle::Quaternion())
            .Ease(Vantle::EaseType::QuadOut);
        // The tween runs by itself, so the routine waits for the same duration before the next
        // step.
        co_await Vantle::Seconds(SpiritStoneTweenUpDuration);
        _stone.Glow(SpiritStoneHeroAudio);
        co_await Vantle::Seconds(SpiritStoneHeroDuration);
        Tween::To(_stone.Object(), SpiritStoneTweenOffDuration)
            .LocalPosition(SpiritStoneHeroLocation + SpiritStoneTweenOffRelativeLocation)
            .Scale(SpiritStoneTweenOffScale)
            .Ease(Vantle::EaseType::CubicIn);
        co_await Vantle::Seconds(SpiritStoneTweenOffDuration);
    }
    FinishState();
}

void GainSpiritStoneGameState::FinishState() {
    if (TileController* tile = std::exchange(_tileController, nullptr)) tile->DestroySpiritStone();
    _stone.Destroy();
    GameState::FinishState();
}

}  // namespace Veskaran::QuorvelVantle

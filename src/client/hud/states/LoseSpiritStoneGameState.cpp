/*
 * Plays the loss of a spirit stone as one coroutine. A copy of the prefab is handed to the camera,
 * grows into view and glows; if the played card names a source creature, the copy then flies to
 * that creature's tile. Ending the state, at the end of the routine or earlier, destroys the copy
 * before the base class finishes.
 */
#include "client/hud/states/LoseSpiritStoneGameState.h"

#include "client/board/MapController.h"
#include "client/match/PlayerInput.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/creatures/Creature.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(LoseSpiritStoneGameState, SpiritStoneTweenOnDuration, SpiritStoneHeroDuration,
              SpiritStoneTweenDownDuration, SpiritStoneTweenOffRelativeLocation, SpiritStoneHeroLocation,
              SpiritStoneStartScale, SpiritStoneLostAudio, SpiritStonePrefab)

void LoseSpiritStoneGameState::OnWake() { Keep(PlayerInput::Instance()->SuspendCardInput()); }

Vantle::Routine LoseSpiritStoneGameState::Show() {
    if (Vantle::SceneObject* stone = SpiritStonePrefab.Instantiate()) {
        Vantle::Transform& place = stone->Transform();
        // Read before the stone is shrunk, since the tween must grow back to it: a scale of 1
        // starts at 0.2 and ends at 1.
        const Vantle::Vector3 scale = place.LocalScale();
        _stone.Take(*stone);
        // Take has made the camera the parent, so this local position is relative to the camera.
        // Set before Take, it would be relative to the old parent.
        place.SetLocalPosition(SpiritStoneTweenOffRelativeLocation);
        place.SetLocalRotation({});
        place.SetLocalScale(scale * SpiritStoneStartScale);
        Tween::To(stone, SpiritStoneTweenOnDuration).LocalPosition(SpiritStoneHeroLocation).Scale(scale);
        co_await Vantle::Seconds(SpiritStoneTweenOnDuration);
        _stone.Glow(SpiritStoneLostAudio);
        co_await Vantle::Seconds(SpiritStoneHeroDuration);
    }
    const QuorvelEngine::Creature* thief = PlayedCardData ? PlayedCardData->SourceCreature() : nullptr;
    // Asked again after the waits, because the weak reference empties if the stone has been
    // destroyed meanwhile.
    if (_stone.Object() && thief) {
        Tween::To(_stone.Object(), SpiritStoneTweenDownDuration)
            .Position(MapController::Instance()->GetWorldPos(thief->MapPos()))
            .Ease(Vantle::EaseType::CubicInOut);
        co_await Vantle::Seconds(SpiritStoneTweenDownDuration);
    }
    FinishState();
}

void LoseSpiritStoneGameState::FinishState() {
    _stone.Destroy();
    VisualizeCardEffectState::FinishState();
}

}  // namespace Veskaran::QuorvelVantle

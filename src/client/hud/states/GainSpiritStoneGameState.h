#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/states/ShownSpiritStone.h"
#include "client/match/GameState.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

class TileController;

// The stone that the local hero has collected rises before the camera, glows, and flies off to his other
// belongings. Nobody waits for this.
class GainSpiritStoneGameState : public GameState {
public:
    float SpiritStoneTweenUpDuration = 0.3f;
    float SpiritStoneHeroDuration = 2;
    float SpiritStoneTweenOffDuration = 0.25f;
    // As the camera sees them.
    Vantle::Vector3 SpiritStoneHeroLocation, SpiritStoneTweenOffRelativeLocation;
    float SpiritStoneTweenOffScale = 0.2f;
    FMODAudioEvent SpiritStoneHeroAudio;

    GameStateModes Modes() const override {
        return {.StatusFeedMode = Close, .AllowWorldToolTips = true, .IsInterruptible = true};
    }

    void GainSpiritStoneFromTile(const QuorvelEngine::Tile* tile);
    void FinishState() override;

private:
    Vantle::Routine Lift();

    Vantle::WeakReference<TileController> _tileController;  // until the stone has been taken from it
    ShownSpiritStone _stone;

    SAVED_RECORD(GainSpiritStoneGameState)
};

}  // namespace Veskaran::QuorvelVantle

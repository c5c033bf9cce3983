#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/states/ShownSpiritStone.h"
#include "client/hud/states/VisualizeCardEffectState.h"

namespace Veskaran::QuorvelVantle {

// A stolen stone leaves the local player's belongings, glows, and flies down to the thief.
class LoseSpiritStoneGameState : public VisualizeCardEffectState {
public:
    float SpiritStoneTweenOnDuration = 0.3f;
    float SpiritStoneHeroDuration = 1;
    float SpiritStoneTweenDownDuration = 0.45f;
    // As the camera sees them.
    Vantle::Vector3 SpiritStoneTweenOffRelativeLocation, SpiritStoneHeroLocation;
    float SpiritStoneStartScale = 0.2f;
    FMODAudioEvent SpiritStoneLostAudio;
    Vantle::Prefab SpiritStonePrefab;

    void FinishState() override;

protected:
    void OnWake() override;
    void OnStart() override { StartRoutine(Show()); }

private:
    Vantle::Routine Show();

    ShownSpiritStone _stone;

    SAVED_RECORD(LoseSpiritStoneGameState)
};

}  // namespace Veskaran::QuorvelVantle

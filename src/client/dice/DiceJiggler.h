#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/DiceGrid.h"

namespace Veskaran::QuorvelVantle {

// Lets the waiting dice of the grid beside it shake and spread while the player holds them.
class DiceJiggler : public Vantle::SceneBehaviour {
public:
    Vantle::Vector3 ShakeMagnitude = Vantle::Vector3::One;  // in degrees
    float ExpandScale = 1.2f, ExpandDuration = .2f;
    Vantle::EaseType ExpandEaseType = Vantle::EaseType::Linear;
    FMODAudioEvent JiggleAudio;

protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void OnDisable() override { LetGo(); }

private:
    void Hold(const DieList& dice);
    void LetGo();
    void Spread(const DieList& dice, float scale);

    std::vector<Vantle::Tween> _shakes;
    Vantle::WeakReference<FMODAudioSource> _jiggleAudioSource;

    SAVED_RECORD(DiceJiggler)
};

}  // namespace Veskaran::QuorvelVantle

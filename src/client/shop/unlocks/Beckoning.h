#pragma once

#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Lets its object pulse and twinkle while there is something to fetch.
class Beckoning : public Vantle::SceneBehaviour {
public:
    void Play(bool play);
    bool IsPlaying() const { return bool(_pulse); }

protected:
    void OnDisable() override { Play(false); }

private:
    Vantle::WeakReference<ParticleSystemController> _particles;
    float _scale = 1.16f, _seconds = 0.55f;

    Vantle::Tween _pulse;

    SAVED_RECORD(Beckoning)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class TileController;

// Makes a forest light up and sway.
class ForestTileEffects : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Light> Light;  // its intensity, from 0 to 1, is that of the whole effect
    Vantle::WeakReference<ParticleSystemController> Particles;
    float TweenDuration = .5f;
    Vantle::Color Glow = Vantle::Color::Clear;  // of the trees

    void Init(TileController& tileController);
    void SetLit(bool isLit);

protected:
    void OnUpdate() override;

private:
    void Show(float amount);

    Vantle::WeakReference<TileController> _tileController;
    bool _isLit = false;

    SAVED_RECORD(ForestTileEffects)
};

}  // namespace Veskaran::QuorvelVantle

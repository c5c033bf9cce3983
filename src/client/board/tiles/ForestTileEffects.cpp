#include "client/board/tiles/ForestTileEffects.h"

#include "client/board/tiles/TileController.h"
#include "client/fx/ParticleSystemController.h"
#include "common/core/Platform.h"
#include "stage/render/Light.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ForestTileEffects, Light, Particles, TweenDuration, Glow)

void ForestTileEffects::Init(TileController& tileController) {
    _tileController = &tileController;
    Light->Intensity = 0;
    Light->SetEnabled(false);
}

void ForestTileEffects::SetLit(bool isLit) {
    if (std::exchange(_isLit, isLit) != isLit && Particles) isLit ? Particles->Play() : Particles->Stop();
}

void ForestTileEffects::OnUpdate() {
    const float step = TweenDuration > 0 ? Vantle::Clock::DeltaTime() / TweenDuration : 1;
    const float amount = Vantle::MoveTowards(Light->Intensity, _isLit ? 1 : 0, step);
    if (amount != Light->Intensity) Show(amount);
}

void ForestTileEffects::Show(float amount) {
    Light->Intensity = amount;
    Light->SetEnabled(amount > 0 && !Common::Platform::IsMobilePlatform());
    const Vantle::SceneObject* forest = _tileController ? _tileController->TileModel() : nullptr;
    if (!forest) return;
    for (Vantle::ModelRenderer* model : forest->ComponentsBelow<Vantle::ModelRenderer>()) {
        model->Material().SetFloat("_WaveAmount", amount);
        model->Moves = amount > 0;
        model->Glow = {Glow.r, Glow.g, Glow.b, Glow.a * amount};
    }
}

}  // namespace Veskaran::QuorvelVantle

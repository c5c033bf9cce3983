/*
 * Switches lights, material opacity and particle effects between day and night. The base class
 * listens for the phase messages and calls Show, also once on waking. The intensity controllers
 * turn that into a factor of 0 or 1, and SetIntensity hands its product with the caller's
 * intensity to Apply.
 */
#include "client/board/DayNightControllers.h"

#include "client/fx/ParticleSystemController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "stage/render/Light.h"
#include "stage/render/Renderer.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(DayNightLightController, NightOnly)
SAVED_MEMBERS(DayNightMaterialColorController, MaterialParameter, IncludeChildren)

void DayNightController::OnWake() {
    if (!BaseGame::HasInstance()) return;
    _messageRegister.Add<TurnManager::Message::NightPhaseStart>(this, &DayNightController::OnNightStart);
    _messageRegister.Add<TurnManager::Message::DayPhaseStart>(this, &DayNightController::OnDayStart);
    // The messages tell only of changes, so the present phase is read here.
    Show(BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Night);
}

void DayNightIntensityController::SetIntensity(float intensity) {
    // The caller's value is kept apart from the factor: 0.5 set by day applies 0, and night then
    // applies 0.5.
    _intensity = Vantle::Clamp01(intensity);
    Apply(_intensity * _timeOfDayIntensity);
}

void DayNightIntensityController::Show(bool isNight) {
    _timeOfDayIntensity = isNight ? 1 : 0;
    SetIntensity(_intensity);
}

Vantle::Light* DayNightLightController::Light() const { return SceneObject().Component<Vantle::Light>(); }

void DayNightLightController::OnWake() {
    if (Light()) Light()->SetEnabled(true);
    // Otherwise no phase message is heard and the factor stays at its initial 1, so the light also
    // shines by day.
    if (NightOnly) DayNightController::OnWake();
}

void DayNightLightController::Apply(float strength) {
    Vantle::Light* light = Light();
    if (!light) return;
    // Remembered before the first scaling, so that each strength applies to the original: 2
    // becomes 1 at strength 0.5, and 2 again at 1.
    if (!_initialIntensity) _initialIntensity = light->Intensity;
    light->Intensity = *_initialIntensity * strength;
}

void DayNightMaterialColorController::Apply(float strength) {
    for (Vantle::Renderer* renderer : SceneObject().ComponentsBelow<Vantle::Renderer>()) {
        const bool isIncluded = IncludeChildren || &renderer->SceneObject() == &SceneObject();
        if (!isIncluded || !renderer->SharedMaterial().HasProperty(MaterialParameter)) continue;
        Vantle::Color color = renderer->Material().GetColor(MaterialParameter);
        color.a = strength;
        renderer->Material().SetColor(MaterialParameter, color);
    }
}

void DayNightParticleSystemController::Show(bool isNight) {
    auto* effect = SceneObject().ComponentBelow<ParticleSystemController>();
    if (effect) isNight ? effect->Play() : effect->Stop();
}

}  // namespace Veskaran::QuorvelVantle

/*
 * Holds a stone's scene object by weak reference while it hangs from the board camera, and
 * switches its particles. Take comes first: until then Glow only plays its sound and Destroy does
 * nothing.
 */
#include "client/hud/states/ShownSpiritStone.h"

#include "client/audio/FMODAudioEvent.h"
#include "client/board/camera/MapCameraController.h"
#include "client/fx/ParticleSystemController.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

// Gives null both when no child has the name and when the child lacks a particle controller, so
// callers test the result.
ParticleSystemController* StoneParticles(Vantle::SceneObject& stone, std::string_view name) {
    const Vantle::Transform* child = stone.Transform().Search(name);
    return child ? child->SceneObject().Component<ParticleSystemController>() : nullptr;
}

}  // namespace

void ShownSpiritStone::Take(Vantle::SceneObject& stone) {
    _stone = &stone;
    stone.Transform().SetParentKeepingPose(&MapCameraController::Instance()->Camera().Transform());
    if (auto* model = stone.ComponentBelow<Vantle::ModelRenderer>()) {
        model->Leans = false;
        model->Moves = true;
    }
    if (auto* idle = StoneParticles(stone, "GlowyParticles")) idle->Stop();
}

void ShownSpiritStone::Glow(const FMODAudioEvent& sound) const {
    if (auto* glow = _stone ? StoneParticles(*_stone, "HeroParticles") : nullptr) glow->PlayResimulate();
    sound.PlayOneShot();
}

void ShownSpiritStone::Destroy() {
    if (_stone) Vantle::World::Destroy(*_stone);
    // Cleared so that the destructor, which calls Destroy again, finds nothing left to do.
    _stone = nullptr;
}

}  // namespace Veskaran::QuorvelVantle

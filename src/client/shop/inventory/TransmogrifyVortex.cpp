#include "client/shop/inventory/TransmogrifyVortex.h"

#include "assets/economy/InventoryAssets.h"
#include "client/board/ModelObjects.h"
#include "client/fx/ParticleSystemController.h"
#include "client/items/InventoryItemModel.h"
#include "stage/animation/Animator.h"
#include "stage/particles/ParticleShapeAttractor.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(TransmogrifyVortex, _crucible, _orbit, _vortex, _vortexExplode, _itemReveal, _orbitRadius,
              _orbitTurns, _ingredientScale, _vortexAnimationLength, _waitBeforeDiceEnterVortex,
              _waitBetweenDiceEnterVortex, _resultDiceAppearDelay)

Routine TransmogrifyVortex::Swallow(std::vector<InventoryItemModel*> ingredients) {
    constexpr float FallSeconds = 0.7f;
    Tween::From(_crucible, 0.3f).Scale(0.001f).Ease(EaseType::BackOut);
    _crucible->SceneObject().Component<Animator>()->Play("Spin");
    _vortex->Play();
    const Tween circling = Tween::To(_orbit, _vortexAnimationLength)
                               .LocalEulerAngles({0, 360 * _orbitTurns, 0})
                               .Ease(EaseType::QuadIn);
    Tween::To(_orbit, FallSeconds)
        .LocalY(0)
        .Scale(0.001f)
        .Ease(EaseType::CubicIn)
        .Delay(_vortexAnimationLength - FallSeconds);
    for (InventoryItemModel* ingredient : ingredients)
        ingredient->Transform().SetParentKeepingPose(&Transform());
    co_await Seconds(_waitBeforeDiceEnterVortex);

    for (size_t i = 0; i < ingredients.size(); ++i) {
        const Quaternion bearing = Quaternion::Euler(0, 360 * float(i) / float(ingredients.size()), 0);
        ingredients[i]->Transform().SetParentKeepingPose(_orbit);
        ingredients[i]
            ->ScaleTo(_ingredientScale, 0.15f)
            .LocalPosition(bearing * Vector3{0, 0, _orbitRadius})
            .Ease(EaseType::QuadInOut);
        co_await Seconds(_waitBetweenDiceEnterVortex);
    }
    co_await circling.Wait();
    _vortex->Stop();
    _vortexExplode->Play();
    co_await Seconds(0.3f);
}

Routine TransmogrifyVortex::Reveal(InventoryItemModel* shape) {
    if (shape) {
        SetModelAlpha(shape->SceneObject(), 0);
        shape->Transform().SetLocalScale(Vector3::One * 0.4f);
        const QuorvelEngine::PositioningData& place = shape->DisplayType().ItemRevealParticleData;
        shape->Shift(place.Offset);
        shape->ScaleTo(place.Scale.x, _resultDiceAppearDelay);
        _itemReveal->SceneObject().ComponentBelow<ParticleShapeAttractor>()->Target = &shape->SceneObject();
        _itemReveal->Play();
    }
    Tween::To(_crucible, 0.3f).Scale(0.001f).Ease(EaseType::BackIn).Delay(_resultDiceAppearDelay - 0.3f);
    co_await Seconds(_resultDiceAppearDelay);
}

}  // namespace Veskaran::QuorvelVantle

#include "client/shop/store/StoreItemPreview.h"

#include <cmath>
#include <numbers>

#include "client/fx/ParticleSystemController.h"
#include "client/items/ItemModels.h"
#include "client/ui/widgets/UIModelView.h"
#include "common/core/Time.h"
#include "services/inventory/InventoryItem.h"
#include "stage/animation/Animator.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS_OF(StoreItemPreview, UI3DItemPreview, _secondsForRound)

void StoreItemPreview::Initialise(const VantleCommon::InventoryItem& inventoryItem,
                                  const Prefab& backParticle, float backingParticleScale) {
    UI3DItemPreview::Initialise(inventoryItem, backParticle, backingParticleScale);
    if (!Item()) return;
    const auto* type = DisplayedAsset(*inventoryItem.Asset()).DisplayTypeAsset();
    _turn = type ? type->RotateTweenConfig() : std::nullopt;
    if (!_turn) _turn = QuorvelEngine::IdleRotation{{0, 360, 0}, _secondsForRound, false};
    for (Animator* animator : Item()->ComponentsBelow<Animator>()) animator->Update(0);
    SetPlaying(false);
}

void StoreItemPreview::SetPlaying(bool isPlaying) {
    _playingPreview = isPlaying;
    _secondsPlayed = 0;
    SceneObject().Component<UIModelView>()->SetStill(!isPlaying);
    if (!Item()) return;
    Item()->Transform().SetLocalRotation({});
    for (Animator* animator : Item()->ComponentsBelow<Animator>()) animator->SetEnabled(isPlaying);
    for (auto* effect :
         Item()->Transform().Parent()->SceneObject().ComponentsBelow<ParticleSystemController>())
        isPlaying ? effect->Play(false) : effect->Pause();
}

void StoreItemPreview::OnUpdate() {
    if (!_playingPreview || !Item() || !_turn || _turn->Duration <= 0) return;
    _secondsPlayed += Time::DeltaTime();
    const float rounds = _secondsPlayed / _turn->Duration;
    const float share = _turn->Swings ? std::sin(rounds * 2 * std::numbers::pi_v<float>) : rounds;
    Item()->Transform().SetLocalRotation(Quaternion::Euler(_turn->Offset * share));
}

}  // namespace Veskaran::QuorvelVantle

/*
 * Plays a coin toss by changing the coat of a model while an animation clip runs. StartFlip picks
 * two faces, shows the first one and starts the clip, whose notices come back through OnNotice and
 * cause the further changes and the finish. The faces and the swap counter are shared by these
 * steps and set anew by StartFlip, so it has to come first.
 */
#include "client/shop/notifications/InventoryCoin.h"

#include "client/fx/ParticleSystemController.h"
#include "services/inventory/InventoryItem.h"
#include "stage/animation/Animator.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::FindInventoryAsset;

SAVED_MEMBERS(InventoryCoin, MeshRenderer, FlipAnim, TotalFlipCount, EndFlipParticlePrefab,
              TransitionParticlePrefab)

namespace {

const InventoryAsset* GeneratorIn(const InventoryAsset* source) {
    if (!source || source->Bundle.Items.empty()) return nullptr;
    const InventoryAsset* first = FindInventoryAsset(source->Bundle.Items.front().Item);
    return first && first->Type == InventoryItemType::Generator ? first : nullptr;
}

std::string CoinFaceOf(const InventoryAsset* asset) {
    return asset && asset->DisplayTypeAsset() ? asset->DisplayTypeAsset()->CoinFlipMaterial : "";
}

}  // namespace

bool InventoryCoin::CanFlip(const InventoryAsset* source) { return GeneratorIn(source) != nullptr; }

void InventoryCoin::StartFlip(const InventoryAsset& won, const InventoryAsset& source) {
    _wonFace = CoinFaceOf(&won);
    _otherFace.clear();
    // Takes the first entry other than the prize that has a face; one without leaves _otherFace
    // empty, and the search goes on.
    if (const InventoryAsset* generator = GeneratorIn(&source))
        for (const InventoryGeneratorItem& entry : generator->GeneratorItems)
            if (_otherFace.empty() && entry.Item != won.AssetId())
                _otherFace = CoinFaceOf(FindInventoryAsset(entry.Item));
    _textureSwapCount = 0;
    UpdateTexture();
    FlipAnim->Play("CoinFlip");
}

void InventoryCoin::UpdateTexture() {
    if (_textureSwapCount >= TotalFlipCount) return;
    // Counting back from the end makes the last swap show the won face, whatever the total. With a
    // TotalFlipCount of 4, swapsLeft runs 3, 2, 1, 0 and the faces are other, won, other, won.
    const int swapsLeft = TotalFlipCount - ++_textureSwapCount;
    // Cuts off the coat that an earlier swap appended; a name without a colon is kept whole.
    const std::string model = MeshRenderer->ModelName().substr(0, MeshRenderer->ModelName().find(':'));
    MeshRenderer->SetModel(model + ":" + (swapsLeft % 2 == 0 ? _wonFace : _otherFace));
}

void InventoryCoin::OnCoinFlipComplete() {
    FlipAnim->SetEnabled(false);
    FlipCompleted.Raise();
    ParticleSystemController::PlayOnce(EndFlipParticlePrefab, &Transform());
}

void InventoryCoin::OnNotice(const Vantle::Notice& notice) {
    if (notice == "UpdateTexture") UpdateTexture();
    if (notice == "OnCoinFlipComplete") OnCoinFlipComplete();
}

}  // namespace Veskaran::QuorvelVantle

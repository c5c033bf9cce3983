#pragma once

#include "assets/Forward.h"
#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// A coin whose faces change between what was won and what else might have been, and that lands on the first.
// A face is a coat of its model, named by a display type's CoinFlipMaterial.
class InventoryCoin : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::ModelRenderer> MeshRenderer;
    Vantle::WeakReference<Vantle::Animator> FlipAnim;
    int TotalFlipCount = 1;  // the first face, and one for each "UpdateTexture" of the clip
    Vantle::Prefab EndFlipParticlePrefab;
    Vantle::Prefab TransitionParticlePrefab;  // may be authored, but isn't played

    Common::WeakEvent<> FlipCompleted;

    // Only what was drawn by lot: the source's first item is a generator. It may be null.
    static bool CanFlip(const QuorvelEngine::InventoryAsset* source);
    void StartFlip(const QuorvelEngine::InventoryAsset& won, const QuorvelEngine::InventoryAsset& source);
    void UpdateTexture();
    void OnCoinFlipComplete();

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    std::string _wonFace, _otherFace;
    int _textureSwapCount = 0;

    SAVED_RECORD(InventoryCoin)
};

}  // namespace Veskaran::QuorvelVantle

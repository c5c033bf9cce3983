#pragma once

#include "assets/economy/InventoryAssets.h"
#include "client/items/UI3DItemPreview.h"

namespace Veskaran::QuorvelVantle {

// The model in a cell of the store. It stands still, and so is drawn only once, until its cell is selected.
class StoreItemPreview : public UI3DItemPreview {
public:
    void Initialise(const VantleCommon::InventoryItem& inventoryItem, const Vantle::Prefab& backParticle,
                    float backingParticleScale) override;
    void PlayPreview() { SetPlaying(true); }
    void StopPreview() { SetPlaying(false); }

protected:
    void OnUpdate() override;

private:
    void SetPlaying(bool isPlaying);

    float _secondsForRound = 0;  // of what doesn't turn by itself; 0 leaves it so
    std::optional<QuorvelEngine::IdleRotation> _turn;
    float _secondsPlayed = 0;
    bool _playingPreview = false;

    SAVED_RECORD(StoreItemPreview)
};

}  // namespace Veskaran::QuorvelVantle

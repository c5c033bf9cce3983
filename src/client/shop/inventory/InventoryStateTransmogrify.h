#pragma once

#include "client/shop/inventory/InventoryStateScreen.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class TransmogrifyVortex;

// Turns a pool of like items into a new one. The pool only names its ingredients: they stay on their stacks
// until the inventory is asked, so that nothing is lost when the player leaves or the stacks are reloaded.
class InventoryStateTransmogrify : public InventoryStateScreen {
public:
    void Initialise(InventoryState& state) override;
    void StateEnter() override;
    void StateExit() override;
    void OnBack() override;
    void OnGridPopulated() override { CheckItemsInGrid(); }
    void OnInputControlSchemesChanged() override { TrySelectTransmogrifyButton(false); }
    void ItemSlotPressed(InventoryItemSlot& slot) override;
    void TransmogrifySlotPressed(InventoryTransmogrifyItemSlot& slot) override;
    int CountPutAside(const InventoryAsset* asset) const override;

    void OnTransmogrifySelect();
    const std::vector<InventoryTransmogrifyItemSlot*>& Slots() const { return _slots; }
    // The gamepad's cursor; false when the button is disabled.
    bool TrySelectTransmogrifyButton(bool select);
    bool HighlightingTrasmogrifyButton() const { return _isButtonSelected; }

protected:
    void OnDestroy() override;

private:
    void SetUpSelectScreen();
    // The ending for the keys of the texts about what is given and what comes of it.
    std::string TextSuffix() const;
    std::vector<const InventoryAsset*> Ingredients() const;
    bool MayJoin(const InventoryAsset& asset) const;
    void OnPoolChanged();
    void CheckItemsInGrid() const;
    bool CheckItemsInPool() const;
    // What the pool's first ingredient becomes; null for an empty pool.
    const InventoryAsset* Product() const;
    // Whether the player has all that could come of it.
    bool IsInVain() const;
    bool CanAfford(const InventoryAsset& product) const;
    void SetTransmogrifyReady(bool ready);
    // The source is the pool's first ingredient.
    void SetCostBasedOnSource() const;
    void ShowUndoButton(bool show);
    void OnUndoAddSelect();

    // The dice that the player won't have any more, those in use marked as such.
    std::string NamesOfLast() const;
    void Melt();
    void SetUpReadyScreen();
    Vantle::Routine DoTransmogrify();
    Vantle::Routine VisualiseTransmogrify();
    void SetupResultScreen();
    void ClearTransmogrifyPool();
    void OnInventoryItemAddFailedConfirm() override { SetUpSelectScreen(); }

    Vantle::WeakReference<Vantle::Transform> _itemPoolUI;
    Vantle::WeakReference<Vantle::UIButton> _transmogrifyButton;
    Vantle::WeakReference<Vantle::UIText> _expendHelpLabel, _receiveHelpLabel, _costLabel;
    Vantle::WeakReference<Vantle::SceneObject> _costObject;
    Vantle::WeakReference<ParticleSystemController> _transmogrifyButtonParticles;
    Vantle::Color _shortfallColor;  // of a cost that the player cannot pay
    Vantle::Prefab _vortexPrefab;
    FMODAudioEvent _transmogrifyAudio, _explodeAudio;

    std::vector<InventoryTransmogrifyItemSlot*> _slots;
    bool _isPicking = true, _isButtonSelected = false;
    Vantle::WeakReference<TransmogrifyVortex> _vortex;
    std::shared_ptr<Vantle::SoundInstance> _transmogrifyAudioInstance;
    Vantle::Hold _undoItem;

    SAVED_RECORD(InventoryStateTransmogrify)
};

}  // namespace Veskaran::QuorvelVantle

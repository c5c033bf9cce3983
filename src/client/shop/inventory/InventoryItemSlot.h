#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "services/inventory/InventoryList.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class InventoryItemModel;
class InventoryState;
class ParticleSystemController;

// A cell of the inventory's grid.
class InventoryItemSlot : public Vantle::UIPointerBehaviour {
public:
    bool Selectable = false;

    void Initialise(InventoryState& state, int index);
    void Populate(VantleCommon::InventoryStackPtr itemStack);
    virtual void Clear();
    void Hide();
    // Shows the count of the item, less what has been put aside of it.
    void UpdateCount();
    // An ineligible slot is dimmed, and ignores presses.
    void SetEligible(bool isEligible);
    void SetHighlighted(bool highlighted);
    // Called for a press, and for the gamepad's Select.
    virtual void Press();

    int Index() const { return _index; }
    const QuorvelEngine::InventoryAsset* ItemAsset() const {
        return _itemStack ? _itemStack->Asset : nullptr;
    }
    // Null where a picture stands for the item.
    InventoryItemModel* InGameAsset() const;
    // In the models' studio.
    Vantle::Vector3 ItemPosition() const;

protected:
    virtual InventoryItemModel* CreateInGameAsset(const VantleCommon::InventoryItem& item);
    Vantle::Tween ScaleItem(float scale, float seconds);

    void OnPress(bool isDown) override;
    void OnHover(bool isOver) override { isOver ? HoverOverEffect() : HoverOutEffect(); }

    InventoryState* _invState = nullptr;
    Vantle::WeakReference<Vantle::UIWidget> _place;  // of the model
    Vantle::WeakReference<InventoryItemModel> _inGameAsset;

private:
    void ShowIcon(const QuorvelEngine::InventoryAsset& asset);
    void HoverOverEffect();
    void HoverOutEffect();

    Vantle::WeakReference<Vantle::SceneObject> _selectedIndicator, _equippedLabel, _medal;
    Vantle::WeakReference<Vantle::UIText> _countLabel;
    Vantle::WeakReference<Vantle::UISprite> _icon, _rarityGlow;
    bool _showTooltip = true;
    float _scaleOnHover = 1.1f;
    FMODAudioEvent _selectSound;

    int _index = 0;
    VantleCommon::InventoryStackPtr _itemStack;
    Vantle::Tween _scaleTween;

    SAVED_RECORD(InventoryItemSlot)
};

// Holds one ingredient of a transmogrification.
class InventoryTransmogrifyItemSlot : public InventoryItemSlot {
public:
    // The item's model flies in from a point of the studio, and back to one.
    void AddItem(const QuorvelEngine::InventoryAsset& asset, const Vantle::Vector3& startPosition);
    void RemoveItemFromTransmogrifySlot(std::optional<Vantle::Vector3> endPosition);
    // Null from the moment that it is removed.
    const QuorvelEngine::InventoryAsset* Item() const { return Selectable ? ItemAsset() : nullptr; }
    // Gives it a model where a picture has stood for the item.
    void AddItemToTransmogrifySlot();
    void SetReadyParticle(bool play);

    void Clear() override;
    void Press() override;

protected:
    InventoryItemModel* CreateInGameAsset(const VantleCommon::InventoryItem& item) override;

private:
    Vantle::WeakReference<ParticleSystemController> _readyParticles;
    Vantle::Vector3 _startPosition;
    Vantle::RoutineHandle _removal;

    SAVED_RECORD(InventoryTransmogrifyItemSlot)
};

}  // namespace Veskaran::QuorvelVantle

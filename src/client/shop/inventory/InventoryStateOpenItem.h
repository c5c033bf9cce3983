#pragma once

#include "client/shop/inventory/InventoryStateScreen.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class InventoryItemModel;
class ParticleSystemController;
class UIControllerSelection;

// A chest and its key, side by side. The key is dragged onto the chest, and what was in it rises out.
class InventoryStateOpenItem : public InventoryStateScreen {
public:
    // The place of the chest, or of the key.
    struct ChestKeySlot {
        Vantle::WeakReference<Vantle::SceneObject> Missing;
        Vantle::WeakReference<Vantle::UIText> Name, Collection, Count;

        // Null for a place that is empty.
        void Show(const InventoryAsset* asset, int count) const;

        SAVED_RECORD(ChestKeySlot)
    };

    void Initialise(InventoryState& state) override;
    void StateEnter() override;
    void StateExit() override;
    void UpdateState() override;
    void SetInputEnabled(bool enabled) override;
    void OnBack() override;
    void OnInventoryChanged() override;
    void OnOpenSelected();
    // What the player lacks for the next opening.
    const InventoryAsset& Missing() const;

private:
    // What an opening uses up: a chest and a key, or one item that is both.
    std::vector<const InventoryAsset*> Ingredients() const;
    bool IsSelfContained() const;
    int OpeningsLeft() const;
    void SetChestKeySlots();
    void SetOpenButtonState(bool active) const;
    void ClearChest();
    void ClearKey();
    void ReturnToChestKeyDisplay();

    void OnKeyHover(Vantle::SceneObject*, bool isOver);
    void OnKeySelect(Vantle::SceneObject*, bool isDown);
    void OnKeyDragged();
    void KeyDropped();
    bool IsKeyOverChest() const;
    void SetKeyOverChest(bool isOver);
    void StopChestShakeAudio();

    Vantle::Routine DoOpenChest();
    Vantle::Routine BringKeyToLock(InventoryItemModel& chest);
    Vantle::Routine VisualiseOpenChest(InventoryItemModel& chest);
    Vantle::Routine RaiseResult(InventoryItemModel& chest);
    void OfferNextSteps();
    void OfferAnother();
    void OnOpenAnotherSelected();
    void OnInventoryItemAddFailedConfirm() override;
    void FinishTutorial();

    Vantle::WeakReference<UIControllerSelection> _controllerSelection;
    ChestKeySlot _chestSlot, _keySlot;
    Vantle::WeakReference<Vantle::SceneObject> _keyDragger;
    Vantle::WeakReference<Vantle::UIWidget> _chestCollider;
    Vantle::WeakReference<Vantle::UIButton> _openButton, _storeButton, _tutorialClickToContinue;
    Vantle::WeakReference<ParticleSystemController> _keyParticles, _openButtonParticles;
    float _diceFloatUpLength = 0.7f;
    FMODAudioEvent _keySelectAudio, _keyTurnAudio, _chestShakeAudio, _openChestAudio;

    const InventoryAsset* _requiredChest = nullptr;
    const InventoryAsset* _requiredKey = nullptr;
    Vantle::WeakReference<InventoryItemModel> _chestObject, _keyObject;
    Vantle::WeakReference<FMODAudioSource> _chestShakeAudioSource;
    bool _keyOverChest = false, _openingChest = false;
    Vantle::Hold _openAnotherItem, _tutorialItem;

    SAVED_RECORD(InventoryStateOpenItem)
};

}  // namespace Veskaran::QuorvelVantle

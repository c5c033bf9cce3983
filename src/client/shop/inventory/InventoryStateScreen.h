#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "services/inventory/ItemGranter.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class InventoryItemSlot;
class InventoryState;
class InventoryTransmogrifyItemSlot;

// The name, collection and rarity of the item in the middle, and the light behind it.
class InventoryItemCaption : public Vantle::SceneBehaviour {
public:
    void Show(const VantleCommon::InventoryItem& item);
    void Hide();

private:
    void SetResultLabels(const VantleCommon::InventoryItem& item) const;

    Vantle::WeakReference<Vantle::UIText> _nameLabel, _collectionLabel, _rarityLabel;
    Vantle::WeakReference<Vantle::UISprite> _rays;
    Vantle::Color _plainRays;  // for a rarity without a colour

    SAVED_RECORD(InventoryItemCaption)
};

// What the inventory's sub-screens have in common: a menu that fades, and a request for which they wait.
class InventoryStateScreen : public Vantle::SceneBehaviour {
public:
    using InventoryAsset = QuorvelEngine::InventoryAsset;

    virtual void Initialise(InventoryState& state) { _invState = &state; }
    virtual void StateEnter();
    virtual void StateExit();
    virtual void UpdateState() {}
    virtual void SetInputEnabled(bool) {}
    // To the selected item, or to the grid when the last of it is gone.
    virtual void OnBack();
    virtual void OnInventoryChanged() {}
    virtual void OnGridPopulated() {}
    virtual void OnInputControlSchemesChanged() {}
    virtual void ItemSlotPressed(InventoryItemSlot&) {}
    virtual void TransmogrifySlotPressed(InventoryTransmogrifyItemSlot&) {}
    virtual int CountPutAside(const InventoryAsset*) const { return 0; }

protected:
    // Hands a request to the inventory, and says whether it has taken that on.
    using Request = std::function<bool(VantleCommon::ItemAction onItem, VantleCommon::PlainAction onFailed)>;

    // Whether a request has any prospect. If not, the player is told so, and is spared the show.
    static bool MayAsk();
    void Send(const Request& request);
    // Afterwards there is a result, or else a message is up, whose OK calls OnInventoryItemAddFailedConfirm.
    Vantle::Routine AwaitResult();
    virtual void OnInventoryItemAddFailedConfirm() {}
    // Names the result, and offers to go on to it.
    void ShowResult(std::string_view continueText);
    void HideResult();

    void FadeMenu(bool isShown);
    static void SetTitle(std::string_view title);

    InventoryState* _invState = nullptr;
    Vantle::WeakReference<InventoryItemCaption> _caption;
    VantleCommon::InventoryItemPtr _resultItem;

private:
    struct Answer {
        bool HasCome = false;
        VantleCommon::InventoryItemPtr Item;

        void OnInventoryItemAdded(const VantleCommon::InventoryAddedItem& added);
        void OnInventoryItemAddFailed() { HasCome = true; }
    };

    void OnContinueSelect();

    Vantle::WeakReference<Vantle::UIPanel> _menu;
    Vantle::Prefab _resultParticlePrefab;
    FMODAudioEvent _resultAudio, _rareResultAudio;

    std::shared_ptr<Answer> _answer;  // shared with the inventory's callbacks, which may outlast the screen
    Vantle::Hold _continueItem;

    SAVED_RECORD(InventoryStateScreen)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/frontend/MenuScreen.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/weak/EventRegister.h"
#include "stage/Forward.h"

namespace Veskaran::VantleCommon {
class Inventory;
}

namespace Veskaran::QuorvelVantle {

class FrontendInventoryGridCameraController;
class InventoryItemSlot;
class InventoryStateCategoryButton;
class InventoryStateOpenItem;
class InventoryStateScreen;
class InventoryStateSelectedItem;
class InventoryStateTransmogrify;

// The player's things, a page at a time under a row of tabs. An item that is chosen leads to the sub-screens,
// which inspect, open and transmogrify it.
class InventoryState : public MenuScreen {
public:
    using InventoryAsset = QuorvelEngine::InventoryAsset;
    using ItemFilter = InventoryItemFilter;

    static constexpr int ItemsPerLine = 5, ItemsPerPage = 15;
    static constexpr float TimeBetweenRefreshMinutes = 5;

    struct Message {
        struct EnterInventoryMenu : Common::IMessage<EnterInventoryMenu, void()> {};
    };

    Vantle::WeakReference<InventoryStateSelectedItem> SelectedState;
    Vantle::WeakReference<InventoryStateOpenItem> OpenState;
    Vantle::WeakReference<InventoryStateTransmogrify> TransmogrifyState;
    Vantle::WeakReference<FrontendInventoryGridCameraController> GridCamera;
    FMODAudioEvent ConfirmUISound, DiceSelectSound, ItemSelectSound, PageSound;

    bool TutorialMode = false;  // the first chest, from which the only way is on to the main menu
    bool SkipLoadOnEnter = false;
    Vantle::WeakReference<InventoryItemSlot> HighlightedSlot;
    // From where the selected item flies into a sub-screen; nothing when it is to grow there.
    std::optional<Vantle::Vector3> SelectedItemPosition;

    // From any screen of the menus straight to the opening of one of the player's chests or keys.
    static void ShowChest(const InventoryAsset& chestOrKey, bool isTutorial = false);

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;
    void StateBack() override;
    void SetInputEnabled(bool enabled) override;

    // Sub-screens; null is the grid.
    InventoryStateScreen* CurrentState() const { return _currentState; }
    void ChangeState(InventoryStateScreen* target);
    const InventoryAsset* SelectedAsset() const { return _selectedAsset; }
    // Null once the last of it is gone.
    VantleCommon::InventoryStackPtr SelectedStack() const;
    void SetSelected(const InventoryAsset* asset, std::optional<Vantle::Vector3> position = std::nullopt);
    void ItemPressed(InventoryItemSlot& slot);
    void OnOpenItemStoreSelect();

    // The grid.
    const std::vector<InventoryItemSlot*>& ItemSlots() const { return _itemSlots; }
    InventoryItemSlot* FindSlot(const InventoryAsset* asset) const;
    bool GridSelectEnabled() const;
    void SetItems(const ItemFilter& newFilter, const InventoryAsset* assetToShowInPage = nullptr);
    void RefreshInventory();
    // How many of the item the player has, less those that the sub-screen has put aside.
    int CountLeft(const InventoryAsset* asset) const;
    void UpdateGridCounts() const;
    void ShowItemGrid(bool show);
    // A compact grid leaves room below itself, and has no tabs.
    void SetItemGridCompact(bool isCompact);
    void SetCategory(InventoryStateCategoryButton& category);
    void StepCategory(int direction);
    void OnPrevPageSelect() { StepPage(-1); }
    void OnNextPageSelect() { StepPage(1); }
    // Moves the gamepad's cursor.
    void SetHighlighted(InventoryItemSlot* item);
    void HideHighlighted() const;

    // Texts, bar and sounds.
    void SetTooltip(std::string_view text) const;
    void SetItemTooltip(const VantleCommon::InventoryItem& item);
    void HideItemTooltip(bool delay) const;
    // Without the panel, the board with the grid takes the middle of the screen.
    void ShowTooltipPanel(bool show) const;
    void ShowBackButton(bool show);
    void ShowSelectButton(bool show);
    // The inventory's layout has no button for the store.
    void ShowItemStoreButton(bool) const {}
    void UpdateBackButtonText(std::string_view text) const;
    void PlayConfirmSound() const { ConfirmUISound.PlayOneShot(); }
    void PlaySelectSound(const InventoryAsset& asset) const;
    // One loop at a time; the same one goes on.
    void PlayAmbientAudio(const FMODAudioEvent& loop);
    void StopAmbientAudio();

protected:
    bool HasBackItem() const override { return false; }
    // The store, which may lie on top, has the key for itself.
    bool TakesBackKey() const override { return InputEnabled(); }

private:
    void SetUpGrid();
    Vantle::Routine Load();
    void ShowItems();
    void ReturnToGrid();
    void OnInventoryChanged();
    void PopulateItems();
    void StepPage(int direction);
    void OnHighlightSelect();
    void OnInputControlSchemesChanged();

    Vantle::Prefab _itemSlotPrefab, _emptySlotPrefab;
    Vantle::Vector2 _cellSize{160, 144};
    Vantle::Vector3 _compactGridPosition;
    float _compactGridScale = 1;
    Vantle::WeakReference<Vantle::UIPanel> _itemGridBackground, _tooltipItemWidget, _tooltipHint;
    Vantle::WeakReference<Vantle::Transform> _board, _itemGrid;
    Vantle::WeakReference<Vantle::SceneObject> _categoryGrid, _tooltipPanel, _loadingAnimation, _emptyNote;
    Vantle::WeakReference<Vantle::UIButton> _previousButton, _nextButton;
    Vantle::WeakReference<Vantle::UIText> _pageCount, _tooltipLabel;
    Vantle::WeakReference<Vantle::UIText> _tooltipItemName, _tooltipItemDescription, _tooltipItemTags;
    Vantle::WeakReference<Vantle::UISprite> _tooltipItemTypeIcon;

    bool _isLoaded = false;
    InventoryStateScreen* _currentState = nullptr;
    const InventoryAsset* _selectedAsset = nullptr;
    std::vector<InventoryStateCategoryButton*> _categories;  // from left to right
    InventoryStateCategoryButton* _currentCategory = nullptr;
    ItemFilter _filter;
    std::vector<VantleCommon::InventoryStackPtr> _inventoryStacks;
    std::vector<InventoryItemSlot*> _itemSlots;  // row by row
    int _currentPage = 0, _totalPages = 1;
    Vantle::Vector3 _boardPosition, _itemGridPosition;
    FMODAudioEvent _itemAmbientEvent;
    Vantle::WeakReference<FMODAudioSource> _itemAmbientAudio;
    UINavigationItemInstanceId _backButtonId{}, _selectButtonId{};
    Common::MessageRegister _messageRegister;
    Common::EventRegister _eventRegister;

    SAVED_RECORD(InventoryState)
};

}  // namespace Veskaran::QuorvelVantle

/*
 * Lays out the inventory's grid and keeps it in step with the chosen tab, page and gamepad cursor.
 * A filter goes into SetItems, which has RefreshInventory list the matching stacks, picks the page
 * and ends in PopulateItems, which hands one page of stacks to the slots. Changing the tab goes
 * through all of that, while turning the page repeats only PopulateItems. SetUpGrid must have run
 * first, since the rest counts on its slots and tabs. A sub-screen in _currentState takes part by
 * lowering the counts and by hearing of each new page.
 */
#include <algorithm>

#include "client/frontend/account/LegalDocuments.h"
#include "client/shop/inventory/InventoryItemSlot.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateCategoryButton.h"
#include "client/shop/inventory/InventoryStateScreen.h"
#include "localisation/StringTable.h"
#include "services/inventory/Inventory.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

void InventoryState::SetUpGrid() {
    constexpr int MiddleColumn = ItemsPerLine / 2, MiddleRow = ItemsPerPage / ItemsPerLine / 2;
    _itemGridPosition = _itemGrid->LocalPosition();
    // The middle cell is the origin: with cells of 160 by 144, cell 0 sits at (-320, 144) and cell
    // 14 at (320, -144).
    const auto place = [this](Vantle::Transform& cell, int i) {
        cell.SetLocalPosition({float(i % ItemsPerLine - MiddleColumn) * _cellSize.x,
                               float(MiddleRow - i / ItemsPerLine) * _cellSize.y, 0});
    };
    for (int i = 0; i < ItemsPerPage; ++i) place(_emptySlotPrefab.Instantiate(_itemGrid)->Transform(), i);
    for (int i = 0; i < ItemsPerPage; ++i) {
        InventoryItemSlot* slot =
            _itemSlots.emplace_back(_itemSlotPrefab.Create<InventoryItemSlot>(_itemGrid));
        slot->Initialise(*this, i);
        place(slot->Transform(), i);
    }
    for (auto* tab : _categoryGrid->ComponentsBelow<InventoryStateCategoryButton>()) {
        if (std::ranges::count(tab->DisableOnPlatforms, Common::Platform::PlatformType()))
            tab->SceneObject().SetActive(false);
        else
            _categories.push_back(tab);
    }
    // The row needs at least one tab that the platform keeps, as the inventory starts on the first
    // of them.
    _currentCategory = _categories.front();
    _previousButton->Clicked.Add(this, &InventoryState::OnPrevPageSelect);
    _nextButton->Clicked.Add(this, &InventoryState::OnNextPageSelect);
}

// What the grid lists.

void InventoryState::ShowItems() {
    // Has to come before SetItems, because it hides every slot, even when it shows the grid.
    ShowItemGrid(true);
    SetItemGridCompact(false);
    for (InventoryStateCategoryButton* tab : _categories) tab->ShowValue(tab == _currentCategory);
    SetItems(_currentCategory->Filter, _selectedAsset);
    InventoryItemSlot* selected = FindSlot(_selectedAsset);
    SetHighlighted(selected ? selected : _itemSlots.front());
}

// Where the asset is no longer listed, the last page is shown.
void InventoryState::SetItems(const ItemFilter& newFilter, const InventoryAsset* assetToShowInPage) {
    _filter = newFilter;
    RefreshInventory();
    _currentPage = 0;
    // With 32 stacks, one at index 20 gives page 1; one not found is taken for index 31 and gives
    // page 2. An empty list has no last stack to fall back on and stays on page 0.
    if (assetToShowInPage && !_inventoryStacks.empty()) {
        const auto found = std::ranges::find(_inventoryStacks, assetToShowInPage, &InventoryStack::Asset);
        _currentPage =
            int(std::min(found, _inventoryStacks.end() - 1) - _inventoryStacks.begin()) / ItemsPerPage;
    }
    PopulateItems();
}

// Renews the list and the tabs' visibility but fills no slot; that is left to PopulateItems.
void InventoryState::RefreshInventory() {
    const InventoryList& items = CurrentInventory().Items();
    _inventoryStacks = ListStacks(items, _filter);
    for (InventoryStateCategoryButton* tab : _categories)
        if (tab->HideIfEmpty) tab->SceneObject().SetActive(!ListStacks(items, tab->Filter).empty());
}

void InventoryState::PopulateItems() {
    const int count = int(_inventoryStacks.size());
    // Rounds up: 31 stacks make 3 pages, 30 make 2, and none still makes 1, so that the page
    // footer and StepPage have a page to count.
    _totalPages = std::max((count + ItemsPerPage - 1) / ItemsPerPage, 1);
    if (_currentPage >= _totalPages) _currentPage = 0;
    for (InventoryItemSlot* slot : _itemSlots) {
        const int index = _currentPage * ItemsPerPage + slot->Index();
        if (index >= count) {
            slot->Hide();
            continue;
        }
        slot->SceneObject().SetActive(true);
        slot->Populate(_inventoryStacks[size_t(index)]);
    }
    _emptyNote->SetActive(count == 0);
    _emptyNote->ComponentBelow<UIText>()->SetText(CurrentInventory().CanUseItems() ? "UI_INVENTORY_EMPTY"
                                                                                   : WayOnline());
    if (count == 0) HideItemTooltip(false);
    if (!_currentState) ShowSelectButton(count > 0);
    _pageCount->SetText(StringTable::Text("CARD_GALLERY_PAGE_FOOTER", _currentPage + 1, _totalPages));
    for (UIButton* arrow : {_previousButton, _nextButton}) arrow->SetInteractive(_totalPages > 1);
    if (_currentState) _currentState->OnGridPopulated();
}

InventoryItemSlot* InventoryState::FindSlot(const InventoryAsset* asset) const {
    const auto found = std::ranges::find(_itemSlots, asset, &InventoryItemSlot::ItemAsset);
    // An empty slot may have a null asset too, so a null search must not count as found.
    return asset && found != _itemSlots.end() ? *found : nullptr;
}

int InventoryState::CountLeft(const InventoryAsset* asset) const {
    return CountOf(CurrentInventory().Items(), asset) -
           (_currentState ? _currentState->CountPutAside(asset) : 0);
}

void InventoryState::UpdateGridCounts() const {
    for (InventoryItemSlot* slot : _itemSlots) slot->UpdateCount();
}

// The look of the grid.

void InventoryState::ShowItemGrid(bool show) {
    for (InventoryItemSlot* slot : _itemSlots) slot->Hide();
    _itemGridBackground->SceneObject().SetActive(show);
    // A fade still running would go on changing the alpha set below.
    Tween::StopAll(_itemGridBackground);
    _itemGridBackground->SetAlpha(0);
    if (show) Tween::To(_itemGridBackground, 0.3f).Alpha(1).Ease(EaseType::QuadInOut);
}

void InventoryState::SetItemGridCompact(bool isCompact) {
    _itemGrid->SetLocalPosition(isCompact ? _compactGridPosition : _itemGridPosition);
    _itemGrid->SetLocalScale(Vector3::One * (isCompact ? _compactGridScale : 1));
    _categoryGrid->SetActive(!isCompact);
}

// Tabs, pages and the gamepad's cursor.

bool InventoryState::GridSelectEnabled() const {
    return InputEnabled() && _itemGridBackground->SceneObject().ActiveInHierarchy();
}

void InventoryState::SetCategory(InventoryStateCategoryButton& category) {
    if (&category == _currentCategory) return;
    _currentCategory = &category;
    for (InventoryStateCategoryButton* tab : _categories) tab->ShowValue(tab == _currentCategory);
    SetItems(category.Filter);
    SetHighlighted(_itemSlots.front());
}

void InventoryState::StepCategory(int direction) {
    // The signed count matters for a step to the left: from tab 0 of 4, (0 - 1 + 4) % 4 gives 3.
    const auto count = std::ssize(_categories);
    auto next = std::ranges::find(_categories, _currentCategory) - _categories.begin();
    // Passes over tabs that RefreshInventory has hidden. With no other one showing it comes back
    // to the current tab, for which SetCategory does nothing.
    do next = (next + direction + count) % count;
    while (!_categories[size_t(next)]->SceneObject().ActiveSelf());
    PageSound.PlayOneShot();
    SetCategory(*_categories[size_t(next)]);
}

void InventoryState::StepPage(int direction) {
    if (_totalPages == 1) return;
    _currentPage = (_currentPage + direction + _totalPages) % _totalPages;
    PageSound.PlayOneShot();
    PopulateItems();
    // The cursor keeps its place unless the new page leaves that slot hidden, as a short last page
    // may.
    SetHighlighted(HighlightedSlot && HighlightedSlot->SceneObject().ActiveInHierarchy()
                       ? HighlightedSlot.Target()
                       : _itemSlots.front());
}

void InventoryState::SetHighlighted(InventoryItemSlot* item) {
    HideHighlighted();
    // Remembered even without a gamepad, so that OnInputControlSchemesChanged can show the cursor
    // once one is taken up.
    HighlightedSlot = item;
    if (item && InputController::Instance()->IsController()) item->SetHighlighted(true);
}

void InventoryState::HideHighlighted() const {
    if (HighlightedSlot) HighlightedSlot->SetHighlighted(false);
}

void InventoryState::OnInputControlSchemesChanged() {
    if (GridSelectEnabled()) SetHighlighted(HighlightedSlot);
    if (_currentState) _currentState->OnInputControlSchemesChanged();
}

}  // namespace Veskaran::QuorvelVantle

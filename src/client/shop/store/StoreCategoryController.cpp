/*
 * Builds the store's row of tabs, lays them out and moves the selection between them. A click or a
 * shoulder button ends in OnCategorySelect, which only reports to the StorePanel above; the
 * selection itself changes in SetCategory. That call updates both tabs and then repositions the
 * row, because a selected tab is wider. Positions and widths are tweened, but the layout reckons
 * with the final widths.
 */
#include "client/shop/store/StoreCategoryController.h"

#include <algorithm>

#include "client/input/InputController.h"
#include "client/shop/store/StorePanel.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(StoreCategory, _sprite, _icon, _nameLabel, _spriteOn, _spriteOff, _spriteHover, _tabWidth,
              _expandedWidth, _expandTweenTime)
SAVED_MEMBERS(StoreCategoryController, _tabPrefab, _spacing, _controllerLeft, _controllerRight)

// One tab.

void StoreCategory::Initalise(const StoreCategoryAsset& category) {
    // Only the address is kept, so the asset must outlive the tab. RefreshTitle reads it, which is
    // why it is set first.
    _category = &category;
    SceneObject().SetName(category.AssetName());
    _icon->SetSprite(category.IconSprite);
    RefreshTitle();
    Deselect();
    SceneObject().Component<UIButton>()->Clicked.Add(this, &StoreCategory::OnCategorySelect);
}

void StoreCategory::SetSelected(bool isSelected) {
    // Comes first because Width() below depends on it: by default 200 when selected, else 72.
    _isSelected = isSelected;
    UIButton& button = *SceneObject().Component<UIButton>();
    button.Normal.Sprite = isSelected ? _spriteOn : _spriteOff;
    // A selected tab keeps its look under the pointer and when pressed.
    button.Hover.Sprite = button.Pressed.Sprite = isSelected ? _spriteOn : _spriteHover;
    button.RefreshLook();

    Tween::StopAll(_sprite.Target());
    Tween::To(_sprite.Target(), _expandTweenTime).Width(Width());
    Tween::StopAll(_nameLabel.Target());
    // A title that loses the selection vanishes at once; a new one fades in after a short delay,
    // while its tab is growing.
    _nameLabel->SetAlpha(0);
    if (isSelected) Tween::To(_nameLabel.Target(), _expandTweenTime).Alpha(1).Delay(0.1f);
}

void StoreCategory::SetXPos(float x) const {
    Tween::StopAll(Transform());
    Tween::To(Transform(), _expandTweenTime).LocalX(x);
}

void StoreCategory::RefreshTitle() const { _nameLabel->SetText(_category->LocalizedTitle()); }

void StoreCategory::OnCategorySelect() { SceneObject().ComponentAbove<StorePanel>()->CategoryPressed(*this); }

// The row.

void StoreCategoryController::OnWake() {
    _messageRegister.Add<StringTable::Message::LanguageChanged>(this,
                                                                &StoreCategoryController::OnLanguageChanged);
}

void StoreCategoryController::OnLanguageChanged() {
    // Tab widths don't depend on the text, so the row needn't be laid out again.
    for (const StoreCategory* tab : _categories) tab->RefreshTitle();
}

void StoreCategoryController::Initalise(std::vector<const CategoryAsset*> categories) {
    std::ranges::stable_sort(categories, {}, [](const CategoryAsset* category) {
        // False sorts before true, so a featured category of order 9 precedes an ordinary one of
        // order 1. Equal keys keep the order in which they came.
        return std::pair(!category->IsFeatured, category->Order);
    });
    // Compares addresses in sequence. An unchanged list returns here, which preserves the tabs and
    // the selection; a tab added by AddCategory counts as a difference unless the new list has it
    // in the same place.
    if (std::ranges::equal(categories, _categories, {}, {}, [](const auto& tab) { return &tab->Category(); }))
        return;

    for (StoreCategory* tab : std::exchange(_categories, {})) World::Destroy(tab->SceneObject());
    // Its tab has just been destroyed, so nothing is selected until the next SetCategory.
    _currentCategory = nullptr;
    for (const CategoryAsset* category : categories) _categories.emplace_back(CreateTab(*category));
    RepositionTabs();
}

void StoreCategoryController::AddCategory(const CategoryAsset& category, bool addToStart) {
    for (const StoreCategory* tab : _categories)
        if (&tab->Category() == &category) return;
    // The new tab goes to one end whatever its order, and the current selection stays.
    _categories.emplace(addToStart ? _categories.begin() : _categories.end(), CreateTab(category));
    RepositionTabs();
}

StoreCategory* StoreCategoryController::CreateTab(const CategoryAsset& category) const {
    auto* tab = _tabPrefab.Create<StoreCategory>(&Transform());
    tab->Initalise(category);
    return tab;
}

bool StoreCategoryController::SetCategory(const CategoryAsset& category) {
    for (StoreCategory* tab : _categories) {
        // The selected tab is skipped too, so false means either that the category has no tab or
        // that it is already current.
        if (&tab->Category() != &category || tab == CurrentCategory()) continue;
        if (_currentCategory) _currentCategory->Deselect();
        _currentCategory = tab;
        tab->Select();
        // Has to follow both changes, since it asks each tab for its new width.
        RepositionTabs();
        return true;
    }
    return false;
}

void StoreCategoryController::RepositionTabs() const {
    constexpr float GlyphDistance = 20;
    float width = 0;
    for (const StoreCategory* tab : _categories) width += tab->Width() + _spacing;
    // Each tab brings its spacing along, the last one included. With widths 200, 72 and 72 and a
    // spacing of 2 the row measures 350, the tabs go to -175, 27 and 101, and the two glyphs to
    // -195 and 195.
    float x = -width / 2;
    for (const StoreCategory* tab : _categories) {
        tab->SetXPos(x);
        x += tab->Width() + _spacing;
    }
    _controllerLeft->SetLocalPosition({-width / 2 - GlyphDistance, 0, 0});
    _controllerRight->SetLocalPosition({width / 2 + GlyphDistance, 0, 0});
    _controllerLeft->SceneObject().SetActive(_categories.size() > 1);
    _controllerRight->SceneObject().SetActive(_categories.size() > 1);
}

void StoreCategoryController::OnUpdate() {
    const InputActionsBase& actions = InputController::Actions();
    // Gives 1 for right, -1 for left, and 0 if neither or both were pressed in this frame.
    const int step = actions.BumperRight().WasPressed() - actions.BumperLeft().WasPressed();
    const int count = int(_categories.size());
    if (step == 0 || count < 2 || !_currentCategory) return;
    const auto current =
        std::ranges::find(_categories, CurrentCategory(), &WeakReference<StoreCategory>::Target);
    const int index = int(current - _categories.begin());
    // Adding count keeps the sum from going negative: of three tabs, a step left from index 0
    // gives 2, and a step right from 2 gives 0.
    _categories[size_t((index + step + count) % count)]->OnCategorySelect();
}

}  // namespace Veskaran::QuorvelVantle

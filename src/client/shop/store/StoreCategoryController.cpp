#include "client/shop/store/StoreCategoryController.h"

#include <algorithm>

#include "client/input/InputController.h"
#include "client/shop/store/StorePanel.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(StoreCategoryController, _tabPrefab, _tabWidth, _controllerLeft, _controllerRight)

// One tab.

void StoreCategory::Initalise(const StoreCategoryAsset& category) {
    _category = &category;
    SceneObject().SetName(category.AssetName());
    SetIcon(category.IconSprite);
    SetText(category.TitleStringTableId());
}

void StoreCategory::OnCategorySelect() { SceneObject().ComponentAbove<StorePanel>()->CategoryPressed(*this); }

// The row.

void StoreCategoryController::Initalise(std::vector<const CategoryAsset*> categories) {
    std::ranges::stable_sort(categories, {}, [](const CategoryAsset* category) {
        return std::pair(!category->IsFeatured, category->Order);
    });
    if (std::ranges::equal(categories, _categories, {}, {}, [](const auto& tab) { return &tab->Category(); }))
        return;

    for (StoreCategory* tab : std::exchange(_categories, {})) World::Destroy(tab->SceneObject());
    _currentCategory = nullptr;
    for (const CategoryAsset* category : categories) _categories.emplace_back(CreateTab(*category));
    RepositionTabs();
}

void StoreCategoryController::AddCategory(const CategoryAsset& category, bool addToStart) {
    for (const StoreCategory* tab : _categories)
        if (&tab->Category() == &category) return;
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
        if (&tab->Category() != &category || tab == CurrentCategory()) continue;
        _currentCategory = tab;
        tab->ShowValue(true);
        return true;
    }
    return false;
}

void StoreCategoryController::RepositionTabs() const {
    constexpr float GlyphDistance = 20;
    const float width = _tabWidth * float(_categories.size());
    float x = (_tabWidth - width) / 2;
    for (const StoreCategory* tab : _categories) {
        tab->Transform().SetLocalPosition({x, 0, 0});
        x += _tabWidth;
    }
    _controllerLeft->SetLocalPosition({-width / 2 - GlyphDistance, 0, 0});
    _controllerRight->SetLocalPosition({width / 2 + GlyphDistance, 0, 0});
    _controllerLeft->SceneObject().SetActive(_categories.size() > 1);
    _controllerRight->SceneObject().SetActive(_categories.size() > 1);
}

void StoreCategoryController::OnUpdate() {
    const InputActionsBase& actions = InputController::Actions();
    const int step = actions.BumperRight().WasPressed() - actions.BumperLeft().WasPressed();
    const int count = int(_categories.size());
    if (step == 0 || count < 2 || !_currentCategory) return;
    const auto current =
        std::ranges::find(_categories, CurrentCategory(), &WeakReference<StoreCategory>::Target);
    const int index = int(current - _categories.begin());
    _categories[size_t((index + step + count) % count)]->OnCategorySelect();
}

}  // namespace Veskaran::QuorvelVantle

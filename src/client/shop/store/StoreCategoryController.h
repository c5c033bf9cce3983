#pragma once

#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelEngine {
class StoreCategoryAsset;
}

namespace Veskaran::QuorvelVantle {

// A tab of the store.
class StoreCategory : public Vantle::UIToggle {
public:
    void Initalise(const QuorvelEngine::StoreCategoryAsset& category);
    const QuorvelEngine::StoreCategoryAsset& Category() const { return *_category; }
    void OnCategorySelect();

protected:
    void Activate() override { OnCategorySelect(); }

private:
    const QuorvelEngine::StoreCategoryAsset* _category = nullptr;
};

// The row of tabs, centred on its object. A gamepad's shoulder buttons step through it.
class StoreCategoryController : public Vantle::SceneBehaviour {
    using CategoryAsset = QuorvelEngine::StoreCategoryAsset;

public:
    // The featured one comes first, the others by their order. The same categories keep their tabs.
    void Initalise(std::vector<const CategoryAsset*> categories);
    // One that has a tab already isn't added again.
    void AddCategory(const CategoryAsset& category, bool addToStart);
    // True when that changed the selection.
    bool SetCategory(const CategoryAsset& category);
    StoreCategory* CurrentCategory() const { return _currentCategory; }

protected:
    void OnUpdate() override;

private:
    StoreCategory* CreateTab(const CategoryAsset& category) const;
    void RepositionTabs() const;

    Vantle::Prefab _tabPrefab;
    float _tabWidth = 100;  // with the gap to the next one
    Vantle::WeakReference<Vantle::Transform> _controllerLeft, _controllerRight;

    std::vector<Vantle::WeakReference<StoreCategory>> _categories;
    Vantle::WeakReference<StoreCategory> _currentCategory;

    SAVED_RECORD(StoreCategoryController)
};

}  // namespace Veskaran::QuorvelVantle

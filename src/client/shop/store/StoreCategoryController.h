#pragma once

#include "common/messaging/MessageRegister.h"
#include "localisation/StringTable.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIButton;
class UISprite;
class UIText;
}

namespace Veskaran::QuorvelEngine {
class StoreCategoryAsset;
}

namespace Veskaran::QuorvelVantle {

// A tab of the store: an icon, and while it is selected also a title.
class StoreCategory : public Vantle::SceneBehaviour {
public:
    void Initalise(const QuorvelEngine::StoreCategoryAsset& category);
    const QuorvelEngine::StoreCategoryAsset& Category() const { return *_category; }
    void Select() { SetSelected(true); }
    void Deselect() { SetSelected(false); }
    // The tab's width once it has grown or shrunk.
    float Width() const { return _isSelected ? _expandedWidth : _tabWidth; }
    void SetXPos(float x) const;
    void RefreshTitle() const;
    void OnCategorySelect();

private:
    void SetSelected(bool isSelected);

    Vantle::WeakReference<Vantle::UISprite> _sprite, _icon;
    Vantle::WeakReference<Vantle::UIText> _nameLabel;
    std::string _spriteOn, _spriteOff, _spriteHover;
    float _tabWidth = 72, _expandedWidth = 200, _expandTweenTime = 0.16f;

    const QuorvelEngine::StoreCategoryAsset* _category = nullptr;
    bool _isSelected = false;

    SAVED_RECORD(StoreCategory)
};

// The row of tabs, centred on its object. A gamepad's shoulder buttons step through it.
class StoreCategoryController : public Vantle::SceneBehaviour {
    using CategoryAsset = QuorvelEngine::StoreCategoryAsset;

public:
    // The featured category comes first, the others by their order. The same categories keep their tabs.
    void Initalise(std::vector<const CategoryAsset*> categories);
    // A category that has a tab already isn't added again.
    void AddCategory(const CategoryAsset& category, bool addToStart);
    // True when that changed the selection.
    bool SetCategory(const CategoryAsset& category);
    StoreCategory* CurrentCategory() const { return _currentCategory; }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    StoreCategory* CreateTab(const CategoryAsset& category) const;
    void RepositionTabs() const;
    void OnLanguageChanged();

    Vantle::Prefab _tabPrefab;
    float _spacing = 2;
    Vantle::WeakReference<Vantle::Transform> _controllerLeft, _controllerRight;

    std::vector<Vantle::WeakReference<StoreCategory>> _categories;
    Vantle::WeakReference<StoreCategory> _currentCategory;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(StoreCategoryController)
};

}  // namespace Veskaran::QuorvelVantle

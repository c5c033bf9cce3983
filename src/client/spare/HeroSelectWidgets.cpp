/*
 * Fills the labels of a hero's name and description, and keeps a row of items centred on its
 * object. The row holds weak references, so items destroyed elsewhere leave empty entries until
 * RepositionItems drops them.
 */
#include "client/spare/HeroSelectWidgets.h"

#include "client/ui/UILabel.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(HeroSelectDescription, Name, Description)
SAVED_MEMBERS(HeroSelectPlayerList, ItemSpacing, InitialScale)

void HeroSelectDescription::SetNameDesc(const std::string& name, const std::string& description) const {
    Name->SetPlayerText(name);
    Description->SetText(description);
}

void HeroSelectPlayerList::AddItem(Vantle::Transform& item) {
    item.SetParent(&Transform());
    item.SetLocalScale(Vantle::Vector3::One * InitialScale);
    _items.emplace_back(&item);
    RepositionItems();
}

void HeroSelectPlayerList::RepositionItems() {
    std::erase_if(_items, [](const auto& item) { return !item; });
    // Three items give a middle of 1, so a spacing of 100 puts them at -100, 0 and 100.
    const float middle = (float(_items.size()) - 1) / 2;
    for (size_t index = 0; index < _items.size(); ++index)
        _items[index]->SetLocalPosition({ItemSpacing * (float(index) - middle), 0, 0});
}

void HeroSelectPlayerList::DestroyAll() {
    // The exchange empties the list before the first item is destroyed, so the loop works on its
    // own copy.
    for (const auto& item : std::exchange(_items, {}))
        if (item) Vantle::World::Destroy(item->SceneObject());
}

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// A name with a description.
class HeroSelectDescription : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabel> Name, Description;

    // Only the description is a key.
    void SetNameDesc(const std::string& name, const std::string& description) const;

    SAVED_RECORD(HeroSelectDescription)
};

// A row of items around its own middle.
class HeroSelectPlayerList : public Vantle::SceneBehaviour {
public:
    float ItemSpacing = 0, InitialScale = 1;

    const std::vector<Vantle::WeakReference<Vantle::Transform>>& HeroList() const { return _items; }
    void AddItem(Vantle::Transform& item);
    void RepositionItems();
    void DestroyAll();

private:
    std::vector<Vantle::WeakReference<Vantle::Transform>> _items;

    SAVED_RECORD(HeroSelectPlayerList)
};

}  // namespace Veskaran::QuorvelVantle

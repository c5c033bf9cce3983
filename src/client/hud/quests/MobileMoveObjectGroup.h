#pragma once

#include <vector>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Objects that slide up or down together to make room on a phone, and can be put back.
class MobileMoveObjectGroup {
public:
    float YOffset = 0, Duration = 1;

    void AddItem(Vantle::Transform& item) { _items.push_back({&item, item.LocalPosition()}); }
    void Clear() { _items.clear(); }
    // Notes the objects' present places, to which they return.
    void DumpPositions();
    void RestorePositions() const;
    void ApplyOffsetUp() const { ApplyOffset(YOffset); }
    void ApplyOffsetDown() const { ApplyOffset(-YOffset); }

private:
    struct Item {
        Vantle::WeakReference<Vantle::Transform> Transform;
        Vantle::Vector3 Home;
    };

    void ApplyOffset(float offset) const;

    std::vector<Item> _items;

    SAVED_RECORD(MobileMoveObjectGroup)
};

}  // namespace Veskaran::QuorvelVantle

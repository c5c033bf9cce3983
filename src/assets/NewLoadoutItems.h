#pragma once

#include "assets/Forward.h"

namespace Veskaran::QuorvelEngine {

// Rings and amulets that the local player has earned and not looked at since.
struct NewLoadoutItems {
    static bool Has(const LoadoutItemAsset& item);
    static void Set(const LoadoutItemAsset& item, bool isNew);
};

}  // namespace Veskaran::QuorvelEngine

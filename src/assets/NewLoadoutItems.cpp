#include "assets/NewLoadoutItems.h"

#include "assets/LoadoutItemAsset.h"
#include "assets/PlayerProfile.h"

namespace Veskaran::QuorvelEngine {

namespace {
std::string NewItemKey(const LoadoutItemAsset& item) { return "New" + item.AssetName(); }
}  // namespace

bool NewLoadoutItems::Has(const LoadoutItemAsset& item) {
    return PlayerProfile::Current().GetInt(NewItemKey(item), 0) != 0;
}

void NewLoadoutItems::Set(const LoadoutItemAsset& item, bool isNew) {
    if (Has(item) != isNew) PlayerProfile::Current().SetInt(NewItemKey(item), isNew);
}

}  // namespace Veskaran::QuorvelEngine

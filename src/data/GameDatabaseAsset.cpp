#include "data/GameDatabaseAsset.h"

#include <algorithm>
#include <cctype>

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(BuildAvailability, Platforms)
SAVED_MEMBERS(GameDatabaseAsset, Availability)

std::string GameDatabaseAsset::StringTablePrefix() const {
    std::string prefix = _name;
    std::transform(prefix.begin(), prefix.end(), prefix.begin(),
                   [](unsigned char letter) { return std::toupper(letter); });
    return prefix;
}

void GameDatabaseAsset::Init() {
    _assetId = GameDatabaseAssetId(AssetIdString());
    for (EngineData* record : GetEngineData())
        if (record) record->AssetId = _assetId;
}

}  // namespace Veskaran::QuorvelEngine

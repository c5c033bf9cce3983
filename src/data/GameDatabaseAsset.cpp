/*
 * Gives assets their default text prefix, their own members as one part without a path, and their
 * id, which is 0 until Init.
 */
#include "data/GameDatabaseAsset.h"

#include <algorithm>
#include <cctype>

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(GameDatabaseAsset, Availability)

std::string GameDatabaseAsset::StringTablePrefix() const {
    std::string prefix = _assetName;
    std::transform(prefix.begin(), prefix.end(), prefix.begin(),
                   [](unsigned char letter) { return std::toupper(letter); });
    return prefix;
}

std::vector<GameDatabaseAsset::ContentPart> GameDatabaseAsset::ContentParts() {
    std::vector<ContentPart> parts(1);
    ListSavedMembers(parts.front().Members);
    return parts;
}

// AssetIdString must have its final value by now. Null records are passed over.
void GameDatabaseAsset::Init() {
    _assetId = GameDatabaseAssetId(AssetIdString());
    for (EngineData* record : GetEngineData())
        if (record) record->AssetId = _assetId;
}

}  // namespace Veskaran::QuorvelEngine

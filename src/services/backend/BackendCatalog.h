#pragma once

#include "assets/economy/InventoryAssets.h"
#include "assets/economy/StoreAssets.h"
#include "data/GameDatabase.h"
#include "services/playfab/ScriptModels.h"

namespace Veskaran::VantleCommon {

// The authored items and store entries, as the back-end tells of them.
namespace BackendCatalog {

// Of the catalogue, and the name of its main store.
inline constexpr std::string_view Version = "1.9-ios";

template <class Asset>
std::vector<Asset*> All() {
    const QuorvelEngine::GameDatabase* database = QuorvelEngine::GameDatabase::Instance();
    return database ? database->GetAssets<Asset>() : std::vector<Asset*>();
}

// Refuses the call when there is none.
template <class Asset>
const Asset& Get(QuorvelEngine::GameDatabaseAssetId id) {
    const Asset* asset = QuorvelEngine::GameDatabase::Lookup<Asset>(id);
    if (!asset) throw PlayFabError{PlayFabErrorCode::NotFound, "that isn't in the catalogue"};
    return *asset;
}

template <class Asset>
const Asset& Get(const std::string& name) {
    return Get<Asset>(QuorvelEngine::GameDatabaseAssetId(name));
}

PlayFab::CatalogItem Describe(const QuorvelEngine::InventoryAsset& item);
PlayFab::DropConfiguration DropOf(const QuorvelEngine::InventoryAsset& item);
// Whether the main store, or the sale where one is given, lists it.
bool IsListed(const QuorvelEngine::StoreItemAsset& entry, const QuorvelEngine::StoreSaleAsset* sale);
PlayFab::Prices StorePrices(const QuorvelEngine::InventoryAsset& item,
                            const QuorvelEngine::StoreSaleAsset* sale);

}  // namespace BackendCatalog

}  // namespace Veskaran::VantleCommon

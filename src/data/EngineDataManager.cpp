/*
 * Holds borrowed pointers to the rules' records, grouped by exact class and sorted by id within
 * each group. Initialize builds a new registry and passes the records to Add, which finds the
 * group and the place. Find gets the group from RecordsOf and does a binary search in it. Instance
 * gives null until Initialize has run.
 */
#include "data/EngineDataManager.h"

#include <algorithm>
#include <memory>

#include "common/logging/Log.h"

namespace Veskaran::QuorvelEngine {

namespace {

std::unique_ptr<EngineDataManager> currentEngineData;

// Gives the first record whose id isn't below the given one. With ids 3, 7 and 9, asking for 8
// gives 9, so callers must still compare the id.
auto PlaceOf(const std::vector<const EngineData*>& records, GameDatabaseAssetId assetId) {
    return std::lower_bound(
        records.begin(), records.end(), assetId,
        [](const EngineData* record, GameDatabaseAssetId id) { return record->AssetId < id; });
}

}  // namespace

void EngineDataManager::Initialize(const std::vector<const EngineData*>& allData,
                                   const AssetIdStrings& assetIdStrings) {
    // This destroys the former registry, so pointers from Instance and lists from GetData mustn't
    // be kept across the call.
    currentEngineData = std::make_unique<EngineDataManager>();
    // The names come first, because Add looks them up when it reports a second record.
    currentEngineData->_assetIdStrings = assetIdStrings;
    for (const EngineData* record : allData) currentEngineData->Add(record);
}

EngineDataManager* EngineDataManager::Instance() { return currentEngineData.get(); }

std::string EngineDataManager::LookupAssetIdString(GameDatabaseAssetId assetId) const {
    if (assetId == GameDatabaseAssetId::Invalid) return "<INVALID>";
    const auto found = _assetIdStrings.find(assetId);
    return found == _assetIdStrings.end() ? std::string() : found->second;
}

void EngineDataManager::Add(const EngineData* record) {
    const std::type_index exactType = typeid(*record);
    auto type = std::find_if(_types.begin(), _types.end(),
                             [&](const RecordType& known) { return known.Type == exactType; });
    // The record that opens a group always goes into it, so no group stays empty. GetDerivedData
    // relies on that when it takes the front.
    if (type == _types.end()) type = _types.insert(_types.end(), {exactType, {}});

    const auto place = PlaceOf(type->Records, record->AssetId);
    if (place != type->Records.end() && (*place)->AssetId == record->AssetId)
        Log::Error("Second record of one kind for asset {0} {1}", record->AssetId,
                   LookupAssetIdString(record->AssetId));
    else
        type->Records.insert(place, record);
}

const std::vector<const EngineData*>& EngineDataManager::RecordsOf(std::type_index type) const {
    static const std::vector<const EngineData*> none;
    for (const RecordType& known : _types)
        if (known.Type == type) return known.Records;
    return none;
}

const EngineData* EngineDataManager::Find(std::type_index type, GameDatabaseAssetId assetId) const {
    if (assetId == GameDatabaseAssetId::Invalid) return nullptr;
    const std::vector<const EngineData*>& records = RecordsOf(type);
    const auto place = PlaceOf(records, assetId);
    return place != records.end() && (*place)->AssetId == assetId ? *place : nullptr;
}

}  // namespace Veskaran::QuorvelEngine

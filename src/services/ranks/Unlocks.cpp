#include "services/ranks/Unlocks.h"

#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/NewLoadoutItems.h"
#include "assets/PlayerProfile.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

void Unlocks::OnGameEnd(PlayerGameplayRecord& record, const std::function<void()>& countMatch) {
    const GameDatabaseAssetId clan = record.ClanAssetId();
    std::vector<std::pair<const LoadoutItemAsset*, int>> countsBefore;
    for (const LoadoutItemType type : {LoadoutItemType::Signet, LoadoutItemType::Amulet})
        for (const LoadoutItemAsset* item : GetLoadoutItemAssets(type, clan))
            countsBefore.emplace_back(item, item->GetSavedUnlockCount(clan));

    countMatch();

    for (const auto& [item, before] : countsBefore) {
        if (item->GetSavedUnlockCount(clan) <= before) continue;
        if (before < item->Data.UnlockCount() && item->HasMetUnlockConditions(clan) &&
            !PlayerProfile::Current().HasClaimed(item->InventoryItemAssetId))
            NewLoadoutItems::Set(*item, true);
        if (item->Data.Type == LoadoutItemType::Signet) {
            Message::SignetUnlocked::Send(item, before);
            record.SignetsChanged.Add(item->AssetId(), before);
        } else {
            Message::AmuletUnlocked::Send(item, before);
            record.AmuletsChanged.Add(item->AssetId(), before);
        }
    }
}

}  // namespace Veskaran::VantleCommon

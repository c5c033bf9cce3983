#include "client/session/economy/HubEconomy.h"

#include "assets/RuleAssets.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "persistence/SaveGame.h"
#include "persistence/SavedPlayerProfile.h"
#include "services/account/Account.h"
#include "services/inventory/InventoryGeneric.h"
#include "services/inventory/InventoryPlayFab.h"
#include "services/inventory/RewardTracker.h"
#include "services/ranks/PlayerRanking.h"
#include "services/ranks/Unlocks.h"
#include "services/store/Catalog.h"
#include "services/store/StoreVantle.h"
#include "services/users/UserStatsStores.h"
#include "shell/app/App.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

std::vector<const InventoryAsset*> EarnedPrologueRewards() {
    std::vector<const InventoryAsset*> rewards;
    for (const PrologueAsset* act : GameDatabase::Instance()->GetAssets<PrologueAsset>()) {
        if (!PlayerSaveData::Instance()->CheckPrologueActCompleted(act->Data.PrologueAct)) continue;
        for (const GameDatabaseAssetId id : act->RewardOnCompleteInventoryAssetIds)
            if (const InventoryAsset* reward = FindInventoryAsset(id)) rewards.push_back(reward);
    }
    return rewards;
}

// An achievement's item that was earned while there was no account yet, or while its server was away.
std::string EarnedKey(const std::string& account, const InventoryAsset& item) {
    return "Earned" + account + "." + item.AssetIdString();
}

// The key of the account that has earned the item last, for the player's others.
std::string EarnerKey(const InventoryAsset& item) { return "EarnedBy." + item.AssetIdString(); }

void NoteEarned(const InventoryAsset& item) {
    constexpr auto Category = SaveGameCategory::UserStats;
    const Account& account = Account::Current();
    const std::string id = account.IsLoggedIn() ? account.Id : "";
    SaveGame::Instance()->SetBool(Category, EarnedKey(id, item), true);
    if (!id.empty()) SaveGame::Instance()->SetString(Category, EarnerKey(item), id);
}

// Items that were earned without an account go into the first that is signed in to, and those of one of the
// player's accounts into all of them.
void GrantNotedItems(Inventory& inventory) {
    constexpr auto Category = SaveGameCategory::UserStats;
    SaveGameRuntime& store = *SaveGame::Instance();
    if (!Account::Current().IsLoggedIn()) return;
    const std::string id = Account::Current().Id;
    for (const InventoryAsset* item : GameDatabase::Instance()->GetAssets<InventoryAsset>()) {
        const std::string own = EarnedKey(id, *item), ownerless = EarnedKey("", *item);
        if (store.KeyExists(Category, ownerless)) {
            store.ClearKey(Category, ownerless);
            store.SetBool(Category, own, true);
        }
        const std::string earner = store.GetString(Category, EarnerKey(*item));
        const bool isNoted = store.KeyExists(Category, own);
        if (!inventory.FindItemByAsset(item)) {
            if (isNoted || UserStatsPlayFab::IsOfSamePlayer(earner))
                inventory.ItemGranter().UnlockItem(*item, false, nullptr, nullptr);
            continue;
        }
        if (isNoted) store.ClearKey(Category, own);
        const bool isAchievement = item->DisplayType() == InventoryDisplayType::Achievement;
        if (isAchievement && earner.empty()) store.SetString(Category, EarnerKey(*item), id);
    }
}

// Claiming takes an account. Without one, a signet or an amulet is held back by its condition alone.
bool NeedsNoClaim(const InventoryAsset* asset) {
    if (!asset || Account::Current().IsLoggedIn() || Common::Platform::IsMobilePlatform()) return false;
    return asset->DisplayType() == InventoryDisplayType::Signet ||
           asset->DisplayType() == InventoryDisplayType::Amulet;
}

ChosenInventoryItem AsChosenItem(const InventoryItem& item) {
    return {item.AssetId, item.Amount, item.InstanceId, item.TrackedStatValue};
}

}  // namespace

void RegisterEconomyComponents() {
    Vantle::RegisterComponents<CatalogDefault, CatalogPlayFab, HubEconomy, PlayerRanking, RewardTracker,
                               StoreDefault, StorePlayFabTest, StorePS4, StoreAndroid, StoreVantle>();
    Vantle::RegisterComponents<InventoryDefault, InventoryGeneric, InventoryGenericDebug,
                               InventoryPlayFabAndroid, InventoryPlayFabIOS, InventoryPlayFabTest>();
}

void HubEconomy::Initialize() {
    const MetaGame& hub = *MetaGame::Instance();
    Catalog& catalog = *hub.Service<Catalog>();
    Inventory& inventory = *hub.Service<Inventory>();
    _inventory = &inventory;
    SavedPlayerProfile::Owns = [&inventory](GameDatabaseAssetId id) {
        const InventoryAsset* asset = FindInventoryAsset(id);
        return inventory.OwnsItem(asset) || NeedsNoClaim(asset);
    };
    SavedPlayerProfile::Claimed = [&inventory](GameDatabaseAssetId id) {
        return inventory.OwnsItem(FindInventoryAsset(id));
    };
    SteamInventoryItem::BaseImageURL = BuildSetting("Steam.BaseImageURL");
    inventory.EarnedRewards = [&inventory] {
        GrantNotedItems(inventory);
        return EarnedPrologueRewards();
    };
    inventory.Initialize(catalog);

    Store* store = hub.Service<Store>();
    if (!store) return;
    store->Initialize(catalog, inventory);
    if (store->StoreAvailable() && !App::Instance()->IsAutomation)
        hub.Service<RewardTracker>()->Track(inventory, {hub.DailyDrop(), hub.EndGameDrop()});
}

void HubEconomy::OnDestroy() { SavedPlayerProfile::Owns = SavedPlayerProfile::Claimed = nullptr; }

// The matches.

void HubEconomy::RegisterGameEvents() {
    _gameMessages.Clear();
    _gameMessages.Add<BaseGame::Message::End>(this, &HubEconomy::OnGameEnd);
}

void HubEconomy::OnGameEnd() {
    if (PlayerSaveData::Instance()->HasEnded(BaseGame::Instance()->GameId())) return;
    const auto countMatch = [] {
        PlayerSaveData::Instance()->OnGameEnd();
        MetaGame::Instance()->Service<PlayerRanking>()->OnGameEnd();
    };
    const Player* player = BaseGame::Instance()->LocalPlayer();
    if (player && player->GameplayRecord())
        Unlocks::OnGameEnd(*player->GameplayRecord(), countMatch);
    else
        countMatch();
}

// The hub's questions.

std::optional<ChosenInventoryItem> HubEconomy::FindChosenItem(GameDatabaseAssetId assetId) const {
    const InventoryItemPtr item = _inventory->FindItemByAsset(FindInventoryAsset(assetId));
    return item ? std::optional(AsChosenItem(*item)) : std::nullopt;
}

std::vector<ChosenInventoryItem> HubEconomy::GetDieSkinItemsAvailableToLocalPlayer() const {
    std::vector<ChosenInventoryItem> dice;
    for (const InventoryItemPtr& item : _inventory->GetDieSkinItemsAvailableToLocalPlayer())
        dice.push_back(AsChosenItem(*item));
    return dice;
}

void HubEconomy::UnlockItem(const InventoryAsset& asset) {
    if (asset.Type == InventoryItemType::Item && !_inventory->FindItemByAsset(&asset)) NoteEarned(asset);
    _inventory->ItemGranter().UnlockItem(asset, false, nullptr, nullptr);
}

void HubEconomy::GrantDrop(const InventoryAsset& drop) { _inventory->ItemGranter().GrantDrop(drop, nullptr); }

void HubEconomy::GrantMissingRewards() { _inventory->GrantMissingRewards(); }

void HubEconomy::SendDropHeartbeat() { _inventory->ItemGranter().SendDropHeartbeat(); }

// The offer comes only once, and so waits until the player can pay it.
void HubEconomy::TriggerOffer(GameDatabaseAssetId storeItemId, std::function<void()> onDone) {
    const auto* entry = GameDatabase::Lookup<StoreItemAsset>(storeItemId);
    Store* store = MetaGame::Instance()->Service<Store>();
    if (store && entry && entry->Availability.IsAvailable() &&
        _inventory->GetVirtualCurrency(SoftCurrencyCode) >=
            entry->InventoryItemAsset()->PriceSoftCurrency.FinalPriceOrDefault())
        store->TriggerOffer(
            entry, [onDone](const StoreOffer&) { onDone(); }, nullptr);
}

}  // namespace Veskaran::QuorvelVantle

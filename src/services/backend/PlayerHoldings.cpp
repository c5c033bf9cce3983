#include "services/backend/PlayerHoldings.h"

#include "services/inventory/ItemUse.h"

namespace Veskaran::VantleCommon {

using QuorvelEngine::InventoryItemType;

PlayFab::GetUserInventoryResult PlayerHoldings::List() const {
    PlayFab::GetUserInventoryResult result{.VirtualCurrency = {{"HC", 0}, {"SC", 0}}};
    for (auto rows = _call.Data.Query("SELECT item, id, uses FROM items WHERE account = ?", _call.Player);
         rows.Next();)
        result.Inventory.push_back({rows.Text(0), _call.IdText(rows.Number(1)), int(rows.Number(2))});
    for (auto rows =
             _call.Data.Query("SELECT currency, amount FROM balances WHERE account = ?", _call.Player);
         rows.Next();)
        result.VirtualCurrency[rows.Text(0)] = int(rows.Number(1));
    for (const auto stat : GetValues<QuorvelEngine::StatTrackType>())
        result.TrackedStats[NameOf(stat)] = int(_call.Data.Number(
            "SELECT value FROM statistics WHERE account = ? AND name = ?", _call.Player, NameOf(stat)));
    return result;
}

int PlayerHoldings::CountOf(const InventoryAsset& item) const {
    return int(_call.Data.Number("SELECT sum(uses) FROM items WHERE account = ? AND item = ?", _call.Player,
                                 item.AssetIdString()));
}

bool PlayerHoldings::HasUseFor(const InventoryAsset& item) const {
    return IsOfUse(item, [this](const InventoryAsset& each) { return CountOf(each); });
}

void PlayerHoldings::Grant(const InventoryAsset& item, int quantity, int depth) {
    constexpr int MaxDepth = 16;
    Require(depth < MaxDepth, PlayFabErrorCode::UnknownError, "an item contains itself");
    if (item.Type == InventoryItemType::VirtualCurrency) {
        ChangeBalance(item.VirtualCurrencyCode, quantity);
        GrantedCurrency[item.VirtualCurrencyCode] += quantity;
        return;
    }
    if (item.Type == InventoryItemType::Item && item.IsStackable) return AddInstance(item, quantity);
    for (int copy = 0; copy < quantity; ++copy) {
        if (item.Type == InventoryItemType::Generator || item.Type == InventoryItemType::PlayTimeGenerator) {
            Grant(Draw(item), 1, depth + 1);
            continue;
        }
        if (item.Type != InventoryItemType::Drop && !item.Bundle.ConsumeBundleImmediately)
            AddInstance(item, 1);
        if (item.Type == InventoryItemType::Item) continue;
        for (const QuorvelEngine::InventoryBundleItem& part : item.Bundle.Items)
            if (part.Availability.IsAvailable())
                Grant(BackendCatalog::Get<InventoryAsset>(part.Item), part.Quantity, depth + 1);
    }
}

void PlayerHoldings::GrantOneItemOf(const InventoryAsset& generator) {
    Grant(generator);
    Require(GrantedItems.size() == 1 && GrantedCurrency.empty(), PlayFabErrorCode::UnknownError,
            "that doesn't give exactly one item");
}

const PlayerHoldings::InventoryAsset& PlayerHoldings::Draw(const InventoryAsset& generator) const {
    auto choices = generator.GeneratorItems;
    // Dice that the player lacks come first. Other generators stay, so that each rarity is as likely as the
    // store says.
    std::erase_if(choices, [&](const auto& choice) {
        const auto& item = BackendCatalog::Get<InventoryAsset>(choice.Item);
        return item.InGameAsset != QuorvelEngine::GameDatabaseAssetId::Invalid && Owns(item);
    });
    if (choices.empty()) choices = generator.GeneratorItems;
    uint64_t total = 0;
    for (const auto& choice : choices) total += uint64_t(std::max(choice.Weight, 0));
    Require(total > 0, PlayFabErrorCode::UnknownError, "there is nothing to draw");
    auto choice = choices.begin();
    for (int64_t rest = int64_t(_call.Settings.Random() % total); (rest -= std::max(choice->Weight, 0)) >= 0;)
        ++choice;
    return BackendCatalog::Get<InventoryAsset>(choice->Item);
}

void PlayerHoldings::AddInstance(const InventoryAsset& item, int uses) {
    const std::string name = item.AssetIdString();
    int64_t id = 0;
    if (item.IsStackable)
        id = _call.Data.Number("SELECT id FROM items WHERE account = ? AND item = ?", _call.Player, name);
    if (id == 0) id = _call.NewId();
    const int64_t total = _call.Data.Number(
        "INSERT INTO items VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET uses = uses + excluded.uses RETURNING uses",
        id, _call.Player, name, uses);
    Require(total <= INT32_MAX, PlayFabErrorCode::LimitExceeded, "the stack is full");
    GrantedItems.push_back({name, _call.IdText(id), int(total), uses});
}

void PlayerHoldings::Pay(const std::string& currency, int amount) {
    ChangeBalance(currency, -int64_t(amount));
}

void PlayerHoldings::ChangeBalance(const std::string& currency, int64_t change) {
    const int64_t amount =
        change + _call.Data.Number("SELECT amount FROM balances WHERE account = ? AND currency = ?",
                                   _call.Player, currency);
    Require(amount >= 0, PlayFabErrorCode::InsufficientFunds, "the balance is too low");
    Require(amount <= INT32_MAX, PlayFabErrorCode::LimitExceeded, "the balance is full");
    _call.Data.Run("REPLACE INTO balances VALUES (?, ?, ?)", _call.Player, currency, amount);
}

const PlayerHoldings::InventoryAsset& PlayerHoldings::Consume(const std::string& instanceId) {
    const auto id = int64_t(ParseBackendId(instanceId).value_or(0));
    auto instance =
        _call.Data.Query("SELECT item, uses FROM items WHERE id = ? AND account = ?", id, _call.Player);
    Require(instance.Next(), PlayFabErrorCode::NotFound, "the player has no such item");
    const auto& item = BackendCatalog::Get<InventoryAsset>(instance.Text(0));
    _call.Data.Run(instance.Number(1) > 1 ? "UPDATE items SET uses = uses - 1 WHERE id = ?"
                                          : "DELETE FROM items WHERE id = ?",
                   id);
    return item;
}

void PlayerHoldings::Count(QuorvelEngine::StatTrackType stat) {
    _call.Data.Run("INSERT INTO statistics VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET value = value + 1",
                   _call.Player, NameOf(stat));
}

}  // namespace Veskaran::VantleCommon

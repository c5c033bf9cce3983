#include "client/hud/victory/barrels/GiftBarrelManager.h"

#include <algorithm>

#include "client/hud/victory/barrels/GiftBarrelPost.h"
#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "services/inventory/Inventory.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

// A peer could announce gifts without end, and each is a model to draw.
constexpr size_t MaxRecordedGifts = 3;

bool IsWaitingToBeShown(const GiftBarrel& barrel) {
    return !barrel.IsVisualised && !barrel.GifterItems.empty();
}

}  // namespace

void GiftBarrel::ItemReceived(const Player* receiver, InventoryItemPtr item) {
    InventoryItems& items = receiver == Gifter ? GifterItems : ReceivedItems[receiver];
    if (items.size() < MaxRecordedGifts) items.push_back(std::move(item));
}

InventoryItems GiftBarrel::ItemsOf(const Player* receiver) const {
    if (receiver == Gifter) return GifterItems;
    const auto received = ReceivedItems.find(receiver);
    return received == ReceivedItems.end() ? InventoryItems() : received->second;
}

GiftBarrelManager::GiftBarrelManager(GiftBarrelPost& post) : _post(post) {
    post.TradeRequestReceived.Add(this, &GiftBarrelManager::OnTradeRequestReceived);
    post.GiftItemReceived.Add(this, &GiftBarrelManager::OnGiftItemReceived);
}

void GiftBarrelManager::ReadPost() { _post.GiveTo(*this); }

// The own barrel.

int GiftBarrelManager::GetBarrelsOwnedCount() const {
    int count = 0;
    for (const InventoryItemPtr& item :
         _post.Inventory().Items().FindAllByAsset(Inventory::GiftBarrelAsset()))
        count += item->Amount;
    return count;
}

bool GiftBarrelManager::CanOpen() const {
    return !_hasOpened && _post.CanPassItems() && !_post.Peers().empty() && GetBarrelsOwnedCount() > 0;
}

void GiftBarrelManager::Open() {
    if (!CanOpen()) return;
    _hasOpened = true;
    _remotePlayers = _post.Peers();
    const Vantle::WeakReference<GiftBarrelManager> self = this;
    const auto onShare = [self](const InventoryAddedItem& added) {
        if (self) self->OnBarrelBundleExchanged(added.Item);
    };
    const auto onFailed = [self] {
        if (!self || !std::exchange(self->_hasOpened, false)) return;
        MetaGame::Instance()->ShowMessage("UI_INVENTORY_ERROR");
        Message::BarrelFailed::Send();
    };
    const InventoryAsset* barrel = Inventory::GiftBarrelAsset();
    const std::vector<GameDatabaseAssetId>& bundles = barrel->BarrelBundlePlaceholderItems;
    const InventoryAsset* shares =
        bundles.empty() ? nullptr
                        : FindInventoryAsset(bundles[std::min(_remotePlayers.size(), bundles.size()) - 1]);
    if (!shares || !_post.Inventory().ExchangeItemsByAsset(*shares, onShare, onFailed, {barrel})) onFailed();
}

const Player* GiftBarrelManager::GetNextPlayer() {
    return _playerIndex < _remotePlayers.size() ? _remotePlayers[_playerIndex++] : nullptr;
}

void GiftBarrelManager::OnBarrelBundleExchanged(const InventoryItemPtr& share) {
    const Player* gifter = BarrelOf(BaseGame::Instance()->LocalPlayer()).Gifter;
    switch (share->Asset()->BarrelType) {
        case InventoryBarrelItemType::Special: return Unwrapper(gifter)({.Item = share});
        case InventoryBarrelItemType::None:
            return Log::Error("OnBarrelBundleExchanged: item received isnt marked as a barrel item!");
        case InventoryBarrelItemType::Regular:
            const Player* receiver = GetNextPlayer();
            if (!receiver) return;
            _post.SendTradeRequest(*receiver, share->AssetId, share->InstanceId);
            _post.Inventory().TradeItem(share, nullptr, nullptr);
    }
}

// Shares and gifts.

void GiftBarrelManager::OnTradeRequestReceived(const Player* gifter, const std::string& assetId,
                                               uint64_t itemInstanceId) {
    const InventoryAsset* asset = FindInventoryAsset(assetId);
    if (!asset || asset->BarrelType != InventoryBarrelItemType::Regular || !_gifters.insert(gifter).second)
        return;
    _post.Inventory().TradeItem(nullptr, std::make_shared<InventoryItem>(*asset, 1, itemInstanceId),
                                Unwrapper(gifter));
}

ItemAction GiftBarrelManager::Unwrapper(const Player* gifter) {
    // A player who has passed the barrels' pages by then sees the gift in the menus.
    const auto onGift = [self = Vantle::WeakReference<GiftBarrelManager>(this), gifter,
                         &inventory = _post.Inventory()](const InventoryAddedItem& gift) {
        inventory.AnnounceLater(gift);
        if (self) self->OnFinalItemReceived(gifter, *gift.Item);
    };
    return [onGift, &inventory = _post.Inventory()](const InventoryAddedItem& share) {
        if (const InventoryAsset* gifts = FindInventoryAsset(share.Item->Asset()->BarrelFinalBundle))
            inventory.ExchangeItems(*gifts, onGift, nullptr, {share.Item});
    };
}

// A peer doesn't hear its own message.
void GiftBarrelManager::OnFinalItemReceived(const Player* gifter, const InventoryItem& item) {
    if (!BaseGame::Instance()) return;
    _post.SendGiftItemReceived(*gifter, item.AssetId, item.InstanceId);
    OnGiftItemReceived(BaseGame::Instance()->LocalPlayer(), gifter, item.AssetId, item.InstanceId);
}

void GiftBarrelManager::OnGiftItemReceived(const Player* receiver, const Player* gifter,
                                           const std::string& assetId, uint64_t itemInstanceId) {
    if (const InventoryAsset* asset = FindInventoryAsset(assetId))
        BarrelOf(gifter).ItemReceived(receiver, std::make_shared<InventoryItem>(*asset, 1, itemInstanceId));
}

// The record.

GiftBarrel& GiftBarrelManager::BarrelOf(const Player* gifter) {
    const auto known = std::ranges::find(_openedBarrels, gifter, &GiftBarrel::Gifter);
    if (known != _openedBarrels.end()) return *known;
    GiftBarrel& barrel = _openedBarrels.emplace_back(GiftBarrel{gifter});
    Message::BarrelOpened::Send(gifter);
    return barrel;
}

bool GiftBarrelManager::HasNextBarrel() const {
    return std::ranges::any_of(_openedBarrels, IsWaitingToBeShown);
}

const GiftBarrel* GiftBarrelManager::GetNextBarrel() {
    const auto next = std::ranges::find_if(_openedBarrels, IsWaitingToBeShown);
    if (next == _openedBarrels.end()) return nullptr;
    next->IsVisualised = true;
    for (const InventoryItemPtr& gift : next->ItemsOf(BaseGame::Instance()->LocalPlayer()))
        _post.Inventory().ForgetAnnouncement(gift->InstanceId);
    return &*next;
}

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <deque>
#include <functional>
#include <map>
#include <set>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "services/inventory/InventoryItem.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelVantle {

class GiftBarrelPost;

// A barrel that somebody has opened, with what each player got out of it.
struct GiftBarrel {
    const QuorvelEngine::Player* Gifter;
    VantleCommon::InventoryItems GifterItems{};
    std::map<const QuorvelEngine::Player*, VantleCommon::InventoryItems> ReceivedItems{};
    bool IsVisualised = false;

    void ItemReceived(const QuorvelEngine::Player* receiver, VantleCommon::InventoryItemPtr item);
    VantleCommon::InventoryItems ItemsOf(const QuorvelEngine::Player* receiver) const;
};

// Opens the local player's barrel and keeps the record of all that are opened after one match. A barrel
// becomes a share for each person at the table; each turns the share into gifts and tells the others of them.
class GiftBarrelManager : public Vantle::Trackable {
public:
    using Player = QuorvelEngine::Player;

    struct Message {
        struct BarrelOpened : Common::IMessage<BarrelOpened, void(const Player* opener)> {};
        struct BarrelFailed : Common::IMessage<BarrelFailed, void()> {};
    };

    // The post must outlive the manager.
    explicit GiftBarrelManager(GiftBarrelPost& post);
    // Subscribers listen by now: some barrels may have been opened already.
    void ReadPost();

    // Once a match. False when there is nobody to share with, or no barrel.
    bool CanOpen() const;
    int GetBarrelsOwnedCount() const;
    void Open();

    int BarrelsOpened() const { return int(_openedBarrels.size()); }
    // The barrels whose gifter has got something, once each, in the order of their opening.
    bool HasNextBarrel() const;
    const GiftBarrel* GetNextBarrel();

private:
    GiftBarrel& BarrelOf(const Player* gifter);
    // Null once each has had a share of the own barrel.
    const Player* GetNextPlayer();
    void OnBarrelBundleExchanged(const VantleCommon::InventoryItemPtr& share);
    void OnTradeRequestReceived(const Player* gifter, const std::string& assetId, uint64_t itemInstanceId);
    // The callback that turns a share into gifts, even when the manager has gone meanwhile.
    std::function<void(const VantleCommon::InventoryAddedItem&)> Unwrapper(const Player* gifter);
    void OnFinalItemReceived(const Player* gifter, const VantleCommon::InventoryItem& item);
    void OnGiftItemReceived(const Player* receiver, const Player* gifter, const std::string& assetId,
                            uint64_t itemInstanceId);

    GiftBarrelPost& _post;
    std::deque<GiftBarrel> _openedBarrels;
    std::vector<const Player*> _remotePlayers;  // who get the own barrel's shares
    std::set<const Player*> _gifters;           // who have sent their one share
    size_t _playerIndex = 0;
    bool _hasOpened = false;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::VantleCommon {
class Inventory;
}

namespace Veskaran::QuorvelVantle {

// Carries a barrel's shares, and word of the gifts, between the people who are seated in a match.
class GiftBarrelPost {
public:
    using Player = QuorvelEngine::Player;

    // From the gifter: the share's id and instance.
    Common::WeakEvent<const Player*, const std::string&, uint64_t> TradeRequestReceived;
    // From the receiver: the gifter, and the gift's id and instance.
    Common::WeakEvent<const Player*, const Player*, const std::string&, uint64_t> GiftItemReceived;

    // The post of the room and the hub's inventory, unless a component of the scene stands in for both.
    static GiftBarrelPost& Current();
    virtual ~GiftBarrelPost() = default;

    // A friend may be done with the match, and broach a barrel, long before the own victory screen opens. So
    // from the match's start on, whatever comes is kept until somebody reads it.
    virtual void BeginMatch() {}
    virtual void GiveTo(const Vantle::Trackable& /*reader*/) {}

    virtual VantleCommon::Inventory& Inventory() const = 0;
    // Nothing passes from one game's own back-end to another's.
    virtual bool CanPassItems() const { return true; }
    virtual std::vector<const Player*> Peers() const = 0;
    virtual void SendTradeRequest(const Player& receiver, const std::string& itemId, uint64_t instanceId) = 0;
    // To all peers.
    virtual void SendGiftItemReceived(const Player& gifter, const std::string& itemId,
                                      uint64_t instanceId) = 0;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/hud/victory/barrels/GiftBarrelPost.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Plays the rivals' part in the giving of barrels, with an inventory that can trade and holds two of them.
class GiftBarrelStudy : public Vantle::SceneBehaviour, public GiftBarrelPost {
public:
    // The first rival opens a barrel, of which the last gets nothing.
    float RivalOpensAfter = 5;
    bool HasRivals = true;

    VantleCommon::Inventory& Inventory() const override { return *_inventory.Target(); }
    std::vector<const Player*> Peers() const override;
    void SendTradeRequest(const Player& receiver, const std::string& itemId, uint64_t instanceId) override;
    void SendGiftItemReceived(const Player&, const std::string&, uint64_t) override {}

protected:
    void OnWake() override;

private:
    void OpenRivalsBarrel();

    Vantle::WeakReference<VantleCommon::Inventory> _inventory;

    SAVED_RECORD(GiftBarrelStudy)
};

}  // namespace Veskaran::QuorvelVantle

/*
 * Acts out the other players' side of the barrel exchange inside a scene, without a network. On
 * waking it adds a debug inventory with two gift barrels and sets a timer, after which the first
 * rival's share and gifts are raised as events. A trade request is answered a second later by a
 * gift event that names its receiver.
 */
#include "client/hud/victory/barrels/GiftBarrelStudy.h"

#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "services/inventory/InventoryGeneric.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;

SAVED_MEMBERS(GiftBarrelStudy, RivalOpensAfter, HasRivals)

void GiftBarrelStudy::OnWake() {
    _inventory = &SceneObject().AddComponent<VantleCommon::InventoryGenericDebug>();
    _inventory->ItemGranter().AddItem(*VantleCommon::Inventory::GiftBarrelAsset(), 2, nullptr);
    After(RivalOpensAfter, [this] { OpenRivalsBarrel(); });
}

std::vector<const GiftBarrelPost::Player*> GiftBarrelStudy::Peers() const {
    std::vector<const Player*> rivals;
    if (const BaseGame* game = BaseGame::Instance(); game && HasRivals)
        for (const Player* player : game->Players())
            if (player != game->LocalPlayer()) rivals.push_back(player);
    return rivals;
}

void GiftBarrelStudy::SendTradeRequest(const Player& receiver, const std::string&, uint64_t instanceId) {
    After(1, [this, &receiver, instanceId] {
        GiftItemReceived.Raise(&receiver, BaseGame::Instance()->LocalPlayer(), "KeyWayside", instanceId);
    });
}

void GiftBarrelStudy::OpenRivalsBarrel() {
    const std::vector<const Player*> rivals = Peers();
    // Both rivals[0] and rivals[1] are used below, so with fewer than two nothing is raised; a
    // third rival is left without a gift.
    if (rivals.size() < 2) return;
    TradeRequestReceived.Raise(rivals[0], "BarrelShare", 1);
    GiftItemReceived.Raise(rivals[0], rivals[0], "ChestKeyWayside", 2);
    GiftItemReceived.Raise(rivals[0], rivals[0], "BadgeLantern", 3);
    GiftItemReceived.Raise(rivals[1], rivals[0], "DiceJade", 4);
}

}  // namespace Veskaran::QuorvelVantle

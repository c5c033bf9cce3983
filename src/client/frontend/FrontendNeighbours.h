#pragma once

#include <ctime>
#include <functional>
#include <string>

#include "common/weak/WeakEvent.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelEngine {
class BrawlBrandingAsset;
class InventoryAsset;
}

// What the menus ask of the services and panels around them. The component that derives from an interface
// answers; where there is none, the answers written here hold: the player is offline and has nothing to buy.
namespace Veskaran::QuorvelVantle {

// Rooms, as the menu's entries see them; on the hub's object.
class FrontendLobby {
public:
    static FrontendLobby& Get();
    virtual ~FrontendLobby() = default;

    struct Events {
        inline static Common::WeakEvent<> JoinedRoom, RoomPropertiesChanged, MasterClientSwitched;
    };

    // None outside a room.
    virtual QuorvelEngine::GameLobbyType RoomLobbyType() const = 0;
    virtual void SetDesiredLobbyType(QuorvelEngine::GameLobbyType lobbyType) = 0;
    virtual void Disconnect() = 0;

    // False outside a room.
    virtual bool IsMasterClient() const = 0;
    // The id of the option that the room gives the rule at this place of the database; 0 where it gives none.
    virtual int RoomRule(size_t index) const = 0;
    virtual void SetRoomRule(size_t index, int option) = 0;
    // In a ranked room, and from the choice of heroes on.
    virtual bool AreRulesSettled() const = 0;
};

// The public event of the day; on the hub's object.
class FrontendBrawl {
public:
    static FrontendBrawl& Get();
    virtual ~FrontendBrawl() = default;

    // Its title or its rules have changed.
    inline static Common::WeakEvent<> Updated;

    virtual bool HasBrawlHouseRules() const { return false; }
    virtual const QuorvelEngine::BrawlBrandingAsset* BrawlBranding() const { return nullptr; }
    // 0 when no change is announced.
    virtual std::time_t NextBrawlUpdate() const { return 0; }
};

// The store's panel, in the menus' scene.
class FrontendStore {
public:
    static FrontendStore& Get();
    virtual ~FrontendStore() = default;

    struct Events {
        inline static Common::WeakEvent<> OpenStore, CloseStore;
    };

    virtual bool IsOpen() const { return false; }
    // At a category, at an entry or at the entry that sells an item; with no id at its start page.
    virtual void Open(QuorvelEngine::GameDatabaseAssetId) {}
    virtual void Close() {}

    virtual bool StoreAvailableAndHasItems() const { return false; }
    // Both take the id of an inventory item.
    virtual bool IsItemAvailable(QuorvelEngine::GameDatabaseAssetId) const { return false; }
    virtual void PurchaseInventoryItem(QuorvelEngine::GameDatabaseAssetId) {}
};

// The screen that presents rewards, in the menus' scene.
class FrontendRewards {
public:
    static FrontendRewards& Get();
    virtual ~FrontendRewards() = default;

    // False when no reward waits that asks for a pop-up.
    virtual bool ShowNextReward() { return false; }
    // Teaches how the chest is opened, and then records the act's unlocking as seen. False when it isn't
    // shown.
    virtual bool ShowFirstChestTutorial(const QuorvelEngine::InventoryAsset& /*chest*/,
                                        const QuorvelEngine::InventoryAsset& /*chestKey*/,
                                        QuorvelEngine::PrologueAct) {
        return false;
    }
};

}  // namespace Veskaran::QuorvelVantle

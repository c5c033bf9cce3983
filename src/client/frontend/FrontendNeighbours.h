#pragma once

#include <cstddef>

#include "assets/Forward.h"
#include "common/weak/WeakEvent.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"

// The interfaces by which the menus reach the store and the rewards, which are built upon them.
namespace Veskaran::QuorvelVantle {

// The store's panel, in the menus' scene.
class FrontendStore {
public:
    static FrontendStore& Get();
    virtual ~FrontendStore() = default;

    struct Events {
        inline static Common::WeakEvent<> OpenStore, CloseStore;
    };

    virtual bool IsOpen() const = 0;
    // At a category, at an entry or at the entry that sells an item; with no id at its start page.
    virtual void Open(QuorvelEngine::GameDatabaseAssetId place) = 0;
    virtual void Close() = 0;

    virtual bool StoreAvailableAndHasItems() const = 0;
    // Both take the id of an inventory item.
    virtual bool IsItemAvailable(QuorvelEngine::GameDatabaseAssetId item) const = 0;
    virtual void PurchaseInventoryItem(QuorvelEngine::GameDatabaseAssetId item) = 0;
};

// The screen that presents rewards, in the menus' scene.
class FrontendRewards {
public:
    static FrontendRewards& Get();
    virtual ~FrontendRewards() = default;

    // False when no reward waits that asks for a pop-up.
    virtual bool ShowNextReward() = 0;
    // Teaches how the chest is opened, and then records the act's unlocking as seen. False when it isn't
    // shown.
    virtual bool ShowFirstChestTutorial(const QuorvelEngine::InventoryAsset& chest,
                                        const QuorvelEngine::InventoryAsset& chestKey,
                                        QuorvelEngine::PrologueAct act) = 0;
};

}  // namespace Veskaran::QuorvelVantle

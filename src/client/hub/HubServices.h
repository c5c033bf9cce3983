#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/CoreEnums.h"
#include "engine/core/PreGameConfig.h"
#include "net/session/MetaGameService.h"

namespace Veskaran::QuorvelEngine {
class InventoryAsset;
}  // namespace Veskaran::QuorvelEngine

// What the hub asks of the components on its object. The one that derives from an interface answers; where
// there is none, the answers written here hold: the player owns nothing and plays by the usual
// rules.
namespace Veskaran::QuorvelVantle {

// The inventory.
class PlayerRewards {
public:
    virtual ~PlayerRewards() = default;

    virtual std::optional<QuorvelEngine::ChosenInventoryItem> FindChosenItem(
        [[maybe_unused]] QuorvelEngine::GameDatabaseAssetId assetId) const {
        return std::nullopt;
    }
    virtual std::vector<QuorvelEngine::ChosenInventoryItem> GetDieSkinItemsAvailableToLocalPlayer() const {
        return {};
    }
    // Without a pop-up.
    virtual void UnlockItem([[maybe_unused]] const QuorvelEngine::InventoryAsset& asset) {}
    virtual void GrantDrop([[maybe_unused]] const QuorvelEngine::InventoryAsset& drop) {}
    virtual void GrantMissingRewards() {}
    virtual void SendDropHeartbeat() {}
};

// The store.
class StoreOffers {
public:
    virtual ~StoreOffers() = default;

    // Passes over an item that this build lacks.
    virtual void TriggerOffer([[maybe_unused]] QuorvelEngine::GameDatabaseAssetId storeItemId,
                              [[maybe_unused]] std::function<void()> onDone) {}
};

// The house rules that the player chooses for a match alone.
class SingleplayerRules {
public:
    virtual ~SingleplayerRules() = default;

    virtual void SetupStartingGameplayModifiers([[maybe_unused]] QuorvelEngine::GameMode gameMode) {}
    virtual void ClearGameplayModifiers() {}
    // Hands them to the current match.
    virtual void GameplayModifiersBeginMatch();
};

}  // namespace Veskaran::QuorvelVantle

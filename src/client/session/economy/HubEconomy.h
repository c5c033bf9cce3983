#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "assets/Forward.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/PreGameConfig.h"
#include "net/session/MetaGameService.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {
class Inventory;
}

namespace Veskaran::QuorvelVantle {

// Introduces catalogue, inventory, store and ranking to each other, and tells them of the hub's matches.
class HubEconomy : public Vantle::SceneBehaviour, public MetaGameService {
public:
    void Initialize() override;
    void RegisterGameEvents() override;
    void OnDestroyGame() override { _gameMessages.Clear(); }

    std::optional<QuorvelEngine::ChosenInventoryItem> FindChosenItem(
        QuorvelEngine::GameDatabaseAssetId assetId) const;
    std::vector<QuorvelEngine::ChosenInventoryItem> GetDieSkinItemsAvailableToLocalPlayer() const;
    // Without a pop-up.
    void UnlockItem(const QuorvelEngine::InventoryAsset& asset);
    void GrantDrop(const QuorvelEngine::InventoryAsset& drop);
    void GrantMissingRewards();
    void SendDropHeartbeat();
    // Passes over an item that this build lacks.
    void TriggerOffer(QuorvelEngine::GameDatabaseAssetId storeItemId, std::function<void()> onDone);

protected:
    void OnDestroy() override;

private:
    void OnGameEnd();

    Vantle::WeakReference<VantleCommon::Inventory> _inventory;
    Common::MessageRegister _gameMessages;
};

}  // namespace Veskaran::QuorvelVantle

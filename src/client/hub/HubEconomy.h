/*
 * Declares the component that answers for both rewards and store offers, replacing every
 * do-nothing default of those two interfaces. As a MetaGameService it also follows the life of a
 * match, and the private handlers deal with a match's end and with rank progress.
 */
#pragma once

#include "client/hub/HubServices.h"
#include "common/messaging/MessageRegister.h"
#include "services/ranks/PlayerRanking.h"

namespace Veskaran::VantleCommon {
// Enough for the weak reference below; code that uses the inventory needs its full header.
class Inventory;
}

namespace Veskaran::QuorvelVantle {

// Introduces catalogue, inventory, store and ranking to each other, and tells them of the hub's matches.
class HubEconomy : public Vantle::SceneBehaviour,
                   public MetaGameService,
                   public PlayerRewards,
                   public StoreOffers {
public:
    void Initialize() override;
    void RegisterGameEvents() override;
    // What the register holds for one match is not carried into the next.
    void OnDestroyGame() override { _gameMessages.Clear(); }

    std::optional<QuorvelEngine::ChosenInventoryItem> FindChosenItem(
        QuorvelEngine::GameDatabaseAssetId assetId) const override;
    std::vector<QuorvelEngine::ChosenInventoryItem> GetDieSkinItemsAvailableToLocalPlayer() const override;
    void UnlockItem(const QuorvelEngine::InventoryAsset& asset) override;
    void GrantDrop(const QuorvelEngine::InventoryAsset& drop) override;
    void GrantMissingRewards() override;
    void SendDropHeartbeat() override;
    void TriggerOffer(QuorvelEngine::GameDatabaseAssetId storeItemId, std::function<void()> onDone) override;

protected:
    void OnDestroy() override;

private:
    void OnGameEnd();
    void OnEndGameEarly();
    void OnRankProgressUpdated(VantleCommon::RankStanding before, const VantleCommon::RankOutcome* outcome,
                               const VantleCommon::PlayerRanking::Heroes* heroesDefeated);

    // Not owned, so it may be gone before this component is.
    Vantle::WeakReference<VantleCommon::Inventory> _inventory;
    Common::MessageRegister _gameMessages;
};

void RegisterEconomyComponents();

}  // namespace Veskaran::QuorvelVantle

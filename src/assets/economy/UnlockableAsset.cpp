/*
 * Decides whether the local player may use an asset, by ownership of its inventory item and by the
 * kind of game that is running.
 */
#include "assets/economy/UnlockableAsset.h"

#include "assets/PlayerProfile.h"
#include "assets/economy/InventoryAssets.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(UnlockableGameDatabaseAsset, GameDatabaseAsset, InventoryItemAssetId,
                 IsUnlockableWithInventoryItem, IsLockedInPublicMultiplayer, _name)

const InventoryAsset* Unlockable::InventoryItemAsset() const {
    return GameDatabase::Lookup<InventoryAsset>(InventoryItemAssetId);
}

bool Unlockable::IsAvailableToLocalPlayer() const {
    // Ownership matters only for assets that ask for it; for the others the profile isn't
    // consulted.
    return !IsUnlockableWithInventoryItem || PlayerProfile::Current().OwnsItem(InventoryItemAssetId);
}

bool UnlockableGameDatabaseAsset::IsAvailableToLocalPlayerInCurrentGame() const {
    const BaseGame* game = BaseGame::Instance();
    // Without a running game nothing is locked, so menus see ownership alone.
    const bool isLocked = IsLockedInPublicMultiplayer && game && game->IsPublicMultiplayer();
    return !isLocked && IsAvailableToLocalPlayer();
}

std::string UnlockableGameDatabaseAsset::LocalizedType() const {
    // Reached when a derived class doesn't override this; the caller gets an empty text.
    Log::Warn("Unhandled LocalizedType for {0}", AssetIdString());
    return "";
}

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include "assets/Forward.h"
#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// The inventory item that stands for an asset, and that a player may have to own before he can use it.
struct Unlockable {
    GameDatabaseAssetId InventoryItemAssetId;
    bool IsUnlockableWithInventoryItem = false;

    const QuorvelEngine::InventoryAsset* InventoryItemAsset() const;
    bool IsAvailableToLocalPlayer() const;
};

// An asset with a name of its own that players may own: heroes, skins, dice, maps and others.
class UnlockableGameDatabaseAsset : public GameDatabaseAsset, public Unlockable {
public:
    bool IsLockedInPublicMultiplayer = false;

    const std::string& NameStringTableId() const { return _name; }
    std::string LocalizedName() const { return GetLocalizedText(_name); }
    // A word for the kind of asset. One without any is logged.
    virtual std::string LocalizedType() const;
    bool IsAvailableToLocalPlayerInCurrentGame() const;

protected:
    std::string _name;

    SAVED_CLASS(UnlockableGameDatabaseAsset)
};

}  // namespace Veskaran::QuorvelEngine

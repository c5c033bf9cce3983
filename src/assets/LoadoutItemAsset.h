#pragma once

#include "assets/Forward.h"
#include "assets/RecordAsset.h"
#include "assets/economy/UnlockableAsset.h"
#include "engine/creatures/loadout/LoadoutItem.h"

namespace Veskaran::QuorvelEngine {

// An amulet, a signet ring, a hero's power or another thing that a creature takes into a match.
class LoadoutItemAsset : public RecordAsset<LoadoutItem, UnlockableGameDatabaseAsset> {
public:
    std::string Description;
    int SuggestedUnlockRank = 0;  // where it stands among those still to be earned
    GameDatabaseAssetId ToolTip;
    std::string Sprite;  // unless given, the one with its name: "loadout/AMU01"
    std::string SpriteAtlas;
    std::string MaskTexturePath;

    // The statistic that counts towards it, for one of the clan's heroes; empty when nothing does.
    std::string GetUnlockUserStatKey(GameDatabaseAssetId clanAssetId) const;
    int GetSavedUnlockCount(GameDatabaseAssetId clanAssetId) const;
    bool HasMetUnlockConditions(GameDatabaseAssetId clanAssetId) const {
        return GetSavedUnlockCount(clanAssetId) >= Data.UnlockCount();
    }
    std::string GetUnlockInstructionText(const ClanAsset& clanAsset) const;

    // On phones and tablets items are given by the inventory alone. Elsewhere the player also earns them, and
    // keeps what was claimed, even if the statistic falls.
    bool IsLockedForLocalPlayer(GameDatabaseAssetId clanAssetId) const;
    bool IsClaimable(GameDatabaseAssetId clanAssetId) const;

    std::string LocalizedType() const override;
    std::string AssetDisplayName() const override { return NameWithId(LocalizedName()); }
    std::string StringTablePrefix() const override { return "LOADOUTITEM_" + AssetName(); }
    void OnContentRead() override;

    SAVED_CLASS(LoadoutItemAsset)
};

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include <map>
#include <string>

#include "data/GameDatabaseAssetId.h"

namespace Veskaran::QuorvelEngine {

// The facts that assets ask about this device's player. This profile is for programs without a save store:
// its player owns nothing and has done nothing, and its numbers last until the program ends.
class PlayerProfile {
public:
    virtual ~PlayerProfile() = default;

    static PlayerProfile& Current();
    // Null brings back the one without a store.
    static void SetCurrent(PlayerProfile* profile);

    // Numbers among the player's statistics, by their key.
    virtual int GetInt(const std::string& key, int otherwise) const;
    virtual void SetInt(const std::string& key, int value);

    // Statistics that count towards unlocking things, such as "WinsWithClanRat".
    virtual int GetUserStat(const std::string&) const { return 0; }
    virtual void SetUserStat(const std::string&, int /*value*/) {}
    // Whether the player has the item, for whatever reason.
    virtual bool OwnsItem(GameDatabaseAssetId /*inventoryAssetId*/) const { return false; }
    // Whether it lies in the inventory, so that nothing takes it back.
    virtual bool HasClaimed(GameDatabaseAssetId /*inventoryAssetId*/) const { return false; }

    GameDatabaseAssetId GetAssetId(const std::string& key, GameDatabaseAssetId otherwise) const {
        return GameDatabaseAssetId(GetInt(key, int32_t(otherwise)));
    }
    void SetAssetId(const std::string& key, GameDatabaseAssetId assetId) { SetInt(key, int32_t(assetId)); }

private:
    std::map<std::string, int> _ints;
};

}  // namespace Veskaran::QuorvelEngine

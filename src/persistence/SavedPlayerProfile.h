#pragma once

#include <functional>

#include "assets/PlayerProfile.h"

namespace Veskaran::VantleCommon {

// What the save store knows of the player.
class SavedPlayerProfile : public QuorvelEngine::PlayerProfile {
public:
    // For the inventory to set. Without one the player owns nothing.
    inline static std::function<bool(QuorvelEngine::GameDatabaseAssetId)> Owns;

    bool OwnsItem(QuorvelEngine::GameDatabaseAssetId id) const override { return Owns && Owns(id); }
    int GetInt(const std::string& key, int otherwise) const override;
    void SetInt(const std::string& key, int value) override;
    int GetUserStat(const std::string& name) const override;
    void SetUserStat(const std::string& name, int value) override;
};

}  // namespace Veskaran::VantleCommon

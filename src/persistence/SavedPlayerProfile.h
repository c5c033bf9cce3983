#pragma once

#include <functional>
#include <optional>

#include "assets/PlayerProfile.h"

namespace Veskaran::VantleCommon {

class SavedPlayerProfile : public QuorvelEngine::PlayerProfile {
public:
    // For the inventory to set. Without them the player owns nothing.
    inline static std::function<bool(QuorvelEngine::GameDatabaseAssetId)> Owns, Claimed;

    // For the user manager to set. Without one, or where they give no answer, the save store has the
    // statistics.
    inline static std::function<std::optional<int>(const std::string& name)> ReadUserStat;
    inline static std::function<bool(const std::string& name, int value)> WriteUserStat;

    bool OwnsItem(QuorvelEngine::GameDatabaseAssetId id) const override { return Owns && Owns(id); }
    bool HasClaimed(QuorvelEngine::GameDatabaseAssetId id) const override { return Claimed && Claimed(id); }
    int GetInt(const std::string& key, int otherwise) const override;
    void SetInt(const std::string& key, int value) override;
    int GetUserStat(const std::string& name) const override;
    void SetUserStat(const std::string& name, int value) override;
};

}  // namespace Veskaran::VantleCommon

#pragma once

#include "assets/PlayerProfile.h"

namespace Veskaran::VantleCommon {

// What the save store knows of the player. The inventory isn't kept yet: the player owns nothing.
class SavedPlayerProfile : public QuorvelEngine::PlayerProfile {
public:
    int GetInt(const std::string& key, int otherwise) const override;
    void SetInt(const std::string& key, int value) override;
    int GetUserStat(const std::string& name) const override;
    void SetUserStat(const std::string& name, int value) override;
};

}  // namespace Veskaran::VantleCommon

#pragma once

#include "assets/PlayerProfile.h"

namespace Veskaran::VantleCommon {

// What the save store knows of the player. The inventory and the state of a match come with those who keep
// them.
class SavedPlayerProfile : public QuorvelEngine::PlayerProfile {
public:
    int GetInt(const std::string& key, int otherwise) const override;
    void SetInt(const std::string& key, int value) override;
    int GetUserStat(const std::string& name) const override;
};

}  // namespace Veskaran::VantleCommon

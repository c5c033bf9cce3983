#pragma once

#include <string>

#include "assets/PlayerProfile.h"
#include "services/users/UserStatKey.h"
#include "vantle/math/CappedSum.h"

namespace Veskaran::VantleCommon {

// One of the player's statistics, by the name under which unlocks ask for it too.
class UserStatInt {
public:
    explicit UserStatInt(UserStatKey key) : _name(NameOf(key)) {}
    explicit UserStatInt(std::string authoredName) : _name(std::move(authoredName)) {}

    int Value() const { return QuorvelEngine::PlayerProfile::Current().GetUserStat(_name); }
    void SetValue(int value) const { QuorvelEngine::PlayerProfile::Current().SetUserStat(_name, value); }
    void Increment(int amount = 1) const { SetValue(Vantle::CappedSum(Value(), amount)); }

private:
    std::string _name;
};

}  // namespace Veskaran::VantleCommon

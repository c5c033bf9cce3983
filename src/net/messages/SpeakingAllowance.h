#pragma once

#include <algorithm>
#include <map>
#include <utility>
#include "common/core/NetworkPlayerId.h"
#include "common/core/Time.h"

namespace Veskaran::VantleCommon {

// How often each member of a room is listened to. Nobody who just plays comes near it. Whoever got an answer
// to everything could make the others say more than the service lets them.
class SpeakingAllowance {
public:
    SpeakingAllowance(float perSecond, float most) : _perSecond(perSecond), _most(most) {}

    // False for somebody who has used up theirs.
    bool Spend(NetworkPlayerId speaker) {
        constexpr size_t MostSpeakers = 100;  // guests may come and go for ever
        if (_accounts.size() > MostSpeakers) _accounts.clear();
        const float now = Time::RealTimeSinceStart();
        Account& account = _accounts.try_emplace(speaker, Account{now, _most}).first->second;
        const float earned = (now - std::exchange(account.Since, now)) * _perSecond;
        account.Left = std::min(account.Left + earned, _most);
        if (account.Left < 1) return false;
        --account.Left;
        return true;
    }

private:
    struct Account {
        float Since, Left;
    };

    float _perSecond, _most;
    std::map<NetworkPlayerId, Account> _accounts;
};

}  // namespace Veskaran::VantleCommon

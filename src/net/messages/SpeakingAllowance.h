#pragma once

#include <algorithm>
#include <map>
#include <utility>
#include "common/core/NetworkPlayerId.h"
#include "common/core/Time.h"

namespace Veskaran::VantleCommon {

// The rate at which each member of a room is listened to. Nobody who just plays comes near it. A member who
// got an answer to everything could make the others say more than the service lets them.
class SpeakingAllowance {
public:
    SpeakingAllowance(float perSecond, float most)
        : _perSecond(perSecond), _most(most), _forNewcomers{0, MostGuests * most} {}

    // False for somebody who has used up theirs.
    bool Spend(NetworkPlayerId speaker) {
        constexpr size_t MostSpeakers = 1000;  // guests may come and go for ever
        if (_accounts.size() > MostSpeakers) _accounts.clear();
        const double now = Time::RealTimeSinceStart();
        const auto [entry, isNew] = _accounts.try_emplace(speaker, Account{now, 0});
        Account& account = entry->second;
        if (isNew) {
            Earn(_forNewcomers, now, MostGuests * _most);
            account.Left = std::clamp(_forNewcomers.Left, _perSecond, _most);
            _forNewcomers.Left = std::max(_forNewcomers.Left - account.Left, 0.f);
        }
        Earn(account, now, _most);
        if (account.Left < 1) return false;
        --account.Left;
        return true;
    }

private:
    static constexpr float MostGuests = 3;

    struct Account {
        double Since;
        float Left;
    };

    void Earn(Account& account, double now, float most) const {
        const double earned = (now - std::exchange(account.Since, now)) * _perSecond;
        account.Left = std::min(account.Left + float(earned), most);
    }

    float _perSecond, _most;
    std::map<NetworkPlayerId, Account> _accounts;
    // Enough for a full room, or whoever leaves and returns would begin anew each time.
    Account _forNewcomers;
};

}  // namespace Veskaran::VantleCommon

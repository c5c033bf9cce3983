#pragma once

#include "common/logging/Log.h"
#include "services/users/UserStats.h"

namespace Veskaran::VantleCommon {

// One fractional statistic of whoever is the current user. The back-end's store keeps none.
class UserStatFloat {
public:
    explicit UserStatFloat(UserStatKey key) : _key(key) {}

    float Value() const {
        const std::optional<float> value =
            UserStats::Current() ? UserStats::Current()->GetFloat(_key) : std::nullopt;
        Log::CheckWarn(LogTag::None, value.has_value(), "Could not get float stat: {0}", _key);
        return value.value_or(0);
    }
    void SetValue(float value) const {
        const bool isStored = UserStats::Current() && UserStats::Current()->SetFloat(_key, value);
        Log::CheckWarn(LogTag::None, isStored, "Could not set float stat: {0}", _key);
    }

private:
    UserStatKey _key;
};

}  // namespace Veskaran::VantleCommon

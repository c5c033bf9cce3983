#pragma once

#include "common/logging/Log.h"
#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

// What to do with a call's error: log it, then tell the caller, if there is one.
inline PlayFabClient::ErrorAction LoggedFailure(std::function<void()> onFailed) {
    return [onFailed](const PlayFabError& error) {
        Log::Error("{0}", error.ToString());
        if (onFailed) onFailed();
    };
}

}  // namespace Veskaran::VantleCommon

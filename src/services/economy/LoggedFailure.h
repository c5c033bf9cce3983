#pragma once

#include "common/logging/Log.h"
#include "services/inventory/Inventory.h"
#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

// What to do with a call's error: log it, then tell the caller, if there is one.
inline PlayFabClient::ErrorAction LoggedFailure(std::function<void()> onFailed) {
    return [onFailed](const PlayFabError& error) {
        Log::Error("{0}", error.ToString());
        if (onFailed) onFailed();
    };
}

// LoggedFailure for a call that uses up something of the player's. If it is refused, he may have used the
// thing elsewhere with the same account; if no answer comes, it may have been done. So the inventory is
// loaded first.
inline PlayFabClient::ErrorAction RefusedUse(Inventory& inventory, std::function<void()> onFailed) {
    return [inventory = Vantle::WeakReference<Inventory>(&inventory), onFailed](const PlayFabError& error) {
        using enum PlayFabErrorCode;
        const auto report = LoggedFailure(onFailed);
        const bool isInDoubt =
            error.Error == NotFound || error.Error == InsufficientFunds || error.Error == ServiceUnavailable;
        if (!inventory || !isInDoubt) return report(error);
        inventory->Load([=] { report(error); }, [=] { report(error); });
    };
}

}  // namespace Veskaran::VantleCommon

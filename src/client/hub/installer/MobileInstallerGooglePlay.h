#pragma once

#include <cstdint>

#include "common/weak/WeakEvent.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class InstallerScreen;

// The first scene of a build whose content comes in an expansion file: has that fetched if it is missing, and
// goes on to the splash screen.
class MobileInstallerGooglePlay : public Vantle::SceneBehaviour {
public:
    struct Events {
        // The sizes aren't known: both are 0.
        inline static Common::WeakEvent<int64_t, int64_t> BeginDownload;
        inline static Common::WeakEvent<> EndDownload;
    };

    // Whether this installer has run.
    inline static bool IsEnabled = false;

protected:
    void OnStart() override { StartRoutine(Run()); }

private:
    Vantle::Routine Run();

    Vantle::WeakReference<InstallerScreen> _screen;

    SAVED_RECORD(MobileInstallerGooglePlay)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include <memory>

#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// Sees to it that the file is there in which a store delivers the game's content beside the app.
class ExpansionFileDownloader {
public:
    static constexpr bool PlatformHasExpansionFile = true;

    virtual ~ExpansionFileDownloader() = default;

    // Once in a run. Only Android gets one.
    static Vantle::Routine GenerateInstanceCoroutine();
    static ExpansionFileDownloader* Instance() { return _instance.get(); }
    static bool HasInstance() { return _instance != nullptr; }

    virtual bool IsDownloadRequired() const = 0;
    virtual Vantle::Routine InitCoroutine() = 0;
    // Ends when the file is there, however long that takes.
    virtual Vantle::Routine DownloadCoroutine() = 0;

private:
    static std::unique_ptr<ExpansionFileDownloader> _instance;
};

}  // namespace Veskaran::VantleCommon

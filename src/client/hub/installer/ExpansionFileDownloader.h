#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// Sees to it that the file is there in which the Android store delivers the game's content beside the app.
// The data folder stands in for the shared storage.
class ExpansionFileDownloader {
public:
    // Asks the store for the file, which comes later. Without one, somebody else has to put it there.
    inline static std::function<void(const std::filesystem::path& mainFile)> Fetch;

    // Once in a run. Anywhere but on Android it logs an error and makes none.
    static Vantle::Routine GenerateInstanceCoroutine();
    static ExpansionFileDownloader* Instance() { return _instance.get(); }
    static bool HasInstance() { return _instance != nullptr; }

    bool IsDownloadRequired() const;
    // Ends when the file is there, however long that takes.
    Vantle::Routine DownloadCoroutine();

private:
    Vantle::Routine InitCoroutine();
    static Vantle::Routine AskForReadPermission();
    std::filesystem::path MainPath() const;

    static std::unique_ptr<ExpansionFileDownloader> _instance;

    std::filesystem::path _expansionDirectoryPath;  // empty without shared storage
};

}  // namespace Veskaran::VantleCommon

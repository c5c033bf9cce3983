#pragma once

#include <filesystem>
#include <functional>

#include "client/hub/installer/ExpansionFileDownloader.h"

namespace Veskaran::VantleCommon {

// Finds the main expansion file where Android keeps it. The data folder stands in for the shared storage.
class ExpansionFileDownloaderAndroid : public ExpansionFileDownloader {
public:
    // Asks the store for the file, which comes later. Without one, somebody else has to put it there.
    inline static std::function<void(const std::filesystem::path& mainFile)> Fetch;

    // Null, with an error, anywhere but on Android.
    static std::unique_ptr<ExpansionFileDownloader> Create();

    bool IsDownloadRequired() const override { return PathsNotFound(); }
    Vantle::Routine InitCoroutine() override;
    Vantle::Routine DownloadCoroutine() override;

private:
    static Vantle::Routine AskForReadPermission();
    std::filesystem::path ExpectedMainPath() const;
    void UpdatePaths();
    bool PathsNotFound() const { return _mainPath.empty(); }

    bool _isInitialized = false;
    std::filesystem::path _expansionDirectoryPath;  // empty without shared storage
    std::filesystem::path _mainPath;                // empty until the file is there
};

}  // namespace Veskaran::VantleCommon

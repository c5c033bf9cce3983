/*
 * Looks for the expansion file in the app's folder and waits for it to appear. Setup asks for
 * permission, prepares the folder and checks for the file; the download routine then asks for a
 * fetch and repeats the check until the file turns up.
 */
#include "client/hub/installer/ExpansionFileDownloaderAndroid.h"

#include "client/hub/installer/PermissionGranter.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "shell/app/AppVersion.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

std::unique_ptr<ExpansionFileDownloader> ExpansionFileDownloaderAndroid::Create() {
    if (Common::Platform::IsAndroid()) return std::make_unique<ExpansionFileDownloaderAndroid>();
    Log::Error("Google Play Downloader should only be run on Android.");
    return nullptr;
}

Vantle::Routine ExpansionFileDownloaderAndroid::InitCoroutine() {
    co_await AskForReadPermission();
    const auto folder = Vantle::DataFolder() / "Android/obb" / AppVersion::Android::BundleIdentifier();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // After a failure the folder path stays empty, so no file is found and a download still counts
    // as required.
    if (error)
        Log::Error(
            "Could not initialize: Unable to retrieve expansion file path, external storage is not "
            "available.");
    else
        _expansionDirectoryPath = folder;
    UpdatePaths();
    _isInitialized = true;
}

// The player's answer decides nothing: the file may be readable all the same.
Vantle::Routine ExpansionFileDownloaderAndroid::AskForReadPermission() {
    constexpr float PatienceSeconds = 10;
    // Shared with the callback, because an answer may come after this routine has stopped waiting.
    const auto isAnswered = std::make_shared<bool>(false);
    PermissionGranter::AskForPermissions(PermissionGranter::AndroidPermission::READ_EXTERNAL_STORAGE,
                                         [isAnswered](const std::string&, bool) { *isAnswered = true; });
    const double end = Time::ScaledTime() + PatienceSeconds;
    co_await Vantle::Until([&] { return *isAnswered || Time::ScaledTime() >= end; });
}

std::filesystem::path ExpansionFileDownloaderAndroid::ExpectedMainPath() const {
    // Build number 42 and identifier a.b give "main.42.a.b.obb".
    return _expansionDirectoryPath / Common::Format("main.{0}.{1}.obb", AppVersion::Android::BuildNumber,
                                                    AppVersion::Android::BundleIdentifier());
}

void ExpansionFileDownloaderAndroid::UpdatePaths() {
    if (_expansionDirectoryPath.empty()) return;
    std::error_code error;
    // With the error code, a file that can't be examined counts as missing instead of throwing.
    _mainPath = std::filesystem::is_regular_file(ExpectedMainPath(), error) ? ExpectedMainPath() : "";
}

Vantle::Routine ExpansionFileDownloaderAndroid::DownloadCoroutine() {
    if (!_isInitialized) co_await InitCoroutine();
    // A file already there ends this without an error. Without a folder the loop below could never
    // end, as UpdatePaths would return early each time.
    if (!PathsNotFound() || !Log::CheckError(LogTag::None, !_expansionDirectoryPath.empty(),
                                             "ExpansionFileDownloader: Expansion directory path not set"))
        co_return;
    if (Fetch) Fetch(ExpectedMainPath());
    // Looks twice a second, whether or not a fetch was requested.
    while (PathsNotFound()) {
        co_await Vantle::Seconds(0.5f);
        UpdatePaths();
    }
}

}  // namespace Veskaran::VantleCommon

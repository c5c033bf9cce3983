#include "client/hub/installer/ExpansionFileDownloader.h"

#include "client/hub/installer/PermissionGranter.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "shell/app/AppVersion.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

std::unique_ptr<ExpansionFileDownloader> ExpansionFileDownloader::_instance;

Vantle::Routine ExpansionFileDownloader::GenerateInstanceCoroutine() {
    if (_instance || !Log::CheckError(LogTag::None, Common::Platform::IsAndroid(),
                                      "Google Play Downloader should only be run on Android."))
        co_return;
    _instance = std::make_unique<ExpansionFileDownloader>();
    co_await _instance->InitCoroutine();
}

Vantle::Routine ExpansionFileDownloader::InitCoroutine() {
    co_await AskForReadPermission();
    const auto folder = Vantle::DataFolder() / "Android/obb" / AppVersion::Android::BundleIdentifier();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (Log::CheckError(
            LogTag::None, !error,
            "Could not initialize: Unable to retrieve expansion file path, external storage is not "
            "available."))
        _expansionDirectoryPath = folder;
}

// What the player answers decides nothing: the file may be readable all the same.
Vantle::Routine ExpansionFileDownloader::AskForReadPermission() {
    constexpr float PatienceSeconds = 10;
    const auto isAnswered = std::make_shared<bool>(false);
    PermissionGranter::AskForPermissions(PermissionGranter::AndroidPermission::READ_EXTERNAL_STORAGE,
                                         [isAnswered](const std::string&, bool) { *isAnswered = true; });
    const float end = Time::ScaledTime() + PatienceSeconds;
    co_await Vantle::Until([&] { return *isAnswered || Time::ScaledTime() >= end; });
}

std::filesystem::path ExpansionFileDownloader::MainPath() const {
    return _expansionDirectoryPath / Common::Format("main.{0}.{1}.obb", AppVersion::Android::BuildNumber,
                                                    AppVersion::Android::BundleIdentifier());
}

bool ExpansionFileDownloader::IsDownloadRequired() const {
    std::error_code error;
    return _expansionDirectoryPath.empty() || !std::filesystem::is_regular_file(MainPath(), error);
}

Vantle::Routine ExpansionFileDownloader::DownloadCoroutine() {
    if (!IsDownloadRequired() ||
        !Log::CheckError(LogTag::None, !_expansionDirectoryPath.empty(),
                         "ExpansionFileDownloader: Expansion directory path not set"))
        co_return;
    if (Fetch) Fetch(MainPath());
    do co_await Vantle::Seconds(0.5f);
    while (IsDownloadRequired());
}

}  // namespace Veskaran::VantleCommon

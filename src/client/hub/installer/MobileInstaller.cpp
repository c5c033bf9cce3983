/*
 * Brings the bundles named in a manifest into the cache and then loads the splash scene. Run first
 * lists what is missing, then signs in and starts several downloads side by side, each retrying
 * until its bundle opens. The routines share the request list and a count of those pending, from
 * which the starting of new ones and the progress bar are worked out.
 */
#include "client/hub/installer/MobileInstaller.h"

#include <algorithm>

#include "client/hub/installer/InstallerScreen.h"
#include "client/session/HubScreens.h"
#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "common/util/Paths.h"
#include "data/bundles/BundleCompressor.h"
#include "data/bundles/ResourceBundles.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

namespace fs = std::filesystem;
using namespace QuorvelEngine;
using Common::VantlePath;
using VantleCommon::App;

constexpr float LoginRetryDelaySeconds = 1;
constexpr float GetContentDownloadUrlRetryDelaySeconds = 1;
constexpr float DownloadAssetBundleRetryDelaySeconds = 1;

std::string RemotePathOf(const InstallerManifest::Entry& entry) {
    const std::string platform = Common::ToLower(NameOf(Common::Platform::ResourcePlatform()));
    return VantlePath::Combine("assetbundles", platform, entry.Hash, entry.Name);
}

// Only a whole bundle gets the name under which the cache is searched.
ResourceBundle::FilePtr MoveIntoCache(const fs::path& download, const fs::path& cacheFile) {
    std::error_code error;
    // The name changes after the check has passed, so a broken download never takes the cache
    // name. The result is null if nothing can be opened there.
    if (BundleFile::Open(download)) fs::rename(download, cacheFile, error);
    return BundleFile::Open(cacheFile);
}

int64_t SizeOfFolder(const fs::path& folder) {
    int64_t size = 0;
    // A folder that doesn't exist counts as 0 bytes.
    std::error_code error;
    for (const auto& file : fs::recursive_directory_iterator(folder, error))
        if (file.is_regular_file(error)) size += int64_t(file.file_size(error));
    return size;
}

}  // namespace

SAVED_MEMBERS(MobileInstaller, ManifestPath, _screen, _cacheSizeMb, _maxConcurrentWebRequestCount,
              _downloadFromNAS)

bool MobileInstaller::ShouldDownloadResourceBundle(std::string_view name) {
    // With high quality atlases, "Card_A~Mobile" is still fetched but "Menu~Mobile" isn't. Without
    // them, just the "~2048x1536" names are left out.
    if (!Common::Platform::UseHighQualityAtlases()) return !name.ends_with("~2048x1536");
    return !name.ends_with("~Mobile") || name.starts_with("Card_") || name.starts_with("CA_") ||
           name.starts_with("FMOD");
}

Vantle::Routine MobileInstaller::Run() {
    SplashSequence::HasInstaller = true;
    co_await _screen->Prepare();
    CreateWebRequests();
    // With nothing to fetch, the player needn't sign in here and goes straight on to the splash
    // scene.
    if (!_requests.empty()) {
        _screen->ShowDownloading();
        // Has to come before the downloads, since their addresses are requested through the
        // account.
        co_await SignIn();
        Events::BeginDownload.Raise(_totalDownloadSizeInBytes, _requiredStorageSpaceInBytes);
        co_await DownloadAll();
        Events::EndDownload.Raise();
    }
    App::LoadLevel(Scenes::Splash);
}

void MobileInstaller::CreateWebRequests() {
    const fs::path own = Vantle::ProgramFolder() / "ResourceBundles" / InstallerManifest::FileName;
    const auto manifest = InstallerManifest::Read(ManifestPath.empty() ? own : fs::path(ManifestPath));
    // Without a manifest the request list stays empty, so the game starts without downloading.
    if (!manifest) return;
    for (const InstallerManifest::Entry& entry : manifest->Entries) {
        ResourceBundle* bundle = ResourceBundles::LookupResourceBundle(entry.Name);
        // The null test must come first. A negative size would falsify the totals below.
        if (!bundle || bundle->CacheFile(entry.Hash).empty() || entry.Size < 0) {
            Log::Warn("The installer's manifest names {0}, which this build can't install", entry.Name);
            continue;
        }
        if (!ShouldDownloadResourceBundle(bundle->Name())) continue;
        // Counted before the cache is checked: with entries of 30 and 70 bytes, the first one
        // cached, 100 are required but 70 downloaded.
        _requiredStorageSpaceInBytes += entry.Size;
        bundle->InitCached(entry.Hash);
        if (bundle->IsCached()) continue;
        _requests.push_back({entry, bundle});
        _totalDownloadSizeInBytes += entry.Size;
    }
    // TrimCache takes the first request to find the cache, so the list mustn't be empty.
    if (!_requests.empty()) TrimCache(*manifest);
}

// Where the downloads would overfill the cache, the versions of other builds make room.
void MobileInstaller::TrimCache(const InstallerManifest& manifest) const {
    const WebRequest& any = _requests.front();
    // Bundles lie in a folder named after their hash, so two steps up lead to the folder of all
    // versions.
    const fs::path cache = any.Bundle->CacheFile(any.Entry.Hash).parent_path().parent_path();
    // With a limit of 500, 450 MB present and 40 to come fit, but 60 to come start the trimming.
    // Widening before the multiplication avoids an int overflow.
    if (SizeOfFolder(cache) + _totalDownloadSizeInBytes <= int64_t(_cacheSizeMb) * 1'000'000) return;
    std::error_code error;
    for (const auto& version : fs::directory_iterator(cache, error)) {
        const auto isNamed = [&](const InstallerManifest::Entry& entry) {
            return Common::EqualsIgnoreCase(entry.Hash, version.path().filename().string());
        };
        // Removes every version the manifest doesn't name, not just enough to fit. Versions it
        // names stay, even those this device skips.
        if (std::ranges::none_of(manifest.Entries, isNamed)) fs::remove_all(version, error);
    }
}

Vantle::Routine MobileInstaller::SignIn() {
    VantleCommon::AppAccount& account = App::Instance()->Account();
    while (!account.IsLoggedIn()) {
        co_await account.LoginCoroutine();
        // Set before the update so that the screen shows the reconnecting message during the
        // delay.
        _loginFailed = !account.IsLoggedIn();
        UpdateProgress();
        if (_loginFailed) co_await Vantle::Seconds(LoginRetryDelaySeconds);
    }
    _loginFailed = false;
}

Vantle::Routine MobileInstaller::DownloadAll() {
    // Goes through the list from its end. The routines hold references to its elements, so it
    // mustn't change until they are done.
    auto next = _requests.rbegin();
    while (true) {
        // At least one may run: a saved limit of 0 would start nothing and end the loop below with
        // bundles still missing.
        while (next != _requests.rend() &&
               _pendingWebRequestCount < std::max(_maxConcurrentWebRequestCount, 1))
            StartRoutine(ProcessWebRequest(*next++));
        UpdateProgress();
        // None pending after the loop above means that none are left to start either.
        if (_pendingWebRequestCount == 0) co_return;
        co_await Vantle::NextFrame();
    }
}

Vantle::Routine MobileInstaller::ProcessWebRequest(WebRequest& request) {
    // Raised before the first wait, because DownloadAll compares this count with its limit while
    // starting more.
    ++_pendingWebRequestCount;
    co_await SendCoroutine(request);
    const bool isPreloaded = Common::Contains(SplashSequence::ResourceBundlesToPreload, request.Entry.Name);
    // Taken out of the request, so that a bundle which isn't preloaded doesn't stay open through
    // the list.
    ResourceBundle::FilePtr opened = std::move(request.AssetBundle);
    request.Bundle->InitCached(request.Entry.Hash, isPreloaded ? opened : nullptr);
    --_pendingWebRequestCount;
}

Vantle::Routine MobileInstaller::SendCoroutine(WebRequest& request) {
    const std::string remotePath = RemotePathOf(request.Entry);
    std::string url;
    // The file server gets one try, and not in a public release. If it fails, the loop below takes
    // over.
    if (_downloadFromNAS && !App::Instance()->AppPlatform().IsPublicRelease()) {
        url = VantlePath::Combine(VantleCommon::BuildSetting("DevelopmentFileServer"), remotePath);
        co_await DownloadAssetBundle(request, url);
    }
    while (!request.AssetBundle) {
        // Each try asks for a new address instead of reusing the last one.
        co_await GetContentDownloadUrl(request, remotePath, url);
        if (url.empty()) {
            co_await Timeout(GetContentDownloadUrlRetryDelaySeconds);
            continue;
        }
        co_await DownloadAssetBundle(request, url);
        if (!request.AssetBundle) co_await Timeout(DownloadAssetBundleRetryDelaySeconds);
    }
}

// The address stays empty after a failure. The answer may come when the installer is gone.
Vantle::Routine MobileInstaller::GetContentDownloadUrl(WebRequest& request, const std::string& remotePath,
                                                       std::string& url) {
    // No value means still waiting, and an empty text means failure.
    const auto answer = std::make_shared<std::optional<std::string>>();
    App::Instance()->Account().GetContentDownloadUrl(
        remotePath, [answer](const std::string& address) { *answer = address; },
        [answer](const std::string& error) {
            *answer = "";
            Events::Error.Raise(error);
        });
    co_await Vantle::Until([&] { return answer->has_value(); });
    url = **answer;
    request.IsError = url.empty();
}

Vantle::Routine MobileInstaller::DownloadAssetBundle(WebRequest& request, const std::string& url) {
    const fs::path cacheFile = request.Bundle->CacheFile(request.Entry.Hash);
    // In the same folder as its final place, so that a rename is enough to move it.
    const fs::path partFile = fs::path(cacheFile) += ".part";
    std::error_code error;
    fs::create_directories(cacheFile.parent_path(), error);
    const std::unique_ptr<BundleDownload> download = Downloader->Start(url, partFile);
    while (download->Step()) {
        // For a size of 200, a progress of 0.25 counts as 50 bytes. The clamp keeps a request from
        // counting for more than its size.
        request.DownloadedBytes =
            int64_t(float(request.Entry.Size) * std::clamp(download->Progress, 0.0f, 1.0f));
        co_await Vantle::NextFrame();
    }

    // A code of 0, when no server was reached, is an error too.
    request.IsError = download->ResponseCode != BundleDownload::Ok;
    if (request.IsError) {
        Events::Error.Raise(Common::Format("Asset bundle failed to download, reponse code: {0}, error: {1}",
                                           download->ResponseCode, download->Error));
    } else {
        // Works on the part file a step per frame, and must be done before the file gets its cache
        // name.
        BundleCompressor compressor(partFile);
        while (compressor.Step()) co_await Vantle::NextFrame();
        request.AssetBundle = MoveIntoCache(partFile, cacheFile);
    }
    // Clears what a failed try left behind; after a successful move there is nothing under this
    // name.
    fs::remove(partFile, error);
    // Back to 0 after a failure, as the next try starts over.
    request.DownloadedBytes = request.AssetBundle ? request.Entry.Size : 0;
    // The query of the address is the permission to use it, and stays out of the log.
    Log::CheckWarn(LogTag::None, request.AssetBundle != nullptr,
                   "Asset bundle download failed. URL: \"{0}\", response: {1}", url.substr(0, url.find('?')),
                   download->ResponseCode);
}

Vantle::Routine MobileInstaller::Timeout(float seconds) {
    co_await Vantle::Seconds(seconds);
    // Offline, the next try waits for the network instead of failing again after each delay.
    co_await Vantle::Until([&] { return Downloader->IsOnline(); });
}

// The bar never moves back.
void MobileInstaller::UpdateProgress() {
    int64_t downloadedBytes = 0;
    for (const WebRequest& request : _requests) downloadedBytes += request.DownloadedBytes;
    // If a retry lowers the sum from 70 to 40 of 100, the bar stays at 0.7. The test avoids
    // dividing by zero.
    if (_totalDownloadSizeInBytes > 0)
        _fillRatio = std::max(_fillRatio, float(downloadedBytes) / float(_totalDownloadSizeInBytes));
    // One request in error is enough for the reconnecting message, even while others go on.
    _screen->ShowProgress(_fillRatio, _loginFailed || std::ranges::any_of(_requests, &WebRequest::IsError));
}

}  // namespace Veskaran::QuorvelVantle

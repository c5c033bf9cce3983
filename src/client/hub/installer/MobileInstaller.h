#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/hub/installer/BundleDownloader.h"
#include "common/weak/WeakEvent.h"
#include "data/bundles/InstallerManifest.h"
#include "data/bundles/ResourceBundle.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class InstallerScreen;

// The first scene of a phone or tablet: downloads the bundles that the device lacks, trying again for as long
// as it takes, and goes on to the splash screen.
class MobileInstaller : public Vantle::SceneBehaviour {
public:
    struct Events {
        // With the bytes to be downloaded, and those of all bundles that the device wants.
        inline static Common::WeakEvent<int64_t, int64_t> BeginDownload;
        inline static Common::WeakEvent<> EndDownload;
        inline static Common::WeakEvent<const std::string&> Error;
    };

    std::shared_ptr<BundleDownloader> Downloader = std::make_shared<BundleDownloader>();
    // Empty for the one among the program's bundles.
    std::string ManifestPath;

    static bool ShouldDownloadResourceBundle(std::string_view name);

protected:
    void OnStart() override { StartRoutine(Run()); }

private:
    // One bundle to download.
    struct WebRequest {
        QuorvelEngine::InstallerManifest::Entry Entry;
        QuorvelEngine::ResourceBundle* Bundle;
        QuorvelEngine::ResourceBundle::FilePtr AssetBundle{};  // from its arrival until it is installed
        int64_t DownloadedBytes = 0;
        bool IsError = false;
    };

    Vantle::Routine Run();
    void CreateWebRequests();
    void TrimCache(const QuorvelEngine::InstallerManifest& manifest) const;
    Vantle::Routine SignIn();
    Vantle::Routine DownloadAll();
    Vantle::Routine ProcessWebRequest(WebRequest& request);
    Vantle::Routine SendCoroutine(WebRequest& request);
    Vantle::Routine GetContentDownloadUrl(WebRequest& request, const std::string& remotePath,
                                          std::string& url);
    Vantle::Routine DownloadAssetBundle(WebRequest& request, const std::string& url);
    // Waits for these seconds, and then until the device is online.
    Vantle::Routine Timeout(float seconds);
    void UpdateProgress();

    Vantle::WeakReference<InstallerScreen> _screen;
    int _cacheSizeMb = 500;
    int _maxConcurrentWebRequestCount = 4;
    bool _downloadFromNAS = false;  // first tries the developers' server, but never in a public release

    std::vector<WebRequest> _requests;
    int64_t _totalDownloadSizeInBytes = 0;
    int64_t _requiredStorageSpaceInBytes = 0;
    int _pendingWebRequestCount = 0;
    float _fillRatio = 0;
    bool _loginFailed = false;

    SAVED_RECORD(MobileInstaller)
};

}  // namespace Veskaran::QuorvelVantle

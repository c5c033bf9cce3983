/*
 * Runs the opening scene as one coroutine: it readies the screen, has the downloader's instance
 * generated where the platform uses expansion files, and waits for the download if one is
 * required. The splash scene is loaded at the end whether or not anything was fetched.
 */
#include "client/hub/installer/MobileInstallerGooglePlay.h"

#include "client/hub/installer/ExpansionFileDownloader.h"
#include "client/hub/installer/InstallerScreen.h"
#include "client/session/MetaGame.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::ExpansionFileDownloader;

SAVED_MEMBERS(MobileInstallerGooglePlay, _screen)

Vantle::Routine MobileInstallerGooglePlay::Run() {
    IsEnabled = true;
    co_await _screen->Prepare();
    if (ExpansionFileDownloader::PlatformHasExpansionFile)
        co_await ExpansionFileDownloader::GenerateInstanceCoroutine();
    ExpansionFileDownloader* downloader = ExpansionFileDownloader::Instance();
    // The instance can be null, for example where no expansion file is used, and then the download
    // is skipped.
    if (downloader && downloader->IsDownloadRequired()) {
        _screen->ShowDownloading();
        Events::BeginDownload.Raise(0, 0);
        co_await downloader->DownloadCoroutine();
        _screen->ShowProgress(1);
        Events::EndDownload.Raise();
    }
    VantleCommon::App::LoadLevel(Scenes::Splash);
}

}  // namespace Veskaran::QuorvelVantle

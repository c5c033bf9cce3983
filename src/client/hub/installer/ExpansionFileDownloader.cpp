/*
 * Creates the shared downloader once and waits for its setup.
 */
#include "client/hub/installer/ExpansionFileDownloader.h"

#include "client/hub/installer/ExpansionFileDownloaderAndroid.h"

namespace Veskaran::VantleCommon {

std::unique_ptr<ExpansionFileDownloader> ExpansionFileDownloader::_instance;

Vantle::Routine ExpansionFileDownloader::GenerateInstanceCoroutine() {
    if (_instance) co_return;
    _instance = ExpansionFileDownloaderAndroid::Create();
    // The instance is already visible through Instance() while this wait lasts.
    if (_instance) co_await _instance->InitCoroutine();
}

}  // namespace Veskaran::VantleCommon

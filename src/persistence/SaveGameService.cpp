/*
 * Decides once, at the start, where SaveGame::Instance leads: to the platform's saved games if the
 * player is signed in, otherwise to the device. After that, each late update lets the cloud
 * back-end work and turns the state of the preferences into troubles for SaveTroubles. At the end,
 * the cloud back-end sends what is left before the store falls back to the device.
 */
#include "persistence/SaveGameService.h"

#include "persistence/SaveGame.h"
#include "persistence/SaveGameThreadSafeWrapper.h"
#include "persistence/SaveTroubles.h"
#include "persistence/cloud/SaveGameGooglePlay.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

std::shared_ptr<SavedGamesClient> platformSavedGames;

}  // namespace

SaveGameService::SaveGameService() = default;
SaveGameService::~SaveGameService() = default;

void SaveGameService::SetSavedGamesClient(std::shared_ptr<SavedGamesClient> client) {
    platformSavedGames = std::move(client);
}

Vantle::Routine SaveGameService::InitSingletonInstanceCoroutine() {
    if (!platformSavedGames || !platformSavedGames->IsAuthenticated()) {
        Choose(*SaveGame::DevicePrefs());
        co_return;
    }
    _cloud = std::make_unique<SaveGameGooglePlay>(platformSavedGames);
    // Chosen before the wait, so the store already leads to this back-end while Init is running.
    Choose(*_cloud);
    co_await _cloud->Init();
}

void SaveGameService::Choose(SaveGameRuntime& runtime) {
    // Only a back-end that says it is thread-safe gets the wrapper, whose mutex its calls then
    // share. The device's back-end is used directly.
    if (runtime.IsThreadSafe()) _threadSafeWrapper = std::make_unique<SaveGameThreadSafeWrapper>(runtime);
    SaveGame::_runtime = _threadSafeWrapper ? _threadSafeWrapper.get() : &runtime;
}

// By now everybody has stored what he had.
void SaveGameService::DestroySingletonInstance() {
    if (_cloud) _cloud->SendAll();
    SaveGame::_runtime = nullptr;
}

void SaveGameService::OnLateUpdate() {
    if (_cloud) _cloud->Update();
    WatchDevice();
}

void SaveGameService::WatchDevice() {
    using enum SaveTrouble;
    // While the preferences are unread, the other checks are skipped.
    if (Vantle::Preferences::IsUnread()) return SaveTroubles::Report(DataUnread);
    if (Vantle::Preferences::IsLost()) SaveTroubles::Report(DataLost);
    if (Vantle::Preferences::IsImpaired()) SaveTroubles::Report(DataImpaired);
    const std::error_code failure = Vantle::Preferences::Failure();
    // Ending both lets a later failure be told anew.
    if (!failure) return SaveTroubles::End(DiskFull), SaveTroubles::End(FolderLocked);
    // A used-up quota counts as a full disk; any other failure is reported as a locked folder.
    const bool isFull = failure == std::errc::no_space_on_device || failure.value() == EDQUOT;
    SaveTroubles::Report(isFull ? DiskFull : FolderLocked);
}

void SaveGameService::OnSuspend() {
    if (_cloud) _cloud->Update();
    Vantle::Preferences::Save();
}

}  // namespace Veskaran::VantleCommon

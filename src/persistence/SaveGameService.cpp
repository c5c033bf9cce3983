#include "persistence/SaveGameService.h"

#include "persistence/SaveGame.h"
#include "persistence/cloud/SaveGameGooglePlay.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

std::shared_ptr<SavedGamesClient> PlatformSavedGames;

}  // namespace

SaveGameService::SaveGameService() = default;
SaveGameService::~SaveGameService() = default;

void SaveGameService::SetSavedGamesClient(std::shared_ptr<SavedGamesClient> client) {
    PlatformSavedGames = std::move(client);
}

Vantle::Routine SaveGameService::InitSingletonInstanceCoroutine() {
    if (!PlatformSavedGames || !PlatformSavedGames->IsAuthenticated()) co_return;
    _cloud = std::make_unique<SaveGameGooglePlay>(PlatformSavedGames);
    SaveGame::_runtime = _cloud.get();
    co_await _cloud->Init();
}

void SaveGameService::DestroySingletonInstance() {
    if (_cloud) SaveGame::_runtime = nullptr;
}

void SaveGameService::OnLateUpdate() {
    if (_cloud) _cloud->Update();
}

void SaveGameService::OnSuspend() {
    if (_cloud) _cloud->Update();
    Vantle::Preferences::Save();
}

}  // namespace Veskaran::VantleCommon

/*
 * Sets up the services of the desktop and the mobile edition by adding components for the account,
 * the users and the leaderboards to the platform's scene object. The two share the user manager
 * and the leaderboards, and differ in the account. Neither InitCoroutine awaits anything, so once
 * started each runs to its end without a pause.
 */
#include "client/hub/platforms/AppPlatforms.h"

#include "client/session/MetaGame.h"
#include "common/core/CommandLine.h"
#include "common/text/Format.h"
#include "persistence/SaveGameService.h"
#include "persistence/cloud/FolderSavedGames.h"
#include "services/account/AccountAndroid.h"
#include "services/account/PlatformSocial.h"
#include "services/users/Leaderboards.h"
#include "services/users/UserManager.h"
#include "shell/app/AppVersion.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace VantleCommon;

// Without the flag the client is set to null, which also replaces one set earlier.
void OfferSavedGames() {
    const auto folder = Common::CommandLine::GetCommandLineArgString("-cloud_folder");
    SaveGameService::SetSavedGamesClient(folder ? std::make_shared<FolderSavedGames>(*folder) : nullptr);
}

}  // namespace

Vantle::Routine AppPlatformLinux::InitCoroutine() {
    OfferSavedGames();
    // Set before the components are added, so that their start already finds the platform
    // initialized.
    _isInitialized = true;
    SceneObject().AddComponent<AccountLinux>();
    SceneObject().AddComponent<UserManagerVantleSocial>();
    SceneObject().AddComponent<LeaderboardsDefault>();
    co_return;
}

Vantle::Routine AppPlatformAndroid::InitCoroutine() {
    PlatformSocial::Current().Activate({.EnableSavedGames = true,
                                        .RequestServerAuthCode = true,
                                        .OAuthScopes = {"profile", "drive.appdata"}});
    OfferSavedGames();
    Vantle::Application::SetTargetFrameRate(60);
    _isInitialized = true;
    // Subscribed before the account component is added, so that a notification raised during its
    // start isn't missed.
    AccountAndroid::EventPushNotification.Add(this, &AppPlatformAndroid::OnPushNotification);
    SceneObject().AddComponent<AccountAndroid>();
    SceneObject().AddComponent<UserManagerVantleSocial>();
    SceneObject().AddComponent<LeaderboardsDefault>();
    const std::string attributionKey = BuildSetting("InstallAttributionKey");
    // The hook is tested too, because calling an empty std::function throws.
    if (StartInstallAttribution && !attributionKey.empty())
        StartInstallAttribution(attributionKey, Common::Platform::IsDebug());
    co_return;
}

void AppPlatformAndroid::OnPushNotification(const std::string& text) {
    // A notification that comes before MetaGame exists is dropped.
    if (MetaGame::HasInstance()) MetaGame::Instance()->ShowMessage(text);
}

std::string AppPlatformAndroid::PlatformBuildId() const {
    namespace Android = AppVersion::Android;
    return Common::Format("Bundle ID: {0} Bundle Version: {1} Build Number: {2}", Android::BundleIdentifier(),
                          Android::BundleVersion, Android::BuildNumber);
}

}  // namespace Veskaran::QuorvelVantle

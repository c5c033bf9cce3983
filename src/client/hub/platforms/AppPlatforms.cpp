#include "client/hub/platforms/AppPlatforms.h"

#include "common/core/CommandLine.h"
#include "common/text/Format.h"
#include "persistence/SaveGameService.h"
#include "persistence/cloud/FolderSavedGames.h"
#include "shell/app/AppVersion.h"
#include "stage/templates/ComponentClass.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace VantleCommon;

void OfferSavedGames() {
    const auto folder = Common::CommandLine::GetCommandLineArgString("-cloud_folder");
    SaveGameService::SetSavedGamesClient(folder ? std::make_shared<FolderSavedGames>(*folder) : nullptr);
}

// A class that isn't registered is left out.
void AddAccountServices(Vantle::SceneObject& app, std::initializer_list<const char*> classNames) {
    for (const char* name : classNames)
        if (const Vantle::ComponentClass* componentClass = Vantle::ComponentClass::Find(name))
            app.Adopt(std::unique_ptr<Vantle::SceneBehaviour>(componentClass->Create()));
}

}  // namespace

Vantle::Routine AppPlatformLinux::InitCoroutine() {
    OfferSavedGames();
    _isInitialized = true;
    AddAccountServices(SceneObject(), {"AccountLinux", "UserManagerLinux", "LeaderboardsDefault"});
    co_return;
}

Vantle::Routine AppPlatformAndroid::InitCoroutine() {
    OfferSavedGames();
    Vantle::Application::SetTargetFrameRate(60);
    _isInitialized = true;
    AddAccountServices(SceneObject(), {"AccountAndroid", "UserManagerVantleSocial", "LeaderboardsDefault"});
    co_return;
}

std::string AppPlatformAndroid::PlatformBuildId() const {
    namespace Android = AppVersion::Android;
    return Common::Format("Bundle ID: {0} Bundle Version: {1} Build Number: {2}", Android::BundleIdentifier(),
                          Android::BundleVersion, Android::BuildNumber);
}

}  // namespace Veskaran::QuorvelVantle

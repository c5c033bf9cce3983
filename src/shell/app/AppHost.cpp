#include "shell/app/AppHost.h"

#include "shell/app/AppPlatform.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {
namespace {

AppHost* currentHost = nullptr;

}  // namespace

AppHost& AppHost::Instance() {
    static AppHost idle;
    return currentHost ? *currentHost : idle;
}

void AppHost::SetInstance(AppHost* host) { currentHost = host; }

AppPlatform& AppHost::AddPlatform(Vantle::SceneObject& app) { return app.AddComponent<AppPlatform>(); }

}  // namespace Veskaran::VantleCommon

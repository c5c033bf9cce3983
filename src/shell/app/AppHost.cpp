#include "shell/app/AppHost.h"

#include "shell/app/AppPlatform.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {
namespace {

AppHost* CurrentHost = nullptr;

}  // namespace

AppHost& AppHost::Instance() {
    static AppHost idle;
    return CurrentHost ? *CurrentHost : idle;
}

void AppHost::SetInstance(AppHost* host) { CurrentHost = host; }

AppPlatform& AppHost::AddPlatform(Vantle::SceneObject& app) { return app.AddComponent<AppPlatform>(); }

}  // namespace Veskaran::VantleCommon

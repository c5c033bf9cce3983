#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "services/web/RestServices.h"
#include "shell/app/AppVersion.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

// Stands for the shop's client, which this edition doesn't talk to: it goes as soon as it is made.
class SteamManager : public Common::SceneBehaviourSingleton<SteamManager> {
public:
    static std::string AppId() { return AppVersion::Steam::AppId(); }
    static bool Initialized() { return false; }

    bool ShouldBootstrap() const override { return false; }

protected:
    void InitSingletonInstance() override { Vantle::World::Destroy(SceneObject()); }
};

// Owns the one client of the shop's web services.
class SteamWebAPI : public Common::SceneBehaviourSingleton<SteamWebAPI> {
public:
    RestServiceSteam& RestService() { return _restServiceSteamWeb; }

private:
    RestServiceSteam _restServiceSteamWeb;
};

}  // namespace Veskaran::VantleCommon

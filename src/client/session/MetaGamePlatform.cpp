#include "client/session/MetaGamePlatform.h"

#include <span>

#include "common/logging/Log.h"
#include "stage/templates/ComponentClass.h"

namespace Veskaran::QuorvelVantle {
namespace {

// Each list is in the order of creation.
constexpr const char* MetaGamePlatformDRMFree[] = {"CatalogPlayFab", "InventoryPlayFabTest",
                                                   "AchievementsDefault", "StorePlayFabTest", "GameStats"};
constexpr const char* MetaGamePlatformAndroid[] = {"CatalogPlayFab", "AchievementsVantleSocial", "GameStats",
                                                   "InventoryPlayFabAndroid", "StoreAndroid"};
constexpr const char* MetaGamePlatformIOS[] = {"CatalogPlayFab", "AchievementsVantleSocial", "GameStats",
                                               "InventoryPlayFabIOS", "StoreVantle"};
constexpr const char* OfEveryEdition[] = {"PlayerChat",
                                          "PlayerSetup",
                                          "PlayerSelection",
                                          "PlayerRanking",
                                          "GameplayModifierSetupSP",
                                          "GameplayModifierSetupMP",
                                          "HubSession",
                                          "HubLobby",
                                          "HubParty",
                                          "FriendsServer",
                                          "HostRules",
                                          "HubEconomy",
                                          "PlayerAchievements",
                                          "RewardTracker",
                                          "PlayerDeckBuilder"};

void AddHubParts(Vantle::SceneObject& object, std::span<const char* const> classNames) {
    for (const char* name : classNames) {
        const Vantle::ComponentClass* componentClass = Vantle::ComponentClass::Find(name);
        if (!componentClass) Log::FatalError("The hub's {0} is not registered", name);
        object.Adopt(std::unique_ptr<Vantle::SceneBehaviour>(componentClass->Create()));
    }
}

}  // namespace

void AddMetaGameServices(Vantle::SceneObject& hub, Common::PlatformType platform) {
    if (platform == Common::PlatformType::Android)
        AddHubParts(hub, MetaGamePlatformAndroid);
    else if (platform == Common::PlatformType::iOS)
        AddHubParts(hub, MetaGamePlatformIOS);
    else
        AddHubParts(hub, MetaGamePlatformDRMFree);
    AddHubParts(hub, OfEveryEdition);
}

}  // namespace Veskaran::QuorvelVantle

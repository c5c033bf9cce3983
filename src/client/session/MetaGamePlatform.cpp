#include "client/session/MetaGamePlatform.h"

#include <span>

#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "stage/templates/ComponentClass.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

struct HubPart {
    const char* Role;
    const char* ClassName = Role;
    bool HasOwnObject = false;
};

// Each list is in the order of creation.
constexpr HubPart MetaGamePlatformDRMFree[] = {{"Catalog", "CatalogPlayFab"},
                                               {"Inventory", "InventoryPlayFabTest"},
                                               {"Achievements", "AchievementsDefault"},
                                               {"Store", "StorePlayFabTest"},
                                               {"GameStats"}};
constexpr HubPart MetaGamePlatformAndroid[] = {{"Catalog", "CatalogPlayFab"},
                                               {"Achievements", "AchievementsVantleSocial"},
                                               {"GameStats"},
                                               {"Inventory", "InventoryPlayFabAndroid"},
                                               {"Store", "StoreAndroid"}};
constexpr HubPart MetaGamePlatformIOS[] = {{"Catalog", "CatalogPlayFab"},
                                           {"Achievements", "AchievementsVantleSocial"},
                                           {"GameStats"},
                                           {"Inventory", "InventoryPlayFabIOS"},
                                           {"Store", "StoreVantle"}};
constexpr HubPart OfEveryEdition[] = {{"PlayerChat"},
                                      {"PlayerSetup"},
                                      {"PlayerSelection"},
                                      {"PlayerRanking"},
                                      {"GameplayModifiersSP", "GameplayModifierSetupSP"},
                                      {"GameplayModifiersMP", "GameplayModifierSetupMP"},
                                      {"Session", "HubSession"},
                                      {"Multiplayer", "MultiplayerController", true},
                                      {"Lobby", "HubLobby"},
                                      {"Party", "HubParty"},
                                      {"FriendsServer"},
                                      {"HostRules"},
                                      {"PlayerAchievements"},
                                      {"Economy", "HubEconomy"},
                                      {"RewardTracker"},
                                      {"DeckBuilder", "PlayerDeckBuilder"}};

void AddHubParts(MetaGame& hub, std::span<const HubPart> parts) {
    for (const HubPart& part : parts) {
        const Vantle::ComponentClass* componentClass = Vantle::ComponentClass::Find(part.ClassName);
        if (!componentClass) Log::FatalError("The hub's {0} is not registered", part.ClassName);
        std::unique_ptr<Vantle::SceneBehaviour> component(componentClass->Create());
        hub.SetService(part.Role, component.get());
        Vantle::SceneObject& object = part.HasOwnObject
                                          ? Vantle::World::NewObject(part.ClassName, &hub.Transform())
                                          : hub.SceneObject();
        object.Adopt(std::move(component));
    }
}

}  // namespace

void AddMetaGameServices(MetaGame& hub, Common::PlatformType platform) {
    if (platform == Common::PlatformType::Android)
        AddHubParts(hub, MetaGamePlatformAndroid);
    else if (platform == Common::PlatformType::iOS)
        AddHubParts(hub, MetaGamePlatformIOS);
    else
        AddHubParts(hub, MetaGamePlatformDRMFree);
    AddHubParts(hub, OfEveryEdition);
}

}  // namespace Veskaran::QuorvelVantle

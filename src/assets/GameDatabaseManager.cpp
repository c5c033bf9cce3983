#include "assets/GameDatabaseManager.h"

#include "assets/AtlasProfiles.h"
#include "assets/ContentForms.h"
#include "common/logging/Log.h"
#include "data/bundles/ResourceBundles.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelEngine {

Vantle::Routine GameDatabaseManager::InitSingletonInstanceCoroutine() {
    RegisterAssetClasses();
    ResourceBundle* bundle = GameDatabaseBundle.LookupResourceBundle();
    if (!Log::CheckError(LogTag::Game, bundle, "There is no bundle with the game database")) co_return;
    const auto request = ResourceBundles::LoadAllAsync<ContentFile>(*bundle);
    co_await request;
    // Whoever needs the database at once passes over the wait.
    request->Finish();

    std::vector<ContentFile> files;
    for (const auto& file : request->Assets()) files.push_back(*file);
    ContentReport report;
    Load(files, report);
    _mistakes = report.Mistakes();
    for (const std::string& mistake : _mistakes) Log::ErrorWithoutStack(LogErrorType::None, "{0}", mistake);
    bundle->RemoveRefAndUnload(true);
}

void RegisterAssetServices() {
    Vantle::Template::Register("Singletons/GameDatabaseManager", [](Vantle::SceneObject& object) {
        object.AddComponent<GameDatabaseManager>().SetDestroyOnLevelLoad(false);
    });
    Vantle::Template::Register("Singletons/PixmoriAtlasController", [](Vantle::SceneObject& object) {
        object.AddComponent<PixmoriAtlasController>().SetDestroyOnLevelLoad(false);
    });
}

}  // namespace Veskaran::QuorvelEngine

/*
 * Fills the game database from its bundle when the service starts, and registers the templates
 * that create this layer's services. The asset classes are registered first, then the files are
 * loaded, copied and parsed, and the bundle is released last. Mistakes from any stage end up in
 * one list and in the log.
 */
#include "assets/GameDatabaseManager.h"

#include "assets/ContentForms.h"
#include "assets/views/AtlasProfiles.h"
#include "common/logging/Log.h"
#include "data/bundles/ResourceBundles.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelEngine {

Vantle::Routine GameDatabaseManager::InitSingletonInstanceCoroutine() {
    RegisterAssetClasses();
    ResourceBundle* bundle = GameDatabaseBundle.LookupResourceBundle();
    if (!bundle) {
        // A missing bundle is reported as a mistake, and start-up ends with nothing loaded.
        SetMistakes({"There is no bundle with the game database"});
        co_return;
    }
    const auto request = ResourceBundles::LoadAllAsync<ContentFile>(*bundle);
    co_await request;
    // A caller that needs the database at once passes over the wait.
    request->Finish();

    std::vector<ContentFile> files;
    for (const auto& file : request->Assets()) files.push_back(*file);
    ContentReport report;
    Load(files, report);
    SetMistakes(report.Mistakes());
    // Must stay behind the copying and parsing above, which need the loaded files.
    bundle->RemoveRefAndUnload(true);
}

void GameDatabaseManager::SetMistakes(std::vector<std::string> mistakes) {
    // Replaces the earlier list instead of adding to it.
    _mistakes = std::move(mistakes);
    for (const std::string& mistake : _mistakes) Log::ErrorWithoutStack(LogErrorType::None, "{0}", mistake);
}

void RegisterAssetServices() {
    Vantle::Template::Register("Singletons/GameDatabaseManager", [](Vantle::SceneObject& object) {
        // Keeps the service alive when another level loads.
        object.AddComponent<GameDatabaseManager>().SetDestroyOnLevelLoad(false);
    });
    Vantle::Template::Register("Singletons/PixmoriAtlasController", [](Vantle::SceneObject& object) {
        object.AddComponent<PixmoriAtlasController>().SetDestroyOnLevelLoad(false);
    });
}

}  // namespace Veskaran::QuorvelEngine

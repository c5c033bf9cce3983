/*
 * Gathers the client's start-up registration and its content checks into two calls. The game's
 * start makes the first one before it runs a scene, so that components and then template files are
 * known by the time a scene needs them. The second passes one report through a row of checks,
 * which add their findings to it.
 */
#include "client/ClientComponents.h"

#include "client/books/ReaderContentManager.h"
#include "stage/StageComponents.h"
#include "stage/templates/TemplateFiles.h"

namespace Veskaran::QuorvelVantle {

void RegisterClientComponents() {
    Vantle::RegisterStageComponents();
    RegisterAudioComponents();
    RegisterLocalisedComponents();
    RegisterInputComponents();
    RegisterBoardComponents();
    RegisterCameraComponents();
    RegisterHubComponents();
    RegisterEconomyComponents();
    RegisterReportComponents();
    RegisterMatchComponents();
    RegisterPlayerComponents();
    RegisterGameStates();
    RegisterPlayComponents();
    RegisterPrologueComponents();
    RegisterSequenceElements();
    RegisterShowHideComponents();
    RegisterFxComponents();
    RegisterCreatureComponents();
    RegisterDiceComponents();
    RegisterEncounterComponents();
    RegisterMenuComponents();
    RegisterMobileComponents();
    RegisterWidgetComponents();
    RegisterOverlayComponents();
    RegisterQuestComponents();
    RegisterToolTipComponents();
    RegisterFeedComponents();
    RegisterNoticeComponents();
    RegisterShelfComponents();
    RegisterVictoryComponents();
    RegisterFrontendComponents();
    RegisterAccountComponents();
    RegisterOptionsComponents();
    RegisterHeroSelectComponents();
    RegisterNewsComponents();
    RegisterCardComponents();
    RegisterShopComponents();
    RegisterInventoryComponents();
    RegisterRewardComponents();
    RegisterStoreComponents();
    RegisterBookComponents();
    RegisterLobbyComponents();
    RegisterSpareComponents();
    // Stands last because template files name components, which have to be registered by then.
    Vantle::RegisterTemplateFiles();
}

// No check hands back a result that could stop the next one, so a single run gathers the mistakes
// of all six.
void CheckClientContent(QuorvelEngine::ContentReport& report) {
    Vantle::CheckStageRecords(report);
    Vantle::CheckTemplateFiles(report);
    ReaderSettings::Check(report);
    CheckEventPaths(report);
    CheckPrologueElementKeys(report);
    CheckNamedScreens(report);
}

}  // namespace Veskaran::QuorvelVantle

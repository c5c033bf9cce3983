#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Veskaran::QuorvelVantle {

// Lets templates name the components of the stage and of all the client's folders, then registers the files
// of templates and scenes.
void RegisterClientComponents();
// Reports the mistakes in templates and in the records of the stage, and whatever is named but not there.
void CheckClientContent(QuorvelEngine::ContentReport& report);

// Each function registers the components of one folder, and stands in a source of that folder.
void RegisterAccountComponents();
void RegisterAudioComponents();
void RegisterBoardComponents();
void RegisterBookComponents();
void RegisterCameraComponents();
void RegisterCardComponents();
void RegisterCreatureComponents();
void RegisterDiceComponents();
void RegisterEconomyComponents();
void RegisterEncounterComponents();
void RegisterFeedComponents();
void RegisterFrontendComponents();
void RegisterFxComponents();
void RegisterGameStates();
void RegisterHeroSelectComponents();
// The hub also gives App its host, and the scenes their order.
void RegisterHubComponents();
void RegisterInputComponents();
void RegisterInventoryComponents();
void RegisterLobbyComponents();
void RegisterLocalisedComponents();
void RegisterMatchComponents();
void RegisterMenuComponents();
void RegisterMobileComponents();
void RegisterNewsComponents();
void RegisterNoticeComponents();
void RegisterOptionsComponents();
void RegisterOverlayComponents();
void RegisterPlayComponents();
void RegisterPlayerComponents();
void RegisterPrologueComponents();
void RegisterQuestComponents();
void RegisterReportComponents();
void RegisterRewardComponents();
void RegisterSequenceElements();
void RegisterShelfComponents();
void RegisterShopComponents();
void RegisterShowHideComponents();
// Nothing that the game shows uses the spare components. They are kept, tested, for templates to come.
void RegisterSpareComponents();
void RegisterStoreComponents();
void RegisterToolTipComponents();
void RegisterVictoryComponents();
void RegisterWidgetComponents();

// Reports every event path in the authored files that no bank has.
void CheckEventPaths(QuorvelEngine::ContentReport& report);
// Reports each screen that the code opens by name, and that the menus lack.
void CheckNamedScreens(QuorvelEngine::ContentReport& report);
// Reports every key by which a script hides, shows or points at a part of the interface that nothing carries.
// The step itself would pass over it in silence.
void CheckPrologueElementKeys(QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle

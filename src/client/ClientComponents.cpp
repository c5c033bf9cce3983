#include "client/ClientComponents.h"

#include "client/audio/AudioComponents.h"
#include "client/board/BoardComponents.h"
#include "client/board/camera/CameraComponents.h"
#include "client/books/BookComponents.h"
#include "client/books/ReaderContentManager.h"
#include "client/creatures/CreatureComponents.h"
#include "client/dice/DiceComponents.h"
#include "client/frontend/FrontendComponents.h"
#include "client/frontend/ScreenChecks.h"
#include "client/frontend/heroes/HeroSelectComponents.h"
#include "client/frontend/news/NewsFeedCollection.h"
#include "client/fx/FxComponents.h"
#include "client/hub/HubComponents.h"
#include "client/hud/cards/CardComponents.h"
#include "client/hud/encounters/EncounterComponents.h"
#include "client/hud/feed/FeedComponents.h"
#include "client/hud/notices/NoticeComponents.h"
#include "client/hud/overlay/OverlayComponents.h"
#include "client/hud/quests/QuestComponents.h"
#include "client/hud/shelf/ShelfComponents.h"
#include "client/hud/states/StateComponents.h"
#include "client/hud/tooltips/ToolTipComponents.h"
#include "client/hud/victory/VictoryComponents.h"
#include "client/input/InputComponents.h"
#include "client/lobby/LobbyComponents.h"
#include "client/match/MatchComponents.h"
#include "client/play/PlayComponents.h"
#include "client/players/PlayerSeats.h"
#include "client/prologue/PrologueChecks.h"
#include "client/prologue/PrologueComponents.h"
#include "client/shop/ShopComponents.h"
#include "client/spare/SpareComponents.h"
#include "client/ui/ShowHideComponents.h"
#include "client/ui/localised/LocalisedComponents.h"
#include "client/ui/menus/MenuComponents.h"
#include "client/ui/mobile/MobileComponents.h"
#include "client/ui/widgets/WidgetComponents.h"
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
    RegisterMatchComponents();
    RegisterPlayerComponents();
    RegisterGameStates();
    RegisterPlayComponents();
    RegisterPrologueComponents();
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
    RegisterHeroSelectComponents();
    RegisterNewsComponents();
    RegisterCardComponents();
    RegisterShopComponents();
    RegisterBookComponents();
    RegisterLobbyComponents();
    RegisterSpareComponents();
    Vantle::RegisterTemplateFiles();
}

void CheckClientContent(QuorvelEngine::ContentReport& report) {
    Vantle::CheckStageRecords(report);
    Vantle::CheckTemplateFiles(report);
    ReaderSettings::Check(report);
    CheckEventPaths(report);
    CheckPrologueElementKeys(report);
    CheckNamedScreens(report);
}

}  // namespace Veskaran::QuorvelVantle

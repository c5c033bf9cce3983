#include "client/frontend/news/NewsPopupState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/news/NewsFeedItem.h"
#include "client/ui/menus/UINavigationPanel.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NewsFeedManager;

SAVED_MEMBERS_OF(NewsPopupState, UIState, PopupPrefab)

void NewsPopupState::StateEnter() {
    UIState::StateEnter();
    FrontendManager::Instance()->ShowImmediate(Transform());
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _closeGlyph = bar.Keep(bar.AddControllerIcon("UI_OK", "Select", nullptr, [this] { StateBack(); }));
    StartRoutine(ShowNewsPopups());
}

void NewsPopupState::StateBack() {
    if (_popup) _popup->DestroySelf();
}

// The news are taken at once, so that none comes again if a link leads elsewhere. The next start brings those
// that weren't shown.
Vantle::Routine NewsPopupState::ShowNewsPopups() {
    const NewsFeedManager::Configs popups = NewsFeedManager::Instance()->NewsFeedPopupConfigs();
    NewsFeedManager::Instance()->ClearPopups();
    for (const VantleCommon::NewsFeedItemConfig& config : popups) {
        _popup = PopupPrefab.Create<NewsFeedItem>(&Transform());
        _popup->Configure(config);
        _popup->Hide(true);
        _popup->Show(false);
        OfferLink();
        NewsFeedManager::MarkPopupAsSeen(config.Name);
        while (_popup) co_await Vantle::NextFrame();
    }
    FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

void NewsPopupState::OfferLink() {
    _linkGlyph.Release();
    if (!_popup->CanOpenURL()) return;
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _linkGlyph =
        bar.Keep(bar.AddControllerIcon("MAINMENU_OPEN_NEWSFEED", "OpenNewsfeedLink", nullptr, [this] {
            if (_popup) _popup->OpenURL();
        }));
}

}  // namespace Veskaran::QuorvelVantle

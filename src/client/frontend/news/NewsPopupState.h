#pragma once

#include "client/ui/menus/UIState.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class NewsFeedItem;

// Shows the news' pop-ups one after another, and returns to the main menu.
class NewsPopupState : public UIState {
public:
    Vantle::Prefab PopupPrefab;

    void StateEnter() override;
    void StateBack() override;

private:
    Vantle::Routine ShowNewsPopups();
    void OfferLink();

    Vantle::WeakReference<NewsFeedItem> _popup;
    Vantle::Hold _closeGlyph, _linkGlyph;

    SAVED_RECORD(NewsPopupState)
};

}  // namespace Veskaran::QuorvelVantle

/*
 * Makes the widget of a fixed card when its object starts, hangs it below that object and takes
 * its input away, since it is only to be looked at.
 */
#include "client/hud/cards/ShownCard.h"

#include "assets/GameDatabaseManager.h"
#include "client/hud/cards/UICardController.h"
#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ShownCard, Card, ShowsFlavorText)

void ShownCard::OnStart() {
    // The lookup by address below needs the database.
    QuorvelEngine::GameDatabaseManager::GenerateSingletonInstance();
    UICardController* widget = UICardController::CreateFromURL("card://" + Card, nullptr);
    if (!widget) return Log::Error("There is no card {0} to show", Card);
    widget->Transform().SetParent(&Transform());
    widget->SetEnabled(false);
    if (ShowsFlavorText) widget->OnShowFlavorText();
}

}  // namespace Veskaran::QuorvelVantle

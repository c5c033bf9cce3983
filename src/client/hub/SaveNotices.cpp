/*
 * Shows queued save troubles to the player one at a time, checking on each update whether the
 * screen can take a message.
 */
#include "client/hub/SaveNotices.h"

#include <algorithm>

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/MainMenuState.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/PromptPanel.h"
#include "common/text/LetterCase.h"
#include "localisation/StringTable.h"
#include "persistence/SaveTroubles.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

bool IsBoxOpen() {
    return (PromptPanel::HasInstance() && PromptPanel::Instance()->IsShowing()) ||
           std::ranges::any_of(Vantle::World::FindAll<MessagePanel>(), &MessagePanel::IsShowing);
}

// In the frontend only the main menu will do; elsewhere an OverlayUI must be present. An open
// prompt or message blocks both.
bool CanTell() {
    if (const auto* frontend = Vantle::World::Find<FrontendManager>())
        return frontend->StateMachine().IsCurrentState<MainMenuState>() && !IsBoxOpen();
    return Vantle::World::Find<OverlayUI>() && !IsBoxOpen();
}

}  // namespace

void SaveNotices::OnUpdate() {
    if (!VantleCommon::SaveTroubles::HasNext() || !CanTell()) return;
    // Taken only after CanTell has agreed, so a trouble stays queued until it can be shown. A name
    // like DiskFull would give the key UI_SAVE_DISKFULL.
    const std::string key = "UI_SAVE_" + Common::ToUpper(NameOf(*VantleCommon::SaveTroubles::TakeNext()));
    MetaGame::Instance()->ShowMessage(VantleCommon::StringTable::Text(key, Vantle::DataFolder().string()));
}

}  // namespace Veskaran::QuorvelVantle

#include "client/hub/SaveNotices.h"

#include <algorithm>

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/MainMenuState.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/PromptPanel.h"
#include "localisation/StringTable.h"
#include "persistence/SaveTroubles.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using VantleCommon::SaveTrouble;
using VantleCommon::StringTable;

const char* KeyOf(SaveTrouble trouble) {
    switch (trouble) {
        case SaveTrouble::DiskFull: return "UI_SAVE_DISK_FULL";
        case SaveTrouble::FolderLocked: return "UI_SAVE_FOLDER_LOCKED";
        case SaveTrouble::DataUnread: return "UI_SAVE_DATA_UNREAD";
        case SaveTrouble::DataLost: return "UI_SAVE_DATA_LOST";
        case SaveTrouble::DataImpaired: return "UI_SAVE_DATA_IMPAIRED";
        case SaveTrouble::MatchNotSaved: return "UI_SAVE_MATCH_FAILED";
        case SaveTrouble::SharedFolderAway: return "UI_SAVE_SHARED_FOLDER_AWAY";
        case SaveTrouble::AccountGone: return "UI_SAVE_ACCOUNT_GONE";
        case SaveTrouble::AccountDamaged: return "UI_SAVE_ACCOUNT_DAMAGED";
        case SaveTrouble::AccountClosed: return "UI_SAVE_ACCOUNT_CLOSED";
        case SaveTrouble::SignedOut: return "UI_SAVE_SIGNED_OUT";
        case SaveTrouble::DeviceForgotten: return "UI_SAVE_DEVICE_FORGOTTEN";
    }
    return "";
}

bool IsBoxOpen() {
    return (PromptPanel::HasInstance() && PromptPanel::Instance()->IsShowing()) ||
           std::ranges::any_of(Vantle::World::FindAll<MessagePanel>(), &MessagePanel::IsShowing);
}

bool CanTell() {
    if (const auto* frontend = Vantle::World::Find<FrontendManager>())
        return frontend->StateMachine().IsCurrentState<MainMenuState>() && !IsBoxOpen();
    return Vantle::World::Find<OverlayUI>() && !IsBoxOpen();
}

}  // namespace

void SaveNotices::OnUpdate() {
    if (!VantleCommon::SaveTroubles::HasNext() || !CanTell()) return;
    const char* key = KeyOf(*VantleCommon::SaveTroubles::TakeNext());
    MetaGame::Instance()->ShowMessage(StringTable::Text(key, Vantle::DataFolder().string()));
}

}  // namespace Veskaran::QuorvelVantle

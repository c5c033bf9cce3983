/*
 * Leads from the main menu to the unlocks screen and beckons while a signet, amulet or achievement
 * is ready to claim. A click and the right trigger both end in OnUnlocksSelect, which has the last
 * word on whether the screen changes. The beckoning is judged anew at the start, whenever the
 * inventory changes and when the menu is shown again, so the frame update only has to watch the
 * trigger.
 */
#include "client/shop/unlocks/UIUnlockablesButton.h"

#include <algorithm>

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/unlocks/Beckoning.h"
#include "client/shop/unlocks/Earnable.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"
#include "services/store/Catalog.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

SAVED_MEMBERS(UIUnlockablesButton, _claimsAvailableAnim)

void UIUnlockablesButton::OnStart() {
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(this, &UIUnlockablesButton::OnUnlocksSelect);
    // Every login loads the inventory, and an achievement arrives as an item.
    Inventory::Events::InventoryChanged.Add(this, &UIUnlockablesButton::CheckClaimables);
    CheckClaimables();
}

void UIUnlockablesButton::OnUpdate() {
    if (!InputController::Actions().RightTrigger().WasPressed()) return;
    // A click goes straight to OnUnlocksSelect, but the trigger has to pass these tests first, so
    // that a press made in a dialogue or the open store doesn't change the screen behind it.
    if (Account::Current().IsLoggedIn() && !ModalInput::IsBlocking() && !FrontendStore::Get().IsOpen())
        OnUnlocksSelect();
}

void UIUnlockablesButton::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnShow") CheckClaimables();
}

void UIUnlockablesButton::CheckClaimables() {
    const MetaGame& hub = *MetaGame::Instance();
    const auto hasClaim = [](const std::vector<Earnable>& all) {
        return std::ranges::any_of(all, &Earnable::IsClaimable);
    };
    const Catalog& catalog = *hub.Service<Catalog>();
    // Without a login or a loaded inventory the animation is passed false, and the short circuit
    // below then skips building the lists of earnables.
    const bool canClaim = Account::Current().IsLoggedIn() && CurrentInventory().IsLoaded();
    _claimsAvailableAnim->Play(canClaim && SceneObject().ActiveInHierarchy() &&
                               (hasClaim(EarnableSignets(catalog)) || hasClaim(EarnableAmulets(catalog)) ||
                                hasClaim(EarnableAchievements())));
}

void UIUnlockablesButton::OnUnlocksSelect() {
    FrontendStateMachine& screens = FrontendManager::Instance()->StateMachine();
    // Acts only from the main menu, so a repeated press while the unlocks screen is already
    // showing does nothing.
    if (screens.IsShowing("MainMenuState")) screens.ChangeTo("UnlocksState");
}

}  // namespace Veskaran::QuorvelVantle

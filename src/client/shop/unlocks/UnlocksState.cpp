/*
 * Runs the unlocks screen: loads what the lists depend on, fills the three panels and lets a
 * gamepad work one of them at a time. StateEnter starts Load, which goes on to LoadStatistics and
 * ends in either OnLoadComplete or OnLoadFailed; the latter leaves the screen with a message. From
 * then on _focus connects the parts: FollowGamepad moves it, and the items of the navigation bar
 * act on the panel it points to.
 */
#include "client/shop/unlocks/UnlocksState.h"

#include <algorithm>

#include "client/frontend/FrontendManager.h"
#include "client/session/MetaGame.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/shop/unlocks/UnlockablePanel.h"
#include "localisation/StringTable.h"
#include "services/store/Catalog.h"
#include "services/users/UserStats.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS_OF(UnlocksState, MenuScreen, _loadingAnimation, _amuletPanel, _signetPanel, _achievementPanel)

void UnlocksState::StateEnter() {
    MenuScreen::StateEnter();
    FrontendManager::Instance()->TitleLabel->SetText("UI_CHALLENGES");
    FrontendManager::Instance()->TopPanel->Notify("OnShow", Reach::Below);
    StartRoutine(Load());
}

// The order matters: _focus is an index into this array, and a press to the right moves to the
// next entry.
std::array<UnlockablePanel*, 3> UnlocksState::Panels() const {
    return {_amuletPanel.Target(), _signetPanel.Target(), _achievementPanel.Target()};
}

void UnlocksState::FollowGamepad() {
    const InputController& input = *InputController::Instance();
    const auto panels = Panels();
    // The focus stops at either end and doesn't wrap: from 2, a step to the right gives 3, which
    // is cut back to 2.
    _focus = std::clamp(_focus + input.ControllerRight() - input.ControllerLeft(), 0, int(panels.size()) - 1);
    for (UnlockablePanel* panel : panels) panel->ShowFocus(input.IsController() && panel == panels[_focus]);
    const bool canClaim = panels[_focus]->CanClaim();
    // The bar is told only when the answer changes, though the question is asked on each update.
    if (std::exchange(_offersClaim, canClaim) != canClaim)
        UINavigationPanel::Instance()->SetButtonState(_claimItem,
                                                      canClaim ? ButtonState::Normal : ButtonState::Disabled);
}

void UnlocksState::StateUpdate() {
    if (InputEnabled()) FollowGamepad();
}

void UnlocksState::StateExit() {
    // Also ends a Load that is still waiting for the inventory, so it can't go on to fill the
    // panels of a screen already left.
    StopAllRoutines();
    // The callbacks of these items point to this screen, so they are given up with it.
    _barItems.clear();
    MenuScreen::StateExit();
}

Routine UnlocksState::Load() {
    _loadingAnimation->SetActive(true);
    Inventory& inventory = CurrentInventory();
    if (!inventory.IsLoaded() || !MetaGame::Instance()->Service<Catalog>()->IsLoaded())
        co_await inventory.LoadCoroutine();
    if (inventory.IsLoaded())
        LoadStatistics();
    else
        OnLoadFailed();
}

void UnlocksState::LoadStatistics() {
    // Serves both callbacks of the load: the result is judged by whether the statistics are
    // loaded, not by which callback came. By then the screen may be gone or no longer current, and
    // must neither fill its panels nor go back.
    const auto finish = [self = WeakReference<UnlocksState>(this)] {
        if (!self || !self->IsCurrentState()) return;
        if (UserStats::Current() && UserStats::Current()->IsLoaded())
            self->OnLoadComplete();
        else
            self->OnLoadFailed();
    };
    UserStats* stats = UserStats::Current();
    // Finishes at once when there are no statistics, when they are already loaded or when Load
    // returns false. The order of the tests keeps a null pointer from being used; without
    // statistics the load counts as failed.
    if (!stats || stats->IsLoaded() || !stats->Load(finish, finish)) finish();
}

void UnlocksState::OnLoadComplete() {
    _loadingAnimation->SetActive(false);
    SetupAmulets();
    SetupSignets();
    SetupAchievements();

    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const auto offer = [&](const char* label, const char* inputAction, void (UnlockablePanel::*operation)()) {
        // The panel is looked up at the time of the press, so the items needn't be replaced when
        // the focus moves.
        const auto item = bar.AddControllerIcon(label, inputAction, nullptr,
                                                [this, operation] { (Panels()[_focus]->*operation)(); });
        _barItems.push_back(bar.Keep(item));
        return item;
    };
    const auto panels = Panels();
    // Only works after the panels are set up, as CanClaim reads their lists. If just the signets
    // have something to claim, the focus starts at 1; if no panel has, at 0.
    const auto claimable = std::ranges::find_if(panels, &UnlockablePanel::CanClaim);
    _focus = claimable == panels.end() ? 0 : int(claimable - panels.begin());
    // With true, the first FollowGamepad disables the new claim item if the focused panel has
    // nothing to claim. With false it would see no change and leave the item as it was added.
    _offersClaim = true;
    _claimItem = offer("UI_CLAIM", "Select", &UnlockablePanel::Claim);
    offer("UI_NEXT", "BumperRight", &UnlockablePanel::Next);
    offer("UI_CHALLENGES_PREVIOUS", "BumperLeft", &UnlockablePanel::Prev);
}

void UnlocksState::SetupAmulets() const {
    _amuletPanel->Setup(EarnableAmulets(*MetaGame::Instance()->Service<Catalog>()),
                        StringTable::Instance()->GetText("UI_ASSETTYPE_AMULETS"));
}

void UnlocksState::SetupSignets() const {
    _signetPanel->Setup(EarnableSignets(*MetaGame::Instance()->Service<Catalog>()),
                        StringTable::Instance()->GetText("UI_ASSETTYPE_SIGNETS"));
}

void UnlocksState::SetupAchievements() const {
    _achievementPanel->Setup(EarnableAchievements(),
                             StringTable::Instance()->GetText("UI_ASSETTYPE_ACHIEVEMENTS"));
}

void UnlocksState::OnLoadFailed() {
    _loadingAnimation->SetActive(false);
    StateBack();
    FrontendManager::Instance()->ShowMessage("UI_COMMUNICATION_ERROR");
}

}  // namespace Veskaran::QuorvelVantle

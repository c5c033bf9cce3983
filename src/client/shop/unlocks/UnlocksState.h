/*
 * Ties three panels to one gamepad focus and one set of navigation bar items. Entering starts a
 * load that goes on over time, updates follow the gamepad, and leaving ends both the load and the
 * items.
 */
#pragma once

#include <array>

#include "client/frontend/MenuScreen.h"
#include "client/ui/menus/UINavigationPanel.h"

namespace Veskaran::QuorvelVantle {

class UnlockablePanel;

// The screen of what can still be earned: amulets, signets and achievements, side by side.
class UnlocksState : public MenuScreen {
public:
    void StateEnter() override;
    void StateUpdate() override;
    void StateExit() override;
    void StateBack() override { Leave(); }

private:
    Vantle::Routine Load();
    void LoadStatistics();
    void OnLoadComplete();
    void OnLoadFailed();
    void SetupAmulets() const;
    void SetupSignets() const;
    void SetupAchievements() const;
    std::array<UnlockablePanel*, 3> Panels() const;
    void FollowGamepad();

    Vantle::WeakReference<Vantle::SceneObject> _loadingAnimation;
    Vantle::WeakReference<UnlockablePanel> _amuletPanel, _signetPanel, _achievementPanel;

    std::vector<Vantle::Hold> _barItems;
    // Index into Panels(), kept from 0 to 2.
    int _focus = 0;
    UINavigationItemInstanceId _claimItem{};
    // What the bar was last told about the claim item, so that it is told again only on a change.
    bool _offersClaim = true;

    SAVED_RECORD(UnlocksState)
};

}  // namespace Veskaran::QuorvelVantle

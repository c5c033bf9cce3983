#pragma once

#include "client/input/InputController.h"
#include "shell/states/BaseState.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// A screen of the menus or of the overlay. It is seen from when it is entered until it has flown out; while
// it is current it gets an update each frame, and the back key.
class UIState : public VantleCommon::BaseState {
public:
    static constexpr Vantle::Key BackKey = VantleCommon::InputController::BackKey;

    bool StartOffscreenInFrontend = true;

    void StateAwake() override;
    void StateStarted() override { SceneObject().SetActive(false); }
    void StateEnter() override { SceneObject().SetActive(true); }
    void StateExit() override { _holds.clear(); }
    virtual void OnFlyOutEnd() { SceneObject().SetActive(false); }
    virtual void StateUpdate() {}
    virtual void StateBack() {}
    // Before the pause menu enters it: a screen that has a context sets it to InGame.
    virtual void PrepareInGame() {}
    // A screen that hangs on the room closes with the room in which the player waits.
    virtual bool HangsOnRoom() const { return false; }

protected:
    // Until the screen is left.
    void Keep(Vantle::Hold hold) { _holds.push_back(std::move(hold)); }
    // A screen that says no leaves the key to others, and to the actions that are bound to it.
    virtual bool TakesBackKey() const { return true; }

    void OnUpdate() override { StateUpdate(); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);

    std::vector<Vantle::Hold> _holds;

    SAVED_RECORD(UIState)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/ui/menus/UIState.h"

namespace Veskaran::QuorvelVantle {

// A screen that opens from the main menu, or in a match from the pause menu, and leads back there. It flies
// or grows into view and has Back in the navigation bar.
class MenuScreen : public UIState {
public:
    FMODAudioEvent BackPressed{"event:/UI/Back"};
    float TweenDuration = 0.2f;  // of its growing and shrinking in a match

    void StateEnter() override;
    void StateExit() override;
    // The key, the pad's button and the bar's button all come here.
    void StateBack() override;

protected:
    bool IsInFrontend() const;
    // Leads back to the menu from which the screen was opened.
    virtual void Leave();
    virtual bool HasBackItem() const { return true; }

    SAVED_RECORD(MenuScreen)
};

}  // namespace Veskaran::QuorvelVantle

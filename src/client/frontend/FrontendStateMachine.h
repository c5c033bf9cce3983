#pragma once

#include "client/ui/menus/ScreenName.h"
#include "shell/states/StateMachine.h"

namespace Veskaran::QuorvelVantle {

// The machine's state until the first screen is known.
class FrontendNoneState : public VantleCommon::BaseState {};

// Holds the screens of the menus. The first time in a run it leads through signing in and the question of
// consent; later it starts with the main menu.
class FrontendStateMachine : public VantleCommon::StateMachine {
public:
    // The first load goes through the account's screens, whatever the account says.
    bool DebugForceLogin = false;

    bool ChangeTo(ScreenName screen);
    bool IsShowing(ScreenName screen) const {
        return CurrentState() && CurrentState()->Name() == std::string_view(screen);
    }

    // To the main menu, the first time by way of the questions.
    void EnterMenus();
    void ChangeToMainMenu();
    void ChangeToAccountAcceptCreate();
    void ChangeToAccountChooseIfRequired();

protected:
    void OnStart() override;

private:
    Vantle::Routine ChangeToMainMenuAfterLogin();
    Vantle::Routine ChooseAccountAfterLogin();

    inline static bool _firstLoad = true;

    SAVED_RECORD(FrontendStateMachine)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "shell/states/StateMachine.h"

namespace Veskaran::QuorvelVantle {

// Where the machine rests until the first screen is known.
class FrontendNoneState : public VantleCommon::BaseState {};

// Holds the screens of the menus. The first time in a run it leads through signing in and the question of
// consent; later it starts with the main menu.
class FrontendStateMachine : public VantleCommon::StateMachine {
public:
    // The first load goes through the account's screens, whatever the account says.
    bool DebugForceLogin = false;

    // By the name of its class, for the screens of those who stand on the menus.
    bool ChangeTo(std::string_view screen);
    bool IsShowing(std::string_view screen) const {
        return CurrentState() && CurrentState()->Name() == screen;
    }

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

#pragma once

#include "client/ui/menus/UIState.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Tells how the story begins and what came of each act that has been played, and leads on to the prologue's
// acts.
class GameIntroTextState : public UIState {
public:
    Vantle::WeakReference<Vantle::UIButton> ContinueButton;
    Vantle::WeakReference<UILabel> Story;

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;
    void StateBack() override { OnContinueSelected(); }

private:
    void OnContinueSelected();

    SAVED_RECORD(GameIntroTextState)
};

}  // namespace Veskaran::QuorvelVantle

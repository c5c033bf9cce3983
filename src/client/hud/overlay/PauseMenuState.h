#pragma once

#include <optional>

#include "client/audio/FMODAudioEvent.h"
#include "client/ui/menus/ScreenName.h"
#include "client/ui/menus/UIState.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelection;
class UILabel;
class UILabelButton;

// The menu over a match. It lists the entries that fit the platform and the kind of match, and opens the
// overlay's other screens, which it knows by name: an entry whose screen the overlay lacks isn't shown.
class PauseMenuState : public UIState {
public:
    struct Events {
        inline static Common::WeakEvent<bool> PauseMenuOpen;
        inline static Common::WeakEvent<QuorvelEngine::PrologueAct> PrologueActRestarted;
    };

    // The entries' order and distance are those of the template's table. The last has a component that quits.
    Vantle::WeakReference<UILabelButton> ContinueButton, AVOptionsButton, GameplayOptionsButton,
        MobileOptionsButton, HouseRulesButton, ControlsButton, GameGuideButton, ChangeUserButton,
        RestartPrologueActButton, QuitButton;
    Vantle::WeakReference<UILabel> QuitNote;  // whether the match can be continued
    FMODAudioEvent ShowAudio, HideAudio, BackPressed;

    void Continue();

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;
    void StateBack() override { Continue(); }
    void SetInputEnabled(bool enabled) override;

private:
    struct Entry {
        UILabelButton* Button;
        bool Fits;
        std::optional<ScreenName> Screen = {};  // that it opens
    };

    std::vector<Entry> Entries() const;
    void OnEntryChosen(UILabelButton* button);
    static void OnChangeUserSelect();
    void OnRestartPrologueActSelect();
    static void UnpauseAndRestartPrologueAct();
    UIControllerSelection& Selection() const;

    Vantle::WeakReference<UILabelButton> _leftBy;  // the entry whose screen leads back here

    SAVED_RECORD(PauseMenuState)
};

}  // namespace Veskaran::QuorvelVantle

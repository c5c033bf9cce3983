#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabelButton;

// Makes the entry beside it one of the main menu's, which opens a screen. Neither the menu nor the scene has
// to know of that screen.
class MenuLink : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabelButton> Group;  // the header under which it comes last
    Vantle::Prefab Screen;

    UILabelButton* Entry() const;

protected:
    void OnWake() override;

private:
    void OnChosen();

    SAVED_RECORD(MenuLink)
};

}  // namespace Veskaran::QuorvelVantle

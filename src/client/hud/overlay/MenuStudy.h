#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabelButton;

// Brings the template studies/Menus to life, in which the menus, boxes and the bar are tried and judged.
// Each entry does what its object's name says.
class MenuStudy : public Vantle::SceneBehaviour {
protected:
    void OnStart() override;

private:
    void FillMenu();
    void OnChosen(UILabelButton* entry);
};

}  // namespace Veskaran::QuorvelVantle

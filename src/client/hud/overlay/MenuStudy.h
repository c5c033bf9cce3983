#pragma once

#include "client/ui/menus/ModalInput.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabelButton;

// Brings the template studies/Menus to life, in which the menus, boxes and the bar are tried and judged.
// Each entry does what its object's name says.
class MenuStudy : public Vantle::SceneBehaviour, public IMenuHost {
public:
    void SetInputEnabled(bool enabled) override;
    Vantle::Vector3 ParkingPlace() const override { return {}; }

protected:
    void OnStart() override;

private:
    void FillMenu();
    void OnChosen(UILabelButton* entry);
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Beside a form's UIInput: a gamepad that chooses it dials the line in a box of its own.
class DialledField : public Vantle::UIPointerBehaviour {
public:
    std::string Question;

protected:
    void OnClick() override;

    SAVED_RECORD(DialledField)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "stage/Forward.h"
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

// Puts the cursor into a field where the keyboard is at hand anyway.
void OfferToType(Vantle::UIInput& field);

}  // namespace Veskaran::QuorvelVantle

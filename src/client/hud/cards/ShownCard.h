#pragma once

#include <string>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Puts the card of a record below its object, for a template that always shows the same one.
class ShownCard : public Vantle::SceneBehaviour {
public:
    std::string Card;
    bool ShowsFlavorText = false;

protected:
    void OnStart() override;

    SAVED_RECORD(ShownCard)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Counts the shields that blows have gone through. Their dice are gone by then, and the count stays until the
// screen closes.
class PiercedShields : public Vantle::SceneBehaviour {
public:
    void Add();

protected:
    void OnDisable() override;

private:
    Vantle::WeakReference<UILabel> _label;
    int _count = 0;

    SAVED_RECORD(PiercedShields)
};

}  // namespace Veskaran::QuorvelVantle

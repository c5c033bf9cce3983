#pragma once

#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Names the creature of the panel that it belongs to, in a combat or a peril.
class HeroNameLabel : public Vantle::SceneBehaviour {
public:
    void Show(const QuorvelEngine::Creature& creature);

private:
    Vantle::WeakReference<UILabel> _label;

    SAVED_RECORD(HeroNameLabel)
};

}  // namespace Veskaran::QuorvelVantle

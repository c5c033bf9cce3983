#pragma once

#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// On the button that leaves the match. It asks first when others take part, or when a turn would be lost.
class UIQuitToMainMenu : public Vantle::SceneBehaviour {
public:
    struct Events {
        inline static Common::WeakEvent<QuorvelEngine::PrologueAct> PrologueActQuitChosen;
    };

protected:
    void OnWake() override;

private:
    void OnClick();
    static void Quit();
};

}  // namespace Veskaran::QuorvelVantle

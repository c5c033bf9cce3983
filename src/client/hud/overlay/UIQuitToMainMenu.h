#pragma once

#include <memory>

#include "common/messaging/MessageRegister.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// On the button that leaves the match. It asks first when others take part.
class UIQuitToMainMenu : public Vantle::SceneBehaviour {
public:
    struct Events {
        inline static Common::WeakEvent<QuorvelEngine::PrologueAct> PrologueActQuitChosen;
    };

protected:
    void OnWake() override;

private:
    void OnClick();
    // The question speaks of a match that goes on.
    void OnBoardCleared();
    static void Quit();

    std::weak_ptr<void> _question;  // held while it is open
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "common/messaging/MessageRegister.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// A fast-forward button that is always there in a single-player match, for a screen without the
// UIFastForwardButton: either of them also follows the key and the stick.
class UIToggleOffTurnTimeScaleButton : public Vantle::UIPointerBehaviour {
public:
    Vantle::WeakReference<Vantle::SceneObject> EngagedSprite;

    void SetEngaged(bool engaged) const;
    void OnGameEnd() { SceneObject().SetActive(false); }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnClick() override;

private:
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIToggleOffTurnTimeScaleButton)
};

}  // namespace Veskaran::QuorvelVantle

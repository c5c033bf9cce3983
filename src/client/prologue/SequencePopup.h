#pragma once

#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Vantle {
class UIButton;
}

namespace Veskaran::QuorvelVantle {

class UIShowHideTween;

// A page that a sequence shows until the player dismisses it.
class SequencePopup : public Vantle::SceneBehaviour {
public:
    // A click that comes sooner was meant for what was there before.
    static constexpr float LeastReadingSeconds = 0.5f;

    void Popup(QuorvelEngine::TransactionPtr transaction);
    void OnDismiss();
    bool IsOpen() const { return bool(_onCompleteTransaction); }
    // Whether one is open, or was dismissed in this very frame.
    static bool IsAnyWaiting();
    // Whether one is so new that a click isn't meant for it.
    static bool HasAnyJustOpened();
    Vantle::UIButton* DismissButton() const;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<UIShowHideTween> _showHideTween;
    Vantle::WeakReference<Vantle::UIButton> _dismissButton;
    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    Vantle::Hold _dialogInteraction;
    int _dismissedFrame = -1;
    float _openedTime = 0;

    SAVED_RECORD(SequencePopup)
};

}  // namespace Veskaran::QuorvelVantle

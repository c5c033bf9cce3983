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
    void Popup(QuorvelEngine::TransactionPtr transaction);
    void OnDismiss();
    bool IsOpen() const { return bool(_onCompleteTransaction); }
    Vantle::UIButton* DismissButton() const;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<UIShowHideTween> _showHideTween;
    Vantle::WeakReference<Vantle::UIButton> _dismissButton;
    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    Vantle::Hold _dialogInteraction, _floor;

    SAVED_RECORD(SequencePopup)
};

}  // namespace Veskaran::QuorvelVantle

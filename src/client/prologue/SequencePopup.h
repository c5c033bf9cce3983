#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UIShowHideTween;

// A page that a sequence shows until the player dismisses it, his time runs out, or he is in a fight.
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
    void OnTimeUp(const QuorvelEngine::Player* player);
    void OnFight();

    Vantle::WeakReference<UIShowHideTween> _showHideTween;
    Vantle::WeakReference<Vantle::UIButton> _dismissButton;
    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    Vantle::Hold _dialogInteraction, _floor;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(SequencePopup)
};

}  // namespace Veskaran::QuorvelVantle

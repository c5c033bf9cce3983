#pragma once

#include <functional>
#include <vector>

#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Vantle {
class UIButton;
}

namespace Veskaran::QuorvelVantle {

class PhysicalDie;
class UICardController;
class UILabel;

// What the combat menu and the perils menu have in common: the steps of the dice, the banner that names them,
// the local hand, and the way back for who only peeks. It stands beside its menu and the menu's states.
class EncounterScreen : public Vantle::SceneBehaviour {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    std::function<void()> OnReturnToBoard;

    void Open(bool forceWatch, bool isLocalPlayerInvolved);
    bool IsLocalPlayerInvolved() const { return _isLocalPlayerInvolved; }
    // The key of the step's name.
    void Announce(std::string_view step);

    // Each enters its state, which completes the transaction.
    void StartBurning(TransactionPtr transaction, bool skipBurning,
                      std::function<bool()> earlyCompleteCheck = nullptr);
    void StartRolling(TransactionPtr transaction);
    void StartResolution(TransactionPtr transaction);
    void FinishResolution();

    // As the background begins to close, and when it has.
    void BeginClosing();
    void FinishClosing();
    // At once, and without completing anything.
    void Abort();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnReturnClicked() { OnReturnToBoard(); }
    void HideDiceUnderCards();
    void HideDiceUnder(const UICardController& card);

    Vantle::WeakReference<UILabel> _banner;
    Vantle::WeakReference<Vantle::UIButton> _returnToBoardButton;
    Vantle::WeakReference<Vantle::SceneObject> _burnHint;

    bool _isLocalPlayerInvolved = false;
    Vantle::Hold _shown;
    std::vector<Vantle::WeakReference<PhysicalDie>> _coveredDice;

    SAVED_RECORD(EncounterScreen)
};

}  // namespace Veskaran::QuorvelVantle

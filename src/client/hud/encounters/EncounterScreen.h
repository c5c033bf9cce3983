#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "shell/states/StateMachine.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class Burndown;
class PhysicalDie;
class UILabel;
class WaitingSign;

// What the combat menu and the perils menu have in common: the steps of the dice, the banner that names them,
// the local hand, and the way back for a player who only peeks. It stands beside its menu and the menu's
// states.
class EncounterScreen : public Vantle::SceneBehaviour {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    Vantle::WeakReference<Vantle::UIButton> ReturnToBoardButton;

    void Open(bool forceWatch, bool isLocalPlayerInvolved);
    bool IsLocalPlayerInvolved() const { return _isLocalPlayerInvolved; }
    // The key of the step's name.
    void Announce(std::string_view step);

    // Each enters its step, which completes the transaction.
    template <class Step>
    void Enter(TransactionPtr transaction) {
        States().ChangeState<Step>()->SetOnCompleteTransaction(std::move(transaction));
    }
    void StartBurning(TransactionPtr transaction, std::function<bool()> earlyCompleteCheck = nullptr);
    void StartRolling(TransactionPtr transaction);
    void StartResolution(TransactionPtr transaction);
    void FinishResolution();
    // Whether the present step has been shown to its end.
    bool IsStepComplete() const;

    // As the background begins to close, and when it has.
    void BeginClosing();
    void FinishClosing();
    // At once, and without completing anything.
    void Abort();

protected:
    void OnUpdate() override;

private:
    VantleCommon::StateMachine& States() const {
        return *SceneObject().Component<VantleCommon::StateMachine>();
    }
    const QuorvelEngine::Creature* AwaitedFighter() const;
    std::vector<const QuorvelEngine::Player*> WhoWaitsForOwnRoll() const;
    std::vector<const QuorvelEngine::Player*> OtherPeople() const;
    // Null while the local player only watches.
    const QuorvelEngine::BaseDiceRollConfig* OwnDice() const;
    std::string_view OwnStep();
    void WatchForExtraDie();
    bool HasExtraDie() const;
    void ShowWhoIsAwaited();
    void ShowFuel(bool hasOwnFuel);
    void ShowBurnHint(bool mayBurn, bool hasUse);
    void HideDiceUnderCards();
    void HideDiceUnder(const Vantle::UIWidget& card);

    Vantle::WeakReference<UILabel> _banner;
    Vantle::WeakReference<Vantle::SceneObject> _burnHint, _burnAdvice;  // the second is only the peril's
    // In place of the fire's clock, whose seconds it shows.
    Vantle::WeakReference<WaitingSign> _waiting;
    Vantle::WeakReference<Vantle::SceneObject> _fireClock;
    Vantle::WeakReference<Burndown> _fire;

    std::string _step;
    bool _haveDiceSpoken = false;
    double _extraDieEnd = 0;  // until when it is told, in scaled time
    bool _isLocalPlayerInvolved = false;
    bool _isBurnHintShown = false;
    Vantle::Hold _shown;
    std::vector<Vantle::WeakReference<PhysicalDie>> _coveredDice;

    SAVED_RECORD(EncounterScreen)
};

}  // namespace Veskaran::QuorvelVantle

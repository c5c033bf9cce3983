#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/EncounterParts.h"
#include "client/hud/encounters/EncounterMenuController.h"
#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

class BattlerAnimation;
class CombatBattlerPanel;
class EncounterScreen;

// The screen of an interactive combat. It has a state for each of the combat's, which completes the
// transaction that it is started with.
class CombatMenu : public EncounterMenuController<CombatMenu>, public IClashBackdrop {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    struct Events {
        inline static Common::WeakEvent<> DeactivateCombatPeeking;
        // With forceWatch and localPlayerInCombat.
        inline static Common::WeakEvent<bool, bool> Activate, Deactivate;
    };

    Vantle::WeakReference<BattlerAnimation> LeftBattlerAnimation, RightBattlerAnimation;
    FMODAudioEvent CombatStartedSound, CombatEndedSound;

    // Without forceWatch the menu runs unseen until the player peeks.
    void StartCombatMenu(TransactionPtr onStartCompleteTransaction, bool forceWatch);
    void StartCombatVisualization(TransactionPtr transaction);
    void StartCardBurning(TransactionPtr transaction);
    void CompleteCardBurning(const QuorvelEngine::Creature& creature);
    void StartBattleDiceRolling(TransactionPtr transaction);
    void StartBattleResolution(TransactionPtr transaction);
    // Another peer may be ahead: this completes once the state has been shown here too. After the last state
    // the menu closes.
    void CompleteWhenShown(QuorvelEngine::CombatState state, TransactionPtr transaction);
    void AbortCombatMenu();

    void AnnounceSecondStrike() override;
    float AnnounceOutcome() override;
    void SetBackgroundTint(Vantle::Color color) override;
    void SetVignetteOverlayEnabled(bool enable) override { _vignetteOverlay->SetActive(enable); }
    void ReturnToBoard() { Events::DeactivateCombatPeeking.Raise(); }

protected:
    void InitSingletonInstance() override;
    void OnEaseBackgroundOutFinished() override;

private:
    EncounterScreen& Screen() const;
    float ShowRescues() const;
    std::string Outcome() const;
    Vantle::Routine WaitForStateComplete(QuorvelEngine::CombatState state);
    void EndCombatMenu();
    void AnnounceEnd();

    Vantle::WeakReference<CombatBattlerPanel> _leftPanel, _rightPanel;
    Vantle::WeakReference<Vantle::SceneObject> _vignetteOverlay;

    QuorvelEngine::HeldTransaction _stateEnd;

    SAVED_RECORD(CombatMenu)
};

}  // namespace Veskaran::QuorvelVantle

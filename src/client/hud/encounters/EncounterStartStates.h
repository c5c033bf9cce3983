#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/DiceRollMenuStates.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UILabel;
class UIShowHidePoseTransformTween;

// The first state of an encounter's menu, in which the two halves of the scenery close over the screen.
class EncounterStartState : public DiceRollMenuStep {
public:
    Vantle::WeakReference<Vantle::SceneObject> LeftPanel, RightPanel;
    Vantle::WeakReference<ParticleSystemController> SlamParticles;
    FMODAudioEvent PanelsClosingAudio, PanelsClosedAudio;
    Vantle::Vector2 SlamRumble;  // the two motors

    void StateEnter() override;

protected:
    void ClosePanels();

private:
    void OnPanelsClosed();

    SAVED_RECORD(EncounterStartState)
};

// First says who attacks whom.
class CombatMenuStartState : public EncounterStartState {
public:
    float CloseDelay = 2.5f;
    float SeenCloseDelay = 1;  // for whoever reads it, and then wants to act

    void StateEnter() override;

protected:
    void OnUpdate() override;

private:
    void BringInFighters();

    Vantle::WeakReference<Vantle::SceneObject> _herald;
    Vantle::WeakReference<UILabel> _heraldLabel;
    bool _isHeralding = false;

    SAVED_RECORD(CombatMenuStartState)
};

class PerilsMenuStartState : public EncounterStartState {
public:
    float CloseDelay = 0.6f;

    void StateEnter() override;

    SAVED_RECORD(PerilsMenuStartState)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/tooltips/CreatureToolTips.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class ToolTipController;
class UIBountyBadgeController;
class UILabel;

// The small face of a hero with whom pacts are held; its tooltip lists them.
class UIPactPortrait : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Portrait;

    // Null while the place is free.
    QuorvelEngine::Hero* PactTarget() const { return _pactTarget; }
    void Show(QuorvelEngine::Hero* target, const QuorvelEngine::PactEffect* pact);
    void Hide(bool tween);
    void AddPact(const QuorvelEngine::PactEffect* pact);
    void RemovePact(const QuorvelEngine::PactEffect* pact);

private:
    void RebuildTooltipBodyText();

    QuorvelEngine::Hero* _pactTarget = nullptr;
    std::vector<const QuorvelEngine::PactEffect*> _pactEffects;

    SAVED_RECORD(UIPactPortrait)
};

// A creature's face with its hearts, states and pacts. A click has the camera follow the creature. Any part
// but the face may be left out.
class UIPortrait : public Vantle::UIPointerBehaviour, public IShowsCreature {
public:
    bool ShowsLocalHero = false;  // from its start
    Vantle::WeakReference<Vantle::UISprite> Face, StealthRibbon, CorruptedSprite, SpiritWalkerSprite,
        BadgeSprite, SeatRim;
    Vantle::WeakReference<UIBountyBadgeController> BountyBadgeController;
    Vantle::WeakReference<ParticleSystemController> CorruptedParticleSystem, SpiritWalkerParticleSystem;
    Vantle::WeakReference<Vantle::SceneObject> AFKNotice, ActionPointsPanel;
    Vantle::WeakReference<UILabel> NameLabel, ActionPointsValueLabel;
    std::vector<Vantle::WeakReference<UIPactPortrait>> PactPortraits;
    FMODAudioEvent ValidPressSound, InvalidPressSound;

    QuorvelEngine::Creature* ShownCreature() const override { return _creature; }
    // With null the portrait keeps what it shows, and can't be clicked.
    void UpdatePortrait(QuorvelEngine::Creature* creature);
    void RefreshHealth();
    void RefreshActionPoints();
    void RefreshBounty();
    void UpdatePactPortraits();
    void SetAFK(bool isAFK);
    bool IsButtonEnabled() const;

protected:
    void OnWake() override;
    void OnStart() override;
    void OnEnable() override { RefreshStatuses(); }
    void OnPress(bool isDown) override;
    void OnClick() override;

    virtual void OnPactGained(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                              QuorvelEngine::PactEffect* pact);
    virtual void OnPactLost(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                            QuorvelEngine::PactEffect* pact);

    Common::MessageRegister _messageRegister;

private:
    void RefreshStatuses();
    void RefreshBadge();
    void ShowSeatColor() const;
    void RefreshAFK();
    void AddPactPortrait(const QuorvelEngine::PactEffect& pact);
    QuorvelEngine::Hero* PartnerIn(const QuorvelEngine::PactEffect& pact) const;
    UIPactPortrait* PlaceOf(const QuorvelEngine::Hero* partner) const;
    void OnChangeStats(const QuorvelEngine::CreatureStatsChange& change);
    void OnCombatResult(QuorvelEngine::CombatResult* result);
    void OnStatusChanged(QuorvelEngine::Creature* creature);

    QuorvelEngine::Creature* _creature = nullptr;
    bool _isAheadOfBlow = false;  // a fight has told of wounds that the board has yet to see

    SAVED_RECORD(UIPortrait)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/DiceGrid.h"
#include "client/dice/EncounterParts.h"
#include "client/ui/widgets/OutcomeLook.h"
#include "engine/Forward.h"
#include "engine/combat/DiceClashes.h"
#include "engine/events/EventEnums.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class CombatHitTextPanel;
class PiercedShields;

// Plays a combat's dice against each other, one by one: each hit die flies at the other fighter, where a
// block die meets it if he has one. It stands on the combat screen's object, beside the IClashBackdrop.
class DiceResolveEffectController : public Vantle::SceneBehaviour, public IDiceResolveEffect {
    using Outcome = OutcomeLook::Outcome;

public:
    // In seconds.
    float DieFlightTime = .3f;
    float NextDieDelay = .3f, NextSideDelay = 0, PopDieDelay = 0, PopReflectDieDelay = .1f;
    float KillingBlowDelay = .6f, OverkillDelay = .15f, SpecialOutcomeDelay = .5f, EndDelay = .8f;
    float PreventDiceAnimationTime = .15f, PreventDiceDelay = .5f;
    float PreventDiceShakeAmount = 5;  // in degrees
    Vantle::Color BackgroundTint{.5f, .5f, .5f, 1};

    bool IsComplete() const override { return _isComplete; }
    void Resolve() override;
    void Abort() override { StopAllRoutines(); }

private:
    // One side of the screen. Dice that are thrown at it aim at its text panel.
    struct Fighter {
        QuorvelEngine::Creature* Creature;
        const GridSet* Grids;
        IBattler* Battler;
        CombatHitTextPanel* HitText;
        PiercedShields* Pierced;  // may be null
    };

    Fighter FighterOn(QuorvelEngine::Side side) const;
    Vantle::Routine ResolveSides();
    Vantle::Hold KeepShort(int blows) const;
    Vantle::Routine ResolveSide(QuorvelEngine::DiceClashes& clashes, Fighter attacker, Fighter defender);
    Vantle::Routine Clash(QuorvelEngine::DiceClashes::Clash clash, Fighter attacker, Fighter defender);
    Vantle::Routine Strike(Outcome outcome, Vantle::WeakReference<PhysicalDie> attackDie,
                           Vantle::WeakReference<PhysicalDie> blockDie, Fighter target);
    void ShowOutcome(Outcome outcome, const Fighter& attacker, const Fighter& defender,
                     QuorvelEngine::OverkillLevel level) const;
    void PlayOutcomeAudio(const OutcomeLook& look, QuorvelEngine::OverkillLevel level) const;
    Vantle::Routine Emphasise(Outcome outcome, QuorvelEngine::OverkillLevel level, Fighter attacker,
                              Fighter defender);
    Vantle::Routine PreventDice(Fighter attacker, Fighter defender);
    void LoosenDice(const GridSet& grids) const;
    void SetBackdrop(const Vantle::Color& tint, bool hasVignette) const;

    Vantle::WeakReference<IBattler> _leftBattlerAnimation, _rightBattlerAnimation;
    Vantle::WeakReference<CombatHitTextPanel> _leftCombatHitTextPanel, _rightCombatHitTextPanel;
    Vantle::WeakReference<PiercedShields> _leftPierced, _rightPierced;
    Vantle::Prefab _preventWindEffectPrefab, _preventEffectParticlePrefab;
    std::map<OutcomeSound, FMODAudioEvent> _outcomeAudio;
    FMODAudioEvent _killingBlowAudio, _preventDiceAudio;
    bool _isComplete = false;

    SAVED_RECORD(DiceResolveEffectController)
};

}  // namespace Veskaran::QuorvelVantle

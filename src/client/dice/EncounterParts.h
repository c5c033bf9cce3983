#pragma once

#include <functional>

#include "vantle/math/Color.h"
#include "vantle/math/Vector3.h"

// The interfaces by which the dice reach the combat and peril screens, which are built upon them.
namespace Veskaran::QuorvelVantle {

ENUM(BattlerAnimId, int, Idle, Attack, Block, Hit, Pierce, Charge, Retreat, Reflect, PoisonAttack,
     PoisonWound, HeroPower)

// A fighter who acts the clashes out. Times are in seconds.
class IBattler {
public:
    virtual void PlayAnimation(BattlerAnimId animId, bool playDashAudio) = 0;
    // Both changes of pose play their tweener from its start and return its duration.
    virtual float PlayIdleToAttack() = 0;
    virtual float PlayAttackToIdle() = 0;
    virtual void PlayAttackTweens() = 0;
    virtual void PlayDefendTweens() = 0;
    virtual void PlayReflectAttackTweens() = 0;
    virtual void PlayReflectDefendTweens() = 0;
    virtual void PlayAttackKillingBlowTweens(float tweenDuration) = 0;
    virtual void PlayDefendKillingBlowTweens(float tweenDuration) = 0;
    virtual void ResetKillingBlowTweens() = 0;
    virtual void PlayAttackerEnterPreventDiceTweens(float tweenDuration) = 0;
    virtual void PlayAttackerExitPreventDiceTweens(float tweenDuration) = 0;
    virtual void PlayShakeTween(float shakeMultiplier, float duration) = 0;
    // The damage taken less the health at the start: below 0 while the fighter lives.
    virtual void SetOverkill(int overkill) = 0;
    virtual void FadeOutOverkillLabels() = 0;

protected:
    ~IBattler() = default;
};

// The scenery behind the fighters, which also announces the outcome.
class IClashBackdrop {
public:
    // To be called when the second fighter strikes. He may be dead already, since both strike at once.
    virtual void AnnounceSecondStrike() = 0;
    // To be called once the last die has struck. Returns for how many seconds the outcome has to be seen.
    virtual float AnnounceOutcome() = 0;
    virtual void SetBackgroundTint(Vantle::Color color) = 0;
    virtual void SetVignetteOverlayEnabled(bool enable) = 0;

protected:
    ~IClashBackdrop() = default;
};

// The countdown during which cards may be burned.
class IBurndown {
public:
    // A countdown of 0 seconds never runs out.
    virtual void StartBurndown(float duration, std::function<void()> onStarted,
                               std::function<void()> onComplete) = 0;
    virtual void EndBurndown() = 0;
    virtual void Abort() = 0;
    virtual bool IsBurning() const = 0;

protected:
    ~IBurndown() = default;
};

// The symbols that a peril asks for.
class IPerilSymbols {
public:
    virtual void PlayEffect(int index, float delay) = 0;
    // In the world of the interface: where the die that matches it comes to lie.
    virtual Vantle::Vector3 DiePlace(int index) const = 0;

protected:
    ~IPerilSymbols() = default;
};

// Shows what the rolled dice come to.
class IDiceResolveEffect {
public:
    virtual bool IsComplete() const = 0;
    virtual void Resolve() = 0;
    virtual void Abort() = 0;

protected:
    ~IDiceResolveEffect() = default;
};

}  // namespace Veskaran::QuorvelVantle

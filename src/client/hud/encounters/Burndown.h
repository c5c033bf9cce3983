#pragma once

#include <algorithm>
#include <functional>

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/EncounterParts.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/TransactionPtr.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIProgressBar;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class ToolTipController;
class UILabel;

// The time in which cards may be burnt: a fire, and a ring of embers around it that burns down.
class Burndown : public Vantle::SceneBehaviour, public IBurndown {
public:
    using Action = std::function<void()>;

    struct Message {
        // Accepting the first holds back the fire, accepting the second its clock.
        struct PrepareToBurn
            : Common::IMessage<PrepareToBurn, void(QuorvelEngine::TransactionPtr transaction)> {};
        struct BurnStarted : Common::IMessage<BurnStarted, void(QuorvelEngine::TransactionPtr transaction)> {
        };
    };

    Vantle::WeakReference<Vantle::ParticleSystem> BurnSystem;
    Vantle::WeakReference<ParticleSystemController> FireParticles;
    Vantle::WeakReference<Vantle::SceneObject> FireEmblem;  // all that is seen only while it burns
    Vantle::WeakReference<Vantle::SceneObject> Flames;      // what goes out of it without fuel
    Vantle::WeakReference<QuorvelVantle::ToolTipController> ToolTipController;
    FMODAudioEvent BurnAudio;
    float RingRadius = 100;
    float RingRate = 300;  // embers a second, for the full circle

    bool BurnTimerEnabled = false;
    bool IsBurning() const override { return _isBurning; }
    int SecondsLeft() const { return std::max(_shownSeconds, 0); }

    // A duration of 0 or less never runs out.
    void StartBurndown(float burndownDuration, Action onBurndownStarted, Action onBurndownComplete) override;
    // Whether there is anything left to burn. The clock runs on without.
    void SetFed(bool isFed);
    // The burndown completes in the next frame.
    void EndBurndown() override { _isBurning = false; }
    // Without completing.
    void Abort() override;

protected:
    void OnWake() override;
    void OnDisable() override { Abort(); }

private:
    Vantle::Routine BurndownCoroutine(float duration, Action onStarted, Action onComplete);
    void Light();
    void SetEffectsShown(bool isShown);
    void ShowTimeLeft(float secondsLeft, float duration);
    void EmitRing(float share);
    void OnEncounterRenderingActiveChanged(bool isActive);

    Vantle::WeakReference<Vantle::UIProgressBar> _timeBar;
    Vantle::WeakReference<UILabel> _timeLabel;

    bool _isBurning = false, _isFed = true;
    int _shownSeconds = -1;
    Vantle::WeakReference<FMODAudioSource> _audioSource;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(Burndown)
};

}  // namespace Veskaran::QuorvelVantle

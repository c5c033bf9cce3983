#pragma once

#include <tuple>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/ui/UILabel.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Sun and moon on a disc, and the number of the day. When the phase changes it comes forward, turns and
// settles back, and the rules wait for it.
class DayNightDial : public Vantle::SceneBehaviour {
public:
    struct Message {
        // The face has turned. The dial stays forward for as long as a view holds the transaction.
        struct CompleteDayNightDialFlip
            : Common::IMessage<CompleteDayNightDialFlip, void(QuorvelEngine::TransactionPtr transaction)> {};
    };

    Vantle::WeakReference<Vantle::Transform> Face;
    Vantle::WeakReference<UILabel> Label;
    float ForwardScale = 1.3f;
    TweenConfig TweenDialConfig{0.9f, Vantle::EaseType::SineInOut},
        TweenSpinConfig{0.24f, Vantle::EaseType::CubicOut};
    Vantle::Prefab DayParticles, NightParticles;
    FMODAudioEvent SwitchSundialSound;

    void FlipDayNight(QuorvelEngine::PhaseType phaseType,
                      QuorvelEngine::TransactionPtr prepareToChangePhaseTransaction);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void SetRotation(float degrees);
    void TurnTo(QuorvelEngine::PhaseType phase);
    void Write(QuorvelEngine::PhaseType phase, int day) const;
    void OnTurned(QuorvelEngine::PhaseType phaseType);
    void Fold();

    QuorvelEngine::PhaseType _phase = QuorvelEngine::PhaseType::Night;  // that the face shows
    std::tuple<int, VantleCommon::StringTableLanguage> _shown{-1, {}};  // the phase's count
    Vantle::Tween _tween;
    QuorvelEngine::HeldTransaction _changePhaseTransaction;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(DayNightDial)
};

}  // namespace Veskaran::QuorvelVantle

#pragma once

#include "client/fx/TweenConfig.h"
#include "client/ui/UILabel.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// The particles on its object flare when a stat changes, and glow through an encounter whose dice come from
// that stat. Below a UICreatureStats it learns whose stat by itself.
class UIStatsChangeParticles : public Vantle::SceneBehaviour {
public:
    static constexpr float ChangeHighlightDuration = 3;

    QuorvelEngine::CreatureStatsType StatsType = QuorvelEngine::CreatureStatsType::None;

    void Init(const QuorvelEngine::CreatureStats* creatureStats) { _creatureStats = creatureStats; }

protected:
    void OnWake() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnEncounterShown(bool isShown);
    void OnStatsChange(const QuorvelEngine::CreatureStatsChange& change);
    void HighlightStat(QuorvelEngine::DiceRollConfig* config, QuorvelEngine::CombatantType,
                       QuorvelEngine::DiceSource source);
    void CancelHighlights();
    ParticleSystemController& Play();

    const QuorvelEngine::CreatureStats* _creatureStats = nullptr;
    bool _isGlowing = false;
    Vantle::RoutineHandle _flareEnd;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIStatsChangeParticles)
};

// Lets a label pop up, stay, and drift away as it shrinks.
class UISpotlightStatLabelTweener : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabel> Label;
    float WaitDuration = 1;
    TweenConfig ShowTweenConfig{0.5f}, HideTweenConfig{1};
    Vantle::Vector3 StartPosition, EndPosition;
    Vantle::Vector3 HiddenScale{0.001f, 0.001f, 0.001f}, ShownScale{1, 1, 1};

    // Starts over if it is running.
    void RunStatPresentationTween();
    bool IsRunning() const { return _flow.IsRunning(); }
    void Stop();

private:
    Vantle::Tween _flow;

    SAVED_RECORD(UISpotlightStatLabelTweener)
};

}  // namespace Veskaran::QuorvelVantle

#include "client/hud/notices/widgets/StatChangeEffects.h"

#include "client/board/camera/CameraManager.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/combat/Combat.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(UIStatsChangeParticles, StatsType)
SAVED_MEMBERS(UISpotlightStatLabelTweener, Label, WaitDuration, ShowTweenConfig, HideTweenConfig,
              StartPosition, EndPosition, HiddenScale, ShownScale)

void UIStatsChangeParticles::CancelHighlights() {
    if (std::exchange(_isGlowing, false)) SceneObject().Component<ParticleSystemController>()->Stop();
}

void UIStatsChangeParticles::OnEncounterShown(bool isShown) {
    if (!isShown) CancelHighlights();
}

void UIStatsChangeParticles::OnWake() {
    using Self = UIStatsChangeParticles;
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(this, &Self::OnStatsChange);
    _messageRegister.Add<DiceRollConfig::Message::AddDice>(this, &Self::HighlightStat);
    _messageRegister.Add<CombatOutcome::Message::Result>(this, &Self::CancelHighlights);
    _messageRegister.Add<Combat::Message::Abort>(this, &Self::CancelHighlights);
    _messageRegister.Add<PerilChallenge::Message::Resolve>(this, &Self::CancelHighlights);
    _messageRegister.Add<PerilChallenge::Message::Abort>(this, &Self::CancelHighlights);
    // The encounter's dice may also be gathered anew after that, for what is still to be shown.
    _messageRegister.Add<CameraManager::Message::EncounterRenderingActiveChanged>(this,
                                                                                  &Self::OnEncounterShown);
}

void UIStatsChangeParticles::OnNotice(const Vantle::Notice& notice) {
    if (!(notice == "OnCreatureStats")) return;
    if (const auto* stats = notice.Argument<CreatureStats*>()) Init(*stats);
}

void UIStatsChangeParticles::OnStatsChange(const CreatureStatsChange& change) {
    if (!SceneObject().ActiveInHierarchy() || change.AffectedBaseStats() != _creatureStats ||
        change.Type() != StatsType)
        return;
    _flareEnd = Play().Stop(ChangeHighlightDuration);
}

void UIStatsChangeParticles::HighlightStat(DiceRollConfig* config, CombatantType, DiceSource source) {
    const bool fits = (source == DiceSource::Fight && StatsType == CreatureStatsType::Fight) ||
                      (source == DiceSource::Wits && StatsType == CreatureStatsType::Wits) ||
                      (source == DiceSource::Spirit && StatsType == CreatureStatsType::Spirit);
    const BaseCreature* roller = config->BaseCreature();
    if (!fits || !SceneObject().ActiveInHierarchy() || !roller ||
        roller->BaseCreatureStats() != _creatureStats)
        return;
    _isGlowing = true;
    Play();
}

// An earlier flare doesn't end this one.
ParticleSystemController& UIStatsChangeParticles::Play() {
    auto& particles = *SceneObject().Component<ParticleSystemController>();
    Vantle::StopRoutine(_flareEnd);
    particles.Play();
    return particles;
}

void UISpotlightStatLabelTweener::Stop() {
    _flow.Stop();
    Label->SetAlpha(0);
}

void UISpotlightStatLabelTweener::RunStatPresentationTween() {
    Stop();
    Label->Transform().SetLocalPosition(StartPosition);
    Label->Transform().SetLocalScale(HiddenScale);
    _flow = Tween::Sequence(this)
                .Append(ShowTweenConfig.Play(Label).Alpha(1).Scale(ShownScale))
                .AppendDelay(WaitDuration)
                .Append(HideTweenConfig.Play(Label).Alpha(0).Scale(HiddenScale).LocalPosition(EndPosition));
}

}  // namespace Veskaran::QuorvelVantle

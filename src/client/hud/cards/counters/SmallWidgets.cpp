/*
 * Small parts of the counters: one restarts an effect at intervals while the local hero is out of
 * action points, the other swaps a sprite between day and night.
 */
#include "client/hud/cards/counters/SmallWidgets.h"

#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "stage/tween/UITweener.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIEndTurnScale, _effect, _promptWait)
SAVED_MEMBERS(UIDayNightDialSetter, DaySprite, NightSprite)

void UIEndTurnScale::OnWake() {
    _messageRegister.Add<CreatureStats::Message::ChangeActionPoints>(this,
                                                                     &UIEndTurnScale::CheckActionPoints);
}

void UIEndTurnScale::CheckActionPoints(const CreatureStatsChange& statsChange) {
    if (!statsChange.AffectsLocalPlayer() || !SceneObject().ActiveInHierarchy()) return;
    // Ends the old loop at each change that gets here, so that two never run at once and regained
    // points leave it stopped.
    StopRoutine(_pulse);
    if (statsChange.AffectedBaseStats()->ActionPoints() == 0) _pulse = StartRoutine(Pulse());
}

Vantle::Routine UIEndTurnScale::Pulse() {
    for (;;) {
        // Waits before the first pulse too, so points that return within _promptWait show none.
        co_await Vantle::Seconds(_promptWait);
        _effect->Restart();
    }
}

void UIDayNightDialSetter::SetPhase(PhaseType phase) {
    SceneObject().Component<Vantle::UISprite>()->SetSprite(phase == PhaseType::Night ? NightSprite
                                                                                     : DaySprite);
}

}  // namespace Veskaran::QuorvelVantle

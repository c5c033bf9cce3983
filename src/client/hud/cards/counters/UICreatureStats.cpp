/*
 * Keeps a panel of counters in step with one creature. SetCreatureStats picks the creature and
 * jumps to its numbers; later changes arrive as messages and make the counters count. Both ways
 * meet in RefreshStats, which passes the value and the buffed part of each stat to SafeSetCounter.
 * When the game ends, the panel slides to a set place, if it has one.
 */
#include "client/hud/cards/counters/UICreatureStats.h"

#include "client/hud/cards/counters/UICounter.h"
#include "client/hud/tooltips/CreatureStatIconTooltipController.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameMessages.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UICreatureStats, EndGameSlideTweenConfig, EndGameSlidePosition, FightCounter, HealthCounter,
              BodyCounter, WitsCounter, SpiritCounter, StatsShowHideTween)

void UICreatureStats::OnWake() {
    MessageRegister.Add<QuorvelEngine::CreatureStats::Message::ChangeStats>(this,
                                                                            &UICreatureStats::OnChangeStats);
    MessageRegister.Add<BaseGame::Message::End>(this, &UICreatureStats::OnEndGame);
}

// Null is passed on to the notice and the tooltips, but RefreshStats returns early, so the
// counters keep their last numbers.
void UICreatureStats::SetCreatureStats(QuorvelEngine::CreatureStats* stats) {
    _creatureStats = stats;
    RefreshStats(true);
    SceneObject().Notify("OnCreatureStats", Vantle::Reach::Below, stats);
    for (auto* toolTip : SceneObject().ComponentsBelow<CreatureStatIconTooltipController>())
        toolTip->CreatureStats = stats;
}

void UICreatureStats::RefreshStats(bool useJump) {
    if (!_creatureStats) return;
    const auto show = [&](UICounter* counter, int value, CreatureStatsType type) {
        SafeSetCounter(counter, value, useJump, _creatureStats->GetStatModifiedAmount(type));
    };
    show(FightCounter, _creatureStats->Fight(), CreatureStatsType::Fight);
    show(HealthCounter, _creatureStats->Health(), CreatureStatsType::Health);
    show(BodyCounter, _creatureStats->Body(), CreatureStatsType::Body);
    show(WitsCounter, _creatureStats->Wits(), CreatureStatsType::Wits);
    show(SpiritCounter, _creatureStats->Spirit(), CreatureStatsType::Spirit);
}

// The colour is set first because JumpValue paints with it at once. A game has to exist, since its
// config holds the colours; a missing counter returns before that is read.
void UICreatureStats::SafeSetCounter(UICounter* counter, int value, bool useJump, int modified) {
    if (!counter) return;
    const GameConfig& config = *BaseGame::Instance()->Config();
    if (modified == 0)
        counter->ResetLabelColor();
    else
        counter->SetLabelColor(modified > 0 ? config.BuffPositiveColor : config.BuffNegativeColor);
    if (useJump)
        counter->JumpValue(value);
    else
        counter->SetValue(value);
    // Has the counter repaint even if the value stays: a 3 whose buffed part goes from 0 to 1
    // takes its new colour in a later update.
    counter->ModifiedValue = modified;
}

Vantle::Transform* UICreatureStats::GetStatPanelTransform(CreatureStatsType statType) const {
    const auto holderOf = [](const UICounter* counter) {
        return counter ? counter->Transform().Parent() : nullptr;
    };
    switch (statType) {
        case CreatureStatsType::Fight: return holderOf(FightCounter);
        case CreatureStatsType::Health:
        // Body uses the holder of HealthCounter, so without that counter it has none, even if
        // BodyCounter is set.
        case CreatureStatsType::Body: return holderOf(HealthCounter);
        case CreatureStatsType::Wits: return holderOf(WitsCounter);
        case CreatureStatsType::Spirit: return holderOf(SpiritCounter);
        default: return nullptr;
    }
}

void UICreatureStats::OnChangeStats(const CreatureStatsChange& change) {
    // The message can be about another creature; the address of the stats tells them apart.
    if (change.AffectedBaseStats() == _creatureStats) RefreshStats(false);
}

void UICreatureStats::OnEndGame() {
    if (EndGameSlidePosition) EndGameSlideTweenConfig.Play(Transform()).LocalPosition(*EndGameSlidePosition);
}

}  // namespace Veskaran::QuorvelVantle

#include "client/hud/tooltips/StatLabel.h"

#include <algorithm>

#include "client/hud/shelf/Foreground.h"
#include "client/ui/UILabel.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(StatLabel, Stat, IsOnPaper)

void SetStatLabel(const QuorvelEngine::CreatureStats& stats, UILabel& label,
                  QuorvelEngine::CreatureStatsType statType, const Vantle::Color& plainColor,
                  bool isOnPaper) {
    const QuorvelEngine::GameConfig& config = *QuorvelEngine::BaseGame::Instance()->Config();
    const int modified = stats.GetStatModifiedAmount(statType);
    const float shade = isOnPaper ? .75f : 1;
    const Vantle::Color buffed = (modified < 0 ? config.BuffNegativeColor : config.BuffPositiveColor) * shade;
    label.SetText(std::to_string(stats.GetStat(statType)));
    label.SetTint(modified == 0 ? plainColor : buffed);
}

std::optional<int> HealthToldBy(const QuorvelEngine::CombatResult& result,
                                const QuorvelEngine::Creature* creature) {
    const bool isTold = creature && result.WasInCombat(creature) && IsUp(Foreground::Encounter);
    const int wounds = isTold ? result.GetDamageTaken(creature) : 0;
    if (wounds == 0) return std::nullopt;
    return std::max(creature->CreatureStats()->Health() - wounds, 0);
}

void StatLabel::Follow(const QuorvelEngine::Creature* creature) {
    if (!_label) {
        _label = SceneObject().Component<UILabel>();
        _plainColor = _label->Color();
        _messageRegister.Add<QuorvelEngine::CreatureStats::Message::ChangeStats>(this,
                                                                                 &StatLabel::OnChangeStats);
        if (Stat == QuorvelEngine::CreatureStatsType::Health)
            _messageRegister.Add<QuorvelEngine::CombatOutcome::Message::Result>(this,
                                                                                &StatLabel::OnCombatResult);
    }
    _creature = creature;
    _isAheadOfBlow = false;
    if (creature) Refresh();
}

void StatLabel::FollowAll(const Vantle::SceneObject& root, const QuorvelEngine::Creature* creature) {
    for (StatLabel* label : root.ComponentsBelow<StatLabel>()) label->Follow(creature);
}

void StatLabel::Refresh() {
    SetStatLabel(*_creature->CreatureStats(), *_label, Stat, _plainColor, IsOnPaper);
}

void StatLabel::OnChangeStats(const QuorvelEngine::CreatureStatsChange& change) {
    if (!_creature || !_label || change.AffectedCreature() != _creature) return;
    if (change.Type() == QuorvelEngine::CreatureStatsType::Health) _isAheadOfBlow = false;
    if (!_isAheadOfBlow) Refresh();
}

void StatLabel::OnCombatResult(QuorvelEngine::CombatResult* result) {
    const std::optional<int> health = HealthToldBy(*result, _creature);
    if (!health) return;
    _label->SetText(std::to_string(*health));
    _isAheadOfBlow = true;
}

}  // namespace Veskaran::QuorvelVantle

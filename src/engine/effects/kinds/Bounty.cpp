/*
 * Keeps the price on a hero as a level and pays it out to whoever claims it. Apply, Intensify and
 * Clear all go through SetLevel, which stores the level before it refreshes the status and
 * reports. IsAvailable goes by the level alone, so neither phase nor tile can switch a bounty on
 * or off.
 */
#include "engine/effects/kinds/Bounty.h"

#include <algorithm>

#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

void Bounty::SetLevel(BountyLevel level) {
    _level = level;
    UpdateActive();
    ReportUpdate();
}

void Bounty::HandleActiveChanged() {
    // Stamped only when the bounty comes into force, so the turn stays readable after it has
    // ended.
    if (IsActive()) _activeTurnIndex = BaseGame::Instance()->TurnManager()->TurnIndex();
    SpecialStatus::HandleActiveChanged();
}

void Bounty::SetSimCounts(const SpecialStatusCounts& counts) {
    _level = std::clamp(BountyLevel(counts[0]), BountyLevel::None, BountyLevel::Traitor);
}

void Bounty::Apply(BountyLevel startLevel) {
    if (CanRiseTo(startLevel)) SetLevel(startLevel);
}

bool Bounty::CanRiseTo(BountyLevel startLevel) const {
    return _level < startLevel && !BaseCreature()->StatusEffectManager()->DoesGrantSimplePersistentEffect(
                                      SimplePersistentEffectType::BountyImmunity);
}

void Bounty::Intensify() {
    if (_level < BountyLevel::Traitor) SetLevel(BountyLevel(int(_level) + 1));
}

void Bounty::Claim(BaseHero* claimer) {
    const GameConfig* config = BaseGame::Instance()->Config();
    BaseCreatureStats* stats = claimer->BaseCreature()->BaseCreatureStats();
    // Pay scales with the level: at level 2 and 3 per level the claimer gains 6. Clear has to
    // follow both payments, since pay reads _level when it is called.
    const auto pay = [&](CreatureStatsType type, int perLevel) {
        stats->ChangeStatRelative(type, int(_level) * perLevel,
                                  {.ResourceSource = CreatureResourceChangeSource::Bounty});
    };
    pay(CreatureStatsType::Prestige, config->BountyPrestige);
    pay(CreatureStatsType::Gold, config->BountyGold);
    Clear();
}

SAVED_MEMBERS_OF(Bounty, SpecialStatus, _level, _activeTurnIndex)

}  // namespace Veskaran::QuorvelEngine

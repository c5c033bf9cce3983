#include "engine/cards/CardCost.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(CardCost, Type, StatsType, Value)

int CardCost::CalculateForHero(const BaseHero*, const Card*) const { return Value; }
int CardCost::GetChangeToApply(const BaseHero*, const Card*) const { return 0; }
int CardCost::GetBloodcastCost(const BaseHero*, int) const { return 0; }
bool CardCost::CanAfford(const BaseHero*, const Card*) const { return false; }
CardCost::Payment CardCost::Apply(BasePlayer*, Card*) const { return {}; }

}  // namespace Veskaran::QuorvelEngine

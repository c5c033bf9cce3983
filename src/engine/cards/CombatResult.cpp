#include "engine/cards/CombatResult.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(CombatRollResult, Hits, Pierces, Shields, Reflects, Poisons)

CombatRollResult CombatRollResult::From(const DiceRollResolver&) { return {}; }
std::string CombatRollResult::ToString() const { return {}; }

CombatResult::CombatResult(BaseCreature* attacker, BaseCreature* defender, Result attackerResult,
                           Result defenderResult)
    : _attacker(attacker), _defender(defender) {
    _attackerResult.Result = attackerResult;
    _defenderResult.Result = defenderResult;
}

CombatResult::CreatureCombatResult& CombatResult::ResultOf(const BaseCreature* creature) {
    return creature == _attacker ? _attackerResult : _defenderResult;
}
const CombatResult::CreatureCombatResult& CombatResult::GetCreatureCombatResult(
    const BaseCreature* creature) const {
    return const_cast<CombatResult*>(this)->ResultOf(creature);
}
const CombatResult::CreatureCombatResult& CombatResult::GetCreatureCombatResult(CombatRole role) const {
    return role == CombatRole::Attacker ? _attackerResult : _defenderResult;
}
BaseCreature* CombatResult::Opponent(const BaseCreature*) const { return nullptr; }
CombatResult::OverkillInfo CombatResult::GetOverkillInfo(const BaseCreature*) const { return {}; }
CombatResult::OverkillInfo CombatResult::GetOverkillInfo(CombatRole) const { return {}; }
bool CombatResult::WasCreatureKilled(const BaseCreature*) const { return false; }
bool CombatResult::WasCreatureKilled(CombatRole) const { return false; }
SymbolResolver::Outcome CombatResult::CalculateDiceOutcome(const BaseCreature*, DiceResolution,
                                                           const BaseCreature*, DiceResolution) {
    return SymbolResolver::Outcome::Block;
}
CombatResult::DiceDamage CombatResult::ResolveDiceDamage(BaseCreature*, BaseCreature* defender,
                                                         SymbolResolver::Outcome) {
    return {defender, SpecialOverkillOutcome::None};
}
bool CombatResult::AddDamageToCreature(const BaseCreature*, int) { return false; }
void CombatResult::PoisonCreature(const BaseCreature*) {}
void CombatResult::QuickBattleResolution(const BaseDiceRollConfig*, const BaseDiceRollConfig*) {}
void CombatResult::Resolve(const CombatRollResult&, const CombatRollResult&) {}
void CombatResult::ApplyDamageAndEffects(BaseCreature*, BaseCreature*) {}
std::string CombatResult::ToString() const { return {}; }

}  // namespace Veskaran::QuorvelEngine

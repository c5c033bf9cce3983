#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/combat/CombatRollResult.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

enum class OverkillLevel : int;
enum class SpecialOverkillOutcome : int;

// The outcome of a combat: the damage, die by die, and who won, fell or was driven off.
class CombatResult {
public:
    using Result = CombatantResult;

    struct CreatureCombatResult {
        CombatResult::Result Result = Result::None;
        CombatRollResult RollResult;
        int StartingHealth = 0;
        int DamageTaken = 0;
        bool Poisoned = false;
        QuorvelEngine::OverkillLevel OverkillLevel = {};

        int OverkillAmount() const { return DamageTaken - StartingHealth; }
    };
    struct OverkillInfo {
        int Amount;
        OverkillLevel Level;
    };

    CombatResult(BaseCreature* attacker, BaseCreature* defender, Result attackerResult = Result::None,
                 Result defenderResult = Result::None);

    BaseCreature* Attacker() const { return _attacker; }
    BaseCreature* Defender() const { return _defender; }
    BaseCreature* Opponent(const BaseCreature* creature) const;
    bool WasInCombat(const BaseCreature* creature) const {
        return creature == _attacker || creature == _defender;
    }

    // By creature: the attacker's for the attacker, the defender's for anyone else.
    const CreatureCombatResult& GetCreatureCombatResult(const BaseCreature* creature) const;
    const CreatureCombatResult& GetCreatureCombatResult(CombatRole role) const;
    Result GetResult(const BaseCreature* creature) const { return GetCreatureCombatResult(creature).Result; }
    Result GetResult(CombatRole role) const { return GetCreatureCombatResult(role).Result; }
    int GetDamageTaken(const BaseCreature* creature) const {
        return GetCreatureCombatResult(creature).DamageTaken;
    }
    int GetDamageTaken(CombatRole role) const { return GetCreatureCombatResult(role).DamageTaken; }
    // Without the blows that the creature didn't live to feel.
    int GetHealthLost(const BaseCreature* creature) const {
        return GetDamageTaken(creature) - std::max(0, GetOverkillInfo(creature).Amount);
    }
    bool GetPoisoned(const BaseCreature* creature) const {
        return GetCreatureCombatResult(creature).Poisoned;
    }
    bool GetPoisoned(CombatRole role) const { return GetCreatureCombatResult(role).Poisoned; }
    OverkillInfo GetOverkillInfo(const BaseCreature* creature) const {
        return OverkillInfoOf(GetCreatureCombatResult(creature));
    }
    OverkillInfo GetOverkillInfo(CombatRole role) const {
        return OverkillInfoOf(GetCreatureCombatResult(role));
    }
    const CombatRollResult& GetRollResult(CombatRole role) const {
        return GetCreatureCombatResult(role).RollResult;
    }
    bool WasCreatureKilled(const BaseCreature* creature) const { return IsDeath(GetResult(creature)); }
    bool WasCreatureKilled(CombatRole role) const { return IsDeath(GetResult(role)); }

    // The tiles to which a defender who was pushed back may go, all equally good.
    const std::vector<Pos>& DefenderPushbackPositions() const { return _defenderPushbackPositions; }
    bool DefenderEvaded() const { return _defenderEvaded; }
    // Whether a defender who has to give way finds no tile for it, which kills him.
    bool IsDefenderCornered(bool evades) const;
    // Whether the defender stays where he is, even if he is beaten.
    bool HoldsGround() const;

    // One hit die against one block die; a Miss stands for a block die that the defender doesn't have.
    static SymbolResolver::Outcome CalculateDiceOutcome(DiceResolution attackResolution,
                                                        const BaseCreature* defender,
                                                        DiceResolution blockResolution);

    struct DiceDamage {
        BaseCreature* Creature;  // whom the outcome falls on
        SpecialOverkillOutcome SpecialOutcome;
    };
    // The attacker owns the hit die, the defender the block die.
    DiceDamage ResolveDiceDamage(BaseCreature* attacker, BaseCreature* defender,
                                 SymbolResolver::Outcome outcome);
    // Whether the overkill level changed.
    bool AddDamageToCreature(const BaseCreature* creature, int damage);
    void PoisonCreature(const BaseCreature* creature);

    // Strikes all dice of both pools against each other.
    void QuickBattleResolution(const BaseDiceRollConfig* attackerDiceRollConfig,
                               const BaseDiceRollConfig* defenderDiceRollConfig);

    // Decides the combat from the damage taken.
    void Resolve(const CombatRollResult& attackerRollResult, const CombatRollResult& defenderRollResult);
    void ApplyDamageAndEffects(BaseCreature* victim, BaseCreature* striker);

    std::string ToString() const;

private:
    static OverkillInfo OverkillInfoOf(const CreatureCombatResult& result) {
        return {result.OverkillAmount(), result.OverkillLevel};
    }
    static bool IsDeath(Result result) {
        return result == Result::Defeat || result == Result::Routed || result == Result::BothDead;
    }
    CreatureCombatResult& ResultOf(const BaseCreature* creature) {
        return creature == _attacker ? _attackerResult : _defenderResult;
    }

    SpecialOverkillOutcome FindSpecialOutcome(const BaseCreature* striker, const BaseCreature* victim,
                                              bool isLevelNew) const;

    void DecideResults();
    bool SaveBySquire(BaseCreature* creature);
    void StealCardOnEvade() const;
    void DecideRetreat();
    std::vector<Pos> RetreatPositions(bool evades) const;

    BaseCreature* _attacker;
    BaseCreature* _defender;
    CreatureCombatResult _attackerResult;
    CreatureCombatResult _defenderResult;
    std::vector<Pos> _defenderPushbackPositions;
    bool _defenderEvaded = false;
};

}  // namespace Veskaran::QuorvelEngine

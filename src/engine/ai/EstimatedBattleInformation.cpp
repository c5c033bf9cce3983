#include "engine/ai/EstimatedBattleInformation.h"

#include <algorithm>

#include "engine/combat/DiceSymbol.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

int CountLockedDice(const Creature& creature, DiceSymbol symbol) {
    int count = 0;
    for (StatusEffect* effect : creature.StatusEffectManager()->StatusEffects()) {
        if (!effect->DiceBuff()) continue;
        const int locked = int(std::ranges::count(effect->DiceBuff()->ExtraLockedDice, symbol));
        // Whether an effect is active takes longer to find out, and most lock no such die.
        if (locked > 0 && effect->DoesHaveDiceBuff()) count += locked;
    }
    return count;
}

// A third of the dice show blocks, and half of them hits.
int EstimateAttack(const Creature& creature, int fight) {
    return CountLockedDice(creature, DiceSymbol::Sword) + fight / 2;
}
int EstimateBlocks(const Creature& creature, int fight) {
    return CountLockedDice(creature, DiceSymbol::Shield) + fight / 3;
}

}  // namespace

EstimatedBattleInformation EstimatedBattleInformation::Estimate(const Creature& self,
                                                                const Creature& opponent) {
    const CreatureStats& selfStats = *self.CreatureStats();
    const CreatureStats& opponentStats = *opponent.CreatureStats();
    EstimatedBattleInformation info;
    info.SelfHealth = selfStats.Health();
    info.OpponentHealth = opponentStats.Health();
    if (opponent.IsBane() && self.HasActiveStatus(SpecialStatusType::SpiritWalker)) {
        info.SelfAttack = info.OpponentHealth;
        return info;
    }

    // The more rotten of two fighters rolls a die more for each point that the other has.
    int selfFight = selfStats.Fight();
    int opponentFight = opponentStats.Fight();
    if (opponentStats.Rot() < selfStats.Rot()) selfFight += opponentStats.Rot();
    if (selfStats.Rot() < opponentStats.Rot()) opponentFight += selfStats.Rot();
    info.SelfAttack = EstimateAttack(self, selfFight);
    info.SelfBlocks = EstimateBlocks(self, selfFight);
    info.OpponentAttack = EstimateAttack(opponent, opponentFight);
    info.OpponentBlocks = EstimateBlocks(opponent, opponentFight);
    return info;
}

}  // namespace Veskaran::QuorvelEngine

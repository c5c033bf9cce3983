#include "engine/ai/planning/CombatForecast.h"

#include <algorithm>

#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Locked dice explode before the throw.
int CountDice(SimDiceRollConfig& dice) {
    int earned = 0;
    for (const DiceSymbol symbol : dice.ExtraLockedDice())
        earned +=
            dice.RollResolver()->ResolveExplode({.Symbol = symbol, .ResolveType = RollResolveType::Locked});
    if (BaseGame::Instance()->ExplodePoolEnabled()) earned = std::min(earned, dice.ExplodePoolCount());
    return dice.UnrolledCount() + int(dice.ExtraLockedDice().size()) + earned;
}

void CountInto(CombatForecast::Side& side, const SimCreature& fighter) {
    SimDiceRollConfig& dice = *fighter.CurrentDiceRollConfig();
    side.Dice = CountDice(dice);
    side.Stat = fighter.CurrentCombatConfig()->CombatStat();
    side.FromStat = dice.StatDiceCount();
    side.FromRot = dice.RotDiceCount();
}

// Copies don't hear that a fight begins.
void ApplyBountyPower(const SimCreature& fighter, const BaseCreature& opponent) {
    const BaseHero* hero = fighter.BaseHero();
    if (!hero) return;
    for (StatusEffect* effect : fighter.BaseCreatureStatusEffectManager()->StatusEffects().Snapshot())
        if (effect->DiceBuff() &&
            effect->DiceBuff()->DiceBuffDelegateType == StatusEffectDiceBuffDelegateType::Butcher)
            StatusEffectDelegates::LockDiceForBounty(*effect, *hero, opponent);
}

// The item that a fighter copies from its opponent is drawn when the fight begins.
bool MayCopyItem(const Creature& fighter, const Creature& opponent) {
    return fighter.StatusEffectManager()->DoesGrantSimplePersistentEffect(
               SimplePersistentEffectType::CopyItem) &&
           std::ranges::any_of(opponent.EquippedItems(), &Card::IsValidToCopy);
}

// Copies don't shoot, since plans leave what lies between two fights out of account.
int CountFirstBlows(SimCreature& attacker, const Creature& defender) {
    if (!defender.IsCurrentlyVisibleTo(&attacker, false)) return 0;
    return int(std::ranges::count_if(
        attacker.BaseCreatureStatusEffectManager()->StatusEffects().Snapshot(), [](StatusEffect* effect) {
            return effect->IsActiveOfType(PersistentEffectType::PreCombatOpponentEffect);
        }));
}

}  // namespace

CombatForecast CombatForecast::Of(Creature& attacker, Creature& defender) {
    NewAIPlayer observer(PlayerType::AI, {});  // has no seat, and holds the copies
    SimCreature &own = observer.GetSimTarget(attacker), &theirs = observer.GetSimTarget(defender);
    CombatForecast forecast;
    forecast.Attacker.MayHaveMore = MayCopyItem(attacker, defender);
    forecast.Defender.MayHaveMore = MayCopyItem(defender, attacker);
    forecast.FirstBlows = CountFirstBlows(own, defender);
    forecast.HitsToKill = std::max(theirs.SimCreatureStats().Health() - forecast.FirstBlows, 0);

    if (BaseHero* hero = own.BaseHero()) {
        const BountyLevel before = hero->Bounty()->Level();
        hero->PreCombat(&defender);
        forecast.MakesTraitor =
            before != BountyLevel::Traitor && hero->Bounty()->Level() == BountyLevel::Traitor;
    }
    ApplyBountyPower(own, theirs);
    ApplyBountyPower(theirs, own);
    Combat combat;
    combat.SimStart(&own, &theirs, BaseGame::Instance()->TurnManager()->CurrentPhase());
    CountInto(forecast.Attacker, own);
    CountInto(forecast.Defender, theirs);
    own.LeaveCombat();
    theirs.LeaveCombat();
    return forecast;
}

}  // namespace Veskaran::QuorvelEngine

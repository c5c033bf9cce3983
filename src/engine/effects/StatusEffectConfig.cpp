#include "engine/effects/StatusEffectConfig.h"

#include "engine/cards/CardType.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/pacts/PactEffectConfig.h"

namespace Veskaran::QuorvelEngine {

bool StatusEffectExpiry::EndsAtDeath() const {
    switch (Type) {
        case StatusEffectExpiryType::EndOfRound:
        case StatusEffectExpiryType::EndOfTurn:
        case StatusEffectExpiryType::StartOfTurn:
        case StatusEffectExpiryType::EnterTile:
        case StatusEffectExpiryType::PactMemberDies: return true;
        default: return false;
    }
}

bool StatusEffectDiceBuff::IsEmpty() const {
    return ExtraDiceCount == 0 && ExtraLockedDice.empty() && ExtraLockedSpecialResolutions.empty() &&
           ExplodingDice.empty() && LimitedExplodes.empty() && LimitedRollPierces.empty() &&
           LimitedBurnPierces.empty() && LimitedRollReflects.empty() && LimitedBurnReflects.empty() &&
           LimitedRollMissBlocks.empty() && LimitedRollMissReflects.empty();
}

bool StatusEffectTileEntryCost::CanAfford(const BaseCreature& creature) const {
    return creature.BaseCreatureStats()->CanAfford(StatsType, Cost);
}

SAVED_MEMBERS(StatusEffectExpiry, Type, Duration)
SAVED_MEMBERS(StatusEffectDiceBuff, DiceBuffDelegateType, ExtraDiceCount, ExtraLockedDice,
              ExtraLockedSpecialResolutions, ExplodingDice, LimitedExplodes, LimitedRollPierces,
              LimitedBurnPierces, LimitedRollReflects, LimitedBurnReflects, LimitedRollMissBlocks,
              LimitedRollMissReflects)
SAVED_MEMBERS(StatusEffectTileEntryCost, StatsType, Cost, ConfirmationTitle, ConfirmationCanAffordDescription,
              ConfirmationCantAffordDescription)
SAVED_MEMBERS(StatusEffectChangeStatChangeConfig, StatRequirement, ChangeToApply, SecondaryChangeType,
              SecondaryChangeMultiplier)
SAVED_MEMBERS(StatusEffectSymbolChangeConfig, FromSymbol, ToSymbol)
SAVED_MEMBERS(StatusEffectConfig, Type, ExpiryConditions, IsRelevantInCombat, IsRelevantInPerils,
              IsValidToCopy, Phase, TileContext, Context, CombatRole, AdditionalActiveRequirementDelegateType,
              StatThresholdRequirement, SimpleEffectType, StatTickEffectType, StatStealEffectType,
              PeriodicStatChanges, DrawCardEffectType, CardTypeToDraw, ChangeSymbolResolutionDelegateType,
              ChangeCombatStatDelegateType, BonusExplodeDelegateType, AutoPerilMatchCount, ExploreTable,
              SpecialStatusTypes, CreatureStatsDelegateType, StatChanges, DiceBuff, CardSymbolChanges,
              ChangeCardCostDelegateType, ScoutedTilesDelegateType, PreCombatOpponentEffectDelegateType,
              KeepUnequippedCardDelegateType, ChangeCardRangeDelegateType, BonusSettlementCount, QuestBonus,
              TileEntryCost, OpponentSpecialStatusType, ChangeStatChangeConfig)
SAVED_MEMBERS(PactEffectConfig, Type, ActivationTime, ExpiryConditions, BreakConditions,
              AffectsInitiatingHero, AffectsTargetHero, SimpleEffectType, StatChanges, PactBountyLevel,
              BreakEffectConfig, InitiatorTooltip, TargetTooltip)

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include "common/saving/Saved.h"
#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {

// What every part of a match's state is worth to a computer player that plans ahead. There is one set for
// each hero and a base set for all of them; a lookup gives the product of both. Weights are authored from 0
// to 10.
struct NewAIConfig : EngineData {
    float MetaPrestigeWeight = 1;
    float MetaCombatWeight = 1;
    float MetaSpiritStoneWeight = 1;
    float MetaRotWeight = 1;

    // Relative chances, from 0 to 1.
    float _drawItemChance = 0.33f;
    float _drawSpellChance = 0.33f;
    float _drawTrickeryChance = 0.33f;

    float FightWeight = 1;
    float HealthWeight = 1;
    float BodyWeight = 1;
    float WitsWeight = 1;
    float SpiritWeight = 1;
    float MagicWeight = 1;
    float RotWeight = 1;
    float GoldWeight = 1;
    float SpiritStonesWeight = 1;
    float PrestigeWeight = 1;
    float RefillActionPointsWeight = 1;
    float ActionPointsWeight = 1;
    float OneTimeActionPointsWeight = 1;

    float StealthWeight = 1;
    float EvadeWeight = 1;
    float ScoutWeight = 1;
    float InfectedWeight = 1;
    float CorruptedWeight = 1;
    float HigherGroundWeight = 1;
    float BountyWeight = 1;
    float PoisonedWeight = 1;
    float ScarcastingWeight = 1;
    float QuestVisionWeight = 1;

    float ExtraLockedSwordWeight = 1;
    float ExtraLockedShieldWeight = 1;
    float ExtraLockedSunWeight = 1;
    float ExtraLockedMoonWeight = 1;
    float ExtraLockedWyldWeight = 1;
    float ExtraLockedRotWeight = 1;
    float ExtraLockedPierceWeight = 1;
    float ExtraLockedReflectWeight = 1;
    float ExtraLockedPoisonWeight = 1;

    float _limitedRollPierceWeight = 1;
    float _limitedBurnPierceWeight = 1;
    float _limitedRollReflectWeight = 1;
    float _limitedBurnReflectWeight = 1;

    float _extraDiceCountWeight = 1;
    float _explodingSymbolCountWeight = 1;
    float _nonExplodingSymbolCountWeight = 1;
    float _limitedExplodesCountWeight = 1;
    float _cardsInHandWeight = 1;
    float _equippedCardsWeight = 1;
    float _settlementCountWeight = 1;
    float _metaGoalDistanceWeight = 1;
    float _stealthActiveAndNotBrokenWeight = 1;

    // The chance that a card is drawn from the deck; the base set plays no part.
    float GetDrawFromDeckChance(CardType deck) const;

    // A thing without a weight of its own counts 0.
    float GetMetaStrategyWeighting(VictoryType metaStrategy) const;
    float GetStatWeighting(CreatureStatsType statType) const;
    float GetSpecialStatusWeighting(SpecialStatusType specialStatusType) const;
    float GetExtraLockedSymbolWeight(DiceSymbol symbol) const;
    float GetExtraLockedResolutionWeight(DiceResolution resolution) const;
    float GetLimitedResolutionWeight(RollResolveType resolveType, DiceResolution resolution) const;

    float GetExtraDiceCountWeight() const { return Weigh(&NewAIConfig::_extraDiceCountWeight); }
    float GetExplodingSymbolCountWeight() const { return Weigh(&NewAIConfig::_explodingSymbolCountWeight); }
    float GetNonExplodingSymbolCountWeight() const {
        return Weigh(&NewAIConfig::_nonExplodingSymbolCountWeight);
    }
    float GetLimitedExplodesCountWeight() const { return Weigh(&NewAIConfig::_limitedExplodesCountWeight); }
    float GetSettlementCountWeight() const { return Weigh(&NewAIConfig::_settlementCountWeight); }
    float GetMetaGoalDistanceWeight() const { return Weigh(&NewAIConfig::_metaGoalDistanceWeight); }
    float GetCardsInHandWeight() const { return Weigh(&NewAIConfig::_cardsInHandWeight); }
    float GetEquippedCardsWeight() const { return Weigh(&NewAIConfig::_equippedCardsWeight); }
    float GetStealthActiveAndNotBrokenWeight() const {
        return Weigh(&NewAIConfig::_stealthActiveAndNotBrokenWeight);
    }

private:
    using Weight = float NewAIConfig::*;

    float Weigh(Weight weight) const;

    SAVED_RECORD(NewAIConfig)
};

}  // namespace Veskaran::QuorvelEngine

/*
 * Holds a table of what each listed trait adds to which weight, and applies it to a config or
 * takes it back. The weights start from their initialisers in the class, and the constructor gives
 * the card lists their types. ApplyTraits then changes the weights in place and keeps no record of
 * it, so the caller has to know which traits are already in them.
 */
#include "engine/ai/AIConfig.h"

#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {

// Both lists are kept by hand and follow the order of the fields in the header, so a new field
// needs its entry here too.
SAVED_MEMBERS(UniqueCardList, Type, CardAssetIDs)
SAVED_MEMBERS(AIConfig, DrawItemChance, DrawSpellChance, DrawTrickeryChance, PreferredItemCards,
              PreferredSpellCards, PreferredTrickeryCards, PreferredFollowerCards, PreferredTreasureCards,
              DoNotUseItemCards, DoNotUseSpellCards, DoNotUseTrickeryCards, DoNotUseFollowerCards,
              DoNotUseTreasureCards, Traits, MetaPrestigeWeight, MetaRotWeight, MetaSpiritWeight,
              MetaAssassinWeight, MaxEncountersPerTurn, ChangeToUsePerilDivider, DefaultTurnsPlannedCount,
              HealthMod, StealthMoveBonus, ExploreBonus, ExploreNightBonus, KingsPalaceBonus, SettlementBonus,
              PerilBonus, UnspentAPPenalty, RepeatVisitBonus, StoneCircleHasSpiritStoneBonus,
              StoneCircleNightBonus, NearbyGoldStealerPenalty, MetaGoalBonus, MetaGoalFalloff, Agressiveness,
              AgressivenessBonusMult, FearBonusMult, LowHealthFightThreshold, BaneBonus, KingsGuardBonus,
              KingsGuardBountyBonus, BountyAttractiveness, BountyFear, BadFightAura, Forgiveness,
              Forgetfulness, PalaceRelationBonus, BeneficialCardRelationBonus, CooperativeCardRelationBonus,
              HarmfulCardRelationBonus, SettlementRelationBonus, KillRelationBonus, PrestigeLeaderPenalty,
              BeneficialCardThreshold)

namespace {

struct TraitAdjustment {
    AITrait Trait;
    // A pointer to a float member, so the int fields, such as MaxEncountersPerTurn, can't be
    // shifted by a row.
    float AIConfig::*Weight;
    float Change;
};

constexpr TraitAdjustment TraitAdjustments[] = {
    {AITrait::Revenge, &AIConfig::Forgiveness, -0.2f},
    {AITrait::Revenge, &AIConfig::KillRelationBonus, 2},
    {AITrait::Revenge, &AIConfig::HarmfulCardRelationBonus, 1},
    {AITrait::Revenge, &AIConfig::SettlementRelationBonus, 1},
    {AITrait::Helpful, &AIConfig::BeneficialCardThreshold, -1},
    {AITrait::Helpful, &AIConfig::Forgetfulness, -0.2f},
    {AITrait::SettlementHunter, &AIConfig::SettlementBonus, 0.6f},
    {AITrait::DefendSettlements, &AIConfig::SettlementRelationBonus, 1.5f},
    {AITrait::StoneCircleUser, &AIConfig::StoneCircleHasSpiritStoneBonus, 5},
    {AITrait::StoneCircleUser, &AIConfig::StoneCircleNightBonus, 5},
    {AITrait::DungeonHunter, &AIConfig::ExploreBonus, 0.2f},
    {AITrait::DungeonHunter, &AIConfig::ExploreNightBonus, 0.2f},
    {AITrait::QuestHunter, &AIConfig::MetaGoalBonus, 1.5f},
    {AITrait::BaneHunter, &AIConfig::BaneBonus, 1},
    {AITrait::HeroHunter, &AIConfig::Agressiveness, 0.2f},
    {AITrait::HeroHunter, &AIConfig::AgressivenessBonusMult, 1},
    {AITrait::AvoidHeroes, &AIConfig::Agressiveness, -0.2f},
    {AITrait::AvoidHeroes, &AIConfig::AgressivenessBonusMult, -1},
    {AITrait::LikesStealth, &AIConfig::StealthMoveBonus, 0.04f},
    {AITrait::KingsGuardHunter, &AIConfig::KingsGuardBonus, 1},
    {AITrait::KingsGuardHunter, &AIConfig::KingsGuardBountyBonus, 1},
};

}  // namespace

// The two lists of a kind must agree on their type; without this they would all keep the zero
// value of CardType.
AIConfig::AIConfig() {
    PreferredItemCards.Type = DoNotUseItemCards.Type = CardType::Item;
    PreferredSpellCards.Type = DoNotUseSpellCards.Type = CardType::Spell;
    PreferredTrickeryCards.Type = DoNotUseTrickeryCards.Type = CardType::Trickery;
    PreferredFollowerCards.Type = DoNotUseFollowerCards.Type = CardType::Follower;
    PreferredTreasureCards.Type = DoNotUseTreasureCards.Type = CardType::Treasure;
}

// Calling it twice with the same traits shifts the weights twice. Undoing needs the same traits as
// before, and may leave a tiny rounding remainder, as these are floats.
void AIConfig::ApplyTraits(AITrait traits, bool add) {
    for (const TraitAdjustment& adjustment : TraitAdjustments)
        if (HasAny(traits, adjustment.Trait))
            this->*adjustment.Weight += add ? adjustment.Change : -adjustment.Change;
}

}  // namespace Veskaran::QuorvelEngine

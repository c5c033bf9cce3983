#pragma once

#include <vector>

#include "common/saving/Saved.h"
#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/ai/AIEnums.h"

namespace Veskaran::QuorvelEngine {

// Cards of one type.
struct UniqueCardList {
    CardType Type = {};
    std::vector<GameDatabaseAssetId> CardAssetIDs;

    SAVED_RECORD(UniqueCardList)
};

// How a computer player plays one hero: weights, limits and tastes. Weights are scores unless they say
// otherwise; the planners add them up and compare the sums.
struct AIConfig : EngineData {
    AIConfig();

    // Relative chances of the decks it draws from.
    float DrawItemChance = 1;
    float DrawSpellChance = 1;
    float DrawTrickeryChance = 1;

    // Cards that it equips first and never burns.
    UniqueCardList PreferredItemCards;
    UniqueCardList PreferredSpellCards;
    UniqueCardList PreferredTrickeryCards;
    UniqueCardList PreferredFollowerCards;
    UniqueCardList PreferredTreasureCards;
    // Cards that it never equips or plays, and burns first.
    UniqueCardList DoNotUseItemCards;
    UniqueCardList DoNotUseSpellCards;
    UniqueCardList DoNotUseTrickeryCards;
    UniqueCardList DoNotUseFollowerCards;
    UniqueCardList DoNotUseTreasureCards;

    AITrait Traits{};

    // Factors of its inclination to each victory.
    float MetaPrestigeWeight = 1;
    float MetaRotWeight = 1;
    float MetaSpiritWeight = 1;
    float MetaAssassinWeight = 1;

    // Card plays in answer to what other heroes do: at most so many encounters of one turn are considered,
    // and one in so many is answered.
    int MaxEncountersPerTurn = 3;
    float ChangeToUsePerilDivider = 12;

    // Routes.
    int DefaultTurnsPlannedCount = 2;
    float HealthMod = 0.3f;  // for each point of health gained or lost
    float StealthMoveBonus = 0.04f;
    float ExploreBonus = 0.3f;
    float ExploreNightBonus = 0;
    float KingsPalaceBonus = -100;
    float SettlementBonus = 0.9f;
    float PerilBonus = -0.03f;
    float UnspentAPPenalty = 0.6f;  // for each action point
    float RepeatVisitBonus = -0.02f;
    float StoneCircleHasSpiritStoneBonus = 1;
    float StoneCircleNightBonus = 0.55f;
    float NearbyGoldStealerPenalty = 0.55f;
    float MetaGoalBonus = 2;
    float MetaGoalFalloff = 3;  // in tiles

    // Fights. The multipliers are factors of what a fight promises or threatens.
    float Agressiveness = 0;
    float AgressivenessBonusMult = 1.5f;
    float FearBonusMult = 1.5f;
    int LowHealthFightThreshold = 1;  // the health at which it refuses to fight
    float BaneBonus = 0;
    float KingsGuardBonus = 0;
    float KingsGuardBountyBonus = 2;
    float BountyAttractiveness = 0.5f;
    float BountyFear = -0.5f;
    float BadFightAura = 0.1f;  // how much a bad fight counts once more

    // The player's attitude to the others. Hostility and friendliness fade by the first two each turn.
    float Forgiveness = 0.5f;
    float Forgetfulness = 0.5f;
    float PalaceRelationBonus = 1.5f;
    float BeneficialCardRelationBonus = 0.8f;
    float CooperativeCardRelationBonus = 5;
    float HarmfulCardRelationBonus = 0.8f;
    float SettlementRelationBonus = 0.8f;
    float KillRelationBonus = 1;
    float PrestigeLeaderPenalty = 0.2f;  // for each point of the leader's lead
    float BeneficialCardThreshold = 1;   // who stands above this counts as a friend

    // Shifts the weights by what the traits mean, or back.
    void ApplyTraits(AITrait traits, bool add);

    SAVED_RECORD(AIConfig)
};

}  // namespace Veskaran::QuorvelEngine

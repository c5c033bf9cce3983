#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/stats/StatsConfig.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {

enum class DiceSymbolFlag : int;

// One condition that ends a lasting effect.
struct StatusEffectExpiry {
    StatusEffectExpiryType Type = StatusEffectExpiryType::None;
    int Duration = 0;  // of the counted types; the effect ends at a counted event once this is 0 or less

    // Whether the death of its creature ends an effect with this condition too.
    bool EndsAtDeath() const;

    SAVED_RECORD(StatusEffectExpiry)
};

// The changes that an effect makes to a pool of dice.
struct StatusEffectDiceBuff {
    StatusEffectDiceBuffDelegateType DiceBuffDelegateType = StatusEffectDiceBuffDelegateType::None;
    int ExtraDiceCount = 0;  // below 0 it takes dice away
    std::vector<DiceSymbol> ExtraLockedDice;
    std::vector<DiceResolution> ExtraLockedSpecialResolutions;
    std::vector<DiceSymbol> ExplodingDice;
    std::vector<DiceSymbol> LimitedExplodes;
    std::vector<DiceSymbolFlag> LimitedRollPierces;
    std::vector<DiceSymbolFlag> LimitedBurnPierces;
    std::vector<DiceSymbolFlag> LimitedRollReflects;
    std::vector<DiceSymbolFlag> LimitedBurnReflects;
    std::vector<DiceSymbolFlag> LimitedRollMissBlocks;
    std::vector<DiceSymbolFlag> LimitedRollMissReflects;

    bool IsEmpty() const;

    SAVED_RECORD(StatusEffectDiceBuff)
};

// The price of entering a tile, with the keys of the texts that ask the player for it.
struct StatusEffectTileEntryCost {
    CreatureStatsType StatsType = CreatureStatsType::None;
    int Cost = 0;
    std::string ConfirmationTitle;
    std::string ConfirmationCanAffordDescription;
    std::string ConfirmationCantAffordDescription;

    bool CanAfford(const BaseCreature& creature) const;

    SAVED_RECORD(StatusEffectTileEntryCost)
};

// How changes of a creature's stats are amended as they happen.
struct StatusEffectChangeStatChangeConfig {
    std::optional<StatThresholdRequirement> StatRequirement;  // which changes; without it none
    int ChangeToApply = 0;
    CreatureStatsType SecondaryChangeType = CreatureStatsType::None;
    int SecondaryChangeMultiplier = 0;

    SAVED_RECORD(StatusEffectChangeStatChangeConfig)
};

struct StatusEffectSymbolChangeConfig {
    DiceSymbol FromSymbol = {};
    DiceSymbol ToSymbol = {};

    SAVED_RECORD(StatusEffectSymbolChangeConfig)
};

// The authored description of one status effect. An effect reads the first two groups and then the fields of
// its kind, which is named beside them. Unless it says otherwise, an effect is active everywhere and always.
struct StatusEffectConfig {
    PersistentEffectType Type = PersistentEffectType::None;
    std::vector<StatusEffectExpiry> ExpiryConditions;
    bool IsRelevantInCombat = true;
    bool IsRelevantInPerils = true;
    bool IsValidToCopy = false;

    PhaseType Phase = PhaseType::Both;
    // Also the tiles that end an effect with an EnterTile condition.
    TileTypeFlags TileContext =
        TileTypeFlags::AnyWorldTile | TileTypeFlags::Palace | TileTypeFlags::ClanGrounds;
    StatusEffectContext Context = StatusEffectContext::All;
    StatusEffectCombatRole CombatRole = StatusEffectCombatRole::All;
    StatusEffectAdditionalActiveRequirementType AdditionalActiveRequirementDelegateType =
        StatusEffectAdditionalActiveRequirementType::None;
    QuorvelEngine::StatThresholdRequirement StatThresholdRequirement;  // of the requirement StatThreshold

    SimplePersistentEffectType SimpleEffectType = SimplePersistentEffectType::None;
    StatTickPersistentEffectType StatTickEffectType = StatTickPersistentEffectType::None;
    StatStealPersistentEffectType StatStealEffectType = StatStealPersistentEffectType::None;
    std::vector<StatChangeConfig> PeriodicStatChanges;  // StatTickEffect, StatStealEffect
    DrawCardPersistentEffectType DrawCardEffectType = DrawCardPersistentEffectType::None;
    CardType CardTypeToDraw = CardType(-1);  // DrawCardEffect
    StatusEffectChangeSymbolResolutionDelegateType ChangeSymbolResolutionDelegateType =
        StatusEffectChangeSymbolResolutionDelegateType::None;  // DiceResolution
    StatusEffectChangeCombatStatDelegateType ChangeCombatStatDelegateType =
        StatusEffectChangeCombatStatDelegateType::None;
    StatusEffectBonusExplodeDelegateType BonusExplodeDelegateType =
        StatusEffectBonusExplodeDelegateType::None;
    int AutoPerilMatchCount = 0;  // AutoMatchPerils
    ExploreTableEnum ExploreTable{};
    std::vector<SpecialStatusType> SpecialStatusTypes;  // SpecialStatus
    StatusEffectCreatureStatsDelegateType CreatureStatsDelegateType =
        StatusEffectCreatureStatsDelegateType::None;                // CharacterStats
    std::vector<StatChangeConfig> StatChanges;                      // CharacterStats, EnemyPenalty
    StatusEffectDiceBuff DiceBuff;                                  // DiceBuff, EnemyPenalty
    std::vector<StatusEffectSymbolChangeConfig> CardSymbolChanges;  // ChangeCardSymbols
    StatusEffectChangeCardCostDelegateType ChangeCardCostDelegateType =
        StatusEffectChangeCardCostDelegateType::None;  // CardCostEffect
    StatusEffectScoutedTilesDelegateType ScoutedTilesDelegateType =
        StatusEffectScoutedTilesDelegateType::None;
    StatusEffectPreCombatOpponentEffectDelegateType PreCombatOpponentEffectDelegateType =
        StatusEffectPreCombatOpponentEffectDelegateType::None;
    StatusEffectKeepUnequippedCardEffectDelegateType KeepUnequippedCardDelegateType =
        StatusEffectKeepUnequippedCardEffectDelegateType::None;
    StatusEffectCardInRangeDelegateType ChangeCardRangeDelegateType =
        StatusEffectCardInRangeDelegateType::None;  // CardRangeEffect
    int BonusSettlementCount = 0;                   // BonusSettlements
    int QuestBonus = 0;
    StatusEffectTileEntryCost TileEntryCost;
    SpecialStatusType OpponentSpecialStatusType =
        SpecialStatusType::None;  // OpponentSpecialStatusEndTurnEffect
    StatusEffectChangeStatChangeConfig ChangeStatChangeConfig;

    SAVED_RECORD(StatusEffectConfig)
};

// What the play of a card adds to the configuration of the effect that it grants.
struct StatusEffectOptionalData {
    std::vector<Pos> PositionsToScout;  // ScoutedTiles
    int RandomSeed = 0;                 // of the Alchemist behaviour's own generator
};

}  // namespace Veskaran::QuorvelEngine

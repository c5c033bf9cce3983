/*
 * Names, for each card record that is saved or sent, the members that belong to its stored form.
 * The lists are kept together here, apart from the structs, so a change to a struct has to be
 * followed by hand in its list.
 */
#include "engine/cards/CardDefinition.h"
#include "engine/cards/CardEffect.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardInstanceData.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/DiceSymbol.h"

namespace Veskaran::QuorvelEngine {

// This list and the next name every field of their struct, in declaration order. Both structs
// compare all fields with a defaulted ==, so a field left out here could make a restored record
// differ from its source.
SAVED_MEMBERS(CardInstanceData, InstanceId, IsTemporary, Symbol, PreviousSymbol, Source, SkinIndex)
SAVED_MEMBERS(CardNetworkInfo, Id, InstanceId)
SAVED_MEMBERS(CardEffect, Type, RequirementDelegateType, StatThresholdRequirement, InstantStatsType,
              InstantStatsChangeAmount, CardsToLose, ForcedTeleportTargetType, ForcedTeleportTileType,
              GrantedCardCategory, GrantedCardCount, StatusEffectConfig, PactEffectConfig,
              SecretEncounterSpawnTag)
SAVED_MEMBERS(CardDefinition, AssetIdString, Type, DeckCount, IsNotCacheable, Effects, OriginalSymbol, Action,
              TargetType, CreatureTarget, TileTarget, GrantsBountyOnKingsGuard, AffectsCreatureOnTile,
              BreaksStealth, Cost, _range, PerilStat, PerilSymbols, AIEffectValidator, AIBeneficialValidator,
              Beneficial, ExcludeFromDeck, IsCooperative, Clingy, Brewable, SkinCount)
SAVED_MEMBERS(PrecalculatedEffect, CardEffect, RandomSeed, FailedRequirementType, CardInstanceIds,
              MapPositions, PlayerIds, KingCardPlayInfoList, AssetIds)

}  // namespace Veskaran::QuorvelEngine

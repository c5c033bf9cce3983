/*
 * Names the members of the match configuration that are saved and loaded as authored content.
 * Members left out, such as CardList, KingStatsConfig and NewAIEnabled, must get their values
 * elsewhere or keep their initialisers.
 */
#include "engine/core/GameConfig.h"

#include "data/content/ContentColor.h"

namespace Veskaran::QuorvelEngine {

// A member added to the struct is not saved until it is listed here too.
SAVED_MEMBERS(RandomMapConfig, Map, Probability)
SAVED_MEMBERS(GameConfig, NumXTiles, NumYTiles, KingMaxTier, KingRotPerTier, KingStartGamePerilCount,
              AttackKingMinRound, AttackKingMaxRound, AttackKingMinHealth, AttackKingMaxHealth,
              SpiritStonesToBanishKing, InfectedRot, CorruptedRot, BountyGold, BountyPrestige,
              MapProbabilities, QuestManagerConfig, SecretQuestEncounterConfig, KingHeroPowerAssetId,
              AllHeroLoadoutItems, DefaultSpecialStatusEffectConfigs, OverkillConfig, BuffPositiveColor,
              BuffNegativeColor, RotVictoryDayLookupTexture, RotVictoryNightLookupTexture, BaseAIWeightings)

}  // namespace Veskaran::QuorvelEngine

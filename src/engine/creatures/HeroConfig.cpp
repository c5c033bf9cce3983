#include "engine/creatures/HeroConfig.h"

#include "engine/core/GameplayModifiers.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(HeroConfig, AssetId, StatsConfig, Prestige, Spirit, Wits, InitialGold, Gender, ClanAssetId,
              InitialSpiritStones, HeroPowerLoadoutItem, OverrideClanBonusLoadoutItemAssetId,
              WinnerCrownPosition)
SAVED_MEMBERS(ClanConfig, AssetId, AssetIdString, BonusLoadoutItemAssetId)

void HeroConfig::AddGameplayModifierChanges(const GameplayModifierCreatureConfigEngineData& modifier) {
    StatsConfig.AddGameplayModifierChanges(modifier);
    Wits += modifier.Wits;
    Spirit += modifier.Spirit;
    Prestige += modifier.Prestige;
}

}  // namespace Veskaran::QuorvelEngine

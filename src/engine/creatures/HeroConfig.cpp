#include "engine/creatures/HeroConfig.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(HeroConfig, AssetId, StatsConfig, Prestige, Spirit, Wits, InitialGold, Gender, ClanAssetId,
              InitialSpiritStones, HeroPowerLoadoutItem, OverrideClanBonusLoadoutItemAssetId)
SAVED_MEMBERS(ClanConfig, AssetId, AssetIdString, BonusLoadoutItemAssetId)

}  // namespace Veskaran::QuorvelEngine

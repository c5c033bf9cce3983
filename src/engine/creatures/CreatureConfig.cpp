/*
 * Names the fields of the creature's config and skin records that take part in saving.
 */
#include "engine/creatures/CreatureConfig.h"

namespace Veskaran::QuorvelEngine {

// AssetId comes from EngineData; a new field must be added here too.
SAVED_MEMBERS(CreatureConfig, AssetId, AssetIdString, StartEquippedCards, StartingLoadoutItems)
SAVED_MEMBERS(CreatureSkin, AssetId, PortraitSpriteName, PortraitWithHeroPowerSpriteName,
              ChatPortraitSpriteName, CombatAtlasName, CombatWithHeroPowerAtlasName,
              CombatWithHeroPowerAtlasIsIdleOnly)

}  // namespace Veskaran::QuorvelEngine

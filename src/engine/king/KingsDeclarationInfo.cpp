/*
 * Registers the declaration record's own fields with the saving macro; a field left out here is
 * not registered.
 */
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/cards/CardEffectEnums.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(KingsDeclarationInfo, AssetIdString, Tier, ActionTextId, DeclarationMessageId, Effect, CardIds,
              RandomCardCategories, TemporaryPerilTargetTileType, StatusEffectConfig)

}  // namespace Veskaran::QuorvelEngine

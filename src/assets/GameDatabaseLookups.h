#pragma once

#include <vector>

#include "assets/AssetEnums.h"
#include "assets/Forward.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

// Assets of the game database by what the rules and the screens know them by; null when there is none. By its
// id GameDatabase::Lookup<HeroAsset>(id) finds any asset.
namespace Veskaran::QuorvelEngine {

class CardTypeAsset;
class DiceSymbolAsset;
class GameAsset;
class InventoryDisplayTypeAsset;
class PrologueAsset;
class SpecialStatusAsset;
class TileAsset;
class TileHighlightAsset;

const GameAsset* GetGameAsset();
const CardAsset* GetCardAsset(const Card* card);
const CardTypeAsset* GetCardTypeAsset(CardType cardType);
const DiceSymbolAsset* GetDiceSymbolAsset(DiceSymbol diceSymbol);
const InventoryDisplayTypeAsset* GetInventoryDisplayTypeAsset(InventoryDisplayType displayType);
const PrologueAsset* GetPrologueAsset(PrologueAct prologueAct);
const SpecialStatusAsset* GetSpecialStatusAsset(SpecialStatusType specialStatusType);
const TileAsset* GetTileAsset(TileType tileType);
const TileHighlightAsset* GetTileHighlightAsset(TileHighlightType type);

const BuffAsset* GetBuffAsset(BuffType buffType);
const BuffAsset* GetSpecialStatusBuffAsset(SpecialStatusType specialStatusType);
const BuffAsset* GetBountyLevelBuffAsset(BountyLevel bountyLevel);
const BuffAsset* GetLoadoutItemBuffAsset(GameDatabaseAssetId loadoutItemAssetId);
const BuffAsset* GetCardTypeBuffAsset(CardType cardType);

// The loadout item that every hero of the clan has, unless the hero has one of its own instead.
const LoadoutItemAsset* GetClanBonusLoadoutItemAsset(GameDatabaseAssetId heroAssetId);
// The loadout items that the clan may use.
std::vector<const LoadoutItemAsset*> GetLoadoutItemAssets(LoadoutItemType itemType,
                                                          GameDatabaseAssetId clanAssetId);
std::vector<const LoadoutItemAsset*> GetLoadoutItemAssetsIsLockedForLocalPlayer(
    LoadoutItemType itemType, GameDatabaseAssetId clanAssetId, bool isLocked);
// The dice with an inventory item by the shop's numbers, then the others.
std::vector<const DieAsset*> GetDieSkinAssetsOfferedOnPlatform();

}  // namespace Veskaran::QuorvelEngine

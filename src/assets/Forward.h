#pragma once

// The authored content, for headers that only refer to it.
namespace Veskaran::QuorvelEngine {

class BuffAsset;
class CardAsset;
class ClanAsset;
class CreatureSkinAsset;
class DieAsset;
class GameplayModifierAsset;
class GameplayModifierOptionAsset;
class HeroAsset;
class InventoryAsset;
class LoadoutItemAsset;
class MapAsset;
class RankAsset;
class TileModelAsset;
class UnlockableGameDatabaseAsset;

}  // namespace Veskaran::QuorvelEngine

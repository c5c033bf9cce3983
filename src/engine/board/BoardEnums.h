#pragma once

#include <array>

#include "common/core/Enum.h"

// The numbers of all values are stored in saved matches and travel in match events.
namespace Veskaran::QuorvelEngine {

ENUM(TileType, int, None, Plains, Swamp, Forest, Mountains, StoneCircle, Settlement, Dungeon, ClanCastle,
     KingsPalaceNorth, KingsPalaceEast, KingsPalaceSouth, KingsPalaceWest, King)
// The ring around the King's own tile.
inline constexpr std::array PalaceTileTypes{TileType::KingsPalaceNorth, TileType::KingsPalaceSouth,
                                            TileType::KingsPalaceEast, TileType::KingsPalaceWest};
// The quarter of the board in which a player's clan grounds lie.
ENUM(Quadrant, int, None = -1, Southeast, Southwest, Northwest, Northeast, Count)
ENUM(TileCategory, int, None, Default, Base, Feature, ClanCastle, Palace)

// The kinds of tile that a card, a quest or an encounter may aim at.
ENUM(TileTypeFlags, int, Dungeon = 1, Forest = 2, Mountains = 4, Plains = 8, Settlement = 16,
     StoneCircle = 32, Swamp = 64, Palace = 128, ClanGrounds = 256, AnyWorldTile = 127)
ENUM_FLAGS(TileTypeFlags)

// Ordered: fortifying only ever raises it.
ENUM(SettlementFortificationType, int, None, UntilNextCapture, Permanent)
ENUM(SettlementOwnerChangeSource, int, HeroClaim, BaneTerrorise, KingsGuardTerrorise, Card, KingsDec)
ENUM(SecretEncounterSpawnTag, int, None, ShadowRecruiter, BlackMarketBroker)

ENUM(ExploreOutcomeType, int, Nothing, Bane, GoldSmall, GoldMedium, GoldLarge, MagicSmall, MagicMedium,
     MagicLarge, Treasure, Follower, SpiritStone, Portal, Stranger)
ENUM(ExploreResolutionType, int, Nothing, Bane, Resource, Card, SpiritStone, Portal, ForceEquipCard)
ENUM(ExploreOutcomeSource, int, Base, Phase, Amulet, Card, HeroPower, Preset, HouseRule, Stranger)
ENUM(ExploreTableRequirementType, int, None, TileType, Phase, CardInDeck, GameplayModifier, StatusEffect)
// The hash of an explore table's name, by which a status effect unlocks the table.
ENUM(ExploreTableEnum, int)

ENUM(TileEncounterType, int, ActiveMove, PassiveMove, Spawn, StartTurn, Routed, EndTurn, SimApplyActiveMove)
ENUM(TileEncounterResult, int, None, Success, Failure, Aborted)
// The steps of an encounter.
ENUM(TileEncounterState, int, Invalid = -1, Start, PushbackCreatureOnSpawnTile, Spawn, ContinueWhenReady,
     Misled, DrawCards, ChooseRumour, ConfirmMovement, DeductActionPoints, Banish, PreCombat, SwapTiles,
     Combat, Routed, MoveOntoTile, AdjacentCreatureMoveReaction, UpdateStatusEffects, Peril,
     HandleTileEffects, PostSpawnAction, CollectSpiritStone, EncounterSettlement, Explore, ExploreBaneSpawn,
     Quest, SecretEncounter, UnequipCards, ApplyEndTurnEffects, FickleCardsSwap, Taunt, Complete)

}  // namespace Veskaran::QuorvelEngine

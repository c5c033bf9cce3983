#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

// Cards.

ENUM(CardType, int, Invalid = -1, Follower, Item, Treasure, Spell, Trickery, PalacePeril, KingTreasure,
     PlayerDeck)
ENUM(CardAction, int, None, Instant, Follower, Equip, Peril)
ENUM(CardCostType, int, None, Cost, Gain, ConsumeAll)

ENUM(CardTargetType, int, None, Creature = 1, Tile = 2, CreatureAndTile = 3, EmptyTile = 6, Peril = 8,
     PeacefulTile = 18, NoPendingEncounterTile = 34, PeacefulNoPendingEncounterTile = 50)
ENUM_FLAGS(CardTargetType)
ENUM(CardCreatureTarget, int, Hero = 1, Self = 2, HeroNotSelf = 4, Bane = 8, KingsGuard = 16, King = 32,
     Creature = 25)
ENUM_FLAGS(CardCreatureTarget)

ENUM(CardLocation, int, Included, Excluded, ReservedForDraw)
ENUM(CardSource, int, Draw, Quest, Dungeon, Stolen, Card, Unequip, InitialEquip, Prologue, Debug, LoadoutItem,
     King, Pact)
ENUM(CardBurnContext, int, None, Battle, Perils)
ENUM(DealCardsMethod, int, Rotating, TrueRandom, Draw)
ENUM(CardDisplayState, int, None = -1, Dragging, Dropped, WaitForMessage, Focused, Idle, Selected,
     CardDrawFocused)
ENUM(RandomGrantedCardCategory, int, RotSpell, SpellPeril, TrickeryPeril)

ENUM(AICardEffectValidator, int, None, ItemsEquipped, CardsInHand, HasMagic, IsWounded, HasRot,
     OwnsSettlements, HasGold, HasFollowers, HasPrestige, HasSpiritStones, IsPrestigeLeader, IsCorrupted,
     NotCorrupted, LeastPrestige, HasBounty, NoBounty, HostileSettlement, HostileOrNeutralSettlement,
     HighHealth, NearbyThreat, Teleport)
ENUM(AIBeneficialValidator, int, None, MoreThanOneBody, RotPath, NotRotPath, Corrupted, PlagueBearers)

// Card effects.

ENUM(CardEffectType, int, None, Instant, StatusEffect, CardPlayerStatus, PactEffect, ForcedRetreat,
     ForcedTeleport, LoseCards, LoseEquippedFollowers, LoseEquippedItems, StealCards, StealEquippedFollowers,
     StealEquippedItems, StealStat, StealStatFromAllPlayers, CurePoison, DamagePerFailedPerilSymbol,
     ForceEndTurn, FortifySettlement, GrantHealthForEachBane, GrantTemporaryCards, UNUSED, Rout,
     SecretEncounterSpawnTag, Arson, Bounty, BurningPrayers, CallOfTheWorm, Crooks, Crystallise, CubsBlood,
     CursedLands, Emissary, Expendables, FalseOrders, InciteRevolt, MaliceRising, MerryThieves, Moonbite,
     PlagueBearers, Rangers, Raybeam, Reprieve, SharpShooter, ShimmerShield, SlanderousToads, SpiritStrike,
     Stripped, Teleport, VileOfficial, WyldSeeds, Alchemist, DEBUGSpawnKingsGuard)
ENUM(CardEffectRequirementType, int, None, StatThreshold, NotSanctified)
ENUM(CardEffectResult, int, None, TargetDied, TargetForceEndTurn, TargetMovedOffTile)
ENUM(ForcedTeleportTargetType, int, Nearest, Furthest)

// Validation. Texts are found by the members' names.

ENUM(ValidationCode, int, IsValid, Error, NoActionPoints, IsDead, OutOfBounds, NotAdjacent, NotCreature,
     NotHero, NotEmpty, TileInCombat, InCombat, NotMyTurn, HeroIsStealthed, IsEmpty, IsMyTurn, IsNotPlains,
     IsNotSwamp, IsNotForest, IsNotMountains, IsNotStoneCircle, IsNotSettlement, IsNotDungeon,
     IsNotClanCastle, IsNotKingsPalace, IsKingsPalace, IsOtherHeroesClanCastle, LocalPlayerInClanGrounds,
     IsNotOccupiedByBane, IsNotOccupiedByKingsGuard, IsOccupiedByMe, IsNotOccupiedByMe, OccupiedByBattler,
     OccupiedByHero, OccupiedByStealthedCreature, NotOccupiedByHero, IsOccupiedByInvalidBattler, Busy,
     OccupyingTargetCannotBePlayedOn, CardNotConsumable, CardNotEquippable, CardNotFollower, CantAffordCard,
     CardNotInRange, NotAllowedPalace, NotValidCardTarget, TileAlreadyHasPeril, CurrentTileBlocked,
     DisabledForPrologue, Clingy, TileBlocked, ReservedForForcedMovement, ActiveTileEncounter,
     NotAllowedAdjacentToSpiritWalker, CantAffordEntryCost, AllCardPlayBlocked,
     TileAlreadyHasPendingEncounter)

// Dice.

ENUM(DiceSymbol, int, Rot, Shield, Moon, Sun, Sword, WyldTree, Count)
ENUM(DiceSymbolFlag, int, Rot = 1, Shield = 2, Moon = 4, Sun = 8, Sword = 16, WyldTree = 32)
ENUM_FLAGS(DiceSymbolFlag)
constexpr DiceSymbolFlag FlagOf(DiceSymbol symbol) { return DiceSymbolFlag(1 << int(symbol)); }

ENUM(DiceSource, int, Card, Rot, Explode, Fight, Wits, Spirit, LoadoutItem, SpecialStatus, Stolen, Pact,
     AISim, BaseExplodePool)
ENUM(RollResolveType, int, Rolled, Burned, Locked)
// What a resolved die does; also known as SymbolResolver::Resolution.
ENUM(DiceResolution, int, Hit, Pierce, Miss, Block, Perils, Stolen, Reflect, Poison)

// Combat.

ENUM(CombatType, int, None, Quick, Interactive)
ENUM(CombatState, int, None, Start, BattlePrep, CombatVisualization, CardBurning, DiceRolling, Resolution,
     Result)
ENUM(CombatRole, int, Attacker, Defender)
ENUM(CombatantType, int, PrimaryCombatant, SecondaryCombatant)
ENUM(OverkillLevel, int, None, KillingBlow, Overkill, Slaughter, Annihilation, Humiliation)
ENUM(SpecialOverkillOutcome, int, None, PreventOpponentDice)

// Perils.

ENUM(PerilChallengeType, int, None, Quick, Interactive)
ENUM(PerilChallengeState, int, None, Start, BuildDiceRollConfig, CardBurning, DiceRolling, Resolution, Result)
ENUM(PerilChallengeResult, int, Win, Lose, MovedOffTile, Death, ForceEndTurn)

}  // namespace Veskaran::QuorvelEngine

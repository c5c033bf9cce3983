#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelEngine {

ENUM(CreatureType, int, Hero, Bane, KingsGuard, King)

// How a creature changes tile.
ENUM(CreatureMoveType, int, None, Move, Evade, Teleport, Bamf)

ENUM(CreatureState, int, Idle, TakingDamage, Move, Combat, Dying, Teleport, Spawning, BeingAffectedByCard,
     CollectingSpiritStone)

// Max counts the members before it and is no stat.
ENUM(CreatureStatsType, int, None, Fight, Health, Body, Wits, Spirit, Magic, Rot, Gold, SpiritStones,
     Prestige, RefillActionPoints, ActionPoints, OneTimeActionPoints, Max)

ENUM(CreatureHealthChangeSource, int, None, Combat, Routed, EnvironmentEffect, Peril, PalacePeril, Card,
     Quest, KingsDec, DawnRot, Reset, Disconnect, Poison, BodyChange, LoadoutItem, CorruptLifeSteal, Pact,
     Banish, Purge)

// Why a stat other than Health changed.
ENUM(CreatureResourceChangeSource, int, None, CardEffect, KingsDec, Bounty, LoadoutItem, Quest, Dungeon,
     Spent, DawnIncome, DuskReset, KillingHero, KillingBane, KillingKingsGuard, StoneCircle, Death, Movement,
     ActionPointRefill, RescueSettlement, AttackingKing, Pact, SpiritWalker)

ENUM(CreatureStealType, int, Steal, Transfer, Pact)

ENUM(StatThresholdRequirementType, int, GreaterThan, LessThan, EqualTo, GreaterThanOrEqualTo,
     LessThanOrEqualTo)

// Where a card goes that leaves a creature. A sacrificed one is discarded for another, or in its wearer's
// place.
ENUM(UnequippedCardDestination, int, Discarded, Stolen, Kept, StolenBySelf, Fickle, Sacrificed)

ENUM(LoadoutItemType, int, Amulet, Signet, HeroPower, DayNightBonus, TrickeryDiscount, QuestReward, Default)
ENUM(LoadoutItemEffectType, int, None, Instant, StatusEffect)
// What a player has to have done before a loadout item is on offer.
ENUM(LoadoutItemUnlockType, int, None, WinsWithClan, WinsWithRot, WinsWithPrestige, WinsWithSpiritStones,
     WinsWithCombat, GamesCompletedWithClan, GamesCompleted, UniqueHeroGamesCompleted, TotalFinishPublic,
     MultiplayerProgressionRankReached, TotalWinPublic, UniqueClanRotVictories,
     UniqueClanSpiritStoneVictories)

ENUM(Gender, int, Female, Male, Cutie)

// The result of a combat for one of the two; known as CombatResult::Result.
ENUM(CombatantResult, int, None, Win, Lose, PushedBack, Defeat, Routed, Victory, Undecided, BothDead)

}  // namespace Veskaran::QuorvelEngine

/*
 * Names the kinds of card effects, the conditions they can depend on, their results, and the
 * choices for teleports and granted cards. The precalculation switches on the kind to decide what
 * has to be drawn in advance.
 */
#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

// Names without a value count on from the one before, so inserting or removing one in the middle
// would shift those behind it. UNUSED keeps a place in that count.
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
ENUM(RandomGrantedCardCategory, int, RotSpell, SpellPeril, TrickeryPeril)

}  // namespace Veskaran::QuorvelEngine

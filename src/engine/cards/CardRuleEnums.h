/*
 * Holds the choices a card's rules are made of: what it may target, how it is dealt or lost, and
 * what an AI player checks first. The two target enums are bit sets, while the others number their
 * names by position, so a name inserted in the middle would shift the stored values after it.
 */
#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

// The tile conditions include the Tile bit: EmptyTile is 4 + 2, PeacefulTile 16 + 2, and
// PeacefulNoPendingEncounterTile 32 + 16 + 2 = 50.
ENUM(CardTargetType, int, None, Creature = 1, Tile = 2, CreatureAndTile = 3, EmptyTile = 6, Peril = 8,
     PeacefulTile = 18, NoPendingEncounterTile = 34, PeacefulNoPendingEncounterTile = 50)
ENUM_FLAGS(CardTargetType)
ENUM(CardCreatureTarget, int, Hero = 1, Self = 2, HeroNotSelf = 4, Bane = 8, KingsGuard = 16, King = 32,
     Creature = 25)
ENUM_FLAGS(CardCreatureTarget)
ENUM(CardLocation, int, Included, Excluded, ReservedForDraw)
ENUM(CardBurnContext, int, None, Battle, Perils)
ENUM(DealCardsMethod, int, Rotating, TrueRandom, Draw)
ENUM(AICardEffectValidator, int, None, ItemsEquipped, CardsInHand, HasMagic, IsWounded, HasRot,
     OwnsSettlements, HasGold, HasFollowers, HasPrestige, HasSpiritStones, IsPrestigeLeader, IsCorrupted,
     NotCorrupted, LeastPrestige, HasBounty, NoBounty, HostileSettlement, HostileOrNeutralSettlement,
     HighHealth, NearbyThreat, Teleport, NotPoorest)
ENUM(AIBeneficialValidator, int, None, MoreThanOneBody, RotPath, NotRotPath, Corrupted, PlagueBearers)

}  // namespace Veskaran::QuorvelEngine

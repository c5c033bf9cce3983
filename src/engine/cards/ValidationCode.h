#pragma once

#include "common/core/Enum.h"

// All values are stored in saved matches and sent between peers: they never change.
namespace Veskaran::QuorvelEngine {

// Texts are found by the members' names.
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

}  // namespace Veskaran::QuorvelEngine

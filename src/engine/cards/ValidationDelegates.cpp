#include "engine/cards/ValidationDelegates.h"

namespace Veskaran::QuorvelEngine::ValidationDelegates {

bool GameNotEnded() { return false; }
bool HasEnoughActionPoints(int, Context) { return false; }
bool IsNotDead(Context) { return false; }
bool IsCreature(Context) { return false; }
bool NotInCombat(Context) { return false; }
bool IsMyTurn(Context) { return false; }
bool IsNotBusy(Context) { return false; }
bool CanCardsBePlayed() { return false; }
bool IsInBounds(Pos) { return false; }
bool IsAdjacent(Pos, Context) { return false; }
bool IsOccupiedByMe(Pos, Context) { return false; }
bool IsNotOccupiedByMe(Pos, Context) { return false; }
bool CurrentTileNotBlocked(Context) { return false; }
bool NotBlocked(Pos) { return false; }
bool NotInTileEncounter(Pos) { return false; }
bool NotReservedForForcedMovement(Pos) { return false; }
bool IsNotDisabledForPrologue(Pos, Context) { return false; }
bool IsTileType(Pos, TileType) { return false; }
bool IsNotTileType(Pos, TileType) { return false; }
bool IsKingsPalace(Pos) { return false; }
bool IsTerrorizedSettlement(Pos) { return false; }
bool IsNotOtherHeroesClanCastle(Pos, Context) { return false; }
bool IsNotEnemyClanCastle(Pos, Context) { return false; }
bool IsAllowedPalace(Pos, Context) { return false; }
bool IsLocalPlayerInClanGrounds(Pos, Context) { return false; }
bool IsEmpty(Pos) { return false; }
bool IsVisiblyEmpty(Pos, Context) { return false; }
bool IsTileInCombat(Pos, const Combat*) { return false; }
bool NoCombatOnTile(Pos) { return false; }
bool IsNotOccupiedByInvalidBattler(Pos, Context) { return false; }
bool HeroIsNotStealthed(Pos, Context) { return false; }
bool IsOccupiedByHero(Pos) { return false; }
bool IsOccupiedByBane(Pos) { return false; }
bool IsOccupiedByKingsGuard(Pos) { return false; }
bool IsOccupiedBySpiritWalker(Pos) { return false; }
bool IsAdjacentToSpiritWalker(Pos) { return false; }
bool IsAllowedAdjacentToSpiritWalker(Pos, Context) { return false; }
bool OccupyingTargetCanBePlayedOn(Pos, Context) { return false; }
bool IsCardEquippable(Context) { return false; }
bool IsCardRecruitable(Context) { return false; }
bool IsValidForShelf(Context) { return false; }
bool CanBePlayedAsPeril(Context) { return false; }
bool CanBePlayedToAtLeastOneTile(Context) { return false; }
bool CanBePlayedToAtLeastOneCreature(Context) { return false; }
bool CanBePlayedToPeril(Context) { return false; }
bool CanEverBePlayedToSelf(Context) { return false; }
bool CanBePlayedOnSelf(Context) { return false; }
bool CanBePlayedOnOtherHero(Context) { return false; }
bool CanBePlayedOnHero(Context) { return false; }
bool CanBePlayedOnKingsGuard(Context) { return false; }
bool CanBePlayedOnKing(Context) { return false; }
bool CanBePlayedOnBane(Context) { return false; }
bool CanBePlayedOnCreature(Context, const BaseCreature*) { return false; }
bool CanAffordCard(Context) { return false; }
bool IsCardWithinValidDistance(Pos, Context) { return false; }
bool IsCardInRange(Pos, Context) { return false; }
bool IsValidCardTarget(Pos, Context) { return false; }
bool IsValidTileType(Pos, Context) { return false; }
bool HasPeril(Pos) { return false; }
bool TileHasNoPeril(Pos, Context) { return false; }
bool TileHasNoPendingEncounter(Pos, Context) { return false; }
bool CanEquipOverItems(const Card*) { return false; }
bool CanEquipOverFollowers(const Card*) { return false; }
bool ExistingCardIsNotClingy(Context) { return false; }

}  // namespace Veskaran::QuorvelEngine::ValidationDelegates

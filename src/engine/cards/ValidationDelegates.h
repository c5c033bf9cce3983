#pragma once

#include <type_traits>

#include "engine/Forward.h"
#include "engine/cards/Validator.h"

namespace Veskaran::QuorvelEngine {

// The rules that validators are made of. Each reads the match as it stands and changes nothing; a rule about
// a missing card, creature or tile doesn't hold unless it says otherwise.
namespace ValidationDelegates {

using Context = const ValidationContext&;

// The acting creature.
bool GameNotEnded();
bool HasEnoughActionPoints(int actionCost, Context context);
bool IsNotDead(Context context);
bool IsCreature(Context context);
bool NotInCombat(Context context);
bool IsMyTurn(Context context);
bool IsNotBusy(Context context);
bool CanCardsBePlayed();

// The target's place.
bool IsInBounds(Pos target);
bool IsAdjacent(Pos target, Context context);
bool IsOccupiedByMe(Pos target, Context context);
bool IsNotOccupiedByMe(Pos target, Context context);
bool CurrentTileNotBlocked(Context context);
bool NotBlocked(Pos target);
bool NotInTileEncounter(Pos target);
bool NotReservedForForcedMovement(Pos target);
bool IsNotDisabledForPrologue(Pos target, Context context);

// The target's kind of tile.
bool IsTileType(Pos target, TileType type);
bool IsNotTileType(Pos target, TileType type);
bool IsClanCastle(Pos target);
bool IsNotClanCastle(Pos target);
bool IsDungeon(Pos target);
bool IsForest(Pos target);
bool IsMountains(Pos target);
bool IsPlains(Pos target);
bool IsSettlement(Pos target);
bool IsStoneCircle(Pos target);
bool IsSwamp(Pos target);
bool IsKingsPalace(Pos target);
bool IsNotKingsPalace(Pos target);
bool IsTerrorizedSettlement(Pos target);
bool IsNotOtherHeroesClanCastle(Pos target, Context context);
bool IsNotEnemyClanCastle(Pos target, Context context);
bool IsAllowedPalace(Pos target, Context context);
bool IsLocalPlayerInClanGrounds(Pos target, Context context);

// The creatures on the target.
bool IsEmpty(Pos target);
bool IsNotEmpty(Pos target);
bool IsVisiblyEmpty(Pos target, Context context);
bool IsTileInCombat(Pos target, const Combat* combat);
bool NoCombatOnTile(Pos target);
bool IsNotOccupiedByInvalidBattler(Pos target, Context context);
bool HeroIsNotStealthed(Pos target, Context context);
bool IsOccupiedByHero(Pos target);
bool IsOccupiedByBane(Pos target);
bool IsOccupiedByKingsGuard(Pos target);
bool IsOccupiedBySpiritWalker(Pos target);
bool IsAdjacentToSpiritWalker(Pos target);
bool IsAllowedAdjacentToSpiritWalker(Pos target, Context context);
bool OccupyingTargetCanBePlayedOn(Pos target, Context context);

// The uses of the card, whatever the target.
bool IsCardEquippable(Context context);
bool IsCardRecruitable(Context context);
bool IsValidForShelf(Context context);
bool IsNotValidForShelf(Context context);
bool CanBePlayedAsPeril(Context context);
bool CanBePlayedToAtLeastOneTile(Context context);
bool CanBePlayedToAtLeastOneCreature(Context context);
bool CanBePlayedToPeril(Context context);
bool CanEverBePlayedToSelf(Context context);
bool CanBePlayedOnSelf(Context context);
bool CanBePlayedOnOtherHero(Context context);
bool CanBePlayedOnHero(Context context);
bool CanBePlayedOnKingsGuard(Context context);
bool CanBePlayedOnKing(Context context);
bool CanBePlayedOnBane(Context context);
bool CanBePlayedOnCreature(Context context, const BaseCreature* creature);

// Whether the card can be played at the target now.
bool CanAffordCard(Context context);
bool IsCardWithinValidDistance(Pos target, Context context);
bool IsCardInRange(Pos target, Context context);
bool IsValidCardTarget(Pos target, Context context);
bool IsValidTileType(Pos target, Context context);
bool HasPeril(Pos target);  // other than the one being faced
bool TileHasNoPeril(Pos target, Context context);
bool TileHasNoPendingEncounter(Pos target, Context context);

// Putting a card into an occupied slot.
bool CanEquipOverItems(const Card* card);
bool CanEquipOverFollowers(const Card* card);
bool ExistingCardIsNotClingy(Context context);

// Makes a rule for any validator of one of these: it gets what it asks for.
template <auto Delegate, class T>
bool Check(const T& parameter, Context context) {
    using Function = decltype(Delegate);
    if constexpr (std::is_invocable_v<Function>)
        return Delegate();
    else if constexpr (std::is_invocable_v<Function, Context>)
        return Delegate(context);
    else if constexpr (std::is_invocable_v<Function, T>)
        return Delegate(parameter);
    else
        return Delegate(parameter, context);
}

}  // namespace ValidationDelegates
}  // namespace Veskaran::QuorvelEngine

/*
 * Answers yes-or-no questions about the acting creature, the target tile and whoever stands on it,
 * read live through the game instance. Most rules rest on two lookups, TileAt and OccupantOf,
 * either of which may find nothing. Opposites are plain negations, so a missing tile that fails
 * one rule satisfies its opposite. Many rules use the context's pointers without a test, so a
 * validator must be given each field that its rules read.
 */
#include "engine/cards/ValidationDelegates.h"

#include <algorithm>

#include "engine/board/HexGrid.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/TileStatusEffectManager.h"

namespace Veskaran::QuorvelEngine::ValidationDelegates {

namespace {

// May be null, so test it unless an earlier rule has shown that the tile exists.
Tile* TileAt(Pos pos) { return BaseGame::Instance()->TileManager()->GetTile(pos); }

// Null when no creature is found there.
Creature* OccupantOf(Pos pos) {
    return BaseGame::Instance()->CreatureManager()->FindFirstPlaceable<Creature>(pos);
}

// A place off the board isn't blocked.
bool IsBlocked(Pos pos) {
    const Tile* tile = TileAt(pos);
    return tile && tile->TileStatusEffectManager()->IsTileBlocked();
}

}  // namespace

bool GameNotEnded() { return BaseGame::Instance()->State() != GameState::End; }
bool HasEnoughActionPoints(int actionCost, Context context) {
    // The exact cost is enough: 2 points pay for an action that costs 2.
    return context.CreatureStats->ActionPoints() >= actionCost;
}
bool IsNotDead(Context context) { return !context.CreatureStats->IsDead(); }
// The cast of a null pointer is null, so a missing creature fails like one of another kind.
bool IsCreature(Context context) { return dynamic_cast<const Creature*>(context.Creature) != nullptr; }
bool NotInCombat(Context context) { return !context.Creature->IsInCombat(); }
bool IsMyTurn(Context context) { return context.Creature && context.Creature->IsOnTurn(); }
bool IsNotBusy(Context context) {
    // The cast is needed to reach Busy and serves as the null test too.
    const auto* creature = dynamic_cast<const Creature*>(context.Creature);
    return creature && !creature->Busy();
}
bool CanCardsBePlayed() { return !BaseGame::Instance()->PlayerManager()->BlockAllCardPlay(); }

bool IsInBounds(Pos target) { return BaseGame::Instance()->MapManager()->HexGrid()->IsInBounds(target); }
bool IsAdjacent(Pos target, Context context) {
    // An invalid position is sorted out before the lookup.
    const Tile* tile = target == Pos::InvalidPos ? nullptr : TileAt(target);
    return tile && tile->IsAdjacentTo(context.Creature->MapPos());
}
// Compares places only and doesn't look up who stands there.
bool IsOccupiedByMe(Pos target, Context context) { return target == context.Creature->MapPos(); }
bool IsNotOccupiedByMe(Pos target, Context context) { return !IsOccupiedByMe(target, context); }
bool CurrentTileNotBlocked(Context context) { return !IsBlocked(context.Creature->MapPos()); }
// Passes for a place off the board, so this rule can't stand in for IsInBounds.
bool NotBlocked(Pos target) { return !IsBlocked(target); }
bool NotInTileEncounter(Pos target) {
    const Tile* tile = TileAt(target);
    // Unlike NotBlocked, this fails where there is no tile.
    return tile && !tile->ActiveTileEncounter();
}
bool NotReservedForForcedMovement(Pos target) {
    const Tile* tile = TileAt(target);
    return tile && !tile->ReservedForForcedMovement();
}
// Restricts nobody but the local player's own creature. It also passes when there is no local
// player or no acting creature.
bool IsNotDisabledForPrologue(Pos target, Context context) {
    const Player* localPlayer = BaseGame::Instance()->LocalPlayer();
    return !localPlayer || !context.Creature || context.Creature != localPlayer->Creature() ||
           !BaseGame::Instance()->TileManager()->IsDisabledForPrologue(target);
}

// A target without a tile has no type, so it fails here for every type asked about.
bool IsTileType(Pos target, TileType type) {
    const Tile* tile = target == Pos::InvalidPos ? nullptr : TileAt(target);
    return tile && tile->Type() == type;
}
// Therefore true of an invalid target as well; pair it with a bounds rule where that matters.
bool IsNotTileType(Pos target, TileType type) { return !IsTileType(target, type); }
bool IsClanCastle(Pos target) { return IsTileType(target, TileType::ClanCastle); }
bool IsNotClanCastle(Pos target) { return IsNotTileType(target, TileType::ClanCastle); }
bool IsDungeon(Pos target) { return IsTileType(target, TileType::Dungeon); }
bool IsForest(Pos target) { return IsTileType(target, TileType::Forest); }
bool IsMountains(Pos target) { return IsTileType(target, TileType::Mountains); }
bool IsPlains(Pos target) { return IsTileType(target, TileType::Plains); }
bool IsSettlement(Pos target) { return IsTileType(target, TileType::Settlement); }
bool IsStoneCircle(Pos target) { return IsTileType(target, TileType::StoneCircle); }
bool IsSwamp(Pos target) { return IsTileType(target, TileType::Swamp); }
// Goes by the tile's category, not its type as the rules above do.
bool IsKingsPalace(Pos target) {
    const Tile* tile = TileAt(target);
    return tile && tile->Category() == TileCategory::Palace;
}
bool IsNotKingsPalace(Pos target) { return !IsKingsPalace(target); }
bool IsTerrorizedSettlement(Pos target) {
    // The first test proves that the tile exists, so the second may use it unchecked. Keep this
    // order.
    return IsSettlement(target) && TileAt(target)->IsSettlementTerrorised();
}
// The acting hero's own castle passes by its position, before the type is asked. With CastlePos
// left unset, every castle is refused.
bool IsNotOtherHeroesClanCastle(Pos target, Context context) {
    return target == context.CastlePos || IsNotClanCastle(target);
}
// Takes the castle from the creature's hero and not from context.CastlePos. A creature without a
// hero is refused at any castle.
bool IsNotEnemyClanCastle(Pos target, Context context) {
    if (IsNotClanCastle(target)) return true;
    const BaseHero* hero = context.Creature->BaseHero();
    return hero && hero->CastlePos() == target;
}
// A hero gets into the palace by himself only; pushed about inside it, he may stay there.
bool IsAllowedPalace(Pos target, Context context) {
    if (!IsKingsPalace(target)) return true;
    // Banes are kept out, while creatures that are neither hero nor bane may enter.
    if (!context.Creature->IsHero()) return !context.Creature->IsBane();
    // A passive move from outside is refused to a hero; the same move from one palace tile to
    // another passes.
    return context.EncounterType != TileEncounterType::PassiveMove ||
           IsKingsPalace(context.Creature->MapPos());
}
// Judges the ground under the acting creature. If that is a clan castle, only its own tile passes
// as a target; from any other ground every target does.
bool IsLocalPlayerInClanGrounds(Pos target, Context context) {
    const Pos position = context.Creature->MapPos();
    return target == position || IsNotTileType(position, TileType::ClanCastle);
}

bool IsEmpty(Pos target) { return !OccupantOf(target); }
bool IsNotEmpty(Pos target) { return !IsEmpty(target); }
// An occupant that the acting creature can't see counts as absent, so this can hold where IsEmpty
// doesn't. Without an acting creature, any occupant makes the tile taken.
bool IsVisiblyEmpty(Pos target, Context context) {
    if (IsBlocked(target)) return false;
    const Creature* occupant = OccupantOf(target);
    return !occupant || (context.Creature && !occupant->IsCurrentlyVisibleTo(context.Creature));
}
// A tile is in combat through its occupant, so an empty one never is.
bool IsTileInCombat(Pos target, const Combat* combat) {
    const Creature* occupant = OccupantOf(target);
    return occupant && combat->IsInCombat(occupant);
}
bool NoCombatOnTile(Pos target) { return !IsTileInCombat(target, BaseGame::Instance()->Combat()); }
// An empty tile passes. An occupant must be hostile to the acting creature and open to interaction
// as well.
bool IsNotOccupiedByInvalidBattler(Pos target, Context context) {
    Creature* occupant = OccupantOf(target);
    return !occupant || (context.Creature->IsHostileTo(occupant) && occupant->Interactable());
}
// Despite the name, the occupant may be any creature; what matters is whether the acting hero can
// see it. Acting creatures without a hero pass.
bool HeroIsNotStealthed(Pos target, Context context) {
    const Creature* occupant = OccupantOf(target);
    return !occupant || !context.Creature->BaseHero() || occupant->IsCurrentlyVisibleTo(context.Creature);
}
bool IsOccupiedByHero(Pos target) {
    const Creature* occupant = OccupantOf(target);
    return occupant && occupant->IsHero();
}
bool IsOccupiedByBane(Pos target) {
    const Creature* occupant = OccupantOf(target);
    return occupant && occupant->IsBane();
}
bool IsOccupiedByKingsGuard(Pos target) {
    const Creature* occupant = OccupantOf(target);
    return occupant && occupant->IsKingsGuard();
}
bool IsOccupiedBySpiritWalker(Pos target) {
    const Creature* occupant = OccupantOf(target);
    return occupant && occupant->IsHero() && occupant->HasActiveStatus(SpecialStatusType::SpiritWalker);
}
// Counts the target itself as well as its neighbours.
bool IsAdjacentToSpiritWalker(Pos target) {
    return IsOccupiedBySpiritWalker(target) ||
           std::ranges::any_of(BaseGame::Instance()->TileManager()->GetAdjacentTiles(target),
                               [](const Tile* tile) { return IsOccupiedBySpiritWalker(tile->MapPos()); });
}
// Only banes are held back. The cheap tests come first and spare everyone else the search of the
// neighbouring tiles.
bool IsAllowedAdjacentToSpiritWalker(Pos target, Context context) {
    return !context.Creature || !context.Creature->IsBane() || !IsAdjacentToSpiritWalker(target);
}
bool OccupyingTargetCanBePlayedOn(Pos target, Context context) {
    const Creature* occupant = OccupantOf(target);
    if (!occupant) return true;
    if (!occupant->Interactable()) return false;
    // A card that leaves the creature alone passes even while the occupant is on its turn. One
    // that affects it must wait until that turn is over, unless the occupant is the acting
    // creature itself.
    return !context.Card->AffectsCreatureOnTile() || occupant->TurnState() == TurnState::OffTurn ||
           occupant == context.Creature;
}

}  // namespace Veskaran::QuorvelEngine::ValidationDelegates

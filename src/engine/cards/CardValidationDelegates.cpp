/*
 * Answers the yes-or-no questions from which the card validators build their rules. Predicates
 * that take only a context ask what the card could ever be used for, from its action and target
 * flags. Those that take a position also look at the board, through the single BaseGame instance,
 * which must therefore exist. IsValidCardTarget joins both kinds: a tile passes if its type suits
 * the card or if the creature on it does.
 */
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"

namespace Veskaran::QuorvelEngine::ValidationDelegates {

namespace {

using Target = CardCreatureTarget;

bool IsInstant(Context context) { return context.Card->Action() == CardAction::Instant; }

// Whether the card is played on creatures, and on one of these kinds.
bool IsForCreature(Context context, Target targets) {
    return context.Card->HasTargetTypeFlag(CardTargetType::Creature) &&
           HasAny(context.Card->CreatureTarget(), targets);
}

bool IsForPeril(Context context) { return context.Card->HasTargetTypeFlag(CardTargetType::Peril); }

// Whether the card wants more of its tile than to be one.
bool AsksForTile(Context context, CardTargetType condition) {
    // The conditions contain the Tile bit themselves, so a plain overlap test would match every
    // tile card. Tile is passed as well to keep that shared bit from counting.
    return context.Card->HasTargetTypeFlag(condition, CardTargetType::Tile);
}

}  // namespace

bool IsCardEquippable(Context context) { return context.Card->Action() == CardAction::Equip; }
bool IsCardRecruitable(Context context) { return context.Card->Action() == CardAction::Follower; }
bool IsValidForShelf(Context context) { return IsCardEquippable(context) || IsCardRecruitable(context); }
bool IsNotValidForShelf(Context context) { return !IsValidForShelf(context); }
// The action makes the card a peril itself; the Peril target flag, tested by IsForPeril, instead
// means it is aimed at a peril already on the board.
bool CanBePlayedAsPeril(Context context) { return context.Card->Action() == CardAction::Peril; }
bool CanBePlayedToAtLeastOneTile(Context context) {
    // An instant that targets tiles but names no tile type has nowhere to go, so the flag alone is
    // not enough.
    return IsForPeril(context) ||
           (IsInstant(context) && context.Card->HasTargetTypeFlag(CardTargetType::Tile) &&
            context.Card->TileTarget() != TileTypeFlags(0));
}
// The inverted zero has all bits set, so any creature kind will do; a card whose creature target
// is empty still fails.
bool CanBePlayedToAtLeastOneCreature(Context context) { return IsForCreature(context, ~Target(0)); }
bool CanBePlayedToPeril(Context context) { return IsInstant(context) && IsForPeril(context); }
bool CanEverBePlayedToSelf(Context context) {
    return CanBePlayedAsPeril(context) || CanBePlayedOnSelf(context);
}
// Hero (1) covers the player's own hero and others, Self (2) only the own one, HeroNotSelf (4)
// only others. A card with Self passes here, but fails CanBePlayedOnOtherHero, as 2 shares no bit
// with 1 | 4.
bool CanBePlayedOnSelf(Context context) { return IsForCreature(context, Target::Hero | Target::Self); }
bool CanBePlayedOnOtherHero(Context context) {
    return IsForCreature(context, Target::Hero | Target::HeroNotSelf);
}
bool CanBePlayedOnHero(Context context) {
    // A peril card is accepted for a hero whatever its creature flags say; other cards must be
    // instants with at least one of the hero bits.
    return CanBePlayedAsPeril(context) ||
           (IsInstant(context) && IsForCreature(context, Target::Hero | Target::Self | Target::HeroNotSelf));
}
bool CanBePlayedOnKingsGuard(Context context) { return IsForCreature(context, Target::KingsGuard); }
bool CanBePlayedOnKing(Context context) { return IsForCreature(context, Target::King); }
bool CanBePlayedOnBane(Context context) { return IsForCreature(context, Target::Bane); }
bool CanBePlayedOnCreature(Context context, const BaseCreature* creature) {
    if (!creature) return false;
    switch (creature->Type()) {
        case CreatureType::Hero: return CanBePlayedOnHero(context);
        case CreatureType::Bane: return CanBePlayedOnBane(context);
        case CreatureType::KingsGuard: return CanBePlayedOnKingsGuard(context);
        case CreatureType::King: return CanBePlayedOnKing(context);
    }
    return false;
}

bool CanAffordCard(Context context) {
    // A king is never held back by cost. Any other creature without a BaseHero cannot pay, so it
    // is refused.
    if (context.Creature->IsKing()) return true;
    const BaseHero* hero = context.Creature->BaseHero();
    return hero && context.Card->CanAfford(hero);
}
bool IsCardWithinValidDistance(Pos target, Context context) {
    const int range = context.Card->GetRange(context.CreatureStats);
    // Range 0 means no limit. Otherwise the limit is inclusive: range 2 reaches a tile 2 hexes
    // away but not one 3 away.
    return range == 0 || range >= Pos::HexDistance(context.Creature->MapPos(), target);
}
bool IsCardInRange(Pos target, Context context) {
    // Status effects are asked only when plain distance fails, so they can extend a card's reach
    // but never shorten it.
    return IsCardWithinValidDistance(target, context) ||
           context.Creature->BaseCreatureStatusEffectManager()->CardInRange(
               context.Card, context.Creature->MapPos(), target);
}
bool IsValidCardTarget(Pos target, Context context) {
    // One passing line is enough. The own hero is kept out of the last case, so a HeroNotSelf card
    // cannot slip through on the player's own tile, and another hero must also not be stealthed.
    return IsValidTileType(target, context) ||
           (IsOccupiedByKingsGuard(target) && CanBePlayedOnKingsGuard(context)) ||
           (IsOccupiedByMe(target, context) && CanBePlayedOnSelf(context)) ||
           (IsOccupiedByBane(target) && CanBePlayedOnBane(context)) ||
           (IsOccupiedByHero(target) && !IsOccupiedByMe(target, context) && CanBePlayedOnOtherHero(context) &&
            HeroIsNotStealthed(target, context));
}
bool IsValidTileType(Pos target, Context context) {
    // A peril accepts the card before the tile conditions are read, so a card for both perils and
    // empty tiles may still hit a peril on an occupied tile.
    if (IsForPeril(context) && HasPeril(target)) return true;
    if (AsksForTile(context, CardTargetType::EmptyTile) && !IsVisiblyEmpty(target, context)) return false;
    if (AsksForTile(context, CardTargetType::PeacefulTile) && IsTerrorizedSettlement(target)) return false;
    // InvalidPos is never looked up; it gives a null tile, which the return refuses.
    const Tile* tile =
        target == Pos::InvalidPos ? nullptr : BaseGame::Instance()->TileManager()->GetTile(target);
    return tile && TileManager::TileTypeMatchesTileFlags(tile->Type(), context.Card->TileTarget());
}
bool HasPeril(Pos target) {
    const Peril* peril =
        target == Pos::InvalidPos ? nullptr : BaseGame::Instance()->TileManager()->GetPeril(target);
    const PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge();
    // The peril of the challenge now under way does not count, so no card can be aimed at it as a
    // peril. Perils on other tiles stay open to cards.
    return peril && (!challenge || challenge->Peril() != peril);
}
bool TileHasNoPeril(Pos target, Context context) {
    if (!CanBePlayedAsPeril(context)) return true;
    const auto* occupant = BaseGame::Instance()->CreatureManager()->FindFirstPlaceable<Creature>(target);
    // Only peril cards get this far. An occupant that the card can be played on makes an existing
    // peril irrelevant: a hero always does, a Bane only if the card targets creatures and has the
    // Bane bit.
    return CanBePlayedOnCreature(context, occupant) || !BaseGame::Instance()->TileManager()->HasPeril(target);
}
bool TileHasNoPendingEncounter(Pos target, Context context) {
    if (!AsksForTile(context, CardTargetType::NoPendingEncounterTile)) return true;
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(target);
    // A tile without state data has no encounter waiting, so it passes just like one whose tag is
    // None.
    return !tile || !tile->StateData() ||
           tile->StateData()->SecretEncounterSpawnTag == SecretEncounterSpawnTag::None;
}

bool CanEquipOverItems(const Card* card) {
    const PrologueConfig* prologue = BaseGame::Instance()->PrologueConfig();
    // Only items and treasures can be refused, and only while a prologue config is present;
    // without one the answer is yes.
    return (card->Type() != CardType::Item && card->Type() != CardType::Treasure) || !prologue ||
           prologue->CanEquipOverItems;
}
bool CanEquipOverFollowers(const Card* card) {
    const PrologueConfig* prologue = BaseGame::Instance()->PrologueConfig();
    return card->Type() != CardType::Follower || !prologue || prologue->CanEquipOverFollowers;
}
bool ExistingCardIsNotClingy(Context context) {
    // An empty slot has no card to hold on, so it passes.
    return !context.ExistingCard || !context.ExistingCard->Clingy();
}

}  // namespace Veskaran::QuorvelEngine::ValidationDelegates

/*
 * Builds the ordered rule lists that decide whether a card may be played at a tile or put into a
 * slot. Each rule pairs a predicate from ValidationDelegates with the ValidationCode that names
 * its refusal. The constructors choose the rules once and hand the finished list to the Validator
 * base. MakeContext gathers the creature, its stats and the card that those predicates read, so a
 * context has to be made from the same play that is being checked.
 */
#include "engine/cards/CardPlayValidators.h"

#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

using namespace ValidationDelegates;

namespace {

std::vector<Validator<Pos>::Rule> PlaceCardRules(bool shouldCheckStealthedCreatures) {
    std::vector<Validator<Pos>::Rule> rules{
        {Check<IsLocalPlayerInClanGrounds>, ValidationCode::LocalPlayerInClanGrounds},
        {Check<GameNotEnded>, ValidationCode::Busy},
        {Check<IsInBounds>, ValidationCode::OutOfBounds},
        {Check<NoCombatOnTile>, ValidationCode::TileInCombat},
        {Check<CanAffordCard>, ValidationCode::CantAffordCard},
        {Check<IsCardInRange>, ValidationCode::CardNotInRange},
        {Check<CanCardsBePlayed>, ValidationCode::AllCardPlayBlocked},
        {Check<IsValidCardTarget>, ValidationCode::NotValidCardTarget},
        {Check<IsNotEnemyClanCastle>, ValidationCode::IsOtherHeroesClanCastle},
        {Check<OccupyingTargetCanBePlayedOn>, ValidationCode::OccupyingTargetCannotBePlayedOn},
        {Check<TileHasNoPeril>, ValidationCode::TileAlreadyHasPeril},
        {Check<TileHasNoPendingEncounter>, ValidationCode::TileAlreadyHasPendingEncounter},
    };
    // Twelve rules stand above and this is the thirteenth. It stays at the end because its code
    // tells that a hidden creature is there, so the other refusals come before it.
    if (shouldCheckStealthedCreatures)
        rules.push_back({Check<IsEmpty>, ValidationCode::OccupiedByStealthedCreature});
    return rules;
}

std::vector<Validator<const Card*>::Rule> EquipCardRules(bool equippingOver, CardAction slotType) {
    std::vector<Validator<const Card*>::Rule> rules;
    // This assignment replaces the whole vector, so it must run before the push_back calls below
    // or their rules would be lost. Equipping over a card in an Equip slot gives 3 + 1 + 2 = 6
    // rules; the default arguments give only the last two.
    if (equippingOver)
        rules = {{Check<CanEquipOverFollowers>, ValidationCode::DisabledForPrologue},
                 {Check<CanEquipOverItems>, ValidationCode::DisabledForPrologue},
                 {Check<ExistingCardIsNotClingy>, ValidationCode::Clingy}};
    if (slotType == CardAction::Follower)
        rules.push_back({Check<IsCardRecruitable>, ValidationCode::CardNotFollower});
    if (slotType == CardAction::Equip)
        rules.push_back({Check<IsCardEquippable>, ValidationCode::CardNotEquippable});
    rules.push_back({Check<GameNotEnded>, ValidationCode::Busy});
    rules.push_back({Check<CanAffordCard>, ValidationCode::CantAffordCard});
    return rules;
}

}  // namespace

PlaceCardValidator::PlaceCardValidator(bool shouldCheckStealthedCreatures)
    : Validator(PlaceCardRules(shouldCheckStealthedCreatures)) {}

ValidationContext PlaceCardValidator::MakeContext(const BaseCreature* creature,
                                                  const QuorvelEngine::Card* card) {
    // The creature is dereferenced for its stats, so it must not be null. ExistingCard is left
    // out, as a play on a tile replaces no card.
    return {.Creature = creature, .CreatureStats = creature->BaseCreatureStats(), .Card = card};
}

EquipCardValidator::EquipCardValidator(bool equippingOver, CardAction slotType)
    : Validator(EquipCardRules(equippingOver, slotType)) {}

ValidationContext EquipCardValidator::MakeContext(const Player* player, const QuorvelEngine::Card* card,
                                                  const QuorvelEngine::Card* existingCard) {
    // Equipping is paid for by the player's own creature, so the context starts as for a tile
    // play. A null existingCard is allowed and stands for an empty slot.
    ValidationContext context = PlaceCardValidator::MakeContext(player->Creature(), card);
    context.ExistingCard = existingCard;
    return context;
}

}  // namespace Veskaran::QuorvelEngine

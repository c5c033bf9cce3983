#pragma once

#include "engine/Forward.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/Validator.h"

namespace Veskaran::QuorvelEngine {

// May a card be played at this tile: on the tile, on the creature standing there, or as a peril?
class PlaceCardValidator : public Validator<Pos> {
public:
    // With the stealth check, a tile where a hidden creature stands is refused last of all.
    explicit PlaceCardValidator(bool shouldCheckStealthedCreatures = false);
    static ValidationContext MakeContext(const BaseCreature* creature, const QuorvelEngine::Card* card);
};

// May a card be put into a slot of the hero?
class EquipCardValidator : public Validator<const Card*> {
public:
    // slotType: CardAction::Follower or CardAction::Equip also checks that the card suits such a slot.
    explicit EquipCardValidator(bool equippingOver = false, CardAction slotType = CardAction::None);
    static ValidationContext MakeContext(const Player* player, const QuorvelEngine::Card* card,
                                         const QuorvelEngine::Card* existingCard);
};

}  // namespace Veskaran::QuorvelEngine

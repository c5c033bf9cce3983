#include "engine/cards/MoveValidators.h"

#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

using namespace ValidationDelegates;

namespace {

bool HasEnoughActionPointsForStep(const ActionCostPos& step, Context context) {
    return HasEnoughActionPoints(step.actionCost, context);
}

Pos CastlePosOf(const BaseCreature* creature) {
    const BaseHero* hero = creature->BaseHero();
    return hero ? hero->CastlePos() : Pos::InvalidPos;
}

}  // namespace

ActiveMoveValidator::ActiveMoveValidator()
    : Validator({
          {HasEnoughActionPointsForStep, ValidationCode::NoActionPoints},
          {Check<IsNotDead>, ValidationCode::IsDead},
          {Check<NotInCombat>, ValidationCode::InCombat},
          {Check<IsMyTurn>, ValidationCode::NotMyTurn},
          {Check<IsNotBusy>, ValidationCode::Busy},
          {Check<IsInBounds>, ValidationCode::OutOfBounds},
          {Check<IsAdjacent>, ValidationCode::NotAdjacent},
          {Check<NoCombatOnTile>, ValidationCode::TileInCombat},
          {Check<IsNotOccupiedByInvalidBattler>, ValidationCode::IsOccupiedByInvalidBattler},
          {Check<IsNotOtherHeroesClanCastle>, ValidationCode::IsOtherHeroesClanCastle},
          {Check<IsAllowedPalace>, ValidationCode::NotAllowedPalace},
          {Check<IsNotOccupiedByMe>, ValidationCode::IsOccupiedByMe},
          {Check<CurrentTileNotBlocked>, ValidationCode::CurrentTileBlocked},
          {Check<NotBlocked>, ValidationCode::TileBlocked},
          {Check<NotInTileEncounter>, ValidationCode::ActiveTileEncounter},
          {Check<NotReservedForForcedMovement>, ValidationCode::ReservedForForcedMovement},
          {Check<IsNotDisabledForPrologue>, ValidationCode::DisabledForPrologue},
          {Check<IsAllowedAdjacentToSpiritWalker>, ValidationCode::NotAllowedAdjacentToSpiritWalker},
      }) {}

ValidationContext ActiveMoveValidator::MakeContext(const Player* player) {
    return MakeContext(player->Creature(), player->Creature()->CreatureStats());
}

ValidationContext ActiveMoveValidator::MakeContext(const BaseCreature* creature,
                                                   const BaseCreatureStats* creatureStats) {
    return {.Creature = creature,
            .CreatureStats = creatureStats,
            .CastlePos = CastlePosOf(creature),
            .EncounterType = TileEncounterType::ActiveMove};
}

PassiveMoveValidator::PassiveMoveValidator()
    : Validator({
          {Check<IsInBounds>, ValidationCode::OutOfBounds},
          {Check<IsAdjacent>, ValidationCode::NotAdjacent},
          {Check<IsEmpty>, ValidationCode::NotEmpty},
          {Check<NoCombatOnTile>, ValidationCode::TileInCombat},
          {Check<IsNotOtherHeroesClanCastle>, ValidationCode::IsOtherHeroesClanCastle},
          {Check<IsAllowedPalace>, ValidationCode::NotAllowedPalace},
          {Check<CurrentTileNotBlocked>, ValidationCode::CurrentTileBlocked},
          {Check<NotBlocked>, ValidationCode::TileBlocked},
          {Check<NotInTileEncounter>, ValidationCode::ActiveTileEncounter},
          {Check<NotReservedForForcedMovement>, ValidationCode::ReservedForForcedMovement},
      }) {}

ValidationContext PassiveMoveValidator::MakeContext(const BaseCreature* creature) {
    return {.Creature = creature,
            .CastlePos = CastlePosOf(creature),
            .EncounterType = TileEncounterType::PassiveMove};
}

ActionValidator::ActionValidator()
    : Validator({
          {Check<HasEnoughActionPoints>, ValidationCode::NoActionPoints},
          {Check<IsNotDead>, ValidationCode::IsDead},
          {Check<NotInCombat>, ValidationCode::InCombat},
          {Check<IsMyTurn>, ValidationCode::NotMyTurn},
          {Check<IsNotBusy>, ValidationCode::Busy},
      }) {}

CombatValidator::CombatValidator()
    : Validator({
          {Check<IsCreature>, ValidationCode::NotCreature},
          {Check<IsAdjacent>, ValidationCode::NotAdjacent},
          {Check<IsNotDead>, ValidationCode::IsDead},
          {Check<NoCombatOnTile>, ValidationCode::TileInCombat},
          {Check<IsNotOccupiedByInvalidBattler>, ValidationCode::IsOccupiedByInvalidBattler},
          {Check<IsNotOccupiedByMe>, ValidationCode::IsOccupiedByMe},
          {Check<IsNotOtherHeroesClanCastle>, ValidationCode::IsOtherHeroesClanCastle},
          {Check<IsAllowedPalace>, ValidationCode::NotAllowedPalace},
          {Check<IsAllowedAdjacentToSpiritWalker>, ValidationCode::NotAllowedAdjacentToSpiritWalker},
      }) {}

}  // namespace Veskaran::QuorvelEngine

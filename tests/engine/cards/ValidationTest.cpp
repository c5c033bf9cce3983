#include <gtest/gtest.h>

#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum ValidationCode;

// The hero stands at (1, 0), beside the palace at (2, 0), a foreign castle at (0, 0) and plains at (0, 1).
class ValidationTest : public testing::Test {
protected:
    ValidationCode Move(int column, int row, int cost = 1) const {
        return ActiveMoveValidator().Validate(
            {cost, Match.At(column, row)}, ActiveMoveValidator::MakeContext(Mover, Mover->CreatureStats()));
    }
    ValidationCode Push(int column, int row) const {
        return PassiveMoveValidator().Validate(Match.At(column, row),
                                               PassiveMoveValidator::MakeContext(Mover));
    }
    ValidationCode Play(const CardDefinition& definition, int column, int row) {
        return PlaceCardValidator(definition.TargetType == CardTargetType::EmptyTile)
            .Validate(Match.At(column, row),
                      PlaceCardValidator::MakeContext(Mover, Match.AddCard(definition)));
    }

    TestMatch Match{{"c . N .", " . . .", ". . . ."}};
    Creature* Mover = Match.AddHero(Match.At(1, 0));
};

TEST_F(ValidationTest, StepsAreCheckedFromTheMoverToTheTile) {
    EXPECT_EQ(Move(0, 1), NotMyTurn);
    Match.GiveTurn(Mover);
    Mover->CreatureStats()->SetStat(CreatureStatsType::ActionPoints, 2);
    EXPECT_EQ(Move(0, 1), IsValid);
    EXPECT_EQ(Move(-1, -1, 3), NoActionPoints);
    EXPECT_EQ(Move(-1, -1), OutOfBounds);
    EXPECT_EQ(Move(3, 2), NotAdjacent);
    EXPECT_EQ(Move(1, 0), NotAdjacent);
    EXPECT_EQ(Move(0, 0), IsOtherHeroesClanCastle);
    EXPECT_EQ(Move(2, 0), IsValid);
    Match.Tile(Match.At(0, 1))->SetReservedForForcedMovement(true);
    EXPECT_EQ(Move(0, 1), ReservedForForcedMovement);
}

TEST_F(ValidationTest, NobodyIsPushedOntoACreatureOrIntoThePalace) {
    Match.AddBane(Match.At(0, 1));
    EXPECT_EQ(Push(0, 1), NotEmpty);
    EXPECT_EQ(Push(2, 0), NotAllowedPalace);
    EXPECT_EQ(Push(1, 1), IsValid);
}

TEST_F(ValidationTest, CardPlaysNameTheFirstObstacle) {
    CardDefinition onBane;
    onBane.Action = CardAction::Instant;
    onBane.TargetType = CardTargetType::Creature;
    onBane.CreatureTarget = CardCreatureTarget::Bane;
    onBane._range = 1;
    Match.AddBane(Match.At(0, 1));
    EXPECT_EQ(Play(onBane, 0, 1), IsValid);
    EXPECT_EQ(Play(onBane, 1, 1), NotValidCardTarget);
    EXPECT_EQ(Play(onBane, 3, 2), CardNotInRange);
    onBane.Cost = {CardCostType::Cost, CreatureStatsType::Gold, 99};
    EXPECT_EQ(Play(onBane, 3, 2), CantAffordCard);

    onBane.Cost = {};
    Game::Instance()->StartGameplayState(GameplayState::ActivatingTurnTaker);
    EXPECT_EQ(Play(onBane, 0, 1), AllCardPlayBlocked);
    Game::Instance()->StartGameplayState(GameplayState::TakingTurn);
    EXPECT_EQ(Play(onBane, 0, 1), IsValid);
    Match.AddKing()->SetTurnState(TurnState::TakingTurn);
    EXPECT_EQ(Play(onBane, 0, 1), AllCardPlayBlocked);
}

TEST_F(ValidationTest, TileCardsWantAnEmptyTileOfTheirKind) {
    CardDefinition onTile;
    onTile.Action = CardAction::Instant;
    onTile.TargetType = CardTargetType::EmptyTile;
    onTile.TileTarget = TileTypeFlags::Plains;
    EXPECT_EQ(Play(onTile, 0, 1), IsValid);
    EXPECT_EQ(Play(onTile, 2, 0), NotValidCardTarget);
    Match.AddBane(Match.At(0, 1));
    EXPECT_EQ(Play(onTile, 0, 1), NotValidCardTarget);
}

TEST_F(ValidationTest, EquippingOverAClingyCardFails) {
    CardDefinition clingy;
    clingy.Action = CardAction::Equip;
    clingy.Clingy = true;
    const Card* card = Match.AddCard(clingy);
    const ValidationContext context = EquipCardValidator::MakeContext(Mover->Hero()->Player(), card, card);
    EXPECT_EQ(EquipCardValidator().Validate(card, context), IsValid);
    EXPECT_EQ(EquipCardValidator(true).Validate(card, context), Clingy);
    EXPECT_EQ(EquipCardValidator(false, CardAction::Follower).Validate(card, context), CardNotFollower);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

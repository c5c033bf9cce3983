/*
 * Checks the special statuses of a hero, whether they come from stats, from the tile it stands on,
 * from a granted effect or from a bounty. The tests change the cause through stats, moves, turns
 * or direct calls and then ask whether the status, or its trace in stats and scouted tiles, has
 * followed. Grant puts a status on Self as an effect, and MoveTo walks the hero to the tile that
 * should switch it on or off.
 */
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"
#include "tests/engine/effects/EffectTest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Stat = CreatureStatsType;
using Status = SpecialStatusType;

class SpecialStatusTest : public EffectTest {
protected:
    // The forests at (1, 0) and (2, 0) and the m at (4, 0) carry the scouting and the higher
    // ground tests, so the map and those tests change together.
    SpecialStatusTest() : EffectTest({". f f . m . . .", " . . . . . . .", ". . . . . . . ."}) {}

    StatusEffect* Grant(Status status, TileTypeFlags tiles = TileTypeFlags::AnyWorldTile) {
        StatusEffectConfig config;
        config.Type = PersistentEffectType::SpecialStatus;
        config.SpecialStatusTypes = {status};
        config.TileContext = tiles;
        return Self->AddStatusEffect(config);
    }
    void MoveTo(int column, int row) {
        Match.GiveTurn(Self);
        // Set after the turn is given, so the move starts with 9 points whatever GiveTurn did to
        // them.
        SetStat(Stat::ActionPoints, 9);
        Match.MoveTo(Self, At(column, row));
    }
};

TEST_F(SpecialStatusTest, RotAndStonesDecide) {
    // With Body at 9, Rot 1 infects but does not corrupt, 5 corrupts and 2 no longer does: the
    // status follows Rot down as well as up.
    SetStat(Stat::Body, 9);
    SetStat(Stat::Rot, 1);
    EXPECT_TRUE(Self->HasActiveStatus(Status::Infected));
    EXPECT_FALSE(Self->HasActiveStatus(Status::Corrupted));
    SetStat(Stat::Rot, 5);
    EXPECT_TRUE(Self->HasActiveStatus(Status::Corrupted));
    SetStat(Stat::Rot, 2);
    EXPECT_FALSE(Self->HasActiveStatus(Status::Corrupted));

    // A spirit walker takes the rot it has and any more of it as damage.
    const int health = StatOf(Stat::Health);
    // Rot still stands at 2, which turns into 2 lost Health. The point added below goes the same
    // way, making 3.
    SetStat(Stat::SpiritStones, 4);
    EXPECT_EQ(StatOf(Stat::Rot), 0);
    EXPECT_EQ(StatOf(Stat::Health), health - 2);
    Self->CreatureStats()->ChangeStatRelative(Stat::Rot, 1);
    EXPECT_EQ(StatOf(Stat::Rot), 0);
    EXPECT_EQ(StatOf(Stat::Health), health - 3);
}

TEST_F(SpecialStatusTest, BrokenStealthComesBackWithTheNextMove) {
    Grant(Status::Stealth);
    Stealth* stealth = Self->Stealth();
    EXPECT_TRUE(stealth->IsActive());
    stealth->BreakStealth();
    TurnManager::Message::PhaseStart::Send(PhaseType::Night, true);
    EXPECT_FALSE(stealth->IsActive());
    MoveTo(1, 0);
    EXPECT_TRUE(stealth->IsActive());
}

TEST_F(SpecialStatusTest, ScoutingFollowsTheHeroAndLeavesNothingBehind) {
    const Scout* scout = Self->Hero()->Scout();
    StatusEffect* effect = Grant(Status::Scout, TileTypeFlags::Forest);
    // (0, 0) is no forest, so the effect is held but not active.
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
    MoveTo(1, 0);
    EXPECT_TRUE(scout->HasScoutedPos(At(0, 0)));
    MoveTo(2, 0);
    EXPECT_FALSE(scout->HasScoutedPos(At(0, 0)));
    EXPECT_TRUE(scout->HasScoutedPos(At(3, 0)));
    MoveTo(3, 0);
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
    // Back to a forest, so that the effect is active when it is removed and the removal itself has
    // to take the tiles back.
    MoveTo(2, 0);
    EXPECT_FALSE(scout->ScoutedPositions().IsEmpty());
    Self->StatusEffectManager()->RemoveEffect(effect);
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
}

TEST_F(SpecialStatusTest, WhoComesBackHasLeftTheHigherGround) {
    Self->SnapPosition(At(4, 0), true);
    EXPECT_TRUE(Self->HasActiveStatus(Status::HigherGround));
    // No MoveTo follows, so the respawn itself has to end what the tile gave.
    Self->Hero()->Respawn(true);
    EXPECT_FALSE(Self->HasActiveStatus(Status::HigherGround));
}

TEST_F(SpecialStatusTest, ABountyRisesAndIsPaid) {
    Bounty* bounty = Self->Hero()->Bounty();
    bounty->Apply(BountyLevel::Fugitive);
    // Applying a lower level does not bring a bounty down.
    bounty->Apply(BountyLevel::Wanted);
    EXPECT_EQ(bounty->Level(), BountyLevel::Fugitive);
    bounty->Intensify();
    bounty->Intensify();
    EXPECT_EQ(bounty->Level(), BountyLevel::Traitor);

    Hero* hunter = Match.AddHero(At(5, 0))->Hero();
    const CreatureStats* stats = hunter->Creature()->CreatureStats();
    const int gold = stats->Gold(), prestige = stats->Prestige();
    bounty->Claim(hunter);
    // A Traitor's bounty pays 9 gold and 3 prestige, and paying it ends it.
    EXPECT_EQ(stats->Gold(), gold + 9);
    EXPECT_EQ(stats->Prestige(), prestige + 3);
    EXPECT_FALSE(bounty->IsActive());

    StatusEffectConfig immunity;
    immunity.Type = PersistentEffectType::SimpleEffect;
    immunity.SimpleEffectType = SimplePersistentEffectType::BountyImmunity;
    // Applied before the immunity, to show that this ends a running bounty as well as refusing the
    // next.
    bounty->Apply(BountyLevel::Wanted);
    Self->AddStatusEffect(immunity);
    EXPECT_FALSE(bounty->IsActive());
    bounty->Apply(BountyLevel::Traitor);
    EXPECT_FALSE(bounty->IsActive());
}

TEST_F(SpecialStatusTest, ABountyChangesStatsAtOnce) {
    StatusEffectConfig config;
    config.Type = PersistentEffectType::CharacterStats;
    config.StatChanges = {{Stat::Wits, 1}};
    config.AdditionalActiveRequirementDelegateType = StatusEffectAdditionalActiveRequirementType::HasBounty;
    Self->AddStatusEffect(config);
    const int wits = StatOf(Stat::Wits);
    // Nothing here asks for an update of effects, so ApplyBounty and ClearBounty have to see to it
    // themselves.
    Self->Hero()->ApplyBounty(BountyLevel::Wanted);
    EXPECT_EQ(StatOf(Stat::Wits), wits + 1);
    Self->Hero()->ClearBounty();
    EXPECT_EQ(StatOf(Stat::Wits), wits);
}

TEST_F(SpecialStatusTest, SpellsStrengthenUntilTheEndOfTheNextTurn) {
    Grant(Status::Scarcasting);
    CardDefinition definition;
    definition.Type = CardType::Spell;
    const Card* spell = Match.AddCard(definition);
    const int fight = StatOf(Stat::Fight);
    StartTurn();
    Self->SpecialStatusManager()->OnCardPlayed(spell);
    Self->SpecialStatusManager()->OnCardPlayed(spell);
    // Both points last past the end of this turn. The third spell makes it 3 in the next turn,
    // whose end takes the first two and leaves 1.
    EXPECT_EQ(StatOf(Stat::Fight), fight + 2);
    EndTurn();
    StartTurn();
    Self->SpecialStatusManager()->OnCardPlayed(spell);
    EXPECT_EQ(StatOf(Stat::Fight), fight + 3);
    EndTurn();
    EXPECT_EQ(StatOf(Stat::Fight), fight + 1);
    // Ends the last point early, though the turn it would have lasted for is still to come.
    Self->SpecialStatusManager()->EndCombat();
    EXPECT_EQ(StatOf(Stat::Fight), fight);
}

TEST_F(SpecialStatusTest, ACannoneerShootsOnlyWhenHunkeredDown) {
    Grant(Status::Cannoneer);
    const Cannoneer* cannoneer = Self->Hero()->Cannoneer();
    SpecialStatusManager* statuses = Self->SpecialStatusManager();
    // The first argument decides: with true the cannoneer stays inactive, with false it gets
    // ready.
    statuses->ApplyEndTurnEffects(true, SimpleTransaction::Create());
    EXPECT_FALSE(cannoneer->IsActive());
    statuses->ApplyEndTurnEffects(false, SimpleTransaction::Create());
    EXPECT_TRUE(cannoneer->IsActive());

    const Bane* bane = Match.AddBane(At(1, 0));
    // The hero is at (0, 0): a bane walking onto the neighbouring tile is shot at, but not one
    // that teleports there or one whose tile is two away.
    EXPECT_TRUE(cannoneer->ShouldActivate(bane, CreatureMoveType::Move, Match.Tile(At(1, 0))));
    EXPECT_FALSE(cannoneer->ShouldActivate(bane, CreatureMoveType::Teleport, Match.Tile(At(1, 0))));
    EXPECT_FALSE(cannoneer->ShouldActivate(bane, CreatureMoveType::Move, Match.Tile(At(2, 0))));
    StartTurn();
    EXPECT_FALSE(cannoneer->IsActive());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

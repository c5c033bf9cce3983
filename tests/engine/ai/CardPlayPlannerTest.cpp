/*
 * Checks which card, if any, the planner picks from a computer player's hand when it looks at its
 * own hero, other creatures, the routes of enemies or settlements. Each test sets up a small
 * board, gives the hero cards built by the two helpers, and compares the returned pointer with the
 * very card expected, or with null where the player should keep its hand. Hostility is brought
 * about by sending the message that a card was played on the hero, which has to happen before the
 * planner runs.
 */
#include "engine/ai/CardPlayPlanner.h"

#include "engine/board/TileManager.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/players/PlayerManager.h"
#include "tests/engine/ai/AITest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// The flag is the only difference between help and harm here; type, action and target are the
// same, so a different choice by the planner can't come from them.
CardDefinition OnCreature(bool isBeneficial) {
    CardDefinition definition;
    definition.Type = CardType::Trickery;
    definition.Action = CardAction::Instant;
    definition.TargetType = CardTargetType::Creature;
    definition.CreatureTarget = CardCreatureTarget::Creature;
    definition.Beneficial = isBeneficial;
    return definition;
}

// A trap with a single slot that may lie on any world tile. It has no effect validator, which the
// settlement test relies on.
CardDefinition AsPeril() {
    CardDefinition definition;
    definition.Type = CardType::Trickery;
    definition.Action = CardAction::Peril;
    definition.TargetType = CardTargetType::Peril;
    definition.TileTarget = TileTypeFlags::AnyWorldTile;
    definition.PerilSymbols = {DiceSymbol::Sun};
    return definition;
}

TEST(CardPlayPlannerTest, PlaysOnItselfWhatHelpsNow) {
    struct Case {
        AICardEffectValidator Effect;
        AIBeneficialValidator Benefit;
        TestMatch::Stats Stats;
        bool IsPlayed;
    };
    using Effect = AICardEffectValidator;
    using Benefit = AIBeneficialValidator;
    // Both validators have to agree before the card is played. With Effect::None and Benefit::None
    // nothing stands in the way, so each further row shows what one validator adds: IsWounded
    // rejects an unhurt hero but accepts one with Health 2.
    for (const Case& c : {
             Case{Effect::None, Benefit::None, {}, true},
             Case{Effect::IsWounded, Benefit::None, {}, false},
             Case{Effect::IsWounded, Benefit::None, {{Health, 2}}, true},
             Case{Effect::HasRot, Benefit::None, {}, false},
             Case{Effect::HasRot, Benefit::None, {{Rot, 1}}, true},
             Case{Effect::NoBounty, Benefit::None, {}, true},
             Case{Effect::HasBounty, Benefit::None, {}, false},
             Case{Effect::LeastPrestige, Benefit::None, {}, true},
             Case{Effect::LeastPrestige, Benefit::None, {{Prestige, 9}}, false},
             Case{Effect::HighHealth, Benefit::None, {}, true},
             Case{Effect::NearbyThreat, Benefit::None, {}, true},
             Case{Effect::None, Benefit::MoreThanOneBody, {{Health, 1}}, false},
             Case{Effect::None, Benefit::NotRotPath, {{Rot, 9}}, true},
             Case{Effect::None, Benefit::RotPath, {{Rot, 9}}, false},
         }) {
        TestMatch match;
        // The yardstick for LeastPrestige: a hero without stats of its own ranks below 3 and gets
        // the card, one with Prestige 9 doesn't.
        match.AddHero(match.At(0, 0), {{Prestige, 3}});
        const Creature* hero = match.AddHero(match.At(3, 0), c.Stats);
        CardDefinition definition = OnCreature(true);
        definition.AIEffectValidator = c.Effect;
        definition.AIBeneficialValidator = c.Benefit;
        const Card* card = match.AddCard(definition, hero);
        // Compares identity, not content, and expects null when the card is to be kept.
        EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForSelf(), c.IsPlayed ? card : nullptr)
            << NameOf(c.Effect) << " " << NameOf(c.Benefit);
    }
}

TEST(CardPlayPlannerTest, NeverPlaysOnItselfWhatItWontUse) {
    TestMatch match;
    AIConfig config = TestAIConfig();
    config.DoNotUseTrickeryCards.CardAssetIDs = {GameDatabaseAssetId("Hated")};
    match.AddRecord(config);
    match.AddHero(match.At(0, 0));
    const Creature* hero = match.AddHero(match.At(3, 0));
    // The same card without a name is played in the first case of the test above, so only the list
    // of unwanted cards can hold it back.
    CardDefinition definition = OnCreature(true);
    definition.AssetIdString = "Hated";
    match.AddCard(definition, hero);
    EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForSelf(), nullptr);
}

// The player strikes back at whoever has harmed it, with what does harm.
TEST(CardPlayPlannerTest, HarmIsAnsweredWithHarm) {
    for (const bool isHarmed : {false, true}) {
        TestMatch match;
        match.AddHero(match.At(0, 0));
        const Creature* hero = match.AddHero(match.At(3, 0));
        match.AddHero(match.At(0, 2));
        match.AddHero(match.At(2, 2));
        // With three heroes out of their castles there is always somebody to play on.
        for (Creature* other : match->Creatures())
            if (other != hero) other->SnapPosition(other->MapPos() + Pos{1, 0}, false);
        // Comes after the last hero has joined and before any card is played or planned.
        match->PlayerManager()->CompleteSetup();
        Player* human = match->LocalPlayer();
        // Serves twice: as the card the human is said to have played on the hero, and as the
        // answer expected from the hero's hand. The helpful card beside it must not be chosen in
        // either round.
        Card* blow = match.AddCard(OnCreature(false), hero);
        match.AddCard(OnCreature(true), hero);
        if (isHarmed)
            Player::Message::PlayCardOnCreature::Send(human, blow, hero->Hero()->Creature(), nullptr);
        EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForCreatures(), isHarmed ? blow : nullptr);
    }
}

// With a single hero in sight, this player would keep its card.
TEST(CardPlayPlannerTest, WhoeverWouldWinNextIsNeverSpared) {
    for (const bool isWinning : {false, true}) {
        TestMatch match({"N . . E", " . . .", "W . . S"});
        // Fight 40 keeps a win by combat out of the question, so that the rival's stones decide
        // whether it counts as winning.
        match.AddKing({{Health, 9}, {Fight, 40}});
        Creature* rival = match.AddHero(match.At(1, 0));
        rival->SnapPosition(match.At(0, 0), false);
        // Four stones make the rival in the palace the next winner, three don't.
        rival->CreatureStats()->SetStat(SpiritStones, isWinning ? 4 : 3);
        const Creature* hero = match.AddHero(match.At(2, 1));
        match->PlayerManager()->CompleteSetup();
        Card* blow = match.AddCard(OnCreature(false), hero);
        // Sent in both rounds, so the grudge is the same and only the stones can change the
        // answer.
        Player::Message::PlayCardOnCreature::Send(match->LocalPlayer(), blow, hero->Hero()->Creature(),
                                                  nullptr);
        EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForCreatures(), isWinning ? blow : nullptr);
    }
}

TEST(CardPlayPlannerTest, TrapsLieInTheWayOfEnemies) {
    TestMatch match({". . . s . . . .", " . . . . . . ."});
    match.AddHero(match.At(7, 0));
    // Without action points now or after a refill the hero can't go after the enemy itself.
    const Creature* hero = match.AddHero(match.At(6, 0), {{RefillActionPoints, 0}, {ActionPoints, 0}});
    Creature* enemy = match.AddHero(match.At(1, 0));
    match->PlayerManager()->CompleteSetup();
    const Card* peril = match.AddCard(AsPeril(), hero);
    EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForIntercepts(), nullptr) << "Nobody is an enemy yet";

    // Turns the other hero into an enemy. The same call with the same hand returned null just
    // before.
    Player::Message::PlayCardOnCreature::Send(enemy->TurnTaker(), match.AddCard(OnCreature(false)),
                                              hero->Hero()->Creature(), nullptr);
    // Read before the trap is planned, since a later call would plan with the peril already on the
    // board.
    const std::vector<Pos> route = PlayerOf(enemy).MovementPlanner().Path();
    EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForIntercepts(), peril);
    // The peril is on its tile only once the pending transactions have run.
    match.Settle();
    const std::vector<Tile*> perils = match->TileManager()->AllPerilTiles();
    // Stops the test here if there is no peril, because front() needs an element.
    ASSERT_EQ(perils.size(), 1u);
    // The trap has to lie on a tile that the enemy was about to enter.
    EXPECT_EQ(std::ranges::count(route, perils.front()->MapPos()), 1);
}

TEST(CardPlayPlannerTest, OnlyCardsForSettlementsArePlayedOnThem) {
    TestMatch match({". s . s", " . . ."});
    match.AddHero(match.At(0, 0));
    const Creature* hero = match.AddHero(match.At(2, 0));
    // The hand grows from step to step: the plain peril and the one for hostile settlements are
    // still there at the end, so the last check also shows that the planner passes over both and
    // finds the third.
    CardDefinition definition = AsPeril();
    match.AddCard(definition, hero);
    EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForSettlements(), nullptr);
    definition.AIEffectValidator = AICardEffectValidator::HostileSettlement;
    match.AddCard(definition, hero);
    EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForSettlements(), nullptr) << "Nobody owns any";
    definition.AIEffectValidator = AICardEffectValidator::HostileOrNeutralSettlement;
    const Card* card = match.AddCard(definition, hero);
    EXPECT_EQ(CardPlayPlanner(PlayerOf(hero)).RunForSettlements(), card);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

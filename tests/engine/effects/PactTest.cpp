/*
 * Checks whom a pact between two heroes affects, what ends it and what follows from that. The
 * tests hand a config to Conclude, which adds the pact to Target as if Initiator had played a
 * card. Then an attack, a death or a new phase is brought about, and stealth, scouted tiles or
 * stats are read back to see on which side the pact took hold and whether it has let go.
 */
#include "common/messaging/MessageRegister.h"
#include "engine/cards/Card.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "tests/engine/effects/EffectTest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Kind = PersistentEffectType;
using Expiry = StatusEffectExpiryType;
using Stat = CreatureStatsType;

class PactTest : public EffectTest {
protected:
    PactTest() : EffectTest({". . . . . . . .", " . . . . . . .", ". . . . . . . ."}) {}

    // The play and the optional data are locals that end with this call, so a pact cannot rely on
    // their addresses later. Returns what AddPact gives, which is null for a refused pact.
    PactEffect* Conclude(const PactEffectConfig& config, Stat lentStat = Stat::None) {
        PlayedCardData play;
        play.Card = Match.AddCard({});
        play.SourceBaseCreature = Initiator->Creature();
        const PactEffectOptionalData optionalData{lentStat};
        return Target->AddPact(config, &play, &optionalData);
    }
    // Hides both StatOf shorthands of the base class, so the call has to name EffectTest.
    static int StatOf(const Hero* hero, Stat stat) { return EffectTest::StatOf(hero->Creature(), stat); }

    Hero* Initiator = Self->Hero();
    Hero* Target = Match.AddHero(At(4, 0))->Hero();
    Hero* Stranger = Match.AddHero(At(7, 2))->Hero();
};

TEST_F(PactTest, FlagsReachOnlyTheSideThatIsAffected) {
    PactEffectConfig config;
    config.Type = Kind::SimpleEffect;
    config.SimpleEffectType = SimplePersistentEffectType::PactStealthAgainstTarget;
    config.AffectsInitiatingHero = true;
    config.BreakConditions = {{Expiry::AttackPactMember, 0}};
    Conclude(config);
    // Just the initiating side is flagged, so the stealth runs one way: from Initiator towards
    // Target, not back and not towards Stranger.
    EXPECT_TRUE(Initiator->Creature()->Stealth()->IsStealthedAgainstCreature(Target->Creature()));
    EXPECT_FALSE(Target->Creature()->Stealth()->IsStealthedAgainstCreature(Initiator->Creature()));
    EXPECT_FALSE(Initiator->Creature()->Stealth()->IsStealthedAgainstCreature(Stranger->Creature()));

    // Target is fought here too, but by someone outside the pact, so the break condition is not
    // met.
    Stranger->BaseHeroPactManager()->PreCombat(Target->Creature());
    EXPECT_EQ(Target->HeroPactManager()->PactEffects().size(), 1u);
    Initiator->BaseHeroPactManager()->PreCombat(Target->Creature());
    EXPECT_TRUE(Target->HeroPactManager()->PactEffects().empty());
    EXPECT_FALSE(Initiator->Creature()->Stealth()->IsStealthedAgainstCreature(Target->Creature()));
}

TEST_F(PactTest, PartnersAreScoutedWhereverTheyGo) {
    PactEffectConfig config;
    config.Type = Kind::SimpleEffect;
    config.SimpleEffectType = SimplePersistentEffectType::PactScoutTarget;
    config.AffectsTargetHero = true;
    config.ExpiryConditions = {{Expiry::PactMemberDies, 0}};
    Conclude(config);
    const Scout* scout = Target->Scout();
    EXPECT_TRUE(scout->HasScoutedPos(At(0, 0)));
    EXPECT_TRUE(Initiator->Scout()->ScoutedPositions().IsEmpty());
    // The move comes before the death, so the clean-up must cover the tiles scouted at the new
    // place as well as those at the old one.
    Initiator->Creature()->SnapPosition(At(3, 2), false);
    Initiator->BaseHeroPactManager()->DeathBegin();
    EXPECT_TRUE(scout->ScoutedPositions().IsEmpty());
}

TEST_F(PactTest, BreakingStrikesWhoBrokeIt) {
    PactEffectConfig config;
    config.Type = Kind::PactBreakStatusEffect;
    config.ActivationTime = PactEffectTime::OnBreak;
    config.BreakConditions = {{Expiry::AttackPactMember, 0}};
    config.ExpiryConditions = {{Expiry::PactMemberDies, 0}};
    // There is no config to write to until it is emplaced, and the lines below write through it.
    config.BreakEffectConfig.emplace();
    config.BreakEffectConfig->Type = Kind::CharacterStats;
    config.BreakEffectConfig->StatChanges = {{Stat::Fight, -1}};
    const int fight = StatOf(Target, Stat::Fight);

    Conclude(config);
    // A death meets the expiry condition, not the break condition, so the pact goes without the -1
    // on Fight.
    Target->BaseHeroPactManager()->DeathBegin();
    EXPECT_TRUE(Target->HeroPactManager()->PactEffects().empty());
    EXPECT_EQ(StatOf(Target, Stat::Fight), fight) << "an expiry strikes nobody";

    Conclude(config);
    // Target opens the fight and so breaks the pact: its Fight falls by 1 while Initiator keeps
    // its own.
    Target->BaseHeroPactManager()->PreCombat(Initiator->Creature());
    EXPECT_EQ(StatOf(Target, Stat::Fight), fight - 1);
    EXPECT_EQ(StatOf(Initiator, Stat::Fight), fight);
}

TEST_F(PactTest, AStatIsLentAndReturned) {
    PactEffectConfig config;
    config.Type = Kind::PactBorrowHighestStat;
    config.ExpiryConditions = {{Expiry::PactMemberDies, 0}};
    // One reading serves as the starting value for both heroes, so they must begin with equal
    // Wits.
    const int wits = StatOf(Target, Stat::Wits);
    Conclude(config, Stat::Wits);
    EXPECT_EQ(StatOf(Initiator, Stat::Wits), wits + 1);
    EXPECT_EQ(StatOf(Target, Stat::Wits), wits - 1);
    Target->BaseHeroPactManager()->DeathBegin();
    EXPECT_EQ(StatOf(Initiator, Stat::Wits), wits);
    EXPECT_EQ(StatOf(Target, Stat::Wits), wits);
}

TEST_F(PactTest, TimedPactsActOnWhoseTimeHasCome) {
    PactEffectConfig config;
    config.Type = Kind::StatTickEffect;
    config.ActivationTime = PactEffectTime::Dawn;
    config.AffectsTargetHero = true;
    config.StatChanges = {{Stat::Prestige, 2}};
    Conclude(config);
    const int prestige = StatOf(Target, Stat::Prestige);
    // Neither nightfall nor a Day sent with false is a dawn to the pact; the Day sent with true
    // pays the 2.
    TurnManager::Message::PhaseStart::Send(PhaseType::Night, true);
    TurnManager::Message::PhaseStart::Send(PhaseType::Day, false);
    EXPECT_EQ(StatOf(Target, Stat::Prestige), prestige);
    TurnManager::Message::PhaseStart::Send(PhaseType::Day, true);
    EXPECT_EQ(StatOf(Target, Stat::Prestige), prestige + 2);
}

TEST_F(PactTest, UnknownKindsAreRefused) {
    EXPECT_EQ(Conclude({}), nullptr);
    EXPECT_TRUE(Target->HeroPactManager()->PactEffects().empty());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

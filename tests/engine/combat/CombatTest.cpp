#include "engine/combat/Combat.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/ai/planning/CombatForecast.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/CombatRollResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/presenter/CombatDriver.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Kind = PersistentEffectType;
using Stat = CreatureStatsType;

StatusEffectConfig EffectOf(Kind type, StatusEffectContext context = StatusEffectContext::All) {
    StatusEffectConfig config;
    config.Type = type;
    config.Context = context;
    return config;
}

// Runs up to a state of the combat, like a screen that never lets it end.
class HoldAt {
public:
    explicit HoldAt(CombatState state) : _state(state) {
        _messages.Add<CombatDriver::Message::StartCombatState>(this, &HoldAt::OnStartCombatState);
    }
    TransactionPtr Held;

private:
    void OnStartCombatState(CombatState state, TransactionPtr stateTransaction) {
        if (state != _state) return;
        stateTransaction->Accept();
        Held = stateTransaction;
    }

    CombatState _state;
    Common::MessageRegister _messages;
};

class CombatTest : public testing::Test {
protected:
    void Attack(Creature* attacker, const Creature* defender) {
        Match.GiveTurn(attacker);
        Match.MoveTo(attacker, defender->MapPos());
    }

    TestMatch Match{{". . . .", " . . .", ". . . ."}};
    Combat* Fight = Match->Combat();
};

TEST_F(CombatTest, GoesFromEventToEvent) {
    Creature* hero = Match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 2}});
    Creature* bane = Match.AddBane(TestMatch::At(1, 0), {{Stat::Fight, 1}});
    Match->NetworkGameEventManager()->SetEnableJournal(true);
    Attack(hero, bane);

    std::vector<std::string> names;
    for (const NetworkGameEventPtr& event : Match->NetworkGameEventManager()->Journal())
        if (event->Class().Name().find("Combat") != std::string::npos) names.push_back(event->Class().Name());
    std::vector<std::string> expected;
    for (int state = 0; state < 5; ++state) {
        expected.push_back("AdvanceToNextCombatState");
        expected.push_back("CompleteCombatState");
    }
    expected.push_back("CombatResolve");
    EXPECT_EQ(names, expected);
    EXPECT_FALSE(Fight->InCombat());
    EXPECT_TRUE(hero->IsIdle());
    EXPECT_EQ(hero->CurrentDiceRollConfig(), nullptr);
}

TEST_F(CombatTest, TheWinnerMovesOn) {
    Creature* hero = Match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 40}});
    Creature* bane = Match.AddBane(TestMatch::At(1, 0), {{Stat::Fight, 1}});
    Attack(hero, bane);
    EXPECT_TRUE(bane->CreatureStats()->IsDead());
    EXPECT_EQ(bane->CreatureStats()->Killer(), hero);
    EXPECT_EQ(hero->LastCombatResult(), CombatResult::Result::Victory);
    EXPECT_EQ(hero->MapPos(), TestMatch::At(1, 0));
}

TEST(DicePoolsTest, FollowStatsRotAndEffects) {
    StatusEffectConfig strong = EffectOf(Kind::CharacterStats, StatusEffectContext::Combat);
    strong.StatChanges = {{Stat::Fight, 2}};
    StatusEffectConfig frightful = EffectOf(Kind::EnemyPenalty, StatusEffectContext::Combat);
    frightful.StatChanges = {{Stat::Fight, -1}};
    StatusEffectConfig handicapped = EffectOf(Kind::DiceBuff);
    handicapped.DiceBuff.ExtraDiceCount = -9;
    StatusEffectConfig armed = EffectOf(Kind::DiceBuff, StatusEffectContext::Combat);
    armed.DiceBuff.ExtraLockedDice = {DiceSymbol::Sword, DiceSymbol::Shield};
    StatusEffectConfig explosive = EffectOf(Kind::DiceBuff, StatusEffectContext::Combat);
    explosive.DiceBuff.ExtraLockedDice = explosive.DiceBuff.ExplodingDice = {DiceSymbol::Sword};
    StatusEffectConfig notorious = EffectOf(Kind::DiceBuff, StatusEffectContext::Combat);
    notorious.DiceBuff.DiceBuffDelegateType = StatusEffectDiceBuffDelegateType::Butcher;
    StatusEffectConfig evasive = EffectOf(Kind::SpecialStatus);
    evasive.SpecialStatusTypes = {SpecialStatusType::Evade};
    const struct {
        const char* Name;
        int AttackerRot, DefenderRot;
        std::vector<StatusEffectConfig> Attackers, Defenders;
        int AttackerDice, DefenderDice;
    } cases[] = {{"Fight", 0, 0, {}, {}, 3, 3},
                 {"More Rot", 4, 1, {}, {}, 4, 3},
                 {"Less Rot", 2, 4, {}, {}, 3, 5},
                 {"Equal Rot", 2, 2, {}, {}, 3, 3},
                 {"One without Rot", 4, 0, {}, {}, 3, 3},
                 {"Stronger in combat", 0, 0, {strong}, {}, 5, 3},
                 {"Penalty for the enemy", 0, 0, {frightful}, {}, 3, 2},
                 {"No fewer than none", 0, 0, {}, {handicapped}, 3, 0},
                 {"Locked dice", 0, 0, {}, {armed}, 3, 5},
                 {"A locked die that explodes", 0, 0, {explosive}, {}, 5, 3},
                 {"A price on the defender's head", 0, 0, {notorious}, {notorious}, 3, 5},
                 {"Evading with Wits", 0, 0, {}, {evasive}, 3, 2}};
    const auto countDice = [](const Creature* fighter) {
        const BaseDiceRollConfig& dice = *fighter->CurrentDiceRollConfig();
        return dice.UnrolledCount() + dice.PendingExplodeCount() + int(dice.ExtraLockedDice().size());
    };
    for (const auto& testCase : cases) {
        TestMatch match;
        match.Config().CorruptedRot = 100;
        Creature* attacker = match.AddHero(TestMatch::At(0, 0), {{Stat::Rot, testCase.AttackerRot}});
        Creature* defender = match.AddHero(TestMatch::At(1, 0), {{Stat::Rot, testCase.DefenderRot}});
        for (const StatusEffectConfig& effect : testCase.Attackers) attacker->AddStatusEffect(effect);
        for (const StatusEffectConfig& effect : testCase.Defenders) defender->AddStatusEffect(effect);
        defender->Hero()->ApplyBounty(BountyLevel::Fugitive);
        const CombatForecast forecast = CombatForecast::Of(*attacker, *defender);
        EXPECT_EQ(forecast.Attacker.Dice, testCase.AttackerDice) << testCase.Name;
        EXPECT_EQ(forecast.Defender.Dice, testCase.DefenderDice) << testCase.Name;
        const auto [less, more] = std::minmax(testCase.AttackerRot, testCase.DefenderRot);
        EXPECT_EQ(forecast.Attacker.FromRot + forecast.Defender.FromRot, less < more ? less : 0)
            << testCase.Name;
        const HoldAt hold(CombatState::CombatVisualization);
        attacker->StartCombat(defender, nullptr);
        match.Settle();
        ASSERT_TRUE(hold.Held) << testCase.Name;
        EXPECT_EQ(countDice(attacker), testCase.AttackerDice) << testCase.Name;
        EXPECT_EQ(countDice(defender), testCase.DefenderDice) << testCase.Name;
    }
}

TEST_F(CombatTest, AForecastKnowsOfFirstBlowsAndPardonsAndChangesNothing) {
    Creature* hero = Match.AddHero(TestMatch::At(1, 1), {{Stat::Prestige, 4}});
    Creature* king = Match.AddKing({{Stat::Body, 4}, {Stat::Health, 4}});
    CombatForecast forecast = CombatForecast::Of(*hero, *king);
    EXPECT_EQ(forecast.HitsToKill, 4);
    EXPECT_TRUE(forecast.MakesTraitor);

    StatusEffectConfig bow = EffectOf(Kind::PreCombatOpponentEffect);
    bow.PreCombatOpponentEffectDelegateType = StatusEffectPreCombatOpponentEffectDelegateType::RiverHeroPower;
    StatusEffectConfig pardon = EffectOf(Kind::SimpleEffect);
    pardon.SimpleEffectType = SimplePersistentEffectType::BountyImmunity;
    for (const StatusEffectConfig& effect : {bow, pardon}) hero->AddStatusEffect(effect);
    Match.AddCard({}, hero);
    forecast = CombatForecast::Of(*hero, *king);
    EXPECT_EQ(forecast.HitsToKill, 3);
    EXPECT_FALSE(forecast.MakesTraitor);
    EXPECT_EQ(forecast.Attacker.CardsToBurn, 1);
    EXPECT_EQ(hero->CreatureStats()->Prestige(), 4);
    EXPECT_EQ(king->CreatureStats()->Health(), 4);
    EXPECT_FALSE(hero->IsInCombat());
}

TEST_F(CombatTest, AForecastKnowsWhatTheKillBrings) {
    Creature* hero = Match.AddHero(TestMatch::At(1, 1), {{Stat::Prestige, 4}});
    Creature* rival = Match.AddHero(TestMatch::At(2, 1));
    Creature* bane = Match.AddBane(TestMatch::At(1, 2));
    const auto reward = [&](Creature* victim) {
        const CombatForecast forecast = CombatForecast::Of(*hero, *victim);
        return std::pair(forecast.PrestigeForKill, forecast.GoldForKill);
    };
    EXPECT_EQ(reward(rival), std::pair(1, 0));
    rival->Hero()->ApplyBounty(BountyLevel::Fugitive);
    EXPECT_EQ(reward(rival), std::pair(3, 6));
    EXPECT_EQ(rival->Hero()->Bounty()->Level(), BountyLevel::Fugitive);
    EXPECT_EQ(reward(bane), std::pair(1, 0));
    hero->CreatureStats()->SetStat(Stat::Rot, 5);
    EXPECT_EQ(reward(bane), std::pair(0, 0));
}

// The attack ends the pacts between the two before any die is thrown.
TEST(CombatForecastTest, CountsWhatAnEndedPactGivesBack) {
    for (const Stat lent : {Stat::Body, Stat::Fight}) {
        TestMatch match;
        Creature* hero = match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 4}});
        Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 4}});
        const auto expectation = [&] {
            const CombatForecast forecast = CombatForecast::Of(*hero, *other);
            return std::tuple(forecast.Attacker.Dice, forecast.Defender.Dice, forecast.HitsToKill);
        };
        const auto withoutPact = expectation();
        PactEffectConfig loan;
        loan.Type = PersistentEffectType::PactBorrowHighestStat;
        loan.ExpiryConditions = {{StatusEffectExpiryType::AttackPactMember, 0}};
        const PactEffectOptionalData lentStat{lent};
        for (int loans = 0; loans < 2; ++loans) {
            PlayedCardData play;
            play.Card = match.AddCard({});
            play.SourceBaseCreature = hero;
            ASSERT_TRUE(other->Hero()->AddPact(loan, &play, &lentStat));
        }
        EXPECT_EQ(expectation(), withoutPact) << NameOf(lent);
        EXPECT_EQ(other->Hero()->HeroPactManager()->PactEffects().size(), 2u);
    }
}

// By day three of six sides hit, one of them explodes, and one blocks.
TEST(CombatForecastTest, KnowsTheChancesOfTheDice) {
    const struct {
        int OwnDice, OtherDice, OtherHealth;
        double Kills, DrivesBack, Dies;
        bool ExplodesBySpirit = false;
    } cases[] = {{1, 0, 1, 1 / 2., 0, 0},
                 {1, 0, 2, 1 / 12., 5 / 12., 0},
                 {1, 0, 2, 0, 1 / 2., 0, true},
                 {1, 1, 1, 1 / 6., 0, 5 / 12.},
                 {0, 1, 1, 0, 0, 1 / 2.}};
    for (const auto& fight : cases) {
        TestMatch match;
        const GameplayModifierEngineData luck;
        GameplayModifierBooleanEngineData bySpirit;
        bySpirit.Type = GameplayModifierBooleanType::ExplodePool;
        bySpirit.Value = fight.ExplodesBySpirit;
        Game::Instance()->ChangeGameplayOption(&luck, &bySpirit);
        Creature* hero = match.AddHero(TestMatch::At(0, 0),
                                       {{Stat::Fight, fight.OwnDice}, {Stat::Health, 1}, {Stat::Spirit, 0}});
        Creature* other = match.AddHero(TestMatch::At(1, 0),
                                        {{Stat::Fight, fight.OtherDice}, {Stat::Health, fight.OtherHealth}});
        const CombatForecast forecast = CombatForecast::Of(*hero, *other);
        EXPECT_NEAR(forecast.ChanceToKillAndLive, fight.Kills, 0.05)
            << fight.OwnDice << " against " << fight.OtherDice;
        EXPECT_NEAR(forecast.ChanceToDriveBack, fight.DrivesBack, 0.05)
            << fight.OwnDice << " against " << fight.OtherDice;
        EXPECT_NEAR(forecast.ChanceToDie, fight.Dies, 0.05)
            << fight.OwnDice << " against " << fight.OtherDice;
    }
}

TEST(CombatForecastTest, CountsTheHealthThatASurvivorLoses) {
    for (const auto& [health, lost] : {std::pair(1, 0.), std::pair(2, 5 / 11.)}) {
        TestMatch match;
        Creature* hero =
            match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 0}, {Stat::Health, health}, {Stat::Spirit, 0}});
        Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 1}});
        EXPECT_NEAR(CombatForecast::Of(*hero, *other).HealthLost, lost, 0.05) << health;
    }
}

// The opponent's cards are hidden, so the forecast takes them for the best.
TEST(CombatForecastTest, WarnsOfTheCardsThatTheOpponentCanBurn) {
    TestMatch match;
    Creature* hero = match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 0}, {Stat::Health, 2}});
    Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 2}});
    const double withoutCards = CombatForecast::Of(*hero, *other).ChanceToDieByCards;
    EXPECT_EQ(withoutCards, CombatForecast::Of(*hero, *other).ChanceToDie);
    for (int card = 0; card < 2; ++card) match.AddCard({}, other);
    EXPECT_GT(CombatForecast::Of(*hero, *other).ChanceToDieByCards, 0.99);
}

TEST(CombatForecastTest, CountsTheOwnCardsThatHit) {
    for (const auto& [symbol, chance] : {std::pair(DiceSymbol::Sword, 1.), std::pair(DiceSymbol::Rot, 0.5)}) {
        TestMatch match;
        Creature* hero = match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 1}, {Stat::Spirit, 0}});
        Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 0}, {Stat::Health, 1}});
        CardDefinition card;
        card.OriginalSymbol = symbol;
        match.AddCard(card, hero);
        const CombatForecast forecast = CombatForecast::Of(*hero, *other);
        EXPECT_NEAR(forecast.ChanceToKillAndLive, 0.5, 0.05);
        EXPECT_NEAR(forecast.ChanceToKillByCards, chance, 0.05);
    }
}

// A burnt card that hits takes the place of a die that might have been a shield.
TEST(CombatForecastTest, TheCardsThatServeBestAreBurnt) {
    TestMatch match;
    Creature* hero = match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 6}, {Stat::Health, 1}});
    Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 3}, {Stat::Health, 1}});
    CardDefinition card;
    card.OriginalSymbol = DiceSymbol::Sword;
    for (int count = 0; count < 4; ++count) match.AddCard(card, hero);
    const CombatForecast forecast = CombatForecast::Of(*hero, *other);
    EXPECT_EQ(forecast.ChanceToKillByCards, forecast.ChanceToKillAndLive);
    card.OriginalSymbol = DiceSymbol::Shield;
    match.AddCard(card, hero);
    EXPECT_GT(CombatForecast::Of(*hero, *other).ChanceToKillByCards, forecast.ChanceToKillAndLive + 0.05);
}

TEST(CombatForecastTest, ACardMoreNeverLowersTheChance) {
    TestMatch match;
    Creature* hero = match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, 6}, {Stat::Health, 1}});
    Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 3}, {Stat::Health, 2}});
    double before = CombatForecast::Of(*hero, *other).ChanceToKillAndLive + 0.05;
    for (int cards = 1; cards <= 6; ++cards) {
        CardDefinition card;
        card.OriginalSymbol = DiceSymbol::Shield;
        match.AddCard(card, hero);
        const double chance = CombatForecast::Of(*hero, *other).ChanceToKillByCards;
        EXPECT_GE(chance, before) << cards;
        before = chance;
    }
}

// Poison takes a heart for the way, whether he moves onto the tile or turns back.
TEST(CombatForecastTest, WhomTheWayAfterTheFightKillsIsForetoldToDie) {
    for (const auto& [dice, health, dies] :
         {std::tuple(9, 1, 1.), std::tuple(9, 2, 0.), std::tuple(0, 1, 1.)}) {
        TestMatch match;
        Creature* hero = match.AddHero(TestMatch::At(0, 0), {{Stat::Fight, dice}, {Stat::Health, health}});
        Creature* other = match.AddHero(TestMatch::At(1, 0), {{Stat::Fight, 0}, {Stat::Health, 1}});
        StatusEffectConfig poison = EffectOf(Kind::SpecialStatus);
        poison.SpecialStatusTypes = {SpecialStatusType::Poisoned};
        hero->AddStatusEffect(poison);
        EXPECT_NEAR(CombatForecast::Of(*hero, *other).ChanceToDie, dies, 0.01) << dice << ' ' << health;
    }
}

// All dice explode, and whoever misses loses the die to the other.
TEST_F(CombatTest, EveryRollEnds) {
    StatusEffectConfig explodes = EffectOf(Kind::DiceBuff);
    explodes.DiceBuff.ExplodingDice = {DiceSymbol::Rot, DiceSymbol::Shield, DiceSymbol::Moon,
                                       DiceSymbol::Sun, DiceSymbol::Sword,  DiceSymbol::WyldTree};
    Creature* heroes[] = {Match.AddHero(TestMatch::At(0, 0)), Match.AddHero(TestMatch::At(1, 0))};
    for (Creature* hero : heroes) {
        hero->AddStatusEffect(explodes);
        hero->AddStatusEffect(EffectOf(Kind::RerollOpponentMissedDice));
    }
    Attack(heroes[0], heroes[1]);
    EXPECT_FALSE(Fight->InCombat());
    EXPECT_GT(heroes[0]->LastCombatResult(), CombatResult::Result::None);
}

TEST_F(CombatTest, AScreenHoldsAStateForAsLongAsItNeeds) {
    Creature* attacker = Match.AddHero(TestMatch::At(0, 0));
    const Creature* defender = Match.AddHero(TestMatch::At(1, 0));
    const HoldAt hold(CombatState::CardBurning);
    Attack(attacker, defender);
    EXPECT_EQ(Fight->CombatState(), CombatState::CardBurning);
    EXPECT_FALSE(attacker->CurrentDiceRollConfig()->DiceLaunched());
    hold.Held->Complete();
    Match.Settle();
    EXPECT_FALSE(Fight->InCombat());
}

// A modified game might raise its events in any order, and in another's fight.
TEST(CombatStepTest, EachCountsOnlyInItsTurnAndFromWhoeverLeadsTheFight) {
    using namespace NetworkGameEvents;
    const struct {
        CombatState Shown;
        bool MayComplete, MayRoll;
    } cases[] = {{CombatState::BattlePrep, true, false},
                 {CombatState::CombatVisualization, true, false},
                 {CombatState::CardBurning, true, true},
                 {CombatState::DiceRolling, false, true},
                 {CombatState::Resolution, true, true}};
    for (const auto& [shown, mayComplete, mayRoll] : cases) {
        TestMatch match;
        Creature* hero = match.AddHero(TestMatch::At(0, 0));
        const Creature* rival = match.AddHero(TestMatch::At(1, 0));
        const HoldAt hold(shown);
        match.GiveTurn(hero);
        match.MoveTo(hero, rival->MapPos());
        ASSERT_EQ(match->Combat()->CombatState(), shown);
        const auto counts = [&](const auto& kind, PlayerId from, const auto&... parameters) {
            NetworkGameEvent event(kind, {EventParameter::Of(parameters)...});
            event.FromPlayer = from;
            return IsFromRightfulSender(event, false);
        };
        for (const PlayerId from : {PlayerId::Player1, PlayerId::Player2}) {
            const bool leads = from == PlayerId::Player1;
            const InstanceId dicer = hero->InstanceId();
            EXPECT_EQ(counts(CompleteCombatState::Class(), from), leads && mayComplete) << NameOf(shown);
            EXPECT_EQ(counts(QuickRollDice::Class(), from, dicer, 3, false), leads && mayRoll);
            EXPECT_FALSE(counts(ResolveDie::Class(), from, dicer, InstanceId(), false, DiceSymbol::Sword));
            EXPECT_FALSE(counts(AdvanceToNextCombatState::Class(), from));
            EXPECT_FALSE(counts(RemoteCombatantReadyToAdvance::Class(), from, shown));
            EXPECT_FALSE(counts(CombatResolve::Class(), from, CombatRollResult(), CombatRollResult()));
            EXPECT_FALSE(counts(AdvanceToNextPerilState::Class(), from));
        }
    }
}

TEST_F(CombatTest, AnAbortedCombatIsForgotten) {
    Creature* attacker = Match.AddHero(TestMatch::At(0, 0));
    const Creature* defender = Match.AddHero(TestMatch::At(1, 0));
    const HoldAt hold(CombatState::DiceRolling);
    for (const bool isTornFromItsFlow : {false, true}) {
        Attack(attacker, defender);
        ASSERT_TRUE(Fight->InCombat());
        if (isTornFromItsFlow)
            GameFlowTransaction::Create(GameFlowTransactionType::KingPlayCards)->Complete();
        Game::Instance()->AbortCurrentGameFlow(SimpleTransaction::Create());
        Match.Settle();
        EXPECT_FALSE(Fight->InCombat());
        for (const Creature* fighter : {static_cast<const Creature*>(attacker), defender}) {
            EXPECT_TRUE(fighter->IsIdle());
            EXPECT_EQ(fighter->CurrentDiceRollConfig(), nullptr);
            EXPECT_EQ(fighter->CreatureStats()->Health(), 5);
        }
    }
}

// A player who leaves the match in a fight ends that fight, and not the turn of his opponent.
TEST_F(CombatTest, TheHumanOnTurnActsOnAfterAnAbortedCombat) {
    Creature* attacker = Match.AddHero(TestMatch::At(0, 0));
    const Creature* defender = Match.AddHero(TestMatch::At(1, 0));
    Match->TurnManager()->SetEnabled(true);
    Match.GiveTurn(attacker);
    const HoldAt hold(CombatState::DiceRolling);
    Match.MoveTo(attacker, defender->MapPos());
    ASSERT_TRUE(Fight->InCombat());
    Common::MessageLog<LocalPlayer::Message::PrepareToTakeAction> actions;
    Game::Instance()->AbortCurrentGameFlow(SimpleTransaction::Create());
    Match.Settle();
    EXPECT_EQ(actions.Names.size(), 1u);
}

TEST_F(CombatTest, WhoeverHasNowhereToGoDies) {
    Creature* hero = Match.AddHero(TestMatch::At(2, 0), {{Stat::Fight, 30}});
    Creature* cornered =
        Match.AddBane(TestMatch::At(3, 0), {{Stat::Fight, 1}, {Stat::Body, 99}, {Stat::Health, 99}});
    EXPECT_TRUE(CombatForecast::Of(*hero, *cornered).IsCornered);
    Attack(hero, cornered);
    EXPECT_TRUE(cornered->CreatureStats()->IsDead());
    EXPECT_EQ(cornered->CreatureStats()->HealthChangeSource(), CreatureHealthChangeSource::Routed);
    EXPECT_EQ(hero->MapPos(), TestMatch::At(3, 0));
}

TEST_F(CombatTest, TheDeathOfTheKingEndsTheMatch) {
    Creature* hero = Match.AddHero(TestMatch::At(1, 1), {{Stat::Fight, 60}});
    Creature* king = Match.AddKing({{Stat::Fight, 1}});
    Match.GiveTurn(hero);
    hero->StartCombat(king, nullptr);
    Match.Settle();
    EXPECT_TRUE(king->CreatureStats()->IsDead());
    EXPECT_EQ(Match->State(), GameState::End);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

#include "engine/cards/CardType.h"
#include "engine/combat/PerilChallenge.h"

#include <gtest/gtest.h>

#include "engine/ai/planning/PerilForecast.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/effects/StatusEffectManager.h"
#include "tests/engine/CardPlaces.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum DiceSymbol;
using Stat = CreatureStatsType;

class PerilChallengeTest : public testing::Test {
protected:
    // A card from the top of its deck lies on the tile. It takes 1 Health for each symbol that isn't matched.
    Peril* LayPeril(std::vector<DiceSymbol> symbols, CardType type = CardType::Trickery,
                    CardEffectType effect = CardEffectType::DamagePerFailedPerilSymbol) {
        CardDefinition definition;
        definition.AssetIdString = "Peril" + std::to_string(++PerilCount);
        definition.Type = type;
        definition.DeckCount = type == CardType::PalacePeril ? 0 : 2;
        definition.PerilStat = Stat::Wits;
        definition.PerilSymbols = std::move(symbols);
        definition.Effects.emplace_back().Type = effect;
        const Card* record = Match.AddRecord(Card(definition));
        DeckManager* decks = Match->DeckManager();
        decks->Setup({record}, false, Match->SyncRandom());
        const Deck* deck = decks->GetDeck(type);
        Card* card = deck ? DrawFrom(deck)
                          : decks->CreateTemporaryCard(record->AssetId, Match->GenerateSyncInstanceId());
        Place->AddPeril(card, Hero->TurnTaker(), Match->GenerateSyncInstanceId(), {});
        return Place->Peril();
    }
    static Card* DrawFrom(const Deck* deck) {
        DeckManager* decks = BaseGame::Instance()->DeckManager();
        const InstanceId topCard = deck->Cards().front()->InstanceId();
        decks->DrawCardAsAuthority(topCard, PlayerId::Player1);
        return decks->TakeDrawnCardAsClient(topCard, PlayerId::Player1);
    }
    static void AddEffect(Peril& peril, const StatusEffectConfig& effect) {
        PlayedCardData played;
        played.Card = peril.Card();
        peril.AddStatusEffect(effect, &played);
    }
    void Face() {
        Match.GiveTurn(Hero);
        Match.MoveTo(Hero, Place->MapPos());
    }
    int Health() const { return Hero->CreatureStats()->Health(); }

    TestMatch Match;
    int PerilCount = 0;
    Creature* Hero = Match.AddHero(TestMatch::At(0, 0));
    Tile* Place = TestMatch::Tile(TestMatch::At(1, 0));
};

TEST_F(PerilChallengeTest, EveryDieFillsTheFirstOpenSlotWithItsSymbol) {
    const struct {
        std::vector<DiceSymbol> Peril, Dice;
        int FailAmount;
    } cases[] = {{{Sword, Sword, Sun}, {Sword, Moon, Sword}, 1},
                 {{Sword, Sword, Sun}, {Sun, Sword, Sword, Sword}, 0},
                 {{Moon}, {Sun, Sun}, 1},
                 {{Moon, Moon}, {}, 2}};
    for (const auto& testCase : cases) {
        PerilChallenge challenge(Hero->Hero()->Player(), PhaseType::Day, LayPeril(testCase.Peril), nullptr);
        DiceRollConfig* dice = DiceRollConfig::CreatePerilsDiceConfig(&challenge, Hero, PhaseType::Day, true);
        dice->AddDice(DiceSource::Wits, CombatantType::PrimaryCombatant, 9);
        dice->DiceRolled(9, false);
        for (const DiceSymbol symbol : testCase.Dice)
            dice->ResolveDie(InstanceId::Invalid, false, symbol, SimpleTransaction::Create());
        EXPECT_EQ(challenge.CalculateFailAmount(), testCase.FailAmount);
        EXPECT_EQ(dice->IsFinished(), testCase.FailAmount == 0);
        Place->RemovePeril();
    }
}

// A Tree explodes: where it fills no slot, the die is as good as thrown again.
TEST_F(PerilChallengeTest, AForecastKnowsTheDiceAndTheExactChance) {
    StatusEffectConfig sun;
    sun.Type = PersistentEffectType::DiceBuff;
    sun.Context = StatusEffectContext::Perils;
    sun.DiceBuff.ExtraLockedDice = {Sun};
    const struct {
        std::vector<DiceSymbol> Peril;
        int Wits;
        bool HasLockedSun;
        double Chance;
    } cases[] = {{{Sun}, 3, false, 61 / 125.},
                 {{Sun, Moon}, 2, false, 2 / 25.},
                 {{Sun, Moon}, 1, false, 0},
                 {{WyldTree, Sun}, 1, false, 1 / 30.},
                 {{Sun, Moon, Moon}, 2, true, 1 / 25.},
                 {{Sun}, 1, true, 1}};
    for (const auto& testCase : cases) {
        Hero->CreatureStats()->SetStat(Stat::Wits, testCase.Wits);
        if (testCase.HasLockedSun) Hero->AddStatusEffect(sun);
        LayPeril(testCase.Peril);
        const PerilForecast forecast = PerilForecast::Of(*Hero, *Place);
        EXPECT_EQ(forecast.Dice, testCase.Wits);
        EXPECT_EQ(forecast.OpenSymbols.size(), testCase.Peril.size() - size_t(testCase.HasLockedSun));
        EXPECT_NEAR(forecast.Chance, testCase.Chance, 1e-9);
        EXPECT_EQ(Hero->MapPos(), TestMatch::At(0, 0));
        Place->RemovePeril();
        if (testCase.HasLockedSun) Hero->StatusEffectManager()->Reset();
    }
}

TEST_F(PerilChallengeTest, AForecastWithCardsBurnsThoseThatFit) {
    Hero->CreatureStats()->SetStat(Stat::Wits, 2);
    LayPeril({Sun, Moon});
    const std::pair<DiceSymbol, double> hand[] = {{Sword, 2 / 25.}, {Sun, 1 / 5.}, {Sun, 1 / 5.}, {Moon, 1}};
    for (const auto& [symbol, chance] : hand) {
        CardDefinition definition;
        definition.OriginalSymbol = symbol;
        Match.AddCard(definition, Hero);
        const PerilForecast forecast = PerilForecast::Of(*Hero, *Place);
        EXPECT_NEAR(forecast.Chance, 2 / 25., 1e-9);
        EXPECT_NEAR(forecast.ChanceWithCards, chance, 1e-9);
    }
}

// The only die must be a Tree, which brings the one for the Sun.
TEST_F(PerilChallengeTest, AForecastKeepsACardWhoseDieIsNeeded) {
    Hero->CreatureStats()->SetStat(Stat::Wits, 1);
    LayPeril({WyldTree, Sun});
    CardDefinition definition;
    definition.OriginalSymbol = Sun;
    Match.AddCard(definition, Hero);
    EXPECT_NEAR(PerilForecast::Of(*Hero, *Place).ChanceWithCards, 1 / 30., 1e-9);

    // A burnt Tree brings it, too, but then it is thrown: the Sun's card can't take its place.
    definition.OriginalSymbol = WyldTree;
    Match.AddCard(definition, Hero);
    EXPECT_NEAR(PerilForecast::Of(*Hero, *Place).ChanceWithCards, 1 / 5., 1e-9);
}

TEST_F(PerilChallengeTest, ACardHelpsOnlyWhereTheOtherSymbolsCanStillBeMatched) {
    const struct {
        std::vector<DiceSymbol> Peril;
        CardEffectType Effect;
        bool Helps;
    } cases[] = {{{Sun, Moon}, CardEffectType::ForcedRetreat, true},
                 {{Sun, Moon, Sword}, CardEffectType::ForcedRetreat, false},
                 {{Sun, Moon, Sword}, CardEffectType::DamagePerFailedPerilSymbol, true},
                 {{Sun, Moon, WyldTree}, CardEffectType::ForcedRetreat, true},
                 {{Moon}, CardEffectType::DamagePerFailedPerilSymbol, false}};
    CardDefinition definition;
    definition.OriginalSymbol = Sun;
    const Card& sun = *Match.AddCard(definition, Hero);
    for (const auto& testCase : cases) {
        Peril* peril = LayPeril(testCase.Peril, CardType::Trickery, testCase.Effect);
        PerilChallenge challenge(Hero->Hero()->Player(), PhaseType::Day, peril, nullptr);
        DiceRollConfig* dice = DiceRollConfig::CreatePerilsDiceConfig(&challenge, Hero, PhaseType::Day, true);
        dice->AddDice(DiceSource::Wits, CombatantType::PrimaryCombatant, 2);
        EXPECT_EQ(PerilForecast::IsHelpedBy(sun, challenge, *dice), testCase.Helps);
        Place->RemovePeril();
    }
}

TEST_F(PerilChallengeTest, AForecastKnowsWhatTheStepTakesBeforeThePeril) {
    Hero->CreatureStats()->SetStat(Stat::Health, 2);
    LayPeril({Sun});
    EXPECT_EQ(PerilForecast::Of(*Hero, *Place).ChanceToLive, 1);
    StatusEffectConfig poison;
    poison.Type = PersistentEffectType::SpecialStatus;
    poison.SpecialStatusTypes = {SpecialStatusType::Poisoned};
    Hero->AddStatusEffect(poison);
    const PerilForecast forecast = PerilForecast::Of(*Hero, *Place);
    EXPECT_EQ(forecast.ChanceToLive, forecast.ChanceWithCards);
}

TEST_F(PerilChallengeTest, AForecastKnowsThatThePerilTakesADie) {
    StatusEffectConfig frost;
    frost.Type = PersistentEffectType::EnemyPenalty;
    frost.Context = StatusEffectContext::Perils;
    frost.DiceBuff.ExtraDiceCount = -1;
    Hero->CreatureStats()->SetStat(Stat::Wits, 2);
    AddEffect(*LayPeril({Sun}), frost);
    const PerilForecast forecast = PerilForecast::Of(*Hero, *Place);
    EXPECT_EQ(forecast.Dice, 1);
    EXPECT_NEAR(forecast.Chance, 1 / 5., 1e-9);
}

TEST_F(PerilChallengeTest, WhoeverMatchesAllSymbolsGoesOnUnharmed) {
    Hero->CreatureStats()->SetStat(Stat::Wits, 40);
    LayPeril({Sun, Moon});
    Common::MessageLog<PerilChallenge::Message::Start, PerilChallenge::Message::PreTakePerilEffect,
                       PerilChallenge::Message::Resolve, PerilChallenge::Message::End>
        log;
    Face();
    EXPECT_EQ(log.Names, (std::vector<std::string>{"Start", "Resolve", "End"}));
    EXPECT_EQ(Health(), 5);
    EXPECT_EQ(Hero->MapPos(), Place->MapPos());
    EXPECT_EQ(Match->ActivePerilChallenge(), nullptr);
}

TEST_F(PerilChallengeTest, EachOpenSlotHurts) {
    Hero->CreatureStats()->SetStat(Stat::Wits, 0);
    LayPeril({Sun, Moon, Moon});
    Face();
    EXPECT_EQ(Health(), 2);
    EXPECT_FALSE(Place->HasPeril());
    EXPECT_EQ(Hero->CurrentDiceRollConfig(), nullptr);
}

// However a peril ends, its card is back in its deck's discard pile, and only once.
TEST_F(PerilChallengeTest, ItsCardIsAlwaysInOnePlace) {
    const struct {
        const char* Name;
        std::function<void(Peril*)> End;
    } cases[] = {{"Faced", [this](Peril*) { Face(); }},
                 {"Met off turn",
                  [this](Peril*) {
                      Hero->SetTurnState(TurnState::OffTurn);
                      Hero->PushbackSync({Place->MapPos()}, nullptr, false, CreatureMoveType::Move);
                      Match.Settle();
                  }},
                 {"Lost its symbols", [](Peril* peril) { peril->RemovePerilSymbol(); }},
                 {"Changed tile", [this](Peril*) {
                      Match->TileManager()->SwitchTileType(Place->MapPos(), TileType::Swamp);
                  }}};
    for (const auto& testCase : cases) {
        const Peril* peril = LayPeril({Sun});
        Hero->SnapPosition(TestMatch::At(0, 0), false);
        testCase.End(Place->Peril());
        EXPECT_FALSE(Place->HasPeril()) << testCase.Name;
        EXPECT_EQ(PlaceOf(peril->Card()), "Discarded") << testCase.Name;
    }
}

TEST_F(PerilChallengeTest, ALastingPerilOutlivesAFailure) {
    Hero->CreatureStats()->SetStat(Stat::Wits, 0);
    Peril* peril = LayPeril({Sun});
    StatusEffectConfig lasting;
    lasting.Type = PersistentEffectType::SimpleEffect;
    lasting.SimpleEffectType = SimplePersistentEffectType::PersistentPeril;
    AddEffect(*peril, lasting);
    Face();
    EXPECT_EQ(Health(), 4);
    EXPECT_EQ(Place->Peril(), peril);
    EXPECT_EQ(PlaceOf(peril->Card()), "Peril");
}

TEST_F(PerilChallengeTest, ThePalaceKeepsItsPerilsUntilTheyAreOvercome) {
    Hero->CreatureStats()->SetStat(Stat::Wits, 0);
    LayPeril({Sun}, CardType::PalacePeril);
    Face();
    EXPECT_EQ(Health(), 4);
    EXPECT_TRUE(Place->HasPeril());
    Hero->SnapPosition(TestMatch::At(0, 0), false);
    Hero->CreatureStats()->SetStat(Stat::Wits, 40);
    Face();
    EXPECT_FALSE(Place->HasPeril());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

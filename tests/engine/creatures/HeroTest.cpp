#include "engine/cards/CardType.h"
#include "engine/creatures/Hero.h"

#include <gtest/gtest.h>

#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/StepPrice.h"
#include "engine/effects/kinds/Bounty.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Stat = CreatureStatsType;

class HeroTest : public testing::Test {
protected:
    void Capture(Hero* hero, Tile* settlement) {
        hero->CaptureSettlement(settlement, SettlementOwnerChangeSource::HeroClaim,
                                SimpleTransaction::Create());
    }

    TestMatch _match{{"s . s . s",  //
                      " . S E .",   //
                      ". . . . ."}};
    Hero* _hero = _match.AddHero(_match.At(0, 2))->Hero();
    CreatureStats* _stats = _hero->Creature()->CreatureStats();
};

TEST_F(HeroTest, DawnPaysForSettlementsAndDuskRefillsMagic) {
    for (int settlements = 0; settlements <= 2; ++settlements) {
        _stats->SetStat(Stat::Gold, 0);
        _hero->OnPhaseChange(PhaseType::Day, true);
        EXPECT_EQ(_stats->Gold(), settlements + 1);
        Capture(_hero, _match.Tile(_match.At(settlements * 2, 0)));
    }
    EXPECT_EQ(_hero->CalculateTrickeryDiscount(), 2);
    for (const int magic : {1, 6}) {
        _stats->SetStat(Stat::Magic, magic);
        _hero->OnPhaseChange(PhaseType::Night, true);
        EXPECT_EQ(_stats->Magic(), _stats->Spirit());
    }
    _stats->SetStat(Stat::Gold, 0);
    _hero->OnPhaseChange(PhaseType::Day, false);
    EXPECT_EQ(_stats->Gold(), 0) << "Nothing grows any more once the King is dead";
}

TEST_F(HeroTest, ASettlementCountsForItsNewOwnerOnly) {
    Hero* rival = _match.AddHero(_match.At(4, 2))->Hero();
    Capture(rival, _match.Tile(_match.At(0, 0)));
    Capture(_hero, _match.Tile(_match.At(0, 0)));
    Capture(_hero, _match.Tile(_match.At(0, 0)));
    EXPECT_EQ(_hero->OwnedSettlementCount(), 1);
    EXPECT_EQ(rival->OwnedSettlementCount(), 0);
}

TEST_F(HeroTest, EnteringThePalaceIsACrime) {
    const auto moveTo = [&](int column, int row) {
        _hero->Creature()->SnapPosition(_match.At(column, row), false);
        _hero->EndMove();
    };
    const auto isForetold = [&](int column, int row) {
        return StepBringsBounty(*_hero->Creature(), *_match.Tile(_match.At(column, row)));
    };
    moveTo(0, 1);
    EXPECT_EQ(_hero->Bounty()->Level(), BountyLevel::None);
    EXPECT_TRUE(isForetold(1, 1));
    moveTo(1, 1);
    EXPECT_EQ(_hero->Bounty()->Level(), BountyLevel::Wanted);
    _hero->ClearBounty();
    EXPECT_FALSE(isForetold(2, 1));
    moveTo(2, 1);
    EXPECT_EQ(_hero->Bounty()->Level(), BountyLevel::None) << "Only who comes from outside is noticed";
}

TEST_F(HeroTest, RetreatsStayOutOfThePalaceUntilTheHeroIsInIt) {
    EXPECT_TRUE(_hero->LastResortRetreatTileTypes().empty());
    EXPECT_TRUE(Common::Contains(_hero->ForbiddenRetreatTileTypes(), TileType::KingsPalaceSouth));
    _hero->Creature()->SnapPosition(_match.At(1, 1), false);
    EXPECT_TRUE(Common::Contains(_hero->LastResortRetreatTileTypes(), TileType::KingsPalaceSouth));
    EXPECT_EQ(_hero->ForbiddenRetreatTileTypes(), std::vector{TileType::King});
}

TEST_F(HeroTest, RespawnsInItsCastle) {
    _hero->Creature()->SnapPosition(_match.At(3, 0), false);
    _stats->SetStat(Stat::Health, 0,
                    {.HealthSource = CreatureHealthChangeSource::Quest, .TriggersDeath = false});
    _hero->Respawn(true);
    EXPECT_TRUE(_hero->InCastle());
    EXPECT_EQ(_stats->Health(), _stats->Body());
}

// The hero who is drawn receives the card. A single neighbour has 9 chances in 20, the holder 11.
TEST_F(HeroTest, AFickleCardGoesToWhoIsDrawn) {
    Hero* neighbour = _match.AddHero(_match.At(1, 2))->Hero();
    CardDefinition definition;
    definition.Type = CardType::Item;
    definition.DeckCount = 20;
    const Card fickleThing(definition);
    DeckManager* decks = _match->DeckManager();
    decks->Setup({&fickleThing}, false, _match->SyncRandom());

    int ended = 0, passedOn = 0;
    for (int i = 0; i < 20; ++i) {
        Card* card = decks->PeekNextCardFromDeck(CardType::Item);
        card->SetExcludeFromDeck(true);
        decks->DrawCardAsAuthority(card->InstanceId(), PlayerId::Player1);
        _hero->Creature()->EquipCard(card, {}, {}, 0, nullptr);
        _hero->FickleSwap(card, {neighbour}, SimpleTransaction::Create([&] { ++ended; }));
        const bool isKept = Common::Contains(_hero->Creature()->EquippedCards(), card);
        const bool isPassedOn = Common::Contains(neighbour->Creature()->EquippedCards(), card);
        EXPECT_NE(isKept, isPassedOn);
        passedOn += isPassedOn;
    }
    EXPECT_EQ(ended, 20);
    EXPECT_TRUE(passedOn > 0 && passedOn < 20);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

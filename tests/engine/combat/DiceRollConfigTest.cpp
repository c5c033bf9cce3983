#include "engine/combat/DiceRollConfig.h"

#include <gtest/gtest.h>

#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/players/PlayerManager.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr auto Primary = CombatantType::PrimaryCombatant;

class DiceRollConfigTest : public testing::Test {
protected:
    // A pool in which trees explode.
    DiceRollConfigTest() {
        auto resolver = std::make_unique<DiceRollResolver>(Self, nullptr, PhaseType::Day,
                                                           SymbolResolver({DiceSymbol::WyldTree}));
        Dice = Match->Objects().New<DiceRollConfig>(Self, std::move(resolver), true);
        Self->SetCurrentBaseDiceRollConfig(Dice);
    }

    // The rules of a fighter need a combat; these results are recorded as they are.
    void Resolve(DiceResolution resolution) const {
        Dice->CompleteDieResolution({DiceSymbol::Sword, resolution, -1, RollResolveType::Rolled});
    }

    TestMatch Match;
    Creature* Self = Match.AddHero(TestMatch::At(0, 0));
    DiceRollConfig* Dice = nullptr;
};

TEST_F(DiceRollConfigTest, TellsWhereItsDiceCameFromAndWent) {
    Dice->AddDice(DiceSource::Fight, Primary, 2);
    Dice->AddDice(DiceSource::Rot, Primary, 0);
    Dice->AddDice(DiceSource::Rot, Primary, -1);
    EXPECT_EQ(Dice->UnrolledCount(), 2);
    EXPECT_EQ(Dice->RemoveDice(DiceSource::Card, Primary, 5), 2);
    EXPECT_EQ(Dice->UnrolledCount(), 0);

    DiceRollConfig::ConfigConfirmation expected;
    expected.DicePile[size_t(DiceSource::Fight)] = 2;
    expected.RemovedDice[size_t(DiceSource::Card)] = 2;
    EXPECT_EQ(Dice->Confirmation(), expected);
}

TEST_F(DiceRollConfigTest, RecordsResultsOnlyWhileDiceAreLeft) {
    Resolve(DiceResolution::Hit);
    Dice->AddDice(DiceSource::Fight, Primary, 1);
    Resolve(DiceResolution::Block);
    Resolve(DiceResolution::Miss);
    EXPECT_TRUE(Dice->RollResolver()->HitResults().empty());
    EXPECT_EQ(Dice->RollResolver()->BlockResults().size(), 1u);
}

TEST_F(DiceRollConfigTest, ADieSetAsideForACardComesBackIfTheCardIsRefused) {
    Dice->AddDice(DiceSource::Fight, Primary, 2);
    Dice->DiceRolled(1, false);
    Player* player = Self->Hero()->Player();
    player->BurnCard(Match.AddCard({}, Self));
    EXPECT_EQ(Dice->ReservedForBurningCount(), 0);
    EXPECT_EQ(Dice->UnrolledCount(), 1);
    EXPECT_EQ(player->Cards().size(), 1u);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

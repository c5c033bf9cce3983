#include <gtest/gtest.h>

#include "engine/board/TileStateData.h"
#include "engine/core/SimpleTransaction.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum SettlementFortificationType;
using Names = std::vector<std::string>;

using SettlementLog =
    Common::MessageLog<Tile::Message::SettlementCaptured, Tile::Message::SettlementReleased,
                       Tile::Message::SettlementTerrorised, Tile::Message::SettlementUnterrorised,
                       Tile::Message::SettlementFortified, Tile::Message::SettlementUnfortified>;

struct SettlementCase {
    const char* What;
    bool IsOwned;
    bool IsTerrorised;
    SettlementFortificationType Walls;
    void (*Act)(Tile* settlement, Creature* hero, const TransactionPtr& transaction);
    Names Messages;
    bool IsOwnedAfter;
    bool IsTerrorisedAfter;
    SettlementFortificationType WallsAfter;
    bool CompletesTransaction = true;
};

void Capture(Tile* settlement, Creature* hero, const TransactionPtr& transaction) {
    settlement->CaptureSettlement(hero->Hero(), SettlementOwnerChangeSource::HeroClaim, transaction);
}
void Terrorise(Tile* settlement, Creature* creature, const TransactionPtr& transaction) {
    settlement->TerroriseSettlement(creature, SettlementOwnerChangeSource::BaneTerrorise, transaction);
}
void Rescue(Tile* settlement, Creature* hero, const TransactionPtr& transaction) {
    settlement->UnterroriseSettlement(hero, transaction);
}
void BuildWalls(Tile* settlement, Creature* hero, const TransactionPtr& transaction) {
    settlement->FortifySettlement(hero, UntilNextCapture, transaction);
}
void BuildLastingWalls(Tile* settlement, Creature* hero, const TransactionPtr& transaction) {
    settlement->FortifySettlement(hero, Permanent, transaction);
}

const SettlementCase Cases[] = {
    {"a free settlement is captured", false, false, None, Capture, {"SettlementCaptured"}, true, false, None},
    {"capture takes owner and weak walls",
     true,
     false,
     UntilNextCapture,
     Capture,
     {"SettlementUnfortified", "SettlementReleased", "SettlementCaptured"},
     true,
     false,
     None},
    {"lasting walls and terror outlast a capture",
     true,
     true,
     Permanent,
     Capture,
     {"SettlementReleased", "SettlementCaptured"},
     true,
     true,
     Permanent},
    {"terror drives the owner out",
     true,
     false,
     UntilNextCapture,
     Terrorise,
     {"SettlementUnfortified", "SettlementReleased", "SettlementTerrorised"},
     false,
     true,
     None},
    {"terror comes once", false, true, Permanent, Terrorise, {}, false, true, Permanent},
    {"a rescue leaves the owner", true, true, None, Rescue, {"SettlementUnterrorised"}, true, false, None},
    {"nothing to rescue", true, false, None, Rescue, {}, true, false, None},
    {"walls rise", false, false, None, BuildWalls, {"SettlementFortified"}, false, false, UntilNextCapture},
    {"better walls take the place of the old ones",
     false,
     false,
     UntilNextCapture,
     BuildLastingWalls,
     {"SettlementUnfortified", "SettlementFortified"},
     false,
     false,
     Permanent},
    {"walls never get worse", false, false, Permanent, BuildWalls, {}, false, false, Permanent, false},
};

TEST(TileSettlementTest, ChangesHandsTerrorAndWalls) {
    for (const SettlementCase& c : Cases) {
        SCOPED_TRACE(c.What);
        TestMatch match({"s.."});
        Creature* hero = match.AddHero({1, 0});
        Creature* owner = match.AddHero({2, 0});
        Tile* tile = TestMatch::Tile({0, 0});
        SettlementStateData* settlement = tile->SettlementStateData();
        settlement->Owner = c.IsOwned ? owner->Hero() : nullptr;
        settlement->Terrorised = c.IsTerrorised;
        settlement->FortificationType = c.Walls;

        SettlementLog log;
        const auto transaction = SimpleTransaction::Create();
        c.Act(tile, hero, transaction);
        EXPECT_EQ(log.Names, c.Messages);
        EXPECT_EQ(settlement->Owner != nullptr, c.IsOwnedAfter);
        EXPECT_EQ(settlement->Terrorised, c.IsTerrorisedAfter);
        EXPECT_EQ(settlement->FortificationType, c.WallsAfter);
        EXPECT_EQ(transaction->Completed(), c.CompletesTransaction);
    }
}

// A view that shows how the old owner leaves.
struct SlowView {
    TransactionPtr Held;
    Common::MessageRegister Messages;

    SlowView() { Messages.Add<Tile::Message::SettlementReleased>(this, &SlowView::OnReleased); }
    void OnReleased(Tile*, SettlementStateData*, SettlementOwnerChangeSource, TransactionPtr transaction) {
        transaction->Accept();
        Held = transaction;
    }
};

TEST(TileSettlementTest, WaitsForViewsBetweenTheSteps) {
    TestMatch match({"s.."});
    Creature* hero = match.AddHero({1, 0});
    Creature* owner = match.AddHero({2, 0});
    SettlementStateData* settlement = TestMatch::Tile({0, 0})->SettlementStateData();
    settlement->Owner = owner->Hero();
    SlowView view;
    const auto captured = SimpleTransaction::Create();
    Capture(TestMatch::Tile({0, 0}), hero, captured);
    EXPECT_EQ(settlement->Owner, owner->Hero());
    EXPECT_FALSE(captured->Completed());
    view.Held->Complete();
    EXPECT_EQ(settlement->Owner, hero->Hero());
    EXPECT_EQ(settlement->PreviousOwner, owner->Hero());
    EXPECT_TRUE(captured->Completed());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

/*
 * Checks the rules by which a settlement changes owner, falls to terror and gains or loses walls.
 * A table gives the state before, one action, the messages it must send and the state after; a
 * single test runs the rows, building a fresh match for each. A second test holds back the
 * transaction of one message to show that a capture is a chain of steps, where the next step waits
 * until views are done with the last.
 */
#include <gtest/gtest.h>

#include "engine/board/TileStateData.h"
#include "engine/core/SimpleTransaction.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Walls = SettlementFortificationType;
using Names = std::vector<std::string>;

using SettlementLog =
    Common::MessageLog<Tile::Message::SettlementCaptured, Tile::Message::SettlementReleased,
                       Tile::Message::SettlementTerrorised, Tile::Message::SettlementUnterrorised,
                       Tile::Message::SettlementFortified, Tile::Message::SettlementUnfortified>;

// One row of the table. Rows are filled by position, so a new field in the middle would shift the
// values behind it.
struct SettlementCase {
    const char* What;
    bool IsOwned;
    bool IsTerrorised;
    Walls Before;
    // A plain function pointer, so an action has to be a free function or a lambda without
    // captures.
    void (*Act)(Tile* settlement, Creature* hero, const TransactionPtr& transaction);
    // The complete list in the order of sending; an empty list means that nothing may be sent.
    Names Messages;
    bool IsOwnedAfter;
    bool IsTerrorisedAfter;
    Walls After;
    // False is for an action that is refused. An action with nothing to do, such as terror on a
    // terrorised settlement, still completes.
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
    settlement->FortifySettlement(hero, Walls::UntilNextCapture, transaction);
}
void BuildLastingWalls(Tile* settlement, Creature* hero, const TransactionPtr& transaction) {
    settlement->FortifySettlement(hero, Walls::Permanent, transaction);
}

// The release steps come before the new state: a capture of an owned settlement with weak walls
// sends Unfortified, then Released, then Captured. Permanent walls survive, so that row has no
// Unfortified.
const SettlementCase Cases[] = {
    {"a free settlement is captured",
     false,
     false,
     Walls::None,
     Capture,
     {"SettlementCaptured"},
     true,
     false,
     Walls::None},
    {"capture takes owner and weak walls",
     true,
     false,
     Walls::UntilNextCapture,
     Capture,
     {"SettlementUnfortified", "SettlementReleased", "SettlementCaptured"},
     true,
     false,
     Walls::None},
    {"lasting walls and terror outlast a capture",
     true,
     true,
     Walls::Permanent,
     Capture,
     {"SettlementReleased", "SettlementCaptured"},
     true,
     true,
     Walls::Permanent},
    {"terror drives the owner out",
     true,
     false,
     Walls::UntilNextCapture,
     Terrorise,
     {"SettlementUnfortified", "SettlementReleased", "SettlementTerrorised"},
     false,
     true,
     Walls::None},
    {"terror comes once", false, true, Walls::Permanent, Terrorise, {}, false, true, Walls::Permanent},
    {"a rescue leaves the owner",
     true,
     true,
     Walls::None,
     Rescue,
     {"SettlementUnterrorised"},
     true,
     false,
     Walls::None},
    {"nothing to rescue", true, false, Walls::None, Rescue, {}, true, false, Walls::None},
    {"walls rise",
     false,
     false,
     Walls::None,
     BuildWalls,
     {"SettlementFortified"},
     false,
     false,
     Walls::UntilNextCapture},
    {"better walls take the place of the old ones",
     false,
     false,
     Walls::UntilNextCapture,
     BuildLastingWalls,
     {"SettlementUnfortified", "SettlementFortified"},
     false,
     false,
     Walls::Permanent},
    {"walls never get worse",
     false,
     false,
     Walls::Permanent,
     BuildWalls,
     {},
     false,
     false,
     Walls::Permanent,
     false},
};

TEST(TileSettlementTest, ChangesHandsTerrorAndWalls) {
    for (const SettlementCase& c : Cases) {
        SCOPED_TRACE(c.What);
        TestMatch match({"s.."});
        Creature* hero = match.AddHero({1, 0});
        // A hero other than the acting one, so that a capture really has an owner to release.
        Creature* owner = match.AddHero({2, 0});
        Tile* tile = TestMatch::Tile({0, 0});
        SettlementStateData* settlement = tile->SettlementStateData();
        // The state is written directly, past the methods under test, so that a row can start from
        // any combination.
        settlement->Owner = c.IsOwned ? owner->Hero() : nullptr;
        settlement->Terrorised = c.IsTerrorised;
        settlement->FortificationType = c.Before;

        // Created after the setup, so that it records just what the action sends.
        SettlementLog log;
        const auto transaction = SimpleTransaction::Create();
        c.Act(tile, hero, transaction);
        EXPECT_EQ(log.Names, c.Messages);
        // This tells whether there is an owner, not who it is; the test further down compares the
        // heroes themselves.
        EXPECT_EQ(settlement->Owner != nullptr, c.IsOwnedAfter);
        EXPECT_EQ(settlement->Terrorised, c.IsTerrorisedAfter);
        EXPECT_EQ(settlement->FortificationType, c.After);
        EXPECT_EQ(transaction->Completed(), c.CompletesTransaction);
    }
}

// A view that shows how the old owner leaves.
struct ReleaseView {
    // Keeps the transaction of the release until the test completes it.
    TransactionPtr Held;
    Common::MessageRegister Messages;

    ReleaseView() { Messages.Add<Tile::Message::SettlementReleased>(this, &ReleaseView::OnReleased); }
    void OnReleased(Tile*, SettlementStateData*, SettlementOwnerChangeSource, TransactionPtr transaction) {
        // Accepting without completing makes the capture wait for this view.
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
    // The view has to exist before the capture, since its constructor registers for the message.
    ReleaseView view;
    const auto captured = SimpleTransaction::Create();
    Capture(TestMatch::Tile({0, 0}), hero, captured);
    // The release has been announced but not finished, so the old owner is still in place.
    EXPECT_EQ(settlement->Owner, owner->Hero());
    EXPECT_FALSE(captured->Completed());
    // This runs the rest of the capture before it returns, so the lines below can check the
    // outcome at once.
    view.Held->Complete();
    EXPECT_EQ(settlement->Owner, hero->Hero());
    EXPECT_EQ(settlement->PreviousOwner, owner->Hero());
    EXPECT_TRUE(captured->Completed());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

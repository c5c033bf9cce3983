/*
 * Plays whole matches from successive seeds and checks the game's state while they run. Watch
 * listens to the game's messages: after each finished event it tests cards and creature stats, and
 * at each start of a turn it also demands that encounters and transactions are over.
 */
#include "client/terminal/MatchRun.h"

#include <gtest/gtest.h>

#include <unordered_set>

#include "assets/GameDatabaseManager.h"
#include "client/terminal/MatchContent.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/CreatureStats.h"
#include "engine/creatures/NPC.h"
#include "engine/events/NetworkGameEventManager.h"
#include "tests/engine/CardPlaces.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Watches over a match: what may never happen, and what has to be over before the next turn.
class Watch {
public:
    Watch() {
        _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Watch::OnFinishedEvent);
        _messages.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Watch::OnTurnTakerStartTurn);
    }

private:
    void OnFinishedEvent(const NetworkGameEvent*) {
        if (Game::Instance()->State() != GameState::Play) return;
        // A place with a space in it lists more than one, which would mean a card in two places at
        // once.
        for (const auto& [card, place] : FindCardPlaces())
            EXPECT_EQ(place.find(' '), place.npos) << card->ToString() << " is in: " << place;
        for (const Creature* creature : Game::Instance()->Creatures()) {
            const CreatureStats& stats = *creature->CreatureStats();
            EXPECT_LE(stats.Health(), stats.Body()) << creature->ToString();
            EXPECT_GE(stats.Gold(), 0) << creature->ToString();
            EXPECT_GE(stats.Magic(), 0) << creature->ToString();
        }
    }

    void OnTurnTakerStartTurn(ITurnTaker*) {
        const Game* game = Game::Instance();
        ExpectEveryCardInOnePlace();
        EXPECT_TRUE(game->TileEncounterManager()->ActiveTileEncounterList().empty());
        EXPECT_FALSE(game->ActiveGameFlowTransaction());
        std::unordered_set<const Tile*> taken;
        for (const Creature* creature : game->Creatures()) {
            // An NPC that hasn't spawned doesn't occupy a tile yet, so it can't crowd anyone.
            if (creature->IsNPC() && !static_cast<const NPC*>(creature)->Spawned()) continue;
            EXPECT_TRUE(taken.insert(creature->GetTile()).second) << creature->ToString() << " isn't alone";
        }
    }

    Common::MessageRegister _messages;
};

TEST(MatchRunTest, MatchesStayWithinTheirBoundsFromTheFirstEventToTheVictory) {
    RegisterAssetServices();
    const MatchContent content;
    ASSERT_TRUE(content.Config());
    MatchSetup setup;
    // Stops after the first seed that fails, and the trace names it. Seeds 0 and 10 steps from the
    // start play with two players, the others with four.
    for (int i = 0; i < 20 && !HasFailure(); ++i, ++setup.Seed) {
        SCOPED_TRACE(setup.Seed);
        setup.Players = i % 10 == 0 ? 2 : 4;
        MatchRun run(content.Database(), *content.Config(), setup);
        // Declared after the run, so it hears the whole of Play and is destroyed before the match
        // it watches.
        const Watch watch;
        EXPECT_FALSE(run.Play().IsStalled);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

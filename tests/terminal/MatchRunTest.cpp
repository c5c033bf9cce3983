/*
 * Plays matches from fixed seeds and checks them in three ways: by comparing digests, by
 * inspecting the live game after finished events, and by letting several peers run the same match.
 * Play builds a new MatchRun over the fixture's content, and the tests with peers hand PeerMatch a
 * callback that calls it with the setup the peer is given. The game under way is reached through
 * BaseGame::Instance(), so inspectors and loss conditions see the match as it stands at that
 * moment. Nearly all the tests cap the length with MaxEvents, and there reaching the cap is what
 * counts as success.
 */
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "terminal/MatchRun.h"

#include <gtest/gtest.h>

#include "assets/GameDatabaseManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "terminal/MatchContent.h"
#include "terminal/peers/PeerMatch.h"
#include "terminal/peers/PeerSession.h"
#include "tests/engine/CardPlaces.h"

namespace Veskaran::QuorvelEngine {
namespace {

class MatchRunTest : public testing::Test {
protected:
    // The asset services are registered before the content is built; keep this order, as the other
    // fixtures over MatchContent do.
    MatchRunTest() {
        RegisterAssetServices();
        _content = std::make_unique<MatchContent>();
    }

    MatchResult Play(const MatchSetup& setup) const {
        return MatchRun(_content->Database(), *_content->Config(), setup).Play();
    }
    // Gives PeerMatch a callback that reports success only if the match got as far as MaxEvents,
    // so one that stalls or ends early counts as failed. The callback holds this fixture's pointer
    // and must not outlive it.
    PeerMatch::Play PlayToLastEvent() const {
        return [this](const MatchSetup& setup) { return Play(setup).Events >= setup.MaxEvents; };
    }

private:
    std::unique_ptr<MatchContent> _content;
};

TEST_F(MatchRunTest, AMatchGoesOnThroughASaveAsIfItHadNeverStopped) {
    for (const int seed : {300000, 300029}) {
        MatchSetup setup;
        setup.Seed = seed;
        // Played before SaveAt is set for the first time, so this digest comes from a match
        // without a save. The three runs below reuse the same setup and differ from it in SaveAt
        // alone.
        const MatchResult uninterrupted = Play(setup);
        EXPECT_FALSE(uninterrupted.IsStalled);
        for (const int saveAt : {1, 1900, 5200}) {
            setup.SaveAt = saveAt;
            EXPECT_EQ(Play(setup).Digest, uninterrupted.Digest) << seed << " saved at " << saveAt;
        }
    }
}

// Looks at the match after every event.
class Inspector {
public:
    Inspector() { _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Inspector::Inspect); }

private:
    void Inspect(const NetworkGameEvent* networkGameEvent) {
        // After the first failure the remaining events are skipped. One broken rule would
        // otherwise be reported again after nearly every later event.
        if (testing::Test::HasFailure()) return;
        SCOPED_TRACE(networkGameEvent->ToStringWithParams());
        const BaseGame& game = *BaseGame::Instance();
        for (const Creature* creature : game.Creatures()) InspectCreature(*creature);
        for (const Tile* tile : game.TileManager()->Tiles()) {
            const Creature* creature = tile->GetCreature();
            // The text behind << is built only when the check fails, and it can fail only with a
            // creature on the tile, so a null creature is not dereferenced here.
            EXPECT_TRUE(!creature || std::ranges::count(game.Creatures(), creature)) << creature->ToString();
        }
        // The search compares neighbours only, so it relies on FindCardPlaces listing the places
        // of one card next to each other.
        const std::vector<CardPlace> places = FindCardPlaces();
        const auto twice = std::ranges::adjacent_find(places, {}, &CardPlace::first);
        // Here too the message is built on failure alone, when twice points at a real entry and
        // not at the end.
        EXPECT_TRUE(twice == places.end()) << twice->first->ToString() << " is in: " << PlaceOf(twice->first);
        // While somebody draws, a card may be on its way.
        if (networkGameEvent->Class().Name() == "ActivateNewTurnTaker") ExpectEveryCardInOnePlace();
        if (game.State() == GameState::End) InspectEnd(game);
    }
    static void InspectCreature(const Creature& creature) {
        const CreatureStats& stats = *creature.CreatureStats();
        EXPECT_LE(stats.Health(), stats.Body()) << creature.ToString();
        for (int stat = 0; stat < int(CreatureStatsType::Max); ++stat)
            EXPECT_GE(stats.GetStat(CreatureStatsType(stat)), 0)
                << creature.ToString() << ' ' << NameOf(CreatureStatsType(stat));
        const Tile* tile = creature.GetTile();
        // Asks merely that somebody stands on the creature's tile, not that it is this creature: a
        // tile names one creature, while several may name the same tile.
        EXPECT_TRUE(!tile || tile->GetCreature()) << creature.ToString();
    }
    // Once the match is over nothing may be left half done: no encounter, no transaction, no fight
    // and no challenge.
    static void InspectEnd(const BaseGame& game) {
        EXPECT_TRUE(game.TileEncounterManager()->ActiveTileEncounterList().empty());
        EXPECT_FALSE(game.ActiveGameFlowTransaction());
        EXPECT_FALSE(game.Combat()->InCombat() || game.ActivePerilChallenge());
    }

    Common::MessageRegister _messages;
};

TEST_F(MatchRunTest, EverythingIsInItsPlaceAfterEveryEvent) {
    const Inspector inspector;
    MatchSetup setup;
    // Seeds count up from the default one, and the loop stops at the first failure so that the log
    // ends with the match at fault.
    for (int i = 0; i < 20 && !HasFailure(); ++i, ++setup.Seed) {
        // Matches 0 and 10 have two players, the other eighteen have four.
        setup.Players = i % 10 == 0 ? 2 : 4;
        EXPECT_FALSE(Play(setup).IsStalled) << setup.Seed;
    }
}

TEST_F(MatchRunTest, PeersComeToTheSameStateEventByEvent) {
    MatchSetup setup;
    setup.MaxEvents = 300;
    EXPECT_TRUE(PeerMatch(3).Run(setup, PlayToLastEvent()));
}

// The guards are still on their way when the King plans his first perils. Those of the palace have their own
// places.
TEST_F(MatchRunTest, TheFirstPerilsOfAMatchAmongPeersLieWhereNobodyStands) {
    const auto begin = [this](const MatchSetup& peerSetup) {
        // -1 means that nobody has looked yet. If BetweenFrames is never called it stays -1, and
        // the peer fails instead of passing unchecked.
        int covered = -1;
        MatchSetup own = peerSetup;
        // Counts once, at the first call between frames, when the first perils lie on the board.
        // Later calls return at once, since creatures may rightly walk onto perils afterwards. The
        // callback refers to the local covered, which lives until the match below has returned.
        own.BetweenFrames = [&] {
            if (covered >= 0) return;
            covered = int(std::ranges::count_if(BaseGame::Instance()->TileManager()->Tiles(), [](Tile* tile) {
                return tile->HasPeril() && tile->GetCreature() && tile->Category() != TileCategory::Palace;
            }));
        };
        // The match has to stand on the left of &&: covered gets its value while it is played.
        return PlayToLastEvent()(own) && covered == 0;
    };
    MatchSetup setup;
    setup.MaxEvents = 150;
    for (const int seed : {300004, 300007}) {
        setup.Seed = seed;
        EXPECT_TRUE(PeerMatch(2).Run(setup, begin)) << seed;
    }
}

TEST_F(MatchRunTest, TheSeatsOfLostPeersAreTakenOver) {
    MatchSetup setup;
    setup.MaxEvents = 400;
    for (const PeerLoss& loss : {PeerLoss{150, PeerRole::Bystander}, {255, PeerRole::Host}})
        EXPECT_TRUE(PeerMatch(3, loss).Run(setup, PlayToLastEvent())) << NameOf(loss.Role);
}

// A host's answer to an event hasn't left yet when that event is over, so it is lost for certain.
TEST_F(MatchRunTest, TheMatchGoesOnWhenTheAuthorityIsLostBetweenTwoTurns) {
    // Evaluated against the asking peer's own game, so it holds at the peer whose player is ending
    // the turn.
    const auto endsItsTurn = [](const NetworkGameEvent& event) {
        const BaseGame& game = *BaseGame::Instance();
        return event.Class().Name() == "PrepareToEndTurn" &&
               game.TurnManager()->Current() == game.LocalPlayer();
    };
    // Holds only at the peer that has the authority and whose player comes next, so authority and
    // next turn are lost together.
    const auto isNextOnTurn = [](const NetworkGameEvent& event) {
        const BaseGame& game = *BaseGame::Instance();
        return event.Class().Name() == "TurnListMoveNext" && game.IsAuthority() &&
               game.TurnManager()->GetNextInTurnList() == game.LocalPlayer();
    };
    MatchSetup setup;
    setup.MaxEvents = 400;
    EXPECT_TRUE(PeerMatch(3, {.AtEvent = 1, .IsMoment = endsItsTurn}).Run(setup, PlayToLastEvent()));
    setup.Seed = 1;  // which lets the master begin
    EXPECT_TRUE(PeerMatch(3, {.AtEvent = 1, .IsMoment = isNextOnTurn}).Run(setup, PlayToLastEvent()));
}

TEST_F(MatchRunTest, ATurnStartsOnceWhenTheAuthorityIsLostAtTheEndOfItsFirstEncounter) {
    // Picks the event that continues a StartTurn encounter with no states remaining. The player
    // may have no encounter at that moment, hence the null check.
    const auto isLastStep = [](const NetworkGameEvent& event) {
        if (event.Class().Name() != "ContinueTileEncounter") return false;
        const TileEncounter* encounter =
            BaseGame::Instance()->LocalPlayer()->Creature()->CurrentTileEncounter();
        return encounter && encounter->EncounterType() == TileEncounterType::StartTurn &&
               encounter->RemainingEncounterStates().empty();
    };
    MatchSetup setup;
    setup.MaxEvents = 300;
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    EXPECT_TRUE(PeerMatch(3, {.AtEvent = 1, .IsMoment = isLastStep}).Run(setup, PlayToLastEvent()));
    const std::string log = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    // Proves that the loss took place. Without it the next check would also pass in a match where
    // the chosen moment never came.
    EXPECT_NE(log.find("lost at"), log.npos) << log;
    EXPECT_EQ(log.find("Second GameFlowTransaction"), log.npos) << log;
}

TEST_F(MatchRunTest, PeersAgreeOverABadLineWhoeverIsLost) {
    MatchSetup setup;
    setup.MaxEvents = 400;
    // Here the loss of a peer comes on top of lost and delayed messages, with four peers instead
    // of three.
    for (const PeerLoss& loss : {PeerLoss{152, PeerRole::Host}, {201, PeerRole::Master}})
        EXPECT_TRUE(
            PeerMatch(4, loss, {.LossPercent = 5, .MaxDelayMilliseconds = 4}).Run(setup, PlayToLastEvent()))
            << NameOf(loss.Role);
}

TEST_F(MatchRunTest, TheFirstDifferenceBetweenPeersIsNamed) {
    MatchSetup setup;
    setup.MaxEvents = 100;
    testing::internal::CaptureStdout();
    const bool isAlike = PeerMatch(2).Run(setup, [this](const MatchSetup& peerSetup) {
        MatchSetup tampered = peerSetup;
        // The comparison yields 1 at the seat of Player2 and 0 elsewhere, so one peer alone plays
        // with a player fewer, for example 3 instead of 4.
        tampered.Players -= peerSetup.Network->Seat() == PlayerId::Player2;
        return PlayToLastEvent()(tampered);
    });
    EXPECT_FALSE(isAlike);
    // The difference must be named at event 1, because the number of players sets the peers apart
    // from the start.
    EXPECT_NE(testing::internal::GetCapturedStdout().find("event 1 differs: "), std::string::npos);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

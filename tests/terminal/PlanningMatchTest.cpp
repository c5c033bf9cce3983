/*
 * Plays matches with NewAIEnabled set and checks that they end, stay alike across a save and log
 * nothing unexpected. A second test puts a SearchWatcher in place as the GameClient, so that the
 * searches of the computer players come to its RegisterTask. There the search runs to its end at
 * once between two snapshots of the match, which must be equal, before its completion callback
 * goes on with the game.
 */
#include <gtest/gtest.h>
#include <sstream>

#include "assets/GameDatabaseManager.h"
#include "common/saving/Digest.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/core/Game.h"
#include "engine/core/GameClient.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/Creature.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Whole matches of four players that plan paths, with the game's own content.
class PlanningMatchTest : public testing::Test {
protected:
    PlanningMatchTest() {
        RegisterAssetServices();
        _content = std::make_unique<MatchContent>();
        // A copy, so that switching on the new AI leaves the content's own configuration as it is.
        _config = *_content->Config();
        _config.NewAIEnabled = true;
    }

    MatchResult Play(int seed, int saveAt = 0) const {
        MatchSetup setup;
        setup.Seed = seed;
        setup.SaveAt = saveAt;
        return MatchRun(_content->Database(), _config, setup).Play();
    }

private:
    std::unique_ptr<MatchContent> _content;
    GameConfig _config;
};

TEST_F(PlanningMatchTest, AMatchEndsWithoutAWarningAndAlikeAcrossASave) {
    for (const auto& [seed, saveAt] : {std::pair(300001, 1900), std::pair(300002, 5200)}) {
        // Covers both matches of this round. The capture must be fetched before the next round,
        // because googletest allows one capture of stderr at a time.
        testing::internal::CaptureStderr();
        const MatchResult uninterrupted = Play(seed);
        EXPECT_FALSE(uninterrupted.IsStalled);
        EXPECT_EQ(Play(seed, saveAt).Digest, uninterrupted.Digest) << seed << " saved at " << saveAt;

        // Where rumours find room on the board is nobody's doing.
        std::istringstream log(testing::internal::GetCapturedStderr());
        // Any line that does not contain this text fails the test, so an unexpected message shows
        // up here in full.
        for (std::string line; std::getline(log, line);)
            EXPECT_NE(line.find("Quest: Rumour"), std::string::npos) << line;
    }
}

// Looks at the match before and after every search.
class SearchWatcher : public GameClient {
public:
    // The watcher must exist before a match starts and outlast it, as the destructor leaves no
    // client behind.
    SearchWatcher() { SetInstance(this); }
    ~SearchWatcher() override { SetInstance(nullptr); }

    void RegisterTask(Vantle::Routine task, std::function<void()> onComplete) override {
        const auto before = Snapshot();
        // Runs the whole search in one go, so nothing else can change the match between the two
        // snapshots.
        task.RunToEnd();
        EXPECT_EQ(Snapshot(), before);
        // The cast is unchecked and holds only where the computer players are NewAIPlayers. The
        // index must be back at 0 for each pair of player and creature, or simulated changes would
        // remain.
        for (AIPlayer* player : Game::Instance()->AIPlayers())
            for (Creature* creature : Game::Instance()->Creatures())
                EXPECT_EQ(static_cast<NewAIPlayer*>(player)->GetSimTarget(*creature).SimChangeIndex(), 0);
        ++Searches;
        // Comes after the checks, because what the game does with the result may change the match.
        onComplete();
    }

    int Searches = 0;

private:
    static std::pair<uint64_t, size_t> Snapshot() {
        // These two members are left out of the digest, since searches may change them.
        static constexpr std::string_view UsedBySearches[] = {"_gameplayRandom", "_genInstanceId"};
        Game::StateDigest();  // brings the match into the form in which it is stored
        Common::MemberList members;
        Game::Instance()->ListSavedMembers(members);
        // The count of objects is compared besides the digest, so an object that a search creates
        // and leaves behind is noticed even if no saved member refers to it.
        return {Common::DigestOf(members, UsedBySearches), Game::Instance()->Objects().Count()};
    }
};

TEST_F(PlanningMatchTest, ASearchLeavesTheMatchAsItWas) {
    SearchWatcher watcher;
    for (const int seed : {300000, 300003}) Play(seed);
    // Guards against passing without having watched: with no searches none of the checks above
    // would run.
    EXPECT_GT(watcher.Searches, 100);
}

}  // namespace

}  // namespace Veskaran::QuorvelEngine

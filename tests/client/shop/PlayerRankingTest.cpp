#include "services/ranks/PlayerRanking.h"

#include "engine/core/Game.h"
#include "services/users/UserStatInt.h"
#include "tests/client/hub/OnlineGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using VantleCommon::PlayerRanking;
using VantleCommon::RankStanding;
using VantleCommon::UserStatInt;
using VantleCommon::UserStatKey;

class PlayerRankingTest : public OnlineGame {};

TEST_F(PlayerRankingTest, APrivateWinOverOneHumanIsWorthTwoStars) {
    OpenRoom();
    HostPrivateMatch();
    UserStatInt(UserStatKey::Rank).SetValue(3);
    UserStatInt(UserStatKey::RankProgress).SetValue(3);
    QuorvelEngine::Game& game = *QuorvelEngine::Game::Instance();
    game.SetWinner(game.LocalPlayer());
    Hub().Service<PlayerRanking>()->OnGameEnd();
    EXPECT_EQ(PlayerRanking::Standing(), (RankStanding{4, 1}));
    EXPECT_EQ(UserStatInt(UserStatKey::TotalWinStreak).Value(), 1);
}

TEST_F(PlayerRankingTest, TheSecondAndTheThirdCommendationEarnAStar) {
    OpenRoom();
    HostPublicMatch();
    for (const auto& [commendations, stars] : {std::pair(1, 0), {2, 1}, {3, 2}, {4, 2}}) {
        Hub().Service<PlayerRanking>()->OnPlayerCommendationReceived(commendations);
        EXPECT_EQ(PlayerRanking::Standing().Progress, stars) << commendations;
    }
}

TEST_F(PlayerRankingTest, WhoeverLeavesOthersOnTheBoardLosesAStarAndHisStreak) {
    using enum MetaGame::GameExitReason;
    const struct {
        bool IsAtBoard;
        MetaGame::GameExitReason Reason;
        int Stars;
    } cases[] = {{false, GameExit, 3}, {true, Disconnected, 3}, {true, GameExit, 2}, {true, AppExit, 2}};
    for (const auto& c : cases) {
        OpenRoom();
        HostPrivateMatch();
        UserStatInt(UserStatKey::RankProgress).SetValue(3);
        UserStatInt(UserStatKey::TotalWinStreak).SetValue(1);
        if (c.IsAtBoard) QuorvelEngine::Game::Instance()->Start();
        c.Reason == AppExit ? Vantle::World::Quit() : Hub().DestroyGame(c.Reason);
        EXPECT_EQ(PlayerRanking::Standing().Progress, c.Stars);
        EXPECT_EQ(UserStatInt(UserStatKey::TotalWinStreak).Value(), c.Stars == 3);
        for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

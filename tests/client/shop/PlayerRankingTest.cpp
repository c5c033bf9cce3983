#include "services/ranks/PlayerRanking.h"

#include "engine/core/Game.h"
#include "persistence/UserStatInt.h"
#include "tests/client/hub/OnlineGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using VantleCommon::PlayerRanking;
using VantleCommon::RankStanding;
using VantleCommon::UserStatInt;

class PlayerRankingTest : public OnlineGame {};

TEST_F(PlayerRankingTest, APrivateWinOverOneHumanIsWorthTwoStarsAndLeavingEndsTheStreak) {
    OpenRoom();
    HostPrivateMatch();
    UserStatInt("Rank").SetValue(3);
    UserStatInt("RankProgress").SetValue(3);
    QuorvelEngine::Game& game = *QuorvelEngine::Game::Instance();
    game.SetWinner(game.LocalPlayer());
    const PlayerRanking& ranking = *Hub().Service<PlayerRanking>();

    ranking.OnGameEnd();
    EXPECT_EQ(PlayerRanking::Standing(), (RankStanding{4, 1}));
    EXPECT_EQ(UserStatInt("TotalWinStreak").Value(), 1);

    ranking.OnEndGameEarly();
    EXPECT_EQ(UserStatInt("TotalAbandon").Value(), 1);
    EXPECT_EQ(UserStatInt("TotalWinStreak").Value(), 0);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

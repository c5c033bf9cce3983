#include <gtest/gtest.h>

#include "client/hud/victory/UIRankBadge.h"
#include "client/lobby/MultiplayerQueueList.h"
#include "client/lobby/MultiplayerQueuePlayerRow.h"
#include "client/lobby/QueueActions.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

class LobbyPanels : public RunningGame {};

// The actions that can be used.
std::string UsableIn(const QueueSituation& situation) {
    std::string names;
    for (int index = 0; index <= int(QueueAction::Leave); ++index)
        if (const QueueOffer offer = OfferOf(QueueAction(index), situation); offer.IsListed && offer.IsUsable)
            names += (names.empty() ? "" : " ") + NameOf(QueueAction(index));
    return names;
}

TEST(QueueActions, FollowTheRoom) {
    using enum QuorvelEngine::GameLobbyType;
    const std::pair<QueueSituation, std::string_view> cases[] = {
        {{.LobbyType = Private, .IsMaster = true, .UsesRoomCodes = true}, ""},
        {{.LobbyType = Private,
          .ShowsRoom = true,
          .IsMaster = true,
          .IsAIEnabled = true,
          .UsesRoomCodes = true,
          .Humans = 1},
         "HouseRules JoinRoom"},
        {{.LobbyType = Private,
          .ShowsRoom = true,
          .IsMaster = true,
          .IsAIEnabled = true,
          .UsesRoomCodes = true,
          .IsWithoutServer = true,
          .Humans = 1},
         "ServeFriends HouseRules JoinRoom"},
        {{.LobbyType = Private, .ShowsRoom = true, .IsMaster = true, .IsAIEnabled = true, .Humans = 2},
         "RecruitAI HouseRules Leave"},
        {{.LobbyType = Private,
          .ShowsRoom = true,
          .IsRoomFull = true,
          .IsAIEnabled = true,
          .HasAIPlayers = true,
          .Humans = 2},
         "Ready HouseRules Leave"},
        // One who is ready can take it back, even when somebody has left.
        {{.LobbyType = Private, .ShowsRoom = true, .IsReady = true, .CanInvite = true, .Humans = 2},
         "Ready Leave"},
        {{.LobbyType = Public, .ShowsRoom = true, .IsMaster = true, .UsesRoomCodes = true, .Humans = 1},
         "FindGame ShowCode JoinRoom"},
        {{.LobbyType = Public, .ShowsRoom = true, .IsMaster = true, .Humans = 1, .PenaltySeconds = 8}, ""},
        {{.LobbyType = Public,
          .ShowsRoom = true,
          .IsMaster = true,
          .UsesRoomCodes = true,
          .IsWithoutServer = true,
          .Humans = 1},
         ""},
        {{.LobbyType = Public, .ShowsRoom = true, .IsWithFriends = true, .Humans = 2}, "Leave"},
        {{.LobbyType = PublicEvent, .ShowsRoom = true, .IsSearching = true, .IsRoomFull = true, .Humans = 4},
         "Leave"},
        {{.LobbyType = Public}, "Leave"},
    };
    for (const auto& [situation, usable] : cases) EXPECT_EQ(UsableIn(situation), usable);
}

TEST(QueueActions, SayWhatHindersThem) {
    const QueueSituation alone{.LobbyType = QuorvelEngine::GameLobbyType::Private,
                               .ShowsRoom = true,
                               .IsMaster = true,
                               .IsAIEnabled = true,
                               .Humans = 1};
    QueueSituation guest = alone, ready = alone, full = alone;
    guest.IsMaster = false;
    full.AreSeatsTaken = true;
    ready.IsReady = true;
    const std::tuple<QueueAction, QueueSituation, std::string_view> cases[] = {
        {QueueAction::Ready, alone, "WHY_SEATS"},      {QueueAction::RecruitAI, alone, "WHY_FRIEND"},
        {QueueAction::RecruitAI, guest, "WHY_HOST"},   {QueueAction::Leave, alone, "WHY_ALONE"},
        {QueueAction::HouseRules, ready, "WHY_READY"}, {QueueAction::Ready, full, "WHY_ARRIVING"},
    };
    for (const auto& [action, situation, obstacle] : cases)
        EXPECT_EQ(OfferOf(action, situation).Obstacle, obstacle) << NameOf(action);
}

TEST_F(LobbyPanels, TheExpectedWaitIsRoundedUpAndBounded) {
    StartProgram();
    const std::pair<int, std::string> cases[] = {
        {19, "under 20 seconds"}, {20, "0:20"}, {61, "1:10"}, {115, "2:00"}, {600, "10:00"},
        {601, "over 10 minutes"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(MultiplayerQueueList::FormatEstimatedWait(seconds), "Expected wait: " + text);
    EXPECT_EQ(MultiplayerQueueList::FormatEstimatedWait(0), "");
}

TEST_F(LobbyPanels, SeatsThatShowOnlyAfterTheirPageHasFlownInHaveBadges) {
    StartProgram();
    Vantle::SceneObject& root = *Vantle::Prefab("kit/Root").Instantiate(nullptr);
    Vantle::SceneObject& seats = *Vantle::Prefab("lobby/Seats").Instantiate(&root.Transform());
    for (MultiplayerQueuePlayerRow* row : seats.ComponentsBelow<MultiplayerQueuePlayerRow>()) {
        row->Refresh();
        Seconds(1);
        EXPECT_GT(row->RankBadge->Transform().LocalScale().x, 0.5f);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

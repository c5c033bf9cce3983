#include "common/core/Random.h"
#include "engine/ai/BotPlayer.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestManager.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

// In the local player's turn, a bot takes a rival's seat over.
class BotSeatTest : public PlayedMatch {
protected:
    BotSeatTest() {
        PlayerManager& seats = *Match().PlayerManager();
        Player* rival = seats.AIPlayers().front();
        PlayerConfig config;
        config.PlayerId = rival->Info().Id;
        rival->ClearMessageRegister();
        std::erase(seats.Players(), rival);
        Match().TurnManager()->RemoveTurnTaker(rival, false);
        Bot = Match().Objects().New<BotPlayer>(config);
        seats.AddPlayer(Bot);
        Bot->SetupFromRemotePlayer(rival);
        Random::DefaultRandom().Reinitialise(1);
        PlayerManager::Message::ConvertPlayerToAI::Send(config.PlayerId);
    }

    BotPlayer* Bot = nullptr;
};

TEST_F(BotSeatTest, ItPlaysCardsInOthersTurnsButOnlyWhileAPersonCould) {
    const auto holdsPlayableCards = [&] {
        for (const CreatureStatsType means : {CreatureStatsType::Gold, CreatureStatsType::Magic})
            Bot->Creature()->CreatureStats()->ChangeStatRelative(means, 20);
        for (int i = 0; i < 3; ++i)
            Bot->AddCard(Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("MAG10"),
                                                                    Match().GenerateInstanceId()),
                         CardSource::LoadoutItem, {});
        return Bot->Cards().size();
    };
    Vantle::Hold block = Gate().Block({InputKind::PlayCard});
    const size_t cards = holdsPlayableCards();
    const auto hasPlayed = [&] { return Bot->Cards().size() < cards; };
    EXPECT_FALSE(RunUntil(hasPlayed, 90));
    block.Release();
    EXPECT_TRUE(RunUntil(hasPlayed, 600));
}

TEST_F(BotSeatTest, ItTakesARumourWhileOthersHaveTheTurn) {
    QuestManager& quests = *Match().QuestManager();
    quests.GetPlayerQuestData(Bot)->ActiveQuest = nullptr;
    quests.CalculateRumoursForPlayer(Bot);
    ASSERT_TRUE(RunUntil([&] { return quests.PlayerShouldSelectRumour(Bot); }, 5));
    EXPECT_FALSE(RunUntil([&] { return quests.GetPlayerActiveQuest(Bot); }, 5));
    // One time in eight it means to wait for its own turn, which ends that wait.
    const auto choosesOffTurn = [&] {
        for (int turn = 0; turn < 4 && !quests.GetPlayerActiveQuest(Bot); ++turn) {
            Player::Message::StartTurn::Send(Bot, SimpleTransaction::Create());
            Player::Message::StartTurn::Send(Match().LocalPlayer(), SimpleTransaction::Create());
            RunUntil([&] { return quests.GetPlayerActiveQuest(Bot); }, 151);
        }
        return quests.GetPlayerActiveQuest(Bot) != nullptr;
    };
    const PlayerId host = Bot->Info().HostPlayerId;
    Bot->SetHostPlayerId(PlayerId::Player4);
    EXPECT_FALSE(choosesOffTurn()) << "for another peer's bot";
    Bot->SetHostPlayerId(host);
    EXPECT_TRUE(choosesOffTurn());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle

/*
 * Sets up each act of the prologue by hand, without MatchRun, and checks the board that comes out.
 * The game is created from the act's data, given a local player who is also the authority, and
 * stepped together with the presenter's pump until the setup is complete. Then the local player's
 * tile and quest places must be free, and a saved and reloaded game must have the act's forbidden
 * explore outcomes again.
 */
#include <gtest/gtest.h>

#include "assets/GameDatabaseManager.h"
#include "assets/RuleAssets.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestManager.h"
#include "terminal/MatchContent.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(PrologueTest, EveryActComesUpWithItsBoardItsHeroesAndRoomForTheirQuests) {
    RegisterAssetServices();
    const MatchContent content;
    const std::vector<PrologueAsset*> acts = content.Database().GetAssets<PrologueAsset>();
    EXPECT_EQ(acts.size(), 4u);
    for (const PrologueAsset* act : acts) {
        SCOPED_TRACE(act->AssetIdString());
        Game* game =
            Game::Create(GameMode::Prologue, GameLobbyType::None, content.Config(), &act->Data, "prologue");
        // The presenter works with the pump, so the pump is declared first and destroyed last.
        Pump pump;
        const MatchPresenter presenter(pump);
        // The order matters: the generator of instance ids is seeded from the local player id, and
        // authority and event processing must stand before the setup begins as authority.
        game->SetLocalPlayerId(PlayerId::Player1);
        game->SeedInstanceIdGeneratorOnLocalPlayerId();
        game->PlayerManager()->InitLocalPlayer({.Name = "Rookie",
                                                .PlayerId = PlayerId::Player1,
                                                .NetworkPlayerId = {},
                                                .HostPlayerId = PlayerId::Player1});
        game->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
        game->NetworkGameEventManager()->BeginProcessing();
        game->BeginSetupGameAsAuthority(1);
        // The limit turns a setup that hangs into a failed check below instead of an endless test.
        // Each frame steps the game and then runs the pump, as the events may wait for the
        // presenter.
        for (int frame = 0; frame < 10'000 && game->State() == GameState::PreGame; ++frame) {
            game->Step();
            pump.RunNext();
        }
        // ASSERT and not EXPECT, since the players and quests below exist only after a complete
        // setup.
        ASSERT_EQ(game->State(), GameState::SetupComplete);
        ASSERT_EQ(game->Players().size(), act->Data.PlayerSetups.size());
        for (const Player* player : game->Players()) {
            // The tile and the quests are checked for the local player alone.
            if (player != game->LocalPlayer()) continue;
            EXPECT_FALSE(player->Creature()->GetTile()->IsPrologueBlocked());
            const PlayerQuestData* quests = game->QuestManager()->GetPlayerQuestData(player);
            EXPECT_GE(quests->PotentialClanQuestList.size(), 2u);
            for (const QuestInfo* quest : quests->PotentialClanQuestList) {
                if (int(quest->Tier) > 2) continue;  // for a rival of the same clan
                const Tile* tile = game->TileManager()->GetTile(quest->PrologueSpawnPos);
                // Stops here if the place is off the board, because the next line uses the tile.
                ASSERT_TRUE(tile) << quest->PrologueSpawnPos.ToString();
                EXPECT_FALSE(tile->IsPrologueBlocked()) << tile->ToString();
            }
        }

        // A saved match holds nothing of it, so one that goes on must take it from the act, too.
        const std::string saved = Game::SaveGameState();
        game->ClearAndReset();
        game = Game::LoadGame(GameMode::Prologue, content.Config(), &act->Data, saved);
        ASSERT_TRUE(game);
        EXPECT_EQ(game->ExploreManager()->DisallowedOutcomes(), act->Data.DisallowedExploreOutcomes);
        // Clears the game away before the next act creates its own.
        game->ClearAndReset();
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine

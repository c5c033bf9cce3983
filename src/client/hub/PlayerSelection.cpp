/*
 * Fills the empty seats of the current match and gives heroes to players who have none. The
 * results live in the Game and in each player's PreGameConfig, so a Game must exist first. Fill
 * the seats before making the AI selections, or the players added later are left without a hero.
 */
#include "client/hub/PlayerSelection.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/GameDatabaseManager.h"
#include "assets/LoadoutItemAsset.h"
#include "client/hub/MetaGame.h"
#include "common/logging/Log.h"
#include "engine/core/Game.h"
#include "engine/core/Player.h"
#include "engine/core/PlayerManager.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

// Draws among the items for the hero's clan; if nothing is picked, the slot becomes Invalid.
GameDatabaseAssetId PickLoadoutItem(LoadoutItemType type, const HeroAsset& hero) {
    const auto* item = MetaGame::Random().Pick(GetLoadoutItemAssets(type, hero.HeroConfig.ClanAssetId));
    return item ? item->AssetId() : GameDatabaseAssetId::Invalid;
}

}  // namespace

// Returns the lowest free id, counting from 1: with seats 1 and 3 taken it gives 2.
PlayerId PlayerSelection::GetNextAvailablePlayerId() const {
    for (int seat = 1; seat <= Game::MaxPlayers; ++seat)
        if (!Game::Instance()->GetPlayer(PlayerId(seat))) return PlayerId(seat);
    Log::Warn(LogTag::Matchmaking,
              "GetNextAvailablePlayerId: couldn't find free id, returning PlayerInfo.PlayerId.Invalid");
    return PlayerId::Invalid;
}

void PlayerSelection::FillInDefaultAIPlayers() {
    Game& game = *Game::Instance();
    // With two players and room for four, this runs twice. InitAIPlayer must enter each player in
    // the game at once, or the next lookup would return the same id.
    for (size_t seats = game.Players().size(); seats < Game::MaxPlayers; ++seats)
        game.PlayerManager()->InitAIPlayer(GetNextAvailablePlayerId());
}

std::vector<const HeroAsset*> PlayerSelection::GetAvailableHerosNotSelected() const {
    std::vector<const HeroAsset*> heroes;
    for (const HeroAsset* hero : GameDatabaseManager::Instance()->GetAssets<HeroAsset>()) {
        const auto hasHero = [hero](Player* player) {
            return player->PreGameConfig().ChosenHeroAssetId() == hero->AssetId();
        };
        if (MetaGame::Instance()->IsAvailable(hero) &&
            std::ranges::none_of(Game::Instance()->Players(), hasHero))
            heroes.push_back(hero);
    }
    return heroes;
}

void PlayerSelection::MakeAISelections() {
    std::vector<const HeroAsset*> candidates = GetAvailableHerosNotSelected();
    MetaGame::Random().Shuffle(candidates);
    auto next = candidates.begin();
    // The test is for a missing hero, not for an AI player. Each candidate is used at most once,
    // so two seats never draw the same one; if the candidates run out, the remaining seats stay as
    // they are.
    for (Player* player : Game::Instance()->Players())
        if (player->PreGameConfig().ChosenHeroAssetId() == GameDatabaseAssetId::Invalid &&
            next != candidates.end())
            ChooseHero(*player, (*next++)->AssetId());
}

void PlayerSelection::ChooseHero(Player& player, GameDatabaseAssetId heroAssetId) {
    const HeroAsset* hero = GameDatabase::Lookup<HeroAsset>(heroAssetId);
    if (!hero) return;
    PreGameConfig& choices = player.PreGameConfig();
    // A second choice also replaces the skin, signet and amulet of the first.
    choices.SetChosenHeroAssetId(heroAssetId);
    choices.SetPreferredHeroSkinAssetId(hero->GetDefaultSkinAssetId());
    choices.SetChosenSignetId(PickLoadoutItem(LoadoutItemType::Signet, *hero));
    choices.SetChosenAmuletId(PickLoadoutItem(LoadoutItemType::Amulet, *hero));
}

}  // namespace Veskaran::QuorvelVantle

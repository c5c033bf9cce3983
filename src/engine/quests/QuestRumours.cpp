// When a player is offered rumours, and what becomes of rumours and quests whose tile changes.

#include <utility>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SharedChance.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"
#include "engine/quests/RumourGenerator.h"
#include "engine/quests/SecretQuestEncounterManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Tiles that the prologue keeps free of a computer player's rumours.
std::vector<Tile*> TilesBlockedFor(const Player* player) {
    // Stays empty outside the prologue and for human players.
    std::vector<Tile*> tiles;
    const BaseGame* game = BaseGame::Instance();
    if (game->IsPrologue() && player->IsAIPlayer())
        for (Tile* tile : game->TileManager()->Tiles())
            if (tile->IsPrologueAIBlocked()) tiles.push_back(tile);
    return tiles;
}

void ExpectRumours(const Player* player) {
    // Callers do this ahead of their authority check, so a peer that makes no rumours itself
    // expects the event too.
    NetworkGameEvents::PlayerNewRumoursGenerated::Expect(player->Info().Id);
}

// Nothing is sent when there is nothing to offer: the player keeps what it has.
std::vector<RumourNetworkInfo> OfferRumours(const PlayerQuestData& questData, Pos origin,
                                            const std::vector<Tile*>& blockedTiles) {
    // The rumours are also returned, so that GenerateInitialRumours can keep later players off
    // their tiles.
    std::vector<RumourNetworkInfo> rumours = RumourGenerator(questData, origin, blockedTiles).Generate();
    if (!rumours.empty())
        NetworkGameEvents::PlayerNewRumoursGenerated::SendPeer(questData.Player()->Info().Id, rumours);
    return rumours;
}

Tile* FindNewTileForRumour(const PlayerQuestData& questData, const Rumour* rumour) {
    const TileType tileType = rumour->QuestInfo()->TileType;
    // Measured from the previous quest, as in CalculateRumoursForPlayer. The finder leaves out
    // tiles that hold a quest or rumour, so the rumour's present tile is not picked again.
    const std::vector<Tile*> tiles =
        QuestTileFinder(questData, questData.PreviousQuestPos, {}).FindTiles(tileType).Tiles;
    if (tiles.empty()) Log::Warn(LogTag::Quest, "No other tile of type {0} is free for a rumour", tileType);
    return BaseGame::Instance()->GameplayRandom().Pick(tiles);
}

}  // namespace

// Offering.

void QuestManager::GenerateInitialRumours() {
    const BaseGame* game = BaseGame::Instance();
    // Grows from player to player. If the first is offered three tiles, those three are blocked
    // for the second, whether or not the first event has been handled by then.
    std::vector<Tile*> blockedTiles;
    for (const PlayerQuestData* questData : _playerQuestData) {
        const ProloguePlayerSetup* prologueSetup = questData->PrologueSetup();
        // Skipped before ExpectRumours, so no event is awaited for a player who gets no rumours at
        // the start.
        if (prologueSetup && !prologueSetup->GenerateInitialRumours) continue;
        const Player* player = questData->Player();
        ExpectRumours(player);
        if (!game->IsAuthority()) continue;
        const std::vector<Tile*> blockedForPlayer = TilesBlockedFor(player);
        blockedTiles.insert(blockedTiles.end(), blockedForPlayer.begin(), blockedForPlayer.end());
        // The start is the creature's own position, while later offers start from the previous
        // quest.
        for (const RumourNetworkInfo& rumour :
             OfferRumours(*questData, player->Creature()->MapPos(), blockedTiles))
            blockedTiles.push_back(game->TileManager()->GetTile(rumour.Pos));
    }
}

bool QuestManager::PlayerShouldCalculateRumours(const Player* player) const {
    const PlayerQuestData* questData = GetPlayerQuestData(player);
    // New rumours are due only once the player has neither a quest nor an offer left. A computer
    // player limited to prologue quests gets none even then.
    if (!questData || questData->ActiveQuest || questData->HasRumours()) return false;
    const ProloguePlayerSetup* prologueSetup = questData->PrologueSetup();
    return !(prologueSetup && prologueSetup->PrologueQuestsOnly && player->IsAIPlayer());
}

void QuestManager::CalculateRumoursForPlayer(const Player* player) {
    const PlayerQuestData* questData = GetPlayerQuestData(player);
    ExpectRumours(player);
    if (questData && BaseGame::Instance()->IsAuthority())
        OfferRumours(*questData, questData->PreviousQuestPos, TilesBlockedFor(player));
}

void QuestManager::GenerateRumourForPlayerInQuadrant(const Player* player, Quadrant quadrant) {
    const BaseGame* game = BaseGame::Instance();
    const PlayerQuestData* questData = GetPlayerQuestData(player);
    ExpectRumours(player);
    if (!questData || !game->IsAuthority()) return;
    std::vector<Tile*> blockedTiles = TilesBlockedFor(player);
    // Blocking every tile outside the quadrant leaves the generator only those inside it.
    for (Tile* tile : game->TileManager()->Tiles())
        if (!Common::Contains(game->MapManager()->GetQuadrant(quadrant), tile->MapPos()))
            blockedTiles.push_back(tile);
    // Pos::InvalidPos names no tile to measure from, so distance plays no part in the choice
    // within the quadrant.
    OfferRumours(*questData, Pos::InvalidPos, blockedTiles);
}

bool QuestManager::PlayerShouldSelectRumour(const Player* player) const {
    const PlayerQuestData* questData = GetPlayerQuestData(player);
    if (!questData || questData->ActiveQuest || !questData->HasRumours()) return false;
    // In the prologue the local human player selects only during its own turn. Elsewhere a player
    // who is off turn may select whatever its turn count.
    if (BaseGame::Instance()->IsPrologue() && player->IsLocalHumanPlayer() &&
        player->TurnState() == TurnState::OffTurn)
        return false;
    // A quest that the player has completed in this turn is enough for the turn.
    return !player->IsOnTurn() || player->SelfTurnCount() > questData->PreviousQuestCompletedOnPlayerTurn;
}

void QuestManager::OnPlayerNewRumoursGenerated(PlayerId playerId,
                                               const std::vector<RumourNetworkInfo>& rumourNetworkInfoArray) {
    BaseGame* game = BaseGame::Instance();
    const Player* player = game->GetPlayer(playerId);
    if (PlayerQuestData* questData = player ? GetPlayerQuestData(player) : nullptr) {
        // The new offer replaces the old one as a whole, so rumours that were not chosen are gone.
        auto& rumours = questData->CurrentRumours.emplace();
        // The names bind by position and must follow the field order of RumourNetworkInfo.
        for (const auto& [pos, questAssetId, rewardCardInstanceId] : rumourNetworkInfoArray) {
            Tile* tile = game->TileManager()->GetTile(pos);
            const QuestInfo* quest = questData->FindPotentialQuest(questAssetId);
            // A rumour whose tile or quest is not found is dropped, and the rest of the offer
            // still stands.
            if (tile && quest)
                rumours.push_back(game->Objects().New<Rumour>(tile, quest, rewardCardInstanceId));
        }
        Message::NewRumoursGenerated::Send(playerId);
    }
}

// Tiles that change.

void QuestManager::OnTileSwitched(Tile* tile) {
    // A secret quest on the tile doesn't end the method: the players' quests and rumours are
    // checked as well.
    if (Quest* secretQuest = CheckTileForSecretQuest(tile))
        _secretQuestEncounterManager->QuestCancelled(secretQuest);
    for (PlayerQuestData* questData : _playerQuestData) {
        if (!questData->IsOnTile(tile)) continue;
        // An active quest goes before rumours, and the walk ends at the first player found on the
        // tile.
        if (questData->ActiveQuest) return CancelActiveQuest(questData);
        return MoveRumours(*questData, tile);
    }
}

void QuestManager::CancelActiveQuest(PlayerQuestData* questData) {
    // Cleared before anything else, so that listeners and the search for a new rumour see a player
    // without a quest. The caller must have checked that there is one.
    Quest* quest = std::exchange(questData->ActiveQuest, nullptr);
    Message::CancelQuest::Send(quest);
    // Comes after the message, so listeners can still ask the quest for its player.
    quest->SetPlayer(nullptr);
    // The player gets a new offer in the quadrant where the quest was lost.
    GenerateRumourForPlayerInQuadrant(
        questData->Player(), BaseGame::Instance()->MapManager()->GetQuadrantOfPos(quest->Tile()->MapPos()));
}

void QuestManager::MoveRumours(const PlayerQuestData& questData, const Tile* tile) const {
    // Lives until the method ends, so that every random pick in FindNewTileForRumour falls within
    // it.
    const SharedChance chance;
    // The caller has made sure that there are rumours. Nothing is changed here: the event leads to
    // OnPlayerRumourMoved, which sets the new tile. A rumour for which no tile is found stays
    // where it is.
    for (const Rumour* rumour : *questData.CurrentRumours)
        if (rumour->Tile() == tile)
            if (const Tile* newTile = FindNewTileForRumour(questData, rumour))
                NetworkGameEvents::PlayerRumourMoved::RaiseAlike(questData.Player()->Info().Id,
                                                                 rumour->QuestInfo()->AssetId, tile->MapPos(),
                                                                 newTile->MapPos());
}

void QuestManager::OnPlayerRumourMoved(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos currentPos,
                                       Pos newPos) {
    const BaseGame* game = BaseGame::Instance();
    const Player* player = game->GetPlayer(playerId);
    const PlayerQuestData* questData = player ? GetPlayerQuestData(player) : nullptr;
    Tile* newTile = game->TileManager()->GetTile(newPos);
    // The rumour must match in both quest and old position. Once it has moved from one tile to
    // another, a repeated event that names the first tile finds nothing and changes nothing.
    if (questData && questData->CurrentRumours && newTile)
        for (Rumour* rumour : *questData->CurrentRumours)
            if (rumour->QuestInfo()->AssetId == questAssetId && rumour->Tile()->MapPos() == currentPos)
                rumour->SetTile(newTile);
}

}  // namespace Veskaran::QuorvelEngine

/*
 * Answers questions about the match in play, mostly by passing each one to the manager that holds
 * the answer. The constructor makes the map, combat, explore and encounter managers. The other
 * manager pointers start out null and must be set before the queries that go through them are
 * used. Two counters, one for each kind of object id, advance in equal steps.
 */
#include "engine/core/BaseGame.h"

#include "engine/board/ExploreManager.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// The prologue counts neither as multiplayer nor as single player, so a false result here doesn't
// mean that IsSinglePlayer is true.
bool IsMultiplayer(GameMode mode) {
    return mode == GameMode::PrivateMultiplayer || mode == GameMode::CustomMultiplayer ||
           mode == GameMode::PublicMultiplayer;
}

bool IsSinglePlayer(GameMode mode) {
    return mode == GameMode::SingleplayerMatch || mode == GameMode::CustomSingleplayer;
}

bool IsCustom(GameMode mode) {
    return mode == GameMode::CustomSingleplayer || mode == GameMode::CustomMultiplayer;
}

// The types are written with their namespace because, inside the class, a bare MapManager or
// Combat names the getter.
BaseGame::BaseGame()
    : _mapManager(std::make_unique<QuorvelEngine::MapManager>()),
      _combat(std::make_unique<QuorvelEngine::Combat>()),
      _exploreManager(std::make_unique<QuorvelEngine::ExploreManager>()),
      _tileEncounterManager(std::make_unique<QuorvelEngine::TileEncounterManager>()) {}

// Defined here, where the manager headers are included, since the unique_ptr members need complete
// types to delete what they own.
BaseGame::~BaseGame() = default;

// Returns the counter's value from before the step: at 7 it gives 7 and leaves 12. Steps of 5 keep
// the remainder by 5, so counters that start on different remainders never give the same id.
InstanceId BaseGame::GenerateInstanceId() {
    return InstanceId(std::exchange(_genInstanceId, _genInstanceId + InstanceIdIncrement));
}

InstanceId BaseGame::GenerateSyncInstanceId() {
    return InstanceId(std::exchange(_genSyncInstanceId, _genSyncInstanceId + InstanceIdIncrement));
}

bool BaseGame::IsAuthority() const { return _networkGameEventManager->IsAuthority(); }
PlayerId BaseGame::AuthorityPlayerId() const { return _networkGameEventManager->AuthorityId(); }

Player* BaseGame::LocalPlayer() const { return _playerManager->LocalPlayer(); }
Player* BaseGame::GetPlayer(PlayerId playerId) const { return _playerManager->GetPlayer(playerId); }
// The manager pointer isn't const even in a const method, so as_const is what selects the const
// form of Players().
const std::vector<Player*>& BaseGame::Players() const { return std::as_const(*_playerManager).Players(); }
std::vector<Player*> BaseGame::PlayersInTurnOrder() const { return _playerManager->GetPlayersInTurnOrder(); }
std::vector<Player*> BaseGame::GetPlayersInPrestigeOrder() const {
    return _playerManager->GetPlayersInPrestigeOrder();
}
std::vector<Player*> BaseGame::GetPlayersInReversePrestigeOrder() const {
    return _playerManager->GetPlayersInReversePrestigeOrder();
}
std::vector<Player*> BaseGame::NetworkPlayers() const { return _playerManager->NetworkPlayers(); }
const std::vector<RemotePlayer*>& BaseGame::RemotePlayers() const { return _playerManager->RemotePlayers(); }
const std::vector<AIPlayer*>& BaseGame::AIPlayers() const { return _playerManager->AIPlayers(); }
PlayerQuestData* BaseGame::LocalPlayerQuestData() const {
    return _questManager->GetPlayerQuestData(LocalPlayer());
}
// The ranking holds ids with the leader in front. While it is empty there is no leader, and the
// result is null.
Player* BaseGame::PrestigeLeader() const {
    return _playerPrestigeRanking.empty() ? nullptr : GetPlayer(_playerPrestigeRanking.front());
}

const std::vector<Creature*>& BaseGame::Creatures() const { return _creatureManager->Creatures(); }
const std::vector<Hero*>& BaseGame::Heroes() const { return _creatureManager->Heroes(); }
const std::vector<NPC*>& BaseGame::NPCs() const { return _creatureManager->NPCs(); }
const std::vector<KingsGuard*>& BaseGame::KingsGuards() const { return _creatureManager->KingsGuards(); }
const std::vector<Bane*>& BaseGame::Banes() const { return _creatureManager->Banes(); }
King* BaseGame::King() const { return _creatureManager->King(); }
// False also when there is no King at all, so it doesn't prove that he has died.
bool BaseGame::IsKingAlive() const {
    const QuorvelEngine::King* king = King();
    return king && !king->CreatureStats()->IsDead();
}
Creature* BaseGame::GetCreatureByInstanceId(InstanceId instanceId) const {
    return _creatureManager->GetCreatureByInstanceId(instanceId);
}
ITurnTaker* BaseGame::GetTurnTaker(TurnTakerId id) const { return _turnManager->GetTurnTaker(id); }
TileEncounter* BaseGame::GetActiveTileEncounter(InstanceId instanceId) const {
    return _tileEncounterManager->GetActiveTileEncounter(instanceId);
}

int BaseGame::TurnIndex() const { return _turnManager->TurnIndex(); }

// With no peril challenge under way the pointer is null and the answer is false.
bool BaseGame::LocalPlayerInPeril() const {
    return _activePerilChallenge && _activePerilChallenge->LocalPlayerInPeril();
}

// Combat needs no null check, as the constructor makes it, unlike the peril challenge.
bool BaseGame::LocalPlayerInEncounter() const {
    return _combat->LocalPlayerInCombat() || LocalPlayerInPeril();
}

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "common/core/ObjectRegion.h"
#include "common/core/OrderedMap.h"
#include "common/core/Random.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {

class CreatureManager;
class DeckManager;
class ExploreManager;
class IGameFlowTransaction;
class KingsDeclarationManager;
class MapManager;
class NetworkGameEventManager;
class NPCManager;
class PlayerManager;
class QuestManager;
class RemotePlayer;
class TileEncounterManager;
class TileManager;
class TurnManager;
struct GameMessages;
struct PrologueConfig;

bool IsMultiplayer(GameMode mode);
bool IsSinglePlayer(GameMode mode);
bool IsCustom(GameMode mode);

// The match in play, as anybody may ask it: its managers, seats, creatures and state. Only those who set it
// up, lead, save or end it need Game itself.
class BaseGame : public Vantle::Trackable {
public:
    using Message = GameMessages;

    static constexpr int MaxPlayers = 4;
    static constexpr int InstanceIdIncrement = 5;

    // The current match, or null.
    static BaseGame* Instance();
    static bool HasInstance() { return Instance() != nullptr; }

    // Every rules object of the match lives here until the match is cleared.
    Common::ObjectRegion& Objects() { return _objects; }

    // For what every peer draws alike while it processes the same event.
    Random& SyncRandom() { return _syncRandom; }
    // For what one peer draws and tells the others. Its later values may differ between peers.
    Random& GameplayRandom() { return _gameplayRandom; }
    int Seed() const { return _seed; }

    // Ids for objects that every peer makes alike, and for those that one peer makes and sends to the others.
    InstanceId GenerateSyncInstanceId();
    InstanceId GenerateInstanceId();

    const GameConfig* Config() const { return _config; }
    // Null outside the prologue.
    const QuorvelEngine::PrologueConfig* PrologueConfig() const { return _prologueConfig; }

    // The managers.
    QuorvelEngine::PlayerManager* PlayerManager() const { return _playerManager; }
    QuorvelEngine::CreatureManager* CreatureManager() const { return _creatureManager; }
    QuorvelEngine::TileManager* TileManager() const { return _tileManager; }
    QuorvelEngine::MapManager* MapManager() const { return _mapManager.get(); }
    QuorvelEngine::TurnManager* TurnManager() const { return _turnManager; }
    QuorvelEngine::ExploreManager* ExploreManager() const { return _exploreManager.get(); }
    QuorvelEngine::QuestManager* QuestManager() const { return _questManager; }
    KingsDeclarationManager* KingsDecManager() const { return _kingsDecManager; }
    QuorvelEngine::NPCManager* NPCManager() const { return _npcManager; }
    QuorvelEngine::TileEncounterManager* TileEncounterManager() const { return _tileEncounterManager.get(); }
    QuorvelEngine::Combat* Combat() const { return _combat.get(); }
    QuorvelEngine::DeckManager* DeckManager() const { return _deckManager; }
    QuorvelEngine::NetworkGameEventManager* NetworkGameEventManager() const {
        return _networkGameEventManager;
    }

    // The kind of match and its state.
    QuorvelEngine::GameMode GameMode() const { return _gameMode; }
    GameLobbyType LobbyType() const { return _lobbyType; }
    const std::string& GameId() const { return _gameId; }
    GameState State() const { return _state; }
    GameLoadState LoadState() const { return _loadState; }
    bool IsMultiplayer() const { return QuorvelEngine::IsMultiplayer(_gameMode); }
    bool IsPublicMultiplayer() const { return _gameMode == QuorvelEngine::GameMode::PublicMultiplayer; }
    bool IsSingleplayer() const { return IsSinglePlayer(_gameMode); }
    bool IsPrologue() const { return _gameMode == QuorvelEngine::GameMode::Prologue; }

    // Whether this peer decides what only one may decide.
    bool IsAuthority() const;
    PlayerId AuthorityPlayerId() const;

    // The seats.
    PlayerId LocalPlayerId() const { return _localPlayerId; }
    Player* LocalPlayer() const;
    Player* GetPlayer(PlayerId playerId) const;
    const std::vector<Player*>& Players() const;
    std::vector<Player*> PlayersInTurnOrder() const;
    std::vector<Player*> GetPlayersInPrestigeOrder() const;
    std::vector<Player*> GetPlayersInReversePrestigeOrder() const;
    std::vector<Player*> NetworkPlayers() const;
    int NetworkPlayerCount() const { return int(NetworkPlayers().size()); }
    const std::vector<RemotePlayer*>& RemotePlayers() const;
    const std::vector<AIPlayer*>& AIPlayers() const;
    PlayerQuestData* LocalPlayerQuestData() const;

    // The seats by prestige, the leader first. Empty before play starts.
    const std::vector<PlayerId>& PlayerPrestigeRanking() const { return _playerPrestigeRanking; }
    Player* PrestigeLeader() const;

    // The creatures.
    const std::vector<Creature*>& Creatures() const;
    const std::vector<Hero*>& Heroes() const;
    const std::vector<NPC*>& NPCs() const;
    const std::vector<KingsGuard*>& KingsGuards() const;
    const std::vector<Bane*>& Banes() const;
    QuorvelEngine::King* King() const;
    bool IsKingAlive() const;
    Creature* GetCreatureByInstanceId(InstanceId instanceId) const;
    ITurnTaker* GetTurnTaker(TurnTakerId id) const;
    TileEncounter* GetActiveTileEncounter(InstanceId instanceId) const;

    // Phases since the start of the match, and pairs of them.
    int TurnIndex() const;
    int RoundIndex() const { return TurnIndex() / 2; }
    int DayIndex() const { return RoundIndex(); }
    int NightIndex() const { return RoundIndex(); }

    // The flow, the peril or the encounter that is under way.
    QuorvelEngine::GameplayState GameplayState() const { return _gameplayState; }
    const std::shared_ptr<IGameFlowTransaction>& ActiveGameFlowTransaction() const {
        return _activeGameFlowTransaction;
    }
    PerilChallenge* ActivePerilChallenge() const { return _activePerilChallenge; }
    bool LocalPlayerInPeril() const;
    bool LocalPlayerInEncounter() const;

    // Known once the King is dead. A match that goes on reads DefeatKing and no winner.
    VictoryType GameVictoryType() const { return _gameVictoryType; }
    Player* Winner() const { return GetPlayer(_winnerPlayerId); }
    // Once the King has fallen, the rest of a match is only shown. A player who leaves it then, or loses his
    // line, has played it to its end. Alone, he may come back to see it.
    bool IsDecided() const { return _state == GameState::End || (IsMultiplayer() && Winner()); }

    // The options that the players have chosen for this match, in the order of their choice.
    using ActiveModifiers =
        Common::OrderedMap<const GameplayModifierEngineData*, const GameplayModifierOptionEngineData*>;
    const ActiveModifiers& ActiveGameplayModifiers() const { return _activeGameplayModifiers; }
    template <class T>
    std::vector<const T*> GetAllActiveGameplayModifiersOfType() const {
        std::vector<const T*> options;
        for (const auto& [modifier, option] : _activeGameplayModifiers)
            if (const auto* typed = dynamic_cast<const T*>(option)) options.push_back(typed);
        return options;
    }
    template <class T>
    const T* GetFirstActiveGameplayModifierOfType() const {
        const std::vector<const T*> options = GetAllActiveGameplayModifiersOfType<T>();
        return options.empty() ? nullptr : options.front();
    }
    bool GameplayModifierBoolEnabled(GameplayModifierBooleanType type) const;
    bool QuickAITurnsEnabled() const;
    bool DrawFirstHandEnabled() const;
    bool TrueRandomFirstHandEnabled() const;
    bool KingImmuneToRotDamage() const;
    // A hero who dies loses the hand.
    bool DeadMansHandEnabled() const;
    bool DeckBuilderEnabled() const;
    bool ExplodePoolEnabled() const;
    // Computer seats go to the player that plans paths.
    bool NewAIEnabled() const;
    int KingsPerilTopupCount() const;
    int PalacePerilDifficulty() const;

    bool AFKTimersActive() const;
    bool MultiplayerProgressionBlocked() const;
    bool AchievementsBlocked() const;

    // Scripted matches may switch it off.
    bool CombatCardBurningEnabled = true;
    bool PerilCardBurningEnabled = true;

protected:
    // Makes the managers that a saved match doesn't hold.
    BaseGame();
    ~BaseGame();

    Common::ObjectRegion _objects;
    Random _gameplayRandom;
    Random _syncRandom{0};
    int _seed = 0;
    const GameConfig* _config = nullptr;
    const QuorvelEngine::PrologueConfig* _prologueConfig = nullptr;
    PlayerId _localPlayerId = PlayerId::Invalid;
    GameState _state = GameState::PreGame;
    QuorvelEngine::GameMode _gameMode = QuorvelEngine::GameMode::SingleplayerMatch;
    GameLobbyType _lobbyType = GameLobbyType::None;
    std::string _gameId;
    QuorvelEngine::GameplayState _gameplayState = QuorvelEngine::GameplayState::None;
    GameLoadState _loadState = GameLoadState::Fresh;
    int _genInstanceId = 0;
    int _genSyncInstanceId = 0;

    // Saved with the match.
    QuorvelEngine::PlayerManager* _playerManager = nullptr;
    QuorvelEngine::CreatureManager* _creatureManager = nullptr;
    QuorvelEngine::TileManager* _tileManager = nullptr;
    QuorvelEngine::TurnManager* _turnManager = nullptr;
    QuorvelEngine::QuestManager* _questManager = nullptr;
    KingsDeclarationManager* _kingsDecManager = nullptr;
    QuorvelEngine::NPCManager* _npcManager = nullptr;
    QuorvelEngine::DeckManager* _deckManager = nullptr;
    QuorvelEngine::NetworkGameEventManager* _networkGameEventManager = nullptr;
    // Made anew for a loaded match.
    std::unique_ptr<QuorvelEngine::MapManager> _mapManager;
    std::unique_ptr<QuorvelEngine::Combat> _combat;
    std::unique_ptr<QuorvelEngine::ExploreManager> _exploreManager;
    std::unique_ptr<QuorvelEngine::TileEncounterManager> _tileEncounterManager;

    VictoryType _gameVictoryType = VictoryType::DefeatKing;
    PlayerId _winnerPlayerId = PlayerId::Invalid;
    std::vector<PlayerId> _playerPrestigeRanking;
    PerilChallenge* _activePerilChallenge = nullptr;
    std::shared_ptr<IGameFlowTransaction> _activeGameFlowTransaction;

    ActiveModifiers _activeGameplayModifiers;
    std::array<bool, size_t(GameplayModifierBooleanType::Count)> _boolGameplayModifierOptions{};
    std::array<int, size_t(GameplayModifierIntType::Count)> _intGameplayModifierOptions{};
};

}  // namespace Veskaran::QuorvelEngine

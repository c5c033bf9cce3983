#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "common/core/ObjectRegion.h"
#include "common/core/OrderedMap.h"
#include "common/core/Random.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/GameMessages.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/core/RoutineRunner.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {

class AIPlayer;
class Bane;
class BaseDiceRollConfig;
class Combat;
class Creature;
class CreatureManager;
class CreatureStats;
class DeckManager;
class ExploreManager;
class Hero;
class IGameFlowTransaction;
class ITurnTaker;
class King;
class KingsDeclarationManager;
class KingsGuard;
class MapManager;
class NetworkGameEvent;
class NetworkGameEventManager;
class NPC;
class NPCManager;
class PerilChallenge;
class Player;
class PlayerManager;
class QuestManager;
class RemotePlayer;
class TileEncounter;
class TileEncounterManager;
class TileManager;
class TurnManager;
struct GameConfig;
struct GameplayModifierEngineData;
struct GameplayModifierOptionEngineData;
struct PlayerQuestData;
struct PrologueConfig;
struct TileInfo;

bool IsMultiplayer(GameMode mode);
bool IsSinglePlayer(GameMode mode);
bool IsCustom(GameMode mode);

// The one match of the rules. It owns every rules object and the managers through which they are reached.
class Game : public Vantle::Trackable {
public:
    using Message = GameMessages;
    // In the order in which the modifiers were chosen.
    using ActiveModifiers =
        Common::OrderedMap<const GameplayModifierEngineData*, const GameplayModifierOptionEngineData*>;

    static constexpr int MaxPlayers = 4;
    static constexpr int InstanceIdIncrement = 5;

    // The current match, or null.
    static Game* Instance();
    static bool HasInstance() { return Instance() != nullptr; }

    // Makes a new match the current one. Whoever had the previous one clears it first.
    static Game* Create(QuorvelEngine::GameMode gameMode, GameLobbyType lobbyType,
                        const GameConfig* gameConfig, const QuorvelEngine::PrologueConfig* prologueConfig,
                        const std::string& gameGuid);
    // Ends the current match, whatever its state. Its objects end with the result, which may be kept for
    // views that still refer to them, but not beyond the making of another match.
    std::unique_ptr<Game> ClearAndReset();
    // The match reacts to the ends of turns and to deaths from here on.
    void InitGameplayMessageRegisters();
    // Steps the match's own routines; called once a frame.
    void Step();

    // Saving.
    static std::string SaveGameState();
    // Changes with everything that a saved match holds, but for the numbers of its events: two matches with
    // the same digest go on alike. Among peers, see ComparedState.
    static uint64_t StateDigest();
    // The current match is then the saved one; null, and no current match, when the bytes can't be read.
    static Game* LoadGame(QuorvelEngine::GameMode gameMode, const GameConfig* gameConfig,
                          const QuorvelEngine::PrologueConfig* prologueConfig, std::string_view savedGame);

    // Setting up, starting and ending.
    void BeginSetupGameAsAuthority(int gameSeed);
    void Start();
    void StartPrologue();
    void EndPrologue();
    // Resumes a loaded match where it was saved.
    void Continue();
    void End();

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
    void SeedInstanceIdGeneratorOnLocalPlayerId();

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

    // Who decides what only one peer may decide.
    bool IsAuthority() const;
    PlayerId AuthorityPlayerId() const;

    // The seats.
    PlayerId LocalPlayerId() const { return _localPlayerId; }
    void SetLocalPlayerId(PlayerId playerId) { _localPlayerId = playerId; }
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
    void SetPlayerPrestigeRanking(std::vector<PlayerId> ranking) {
        _playerPrestigeRanking = std::move(ranking);
    }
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

    // The turn loop: a state starts, and its completion sends the next step.
    QuorvelEngine::GameplayState GameplayState() const { return _gameplayState; }
    void StartGameplayState(QuorvelEngine::GameplayState state);
    void CompleteGameplayState(QuorvelEngine::GameplayState state);
    void AbortCurrentGameFlow(TransactionPtr transaction);

    const std::shared_ptr<IGameFlowTransaction>& ActiveGameFlowTransaction() const {
        return _activeGameFlowTransaction;
    }
    void SetActiveGameFlowTransaction(std::shared_ptr<IGameFlowTransaction> transaction) {
        _activeGameFlowTransaction = std::move(transaction);
    }
    PerilChallenge* ActivePerilChallenge() const { return _activePerilChallenge; }
    void SetActivePerilChallenge(PerilChallenge* challenge) { _activePerilChallenge = challenge; }
    bool LocalPlayerInPeril() const;
    bool LocalPlayerInEncounter() const;

    // Known once the King is dead. A match that goes on reads DefeatKing and no winner.
    VictoryType GameVictoryType() const { return _gameVictoryType; }
    Player* Winner() const { return GetPlayer(_winnerPlayerId); }
    void SetWinner(const Player* player);
    void CalculateWinner();

    // What the players have changed for this match.
    void SetupGameplayModifiers(const std::vector<const GameplayModifierEngineData*>& modifiers,
                                const std::vector<const GameplayModifierOptionEngineData*>& options);
    void ChangeGameplayOption(const GameplayModifierEngineData* gameplayModifier,
                              const GameplayModifierOptionEngineData* option);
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

    // Scripted matches may do without.
    bool CombatCardBurningEnabled = true;
    bool PerilCardBurningEnabled = true;

private:
    // The managers that a saved match doesn't hold; the second also makes the others.
    Game();
    Game(QuorvelEngine::GameMode gameMode, GameLobbyType lobbyType);
    ~Game();
    friend std::default_delete<Game>;

    static void SetInstance(std::unique_ptr<Game> game);
    void Initialize(const GameConfig* gameConfig, const QuorvelEngine::PrologueConfig* prologueConfig);
    void RegisterEventHandlers();
    void InitManagers();
    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

    void StartRoutine(Vantle::Routine routine) { _routines.Start(std::move(routine)); }

    // Setting up.
    Vantle::Routine Setup(int gameSeed);
    Vantle::Routine SetupPlayers(Quadrant startingQuadrant);
    // Returns the local player's quadrant.
    Quadrant SetupPrologueSeats();
    PlayerId FirstFreeSeat() const;
    std::vector<TileInfo> PrologueTiles();
    void PlaceFirstCreaturesAndCards();
    void PlacePrologueCreatures();
    void DealFirstHands();
    void OnBeginSetupGame(NetworkGameEvent* event, TransactionPtr transaction, int gameSeed);
    void OnSetupGame(NetworkGameEvent* event, TransactionPtr transaction, const std::vector<TileInfo>& tiles);
    void OnCompleteGameSetup(NetworkGameEvent* event, TransactionPtr transaction);
    void OnStartGame(NetworkGameEvent* event, TransactionPtr transaction);
    void OnContinueGame(NetworkGameEvent* event, TransactionPtr transaction);

    // The turn loop.
    void OnChangePhaseBegin(NetworkGameEvent* event, TransactionPtr transaction);
    void OnChangePhaseComplete(NetworkGameEvent* event, TransactionPtr transaction, PhaseType newPhase);
    void OnStartNewPhase(NetworkGameEvent* event, TransactionPtr transaction);
    void OnStartRound(NetworkGameEvent* event, TransactionPtr transaction);
    void OnRequestSave(NetworkGameEvent* event, TransactionPtr transaction);
    // The state lasts until the event's transaction completes.
    void StartGameplayStateUntil(const TransactionPtr& transaction, QuorvelEngine::GameplayState state);
    void SendNextStep(QuorvelEngine::GameplayState completedState);

    // Spirit stones and dice.
    void OnTurnTakerEndTurn(ITurnTaker* turnTaker);
    void OnSpawnNightSpiritStone(NetworkGameEvent* event, TransactionPtr transaction, Pos stoneCirclePos);
    void OnSpawnSpiritStone(NetworkGameEvent* event, TransactionPtr transaction, Pos stoneCirclePos,
                            InstanceId spawningCreatureInstanceId);
    void OnQuickRollDice(NetworkGameEvent* event, TransactionPtr transaction, InstanceId creatureInstanceId,
                         int quickRollCount, bool exploded);
    void OnLaunchDice(NetworkGameEvent* event, TransactionPtr transaction, InstanceId creatureInstanceId,
                      Side originalSide, const std::vector<NetworkDiceLaunchInfo>& launches);
    void OnLaunchExplodeDice(NetworkGameEvent* event, TransactionPtr transaction,
                             InstanceId creatureInstanceId, Side originalSide,
                             const std::vector<NetworkDiceLaunchInfo>& launches);
    void OnResolveDie(NetworkGameEvent* event, TransactionPtr transaction, InstanceId creatureInstanceId,
                      InstanceId dieInstanceId, bool exploded, DiceSymbol dieSymbol);

    // Both warn when there is none.
    Tile* FindStoneCircle(Pos pos) const;
    BaseDiceRollConfig* FindDiceRoll(InstanceId creatureInstanceId, int diceCount) const;

    void CheckGameOver(Creature* creature);
    void DecideByKill(const CreatureStats& kingStats, const Creature& killer);
    void ApplyGameplayOption(const GameplayModifierOptionEngineData* option);
    bool HasAllManagers() const;
    // False when an authored modifier is missing.
    bool RestoreGameplayModifiers();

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
    bool _currentGameplayStateProcessing = false;  // from the start of a state to its completion
    GameLoadState _loadState = GameLoadState::Fresh;
    int _genInstanceId = 0;
    int _genSyncInstanceId = 0;

    std::vector<GameDatabaseAssetId> _serializedActiveGameplayModifiers;
    std::vector<GameDatabaseAssetId> _serializedActiveGameplayModifierOptions;
    ActiveModifiers _activeGameplayModifiers;
    std::array<bool, size_t(GameplayModifierBooleanType::Count)> _boolGameplayModifierOptions{};
    std::array<int, size_t(GameplayModifierIntType::Count)> _intGameplayModifierOptions{};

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
    Vantle::RoutineRunner _routines;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(Game)
};

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/core/RoutineRunner.h"

namespace Veskaran::QuorvelEngine {

struct TileInfo;

// The one match of the rules. It owns every rules object and the managers through which they are reached.
class Game : public BaseGame {
public:
    // The current match, or null.
    static Game* Instance();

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

    // The seats.
    void SetLocalPlayerId(PlayerId playerId) { _localPlayerId = playerId; }
    void SeedInstanceIdGeneratorOnLocalPlayerId();
    void SetPlayerPrestigeRanking(std::vector<PlayerId> ranking) {
        _playerPrestigeRanking = std::move(ranking);
    }

    // The turn loop: a state starts, and its completion sends the next step.
    void StartGameplayState(QuorvelEngine::GameplayState state);
    void CompleteGameplayState(QuorvelEngine::GameplayState state);
    void AbortCurrentGameFlow(TransactionPtr transaction);
    void SetActiveGameFlowTransaction(std::shared_ptr<IGameFlowTransaction> transaction) {
        _activeGameFlowTransaction = std::move(transaction);
    }
    void SetActivePerilChallenge(PerilChallenge* challenge) { _activePerilChallenge = challenge; }

    void SetWinner(const Player* player);
    void CalculateWinner();

    // The options that the players have chosen for this match.
    void SetupGameplayModifiers(const std::vector<const GameplayModifierEngineData*>& modifiers,
                                const std::vector<const GameplayModifierOptionEngineData*>& options);
    void ChangeGameplayOption(const GameplayModifierEngineData* gameplayModifier,
                              const GameplayModifierOptionEngineData* option);

private:
    // The second makes the managers that a saved match holds.
    Game() = default;
    Game(QuorvelEngine::GameMode gameMode, GameLobbyType lobbyType);
    ~Game() = default;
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
    std::vector<TileInfo> PrologueTiles();
    void PlaceFirstCreaturesAndCards();
    void PlacePrologueCreatures();
    void DealFirstHands();
    void OnBeginSetupGame(int gameSeed);
    void OnSetupGame(const std::vector<TileInfo>& tiles);
    void OnCompleteGameSetup();
    void OnStartGame(TransactionPtr transaction);
    void OnContinueGame(TransactionPtr transaction);

    // The turn loop.
    void OnChangePhaseBegin();
    void OnChangePhaseComplete(PhaseType newPhase, TransactionPtr transaction);
    void OnStartNewPhase(TransactionPtr transaction);
    void OnStartRound(TransactionPtr transaction);
    void OnRequestSave(TransactionPtr transaction);
    // The state lasts until the event's transaction completes.
    void StartGameplayStateUntil(const TransactionPtr& transaction, QuorvelEngine::GameplayState state);
    void SendNextStep(QuorvelEngine::GameplayState completedState);

    // Spirit stones and dice.
    void OnTurnTakerEndTurn(ITurnTaker* turnTaker);
    void OnSpawnNightSpiritStone(Pos stoneCirclePos, TransactionPtr transaction);
    void OnSpawnSpiritStone(Pos stoneCirclePos, InstanceId spawningCreatureInstanceId,
                            TransactionPtr transaction);
    void OnQuickRollDice(InstanceId creatureInstanceId, int quickRollCount, bool exploded);
    void OnLaunchDice(InstanceId creatureInstanceId, Side originalSide,
                      const std::vector<NetworkDiceLaunchInfo>& launches);
    void OnLaunchExplodeDice(InstanceId creatureInstanceId, Side originalSide,
                             const std::vector<NetworkDiceLaunchInfo>& launches);
    void OnResolveDie(InstanceId creatureInstanceId, InstanceId dieInstanceId, bool exploded,
                      DiceSymbol dieSymbol, TransactionPtr transaction);

    // Both warn when there is none.
    Tile* FindStoneCircle(Pos pos) const;
    BaseDiceRollConfig* FindDiceRoll(InstanceId creatureInstanceId, int diceCount) const;

    void CheckGameOver(Creature* creature);
    void DecideByKill(const CreatureStats& kingStats, const Creature& killer);
    void ApplyGameplayOption(const GameplayModifierOptionEngineData* option);
    // False when an authored modifier is missing.
    bool RestoreGameplayModifiers();

    bool _currentGameplayStateProcessing = false;  // from the start of a state to its completion
    std::vector<GameDatabaseAssetId> _serializedActiveGameplayModifiers;
    std::vector<GameDatabaseAssetId> _serializedActiveGameplayModifierOptions;

    int _saveSteps = 0;  // see SaveSteps.h
    Vantle::RoutineRunner _routines;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(Game)
};

}  // namespace Veskaran::QuorvelEngine

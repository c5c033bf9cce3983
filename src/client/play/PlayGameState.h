#pragma once

#include <string>
#include <vector>

#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class CardAffectingPlayerState;
class CreatureController;
class CustomSequence;
struct CostlyStrike;

// The root of the game states, and the switchboard between the rules and the screens: for each event that
// concerns the local player it clears the way and pushes the state that shows it. While nothing is above it,
// the player has the board.
class PlayGameState : public FocusTellingState<PlayGameState, RootGameState> {
public:
    GameStateModes Modes() const override {
        return {.HeroShelfMode = Allow, .StatusFeedMode = Allow, .AllowWorldToolTips = true};
    }

    // Null while another state can't be interrupted.
    CardAffectingPlayerState* TriggerCardAffectingPlayerState();

    void CompleteAfterKingsEffect(QuorvelEngine::TransactionPtr transaction) override {
        _kingsEffect.Hold(std::move(transaction));
    }

    static constexpr std::string_view OpeningSequenceKey = "OpeningSequence",
                                      ContinueOpeningSequenceKey = "ContinueOpeningSequence",
                                      QuickGameplayModeInfoSequenceKey =
                                          "Singleplayer/QuickGameplayModeInfoSequence",
                                      FirstStepSequenceKey = "FirstStepSequence",
                                      WaysToWinSequenceKey = "WaysToWinSequence",
                                      SpeedupInputInfoSequenceKey = "Singleplayer/SpeedupInputInfoSequence";

    inline static bool BlockTutorialPopups = false;

    Vantle::Prefab VisualizeKingsEffectDefaultStatePrefab, CombatVictoryFireworksPrefab;
    float EndGameMoveToLocationDuration = 2;
    float EndGameRotateAroundFrontDuration = 4;
    float CrownDuration = 2;
    float VictoryScreenDelay = 0.75f;
    float KingsFallSeconds = 3.5f;  // for reading what is said of it, and what he says
    float MaxWaitForCreaturesReadyTime = 10;

protected:
    void OnWake() override;
    void OnLateUpdate() override { SpawnWaitingQuest(); }
    void Focus() override;
    void OutFocus() override;

private:
    using Creature = QuorvelEngine::Creature;
    using Tile = QuorvelEngine::Tile;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    // The opening.
    void HandleStartGame(TransactionPtr transaction);
    void HandleContinueGame(TransactionPtr transaction);
    Vantle::Routine OpenMatch(bool isForNewcomer);
    void ShowQuickGameplayModeInfoSequence();
    void ShowSpeedupInputInfoSequence();
    void ShowHint(void (PlayGameState::*handler)(), std::string_view sequenceKey);

    // On the board.
    void ResolveNightSpiritStoneSpawned(Tile* stoneCircleTile, TransactionPtr transaction);
    void HandleCreatureGainSpiritStone(Tile* tile, Creature* creature);
    void OnKingPrepareToPlayCards(QuorvelEngine::GameFlowTransactionPtr transaction);

    // Combat and perils.
    void HandleInteractiveCombat();
    void OnPerilChallengeStart(QuorvelEngine::PerilChallenge* challenge);
    void OnActivatePerilVision(QuorvelEngine::Peril* peril, Vantle::SceneObject* icon);
    void OnActivatePeeking();

    // Quests, explorations and declarations.
    void SubscribeToQuests();
    void OnExploreBegin(QuorvelEngine::Hero* hero);
    void StartChooseRumourState(QuorvelEngine::ResultTransactionPtr<bool> transaction);
    void HandleQuestSpawned(QuorvelEngine::Quest* quest, TransactionPtr transaction);
    void SpawnWaitingQuest();
    void PlaceWaitingQuest();
    void HandleQuestEncounterStarted(QuorvelEngine::Quest* quest);
    void HandleKingsDeclaration(QuorvelEngine::KingsDeclaration* declaration, TransactionPtr transaction);
    void HandleKingsDeclarationNightPhase(TransactionPtr complete, TransactionPtr beginComplete);
    void OnKingsEffectComplete();

    // Questions before a move.
    void ConfirmPalaceMovement(Tile* palaceTile, QuorvelEngine::ResultTransactionPtr<bool> transaction);
    void ConfirmTileMovement(Tile* tile, const std::string& titleText, const std::string& bodyText,
                             bool canConfirm, QuorvelEngine::ResultTransactionPtr<bool> transaction);
    void ConfirmStrike(const CostlyStrike& strike, QuorvelEngine::ResultTransactionPtr<bool> transaction);

    // Cards.
    void StartCardDraw(int handCapacity, TransactionPtr transaction);
    void HandleCardPlayedOnLocalPlayer(QuorvelEngine::ITurnTaker* cardPlayer, QuorvelEngine::Card* card,
                                       Creature* target);
    void HandleLocalPlayerMisled(QuorvelEngine::PersistentEffect* effect, Creature* affected);
    void HandleLocalPlayerTakePerilEffectOffTurn(Creature* perilOwner, QuorvelEngine::Card* peril,
                                                 QuorvelEngine::Player* player);
    void HandleLocalPlayerForcedEquipCard(QuorvelEngine::Player* player, QuorvelEngine::Card* card,
                                          int slotIndex, bool equippingOver,
                                          QuorvelEngine::ForceEquipCardSource source,
                                          TransactionPtr transaction);
    void HandleLocalPlayerFickleCardUnequipped(Creature* creature, QuorvelEngine::Card* card,
                                               QuorvelEngine::UnequippedCardDestination destination,
                                               int slotIndex, TransactionPtr transaction);

    // Waiting for the board to come to rest, and saving then.
    void HandlePhaseChangeComplete(bool, TransactionPtr transaction);
    void OnActivateNewTurnTaker(QuorvelEngine::ITurnTaker* turnTaker, TransactionPtr transaction);
    void OnStartRound(TransactionPtr transaction);
    Vantle::Routine WaitForAllCreaturesReady(TransactionPtr transaction);
    Vantle::Routine SaveOnAllCreaturesReady(TransactionPtr transaction);

    // The prologue is also saved within the player's turn, between its sequences.
    void OnCustomSequenceStart(CustomSequence* sequence) { _activeSequenceList.push_back(sequence); }
    void OnCustomSequenceComplete(CustomSequence* sequence);
    void OnTileEncounterEnd(QuorvelEngine::TileEncounter* encounter);
    void OnRequestSave(TransactionPtr transaction);
    bool IsPrologueBetweenSequences() const;
    bool CanSaveWithinTurn() const;
    Vantle::Routine RequestSaveWhenQuiet();

    // The end.
    void OnDeathBegin(QuorvelEngine::Creature* creature);
    void OnVoiceOver(CreatureController* view, QuorvelEngine::Hero*, const std::string& textKey);
    void OnGameEnd();
    void ClearTheBoard();
    Vantle::Routine GameOverCoroutine();
    Vantle::Routine TakeThrone(CreatureController& winner);
    Vantle::Routine CrownWinner(const QuorvelEngine::Player* winner);

    QuorvelEngine::HeldTransaction _opening;
    QuorvelEngine::HeldTransaction _questSpawnTransaction, _kingsEffect;
    QuorvelEngine::Quest* _questWaitingToSpawn = nullptr;
    std::vector<CustomSequence*> _activeSequenceList;
    bool _isSaveOwed = false;
    Vantle::Hold _isEnding;                         // keeps the shelf and the chat closed
    double _fallToldAt = 0;                         // in Time::ScaledTime
    Common::MessageRegister _focusMessageRegister;  // what is heard only in focus

    SAVED_RECORD(PlayGameState)
};

}  // namespace Veskaran::QuorvelVantle

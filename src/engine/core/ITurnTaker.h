#pragma once

#include <string>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Whoever takes turns: a player, the King, one of his guards or a bane.
class ITurnTaker {
public:
    virtual ~ITurnTaker() = default;

    // 1 to 4 for players, the creature's instance id for others.
    virtual TurnTakerId Id() const = 0;
    // Lower acts earlier.
    virtual int TurnPriority() const = 0;
    virtual const std::vector<PhaseType>& ActivePhases() const = 0;

    virtual QuorvelEngine::TurnState TurnState() const = 0;
    // Announces TurnManager::Message::TurnTakerChangeTurnState, also when the state stays the same.
    virtual void SetTurnState(QuorvelEngine::TurnState value) = 0;
    virtual bool IsOnTurn() const {
        return TurnState() == QuorvelEngine::TurnState::StartingTurn ||
               TurnState() == QuorvelEngine::TurnState::TakingTurn;
    }

    virtual QuorvelEngine::Creature* Creature() const = 0;
    // The player it is, or null.
    virtual Player* AsPlayer() { return nullptr; }

    // Whether the end of its turn moves the time of day on.
    virtual bool IncreaseCircadianPeriod() const { return false; }
    // Whether it sits out the first phase of the match.
    virtual bool IgnoreFirstTurn() const { return false; }

    // A request to end the turn as soon as the current encounter is over.
    virtual bool ForcedToEndTurn() const = 0;
    virtual void SetForcedToEndTurn(bool value) = 0;

    // Whether this peer drives its actions.
    virtual bool IsLocalHosted() const = 0;
    virtual bool IsNetworkPlayer() const { return false; }
    virtual bool IsHumanPlayer() const { return false; }
    virtual bool IsAIPlayer() const { return false; }
    bool IsLocalNetworkPlayer() const { return IsLocalHosted() && IsNetworkPlayer(); }
    bool IsRemoteNetworkPlayer() const { return !IsLocalHosted() && IsNetworkPlayer(); }
    bool IsLocalHumanPlayer() const { return IsLocalHosted() && IsHumanPlayer(); }
    bool IsLocalAIPlayer() const { return IsLocalHosted() && IsAIPlayer(); }

    virtual void StartTurn(GameFlowTransactionPtr startTurnTransaction) = 0;
    virtual void PrepareToTakeAction(TransactionPtr onCompleteTransaction) = 0;
    virtual void TakeAction() = 0;
    virtual void EndTurn(TransactionPtr completeEndTurnTransaction) = 0;

    // Called when the encounters that belong to the start of the turn, to an action and to the end of the
    // turn are over.
    virtual void ProcessTurnStarted(TileEncounterType encounterType, TileEncounterResult encounterResult) = 0;
    virtual void ProcessActionCompleted(TileEncounterType encounterType,
                                        TileEncounterResult encounterResult) = 0;
    virtual void ProcessTurnEnded(TileEncounterType encounterType, TileEncounterResult encounterResult) = 0;

    virtual std::string ToString() const = 0;
};

}  // namespace Veskaran::QuorvelEngine

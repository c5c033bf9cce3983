#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Who acts and in which order: the turn takers of the match, the turn list of the current phase, and the
// change between day and night.
class TurnManager : public Common::SavedObject {
public:
    // A message that carries a transaction waits for whoever accepts it.
    struct Message {
        // The phase change goes on only when a listener that accepted the preparation completes it.
        struct PrepareToChangePhase
            : Common::IMessage<PrepareToChangePhase, void(PhaseType nextPhase, TransactionPtr preparation)> {
        };
        struct CircadianPeriodChanged
            : Common::IMessage<CircadianPeriodChanged, void(QuorvelEngine::CircadianPeriod period)> {};
        struct PhaseEnd : Common::IMessage<PhaseEnd, void(PhaseType endingPhase)> {};
        // Gameplay effects of a new phase apply only while the King lives.
        struct PhaseStartForKing : Common::IMessage<PhaseStartForKing, void(PhaseType newPhase)> {};
        struct PhaseStart
            : Common::IMessage<PhaseStart, void(PhaseType newPhase, bool applyGameplayEffects)> {};
        struct DayPhaseStart : Common::IMessage<DayPhaseStart, void(bool applyGameplayEffects)> {};
        struct NightPhaseStart : Common::IMessage<NightPhaseStart, void(bool applyGameplayEffects)> {};
        struct PhaseChangeComplete : Common::IMessage<PhaseChangeComplete, void(bool applyGameplayEffects,
                                                                                TransactionPtr transaction)> {
        };
        struct TurnTakerAdd : Common::IMessage<TurnTakerAdd, void(ITurnTaker* turnTaker)> {};
        struct TurnTakerRemove : Common::IMessage<TurnTakerRemove, void(ITurnTaker* turnTaker)> {};
        struct ActivateNewTurnTaker
            : Common::IMessage<ActivateNewTurnTaker,
                               void(ITurnTaker* turnTaker, TransactionPtr transaction)> {};
        struct CurrentTurnTakerChanged
            : Common::IMessage<CurrentTurnTakerChanged, void(ITurnTaker* current, ITurnTaker* previous)> {};
        struct TurnTakerStartTurn : Common::IMessage<TurnTakerStartTurn, void(ITurnTaker* turnTaker)> {};
        struct TurnTakerChangeTurnState
            : Common::IMessage<TurnTakerChangeTurnState, void(ITurnTaker* turnTaker)> {};
        struct TurnTakerEndTurn : Common::IMessage<TurnTakerEndTurn, void(ITurnTaker* turnTaker)> {};
    };

    void Init();
    void Setup();
    void Reset();

    PhaseType CurrentPhase() const { return _currentPhase; }
    PhaseType NextPhase() const { return _nextPhase; }
    QuorvelEngine::CircadianPeriod CircadianPeriod() const { return _circadianPeriod; }
    void SetCircadianPeriod(QuorvelEngine::CircadianPeriod period);
    // Phases started since the match began, and the number of the one in progress: first day 0, first
    // night 1.
    int PhaseCount() const { return _phaseCount; }
    int TurnIndex() const { return _phaseCount - 1; }
    // Whether the turn taker activated last closes the turn list.
    bool PhaseChangeRequired() const { return _phaseChangeRequired; }
    // Switched off, the turn cycle only finishes its events.
    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled) { _enabled = enabled; }

    // Every turn taker of the match, by ascending id.
    const std::vector<ITurnTaker*>& TurnTakers() const { return _turnTakers; }
    void AddTurnTaker(ITurnTaker* turnTaker);
    // Without its place in the turn list the turn taker is gone for good; otherwise one with the same id
    // takes it over.
    void RemoveTurnTaker(ITurnTaker* turnTaker, bool removeFromTurnList);
    ITurnTaker* GetTurnTaker(TurnTakerId id) const;

    ITurnTaker* Current() const { return GetTurnTaker(_currentTurnTakerId); }
    void SetCurrent(const ITurnTaker* turnTaker);
    TurnTakerId CurrentTurnTakerId() const { return _currentTurnTakerId; }
    Creature* CurrentCreature() const;
    // Whether its turn in the current phase has begun. A match that is continued may be between two turns.
    bool HasHadTurn(const ITurnTaker* turnTaker) const;

    void UpdateTurnList();
    void LogTurnList() const;
    ITurnTaker* GetNextInTurnList() const;
    ITurnTaker* GetPreviousInTurnList() const;
    Player* GetNextPlayerInOrder() const;
    std::vector<ITurnTaker*> TurnTakerOrderList() const;
    std::vector<Player*> PlayersInOrder() const;
    // Whether everybody stands in the turn list once, and the current one where it should be.
    bool IsTurnListSound() const;
    // For scripted matches; refused in multiplayer ones.
    void OverrideTurnIndex(int turnIndex);

    void PrepareToChangePhase(TransactionPtr preparation);
    void CompletePhaseChange(TransactionPtr transaction);
    void StartNewPhase(TransactionPtr transaction);
    // Ends the turn of a turn taker that was forced to end it; tells whether it did.
    bool ProcessForcedToEndTurn(ITurnTaker* turnTaker);

private:
    void OnTurnTakerStartTurn();
    void OnTurnTakerPrepareToEndTurn(TurnTakerId turnTakerId, bool turnInterrupted);
    void OnTurnTakerEndTurn(TurnTakerId turnTakerId, TransactionPtr transaction);
    void OnTurnListMoveNext();
    void OnActivateNewTurnTaker(TurnTakerId newTurnTakerId, bool phaseChangeRequired,
                                TransactionPtr transaction);
    void OnPrepareToTakeAction(bool newGameFlowTransaction);

    void StartEndingTurn(bool turnInterrupted);
    void ActivateTurnTaker(ITurnTaker* turnTaker, bool phaseChangeRequired, TransactionPtr transaction);
    void StartPreparedActionFlow();
    void AskForAction(ITurnTaker* turnTaker);

    int PositionInTurnList(TurnTakerId id) const;
    void InsertIntoTurnList(const ITurnTaker* turnTaker);
    bool TakesTurnInCurrentPhase(const ITurnTaker* turnTaker) const;

    PhaseType _currentPhase = PhaseType::Night;
    PhaseType _nextPhase = PhaseType::Night;
    QuorvelEngine::CircadianPeriod _circadianPeriod = QuorvelEngine::CircadianPeriod::Day1;
    int _phaseCount = 0;
    bool _phaseChangeRequired = false;
    std::vector<ITurnTaker*> _turnTakers;
    bool _enabled = false;
    TurnTakerId _currentTurnTakerId;
    std::vector<TurnTakerId> _turnList;
    int _turnIndex = 0;  // where the turn taker activated last stands in the turn list
    TransactionPtr _prepareToChangePhaseTransaction;

    SAVED_CLASS(TurnManager)
};

}  // namespace Veskaran::QuorvelEngine

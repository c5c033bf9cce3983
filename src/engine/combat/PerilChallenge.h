#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/combat/PerilEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// A hero facing a peril: every symbol of the peril is a slot that a die with the same symbol fills. Open
// slots at the end mean that the card takes effect on the hero.
class PerilChallenge {
public:
    INNER_ENUM(PerilDieSlot, int, Unfulfilled, Fulfilled, Pending)

    struct Message {
        struct Start : Common::IMessage<Start, void(PerilChallenge* perilChallenge,
                                                    TransactionPtr perilStartTransaction)> {};
        struct PreTakePerilEffect : Common::IMessage<PreTakePerilEffect, void(Player* player, Card* card)> {};
        struct Resolve
            : Common::IMessage<Resolve, void(PerilChallenge* perilChallenge, PerilChallengeResult result)> {};
        struct End : Common::IMessage<End, void(PerilChallenge* perilChallenge, TransactionPtr transaction)> {
        };
        struct EndAnimation : Common::IMessage<EndAnimation, void(PerilChallenge* perilChallenge,
                                                                  TransactionPtr transaction)> {};
        struct Abort : Common::IMessage<Abort, void(PerilChallenge* perilChallenge)> {};
    };

    PerilChallenge(QuorvelEngine::BasePlayer* player, PhaseType currentPhase, QuorvelEngine::Peril* peril,
                   QuorvelEngine::TileEncounter* tileEncounter);

    // A hero who meets the peril off its turn takes the effect of a challenge that is never started.
    void Start(ResultGameFlowTransactionPtr<PerilChallengeResult> gameFlowTransaction,
               TransactionPtr perilStartTransaction);

    // For a copy: builds the pool, lets it burn cards and ends. No die is rolled, and the peril stays as it
    // is.
    void SimStart(BaseDiceRollConfig* diceConfig);

    // The steps that the encounter's driver takes on every peer, as the match events tell it.
    void AdvancePerilState();
    // Whether that comes next. It follows from the events before, so all peers judge alike.
    bool MayAdvance() const;
    void OnStartPerilState(TransactionPtr startPerilStateTransaction);
    void OnResolve(TransactionPtr networkEventProcessedTransaction, PerilChallengeResult result);
    void OnPlayerTakePerilEffectComplete(CardEffectResult cardEffectResult);

    QuorvelEngine::PerilChallengeType PerilChallengeType() const { return _perilChallengeType; }
    PerilChallengeState State() const { return _state; }
    bool InProgress() const { return _state != PerilChallengeState::None; }
    QuorvelEngine::BasePlayer* BasePlayer() const { return _basePlayer; }
    QuorvelEngine::Player* Player() const;
    PhaseType Phase() const { return _phase; }
    QuorvelEngine::TileEncounter* TileEncounter() const { return _tileEncounter; }
    QuorvelEngine::Peril* Peril() const { return _peril; }
    PerilChallengeResult Result() const { return _result; }
    BaseDiceRollConfig* BaseDiceConfig() const { return _diceConfig; }
    DiceRollConfig* DiceConfig() const;  // null for a copy
    bool IsPerilAuthority() const { return _isPerilAuthority; }
    bool LocalPlayerInPeril() const { return _localPlayerInPeril; }
    bool RemotePlayerInPeril() const { return _remotePlayerInPeril; }
    bool HumanPlayerInPeril() const { return _localPlayerInPeril || _remotePlayerInPeril; }

    // One for each symbol that the peril had at first.
    const std::vector<PerilDieSlot>& DieSlots() const { return _dieSlots; }
    void SetDieSlot(int index, PerilDieSlot state) { _dieSlots[size_t(index)] = state; }
    // The first unfulfilled slot with that symbol, or -1.
    int FindOpenSlot(DiceSymbol symbol) const;
    // The symbols of the slots that no die has filled.
    std::vector<DiceSymbol> UnfilledSymbols() const;
    // The number of slots that no die has filled.
    int CalculateFailAmount() const;
    bool RequirementsMet() const { return CalculateFailAmount() == 0; }

private:
    void AdvanceToNextStateIfAuthority();
    void RaiseResolve(PerilChallengeResult result);
    void ConcludeRoll();
    void Fail();
    void ClearPerilFromTile();
    void AnnounceEnd(const TransactionPtr& announced);
    void Finish();
    void AbortPeril();
    void SimResolve(PerilChallengeResult result);
    // Some pacts add a symbol to the peril while it is faced. It is shown, and needn't be matched.
    void AddPactSymbol();
    void RemovePactSymbol();

    QuorvelEngine::PerilChallengeType _perilChallengeType = PerilChallengeType::None;
    PerilChallengeState _state = PerilChallengeState::None;
    QuorvelEngine::BasePlayer* _basePlayer;
    PhaseType _phase;
    QuorvelEngine::TileEncounter* _tileEncounter;
    QuorvelEngine::Peril* _peril;
    PerilChallengeResult _result = PerilChallengeResult::Win;
    BaseDiceRollConfig* _diceConfig = nullptr;
    bool _isPerilAuthority = false;
    bool _localPlayerInPeril = false;
    bool _remotePlayerInPeril = false;
    bool _perilTemporarilyBuffed = false;  // holds an extra symbol without a slot
    ResultGameFlowTransactionPtr<PerilChallengeResult> _gameFlowTransaction;
    std::vector<PerilDieSlot> _dieSlots;
};

}  // namespace Veskaran::QuorvelEngine

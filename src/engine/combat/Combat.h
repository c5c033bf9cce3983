#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// The one combat of the match. It changes its state only by match events, so all peers fight it alike; one
// machine, its authority, decides when to go on.
class Combat {
public:
    struct Message {
        struct Start : Common::IMessage<Start, void(CombatType combatType)> {};
        struct Abort : Common::IMessage<Abort, void(TransactionPtr abortCompleteTransaction)> {};
        struct End : Common::IMessage<End, void(CombatResult* result)> {};
    };

    void Init();
    void Reset();

    // The transaction completes with the result.
    void Start(Creature* attacker, Creature* defender,
               ResultGameFlowTransactionPtr<CombatResult*> gameFlowTransaction, PhaseType phase);

    // A combat between copies, in an object of its own: it goes through its states at once, up to where one
    // of the fighters finishes it.
    void SimStart(BaseCreature* attacker, BaseCreature* defender, PhaseType phase);
    void SimFinish();

    // For whoever has to wait until this combat is over, however it ends.
    void RunAfterwards(std::function<void()> action) { _afterwards.push_back(std::move(action)); }

    // The steps that the encounter's driver takes on every peer, as the match events tell it.
    void AdvanceCombatState();
    void OnStartCombatState(TransactionPtr startCombatStateTransaction);
    void OnCompleteCombatState(TransactionPtr completeCombatStateTransaction);
    void OnRemoteCombatantReadyToAdvance(QuorvelEngine::CombatState remoteCombatState);
    void OnResolve(const CombatRollResult& attackerRollResult, const CombatRollResult& defenderRollResult,
                   TransactionPtr onCompleteTransaction);

    // Whether that step comes next. It follows from the events before, so all peers judge alike.
    bool MayAdvance() const;
    bool MayComplete() const;
    bool MayResolve() const;
    bool AwaitsOpponent() const;
    // The humans in it who have to do something next; none in a fight without any.
    std::vector<PlayerId> AwaitedPlayers() const;

    bool InCombat() const { return _combatState != QuorvelEngine::CombatState(); }
    QuorvelEngine::CombatType CombatType() const { return _combatType; }
    QuorvelEngine::CombatState CombatState() const { return _combatState; }
    CombatResult* Result() const { return _result; }  // from the state Resolution on
    PhaseType Phase() const { return _phase; }
    bool IsCombatAuthority() const { return _isCombatAuthority; }
    bool LocalPlayerInCombat() const { return _localPlayerInCombat; }
    bool RemotePlayerInCombat() const { return _remotePlayerInCombat; }
    bool HumanPlayerInCombat() const { return _localPlayerInCombat || _remotePlayerInCombat; }
    bool AIPlayerInCombat() const { return _aiPlayerInCombat; }
    bool KingInCombat() const { return _kingInCombat; }

    // The attacker's, then the defender's.
    const std::vector<CombatConfig*>& FighterConfigList() const { return _fighterConfigList; }
    CombatConfig* GetFighterConfig(const BaseCreature* creature) const;
    CombatConfig* GetFighterConfig(CombatRole role) const;
    CombatConfig* GetFighterConfig(CombatantType combatantType) const;
    std::vector<BaseCreature*> Combatants() const;
    BaseCreature* GetAttacker() const;
    BaseCreature* GetDefender() const;
    BaseCreature* GetPrimaryCombatant() const;
    BaseCreature* GetSecondaryCombatant() const;
    BaseCreature* GetCombatant(CombatantType combatantType) const;
    BaseCreature* GetOpponent(const BaseCreature* creature) const;
    // An evaded combat may let one player steal one card from another.
    void AllowTheft(const Player* thief, const Player* victim) { _theft = {thief, victim}; }
    bool MaySteal(const Player* thief, const Player* victim) const {
        return _theft == std::pair(thief, victim);
    }
    bool IsInCombat(const BaseCreature* creature) const;
    bool IsAttacker(const BaseCreature* creature) const;
    bool WasAmbushed(const BaseCreature* creature) const;
    bool IsSurpriseAttack() const;
    Pos CombatPos() const;

private:
    // The progress of the combat's present state.
    enum class Progress { Begun, Ending, Over };

    void FindParticipants(const Creature* attacker, const Creature* defender);
    // The primary combatant is the fighter that matters most to this machine.
    bool IsAttackerPrimary(const Creature* attacker) const;
    void AddFighter(CombatRole role, bool isPrimary, Creature* fighter, Creature* opponent, bool isAmbushed);

    // Goes on to the next state once the machines of all human fighters are ready for it.
    void AdvanceToNextStateIfBothCombatantsReady();
    void SendRollResults();
    // The results of both fighters' dice, the attacker's first.
    std::pair<CombatRollResult, CombatRollResult> RollResults() const;
    void SimAdvanceToNextState();
    void Finish();
    void AbortCombat(TransactionPtr abortCompleteTransaction);
    void OnNPCRemoved(NPC* npc);
    void ResetCombat();
    void RunWaitingActions();
    // Passes over fighters that have left the board.
    template <class... Parameter, class... Argument>
    void ForEachFighter(void (Creature::*operation)(Parameter...), Argument... argument) const;

    // Null, with a warning, when there is no such fighter.
    BaseCreature* RequireFighter(const CombatConfig* config, std::string_view name,
                                 std::string_view description) const;

    Common::MessageRegister _messageRegister;
    QuorvelEngine::CombatType _combatType = {};
    QuorvelEngine::CombatState _combatState = {};
    PhaseType _phase = PhaseType::Night;
    CombatResult* _result = nullptr;
    ResultGameFlowTransactionPtr<CombatResult*> _gameFlowTransaction;
    std::vector<std::function<void()>> _afterwards;
    InstanceId _currCombatId;
    std::vector<CombatConfig*> _fighterConfigList;
    bool _isCombatAuthority = false;
    std::pair<const Player*, const Player*> _theft;
    bool _localPlayerInCombat = false;
    bool _remotePlayerInCombat = false;
    bool _aiPlayerInCombat = false;
    bool _kingInCombat = false;
    bool _otherCombatantReadyToAdvance = false;
    Progress _progress = Progress::Begun;
    bool _areBothHuman = false;
    bool _isOpponentReady = false;
};

}  // namespace Veskaran::QuorvelEngine

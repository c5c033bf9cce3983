/*
 * Runs a fight between two creatures as a state machine driven by match events. Start records who
 * takes part and builds one config per fighter; after that, AdvanceCombatState, OnStartCombatState
 * and OnCompleteCombatState take each state through its stages until Resolution, where OnResolve
 * computes the result and Finish hands it over and clears up. The same events update _progress and
 * _isOpponentReady, which the May... queries read, while _otherCombatantReadyToAdvance holds back
 * the authority's next advance. The Sim... methods pass through the early states directly, without
 * events or transactions.
 */
#include "engine/combat/Combat.h"

#include <algorithm>
#include <utility>

#include "common/logging/Log.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DicePools.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/NPC.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {
namespace {

using IsKind = bool (ITurnTaker::*)() const;

// A fighter without a turn taker is of no kind, so the answer is false rather than a call through
// null.
bool Is(IsKind kind, const Creature* fighter) {
    const ITurnTaker* turnTaker = fighter->TurnTaker();
    return turnTaker && (turnTaker->*kind)();
}

// A fighter who has left the board rolls no more.
bool HasRolled(const CombatConfig* fighter) {
    // The null test has to come first: a missing fighter counts as done, or MayComplete would wait
    // for its dice for ever.
    return !fighter->Creature() || fighter->BaseDiceRollConfig()->IsFinished();
}

// Whether a hero meets an opponent whom it doesn't see.
bool CanAmbush(const BaseCreature* opponent, const BaseCreature* creature) {
    // The second argument is the one who would be ambushed, so Start passes (defender, attacker)
    // to learn whether the attacker is.
    return creature->CanBeAmbushed() && !opponent->IsCurrentlyVisibleTo(creature);
}

}  // namespace

void Combat::Init() {
    _messageRegister.Add<CreatureManager::Message::RemoveNPC>(this, &Combat::OnNPCRemoved);
}

// Waiting actions are dropped here without being run; the data of the fight itself is cleared by
// ResetCombat.
void Combat::Reset() {
    _messageRegister.Clear();
    _afterwards.clear();
}

// The arguments are copied into each call and not moved, because both fighters must receive the
// same values.
template <class... Parameter, class... Argument>
void Combat::ForEachFighter(void (Creature::*operation)(Parameter...), Argument... argument) const {
    for (const CombatConfig* config : _fighterConfigList)
        if (Creature* fighter = config->Creature()) (fighter->*operation)(argument...);
}

// Starting.

void Combat::Start(Creature* attacker, Creature* defender,
                   ResultGameFlowTransactionPtr<CombatResult*> gameFlowTransaction, PhaseType phase) {
    // AddFighter appends, so the list must be empty before the new fighters go in.
    ResetCombat();
    _phase = phase;
    // Finish compares this id to notice that another fight has begun while it was ending this one.
    _currCombatId = BaseGame::Instance()->GenerateInstanceId();
    _gameFlowTransaction = std::move(gameFlowTransaction);
    _gameFlowTransaction->Accept();
    _gameFlowTransaction->AppendAbortAction(
        [this](TransactionPtr abortComplete) { AbortCombat(std::move(abortComplete)); });

    // Must precede the next three calls: IsAttackerPrimary reads the participation flags, and
    // AddFighter reads _isCombatAuthority.
    FindParticipants(attacker, defender);
    const bool isAttackerPrimary = IsAttackerPrimary(attacker);
    // The attacker goes in first; RollResults and OnStartCombatState rely on index 0 being the
    // attacker and index 1 the defender.
    AddFighter(CombatRole::Attacker, isAttackerPrimary, attacker, defender, CanAmbush(defender, attacker));
    AddFighter(CombatRole::Defender, !isAttackerPrimary, defender, attacker, CanAmbush(attacker, defender));

    _combatState = CombatState::Start;
    // The Start state has no work of its own to complete, so it counts as over and MayAdvance
    // holds at once.
    _progress = Progress::Over;
    _isOpponentReady = true;
    // Only now do both configs exist, so a fighter that reacts to the beginning can already find
    // its opponent's.
    for (CombatConfig* config : _fighterConfigList) config->Creature()->OnBeginCombat(config);
    Message::Start::Send(_combatType, LogTag::Combat);
    if (!_isCombatAuthority) return;
    // The first advance waits for nobody. In a fight with a remote player, sending it clears the
    // flag again, so later ones need that player's ready message.
    _otherCombatantReadyToAdvance = true;
    AdvanceToNextStateIfBothCombatantsReady();
}

void Combat::FindParticipants(const Creature* attacker, const Creature* defender) {
    const auto either = [&](IsKind kind) { return Is(kind, attacker) || Is(kind, defender); };
    _localPlayerInCombat = either(&ITurnTaker::IsLocalNetworkPlayer);
    _remotePlayerInCombat = either(&ITurnTaker::IsRemoteNetworkPlayer);
    _aiPlayerInCombat = either(&ITurnTaker::IsAIPlayer);
    _kingInCombat = attacker->IsKing() || defender->IsKing();
    _areBothHuman = Is(&ITurnTaker::IsNetworkPlayer, attacker) && Is(&ITurnTaker::IsNetworkPlayer, defender);

    const BaseGame* game = BaseGame::Instance();
    // If only the local player fights, this machine decides; if only a remote one does, it
    // doesn't. With two humans or none the flags are equal, and the game's authority decides.
    _isCombatAuthority =
        _localPlayerInCombat == _remotePlayerInCombat ? game->IsAuthority() : _localPlayerInCombat;
    _combatType = HumanPlayerInCombat() || _kingInCombat || !game->QuickAITurnsEnabled()
                      ? CombatType::Interactive
                      : CombatType::Quick;
}

// Looks for the local player first, then a remote one, then an AI player; without any of them the
// attacker is primary. If the local player defends against an NPC, this returns false and the
// defender becomes primary.
bool Combat::IsAttackerPrimary(const Creature* attacker) const {
    if (_localPlayerInCombat) return Is(&ITurnTaker::IsLocalNetworkPlayer, attacker);
    if (_remotePlayerInCombat) return Is(&ITurnTaker::IsRemoteNetworkPlayer, attacker);
    return !_aiPlayerInCombat || Is(&ITurnTaker::IsAIPlayer, attacker);
}

void Combat::AddFighter(CombatRole role, bool isPrimary, Creature* fighter, Creature* opponent,
                        bool isAmbushed) {
    // In a fight of the local player against an NPC, this machine rolls for both. Between two
    // humans the second condition fails, since a remote player takes part, and each machine rolls
    // only for its own fighter.
    const bool isRollAuthority =
        Is(&ITurnTaker::IsLocalNetworkPlayer, fighter) || (_isCombatAuthority && !_remotePlayerInCombat);
    _fighterConfigList.push_back(fighter->CreateCombatConfig(
        role, isPrimary ? CombatantType::PrimaryCombatant : CombatantType::SecondaryCombatant,
        isRollAuthority, opponent, _phase, isAmbushed));
}

// The states.

bool Combat::MayAdvance() const {
    // Resolution is excluded because it is left through OnResolve, not by another advance.
    return _combatState >= CombatState::Start && _combatState < CombatState::Resolution &&
           _progress == Progress::Over && _isOpponentReady;
}

bool Combat::MayComplete() const {
    return _combatState >= CombatState::BattlePrep && _combatState <= CombatState::Resolution &&
           _progress == Progress::Begun &&
           (_combatState != CombatState::DiceRolling || std::ranges::all_of(_fighterConfigList, HasRolled));
}

// Ending is set by OnCompleteCombatState, so the results can't be applied before the completion of
// Resolution has begun.
bool Combat::MayResolve() const {
    return _combatState == CombatState::Resolution && _progress == Progress::Ending;
}

bool Combat::AwaitsOpponent() const { return _progress == Progress::Over && !_isOpponentReady; }

// While dice are rolled, those who have still to roll theirs. Otherwise it is for the leader to go on, unless
// he waits for his opponent.
std::vector<PlayerId> Combat::AwaitedPlayers() const {
    // Turns false as soon as both fighters have rolled, since MayComplete then holds and it is the
    // leader's move again.
    const bool isRolling =
        _combatState == CombatState::DiceRolling && _progress == Progress::Begun && !MayComplete();
    std::vector<PlayerId> awaited;
    for (const CombatConfig* fighter : _fighterConfigList) {
        ITurnTaker* turnTaker = fighter->Creature() ? fighter->Creature()->TurnTaker() : nullptr;
        const Player* player = turnTaker && turnTaker->IsNetworkPlayer() ? turnTaker->AsPlayer() : nullptr;
        if (!player) continue;
        const PlayerId id = player->Info().Id;
        const bool isOpponent = id != BaseGame::Instance()->AuthorityPlayerId();
        // A lone human is awaited throughout. Between two humans outside rolling, exactly one side
        // matches: the opponent if AwaitsOpponent holds, otherwise the authority player.
        if (!_areBothHuman || (isRolling ? !HasRolled(fighter) : isOpponent == AwaitsOpponent()))
            awaited.push_back(id);
    }
    return awaited;
}

void Combat::AdvanceCombatState() {
    // Steps by number, so the enumerators must stay consecutive and in the order in which the
    // fight passes through them.
    _combatState = QuorvelEngine::CombatState(int(_combatState) + 1);
    _progress = Progress::Begun;
    // Only a fight between two humans has to wait for a ready message; in others the opponent
    // counts as ready from the start of the state.
    _isOpponentReady = !_areBothHuman;
}

void Combat::OnStartCombatState(TransactionPtr startCombatStateTransaction) {
    if (_combatState < CombatState::BattlePrep || _combatState > CombatState::Resolution) return;
    // Completing this transaction makes the authority tell the peers to complete the state; the
    // other machines wait for that event.
    if (_isCombatAuthority)
        startCombatStateTransaction->InsertCompleteAction(
            [] { NetworkGameEvents::CompleteCombatState::SendPeer(); });

    if (_combatState == CombatState::CombatVisualization) {
        BuildCombatDicePools(*GetFighterConfig(CombatantType::PrimaryCombatant),
                             *GetFighterConfig(CombatantType::SecondaryCombatant));
    } else if (_combatState == CombatState::CardBurning) {
        ForEachFighter(&Creature::StartCardBurning, CardBurnContext::Battle);
    } else if (_combatState == CombatState::DiceRolling) {
        ForEachFighter(&Creature::CompleteCardBurning, CardBurnContext::Battle);
    } else if (_combatState == CombatState::Resolution) {
        // Each fighter's opponent is known even if it has left the board.
        _result = BaseGame::Instance()->Objects().New<CombatResult>(_fighterConfigList[1]->Opponent(),
                                                                    _fighterConfigList[0]->Opponent());
    }
}

void Combat::OnCompleteCombatState(TransactionPtr completeCombatStateTransaction) {
    // Makes MayComplete false while the transaction runs, so the same state isn't completed twice.
    _progress = Progress::Ending;
    if (_combatState >= CombatState::BattlePrep && _combatState <= CombatState::DiceRolling)
        completeCombatStateTransaction->InsertCompleteAction([this] {
            // Over is set only once the transaction is done, and before the ready check.
            // Resolution never gets here: it stays at Ending, as MayResolve demands.
            _progress = Progress::Over;
            AdvanceToNextStateIfBothCombatantsReady();
        });
    else if (_combatState == CombatState::Resolution && _isCombatAuthority)
        completeCombatStateTransaction->InsertCompleteAction([this] { SendRollResults(); });
}

void Combat::AdvanceToNextStateIfBothCombatantsReady() {
    if (_isCombatAuthority) {
        if (!_otherCombatantReadyToAdvance) return;
        // Uses up the readiness for this step. Without a remote player it stays true, so the
        // authority goes on unhindered.
        _otherCombatantReadyToAdvance = !_remotePlayerInCombat;
        NetworkGameEvents::AdvanceToNextCombatState::SendPeer();
    } else if (_localPlayerInCombat) {
        // The state goes along so that the authority can compare it with its own.
        NetworkGameEvents::RemoteCombatantReadyToAdvance::SendPeer(_combatState);
    }
}

void Combat::OnRemoteCombatantReadyToAdvance(QuorvelEngine::CombatState remoteCombatState) {
    // Set on every machine before the authority check, because all peers use it in MayAdvance and
    // must judge alike.
    _isOpponentReady = true;
    if (!_isCombatAuthority) return;
    // A mismatch is only logged; the fight still advances.
    if (remoteCombatState != _combatState)
        Log::Error(LogTag::Combat,
                   "Combat.OnRemoteCombatantReady - state mismatch! Local is in CombatState {0}, Remote is "
                   "in CombatState {1}",
                   _combatState, remoteCombatState);
    _otherCombatantReadyToAdvance = true;
    AdvanceToNextStateIfBothCombatantsReady();
}

// The end.

std::pair<CombatRollResult, CombatRollResult> Combat::RollResults() const {
    const auto rollResultOf = [](const CombatConfig* config, std::string_view fighter) {
        const BaseDiceRollConfig* dice = config->BaseDiceRollConfig();
        // Open dice cause no more than a warning; the result is taken from what the resolver holds
        // so far.
        if (dice->UnresolvedCount() > 0)
            Log::Warn(LogTag::Combat, "Calculating Roll Result for {0} while {1} Dice are still unresolved",
                      fighter, dice->UnresolvedCount());
        return CombatRollResult::From(*dice->RollResolver());
    };
    return {rollResultOf(_fighterConfigList[0], "attacker"), rollResultOf(_fighterConfigList[1], "defender")};
}

void Combat::SendRollResults() {
    // This runs when a transaction completes, by which time an abort may have reset the state.
    if (_combatState != CombatState::Resolution) return;
    const auto [attackerRollResult, defenderRollResult] = RollResults();
    NetworkGameEvents::CombatResolve::SendPeer(attackerRollResult, defenderRollResult);
}

void Combat::OnResolve(const CombatRollResult& attackerRollResult, const CombatRollResult& defenderRollResult,
                       TransactionPtr onCompleteTransaction) {
    _combatState = CombatState::Result;
    // Everybody has seen the same dice fall, so the leader of the fight can't make up others.
    const auto [attackersDice, defendersDice] = RollResults();
    if (attackersDice != attackerRollResult || defendersDice != defenderRollResult)
        Log::Warn(LogTag::Combat, "The dice show {0} and {1}, and not {2} and {3}", attackersDice,
                  defendersDice, attackerRollResult, defenderRollResult);
    // The locally computed results count; the received ones serve only for the comparison above.
    _result->Resolve(attackersDice, defendersDice);
    onCompleteTransaction->InsertCompleteAction([this] { Finish(); });
}

void Combat::Finish() {
    // ResetCombat clears the result, so a completion that arrives after an abort does nothing.
    if (!_result) return;
    // Sent before anything is reset, so that listeners can still query the fighters and the state.
    Message::End::Send(_result, LogTag::Combat);
    ForEachFighter(&Creature::ResetCombat);
    ForEachFighter(&Creature::OnEndCombat, _result);
    _combatState = CombatState::None;
    ForEachFighter(&Creature::ProcessPostCombatEffects, _result);

    // The end of this combat may begin the next one at once.
    const InstanceId combatId = _currCombatId;
    // The member is emptied before the call, because completing may start a new fight that stores
    // its own transaction there.
    if (const auto gameFlow = std::exchange(_gameFlowTransaction, nullptr)) gameFlow->Complete(_result);
    // A changed id means that the fields already belong to the next fight and must be kept.
    if (_currCombatId == combatId) ResetCombat();
    RunWaitingActions();
}

void Combat::RunWaitingActions() {
    // If another fight has begun meanwhile, the actions keep waiting until that one ends.
    if (InCombat()) return;
    // The list is swapped out first, so an action that calls RunAfterwards adds to a fresh list
    // and doesn't disturb this loop.
    for (const auto& action : std::exchange(_afterwards, {})) action();
}

void Combat::AbortCombat(TransactionPtr abortCompleteTransaction) {
    Message::Abort::Send(std::move(abortCompleteTransaction), LogTag::Combat);
    ForEachFighter(&Creature::AbortCombat);
    // Effects that were in force for the combat alone end with it.
    const auto fighters = _fighterConfigList;
    // Clears the fighter list, hence the copy above, and ends the combat state before the status
    // effects are judged anew.
    ResetCombat();
    for (const CombatConfig* config : fighters)
        if (Creature* fighter = config->Creature()) fighter->UpdateStatusEffects();
    RunWaitingActions();
}

// Only the pointer in the dice pool is cleared. The config stays in the list, so the positions of
// attacker and defender remain valid.
void Combat::OnNPCRemoved(NPC* npc) {
    for (const CombatConfig* config : _fighterConfigList)
        if (config->BaseCreature() == npc) config->BaseDiceRollConfig()->ClearBaseCreature();
}

// Leaves _afterwards alone, since Finish and AbortCombat run those actions after this call.
void Combat::ResetCombat() {
    _currCombatId = InstanceId::Invalid;
    _combatState = CombatState::None;
    _combatType = CombatType::None;
    _fighterConfigList.clear();
    _result = nullptr;
    _gameFlowTransaction = nullptr;
    _isCombatAuthority = false;
    _localPlayerInCombat = _remotePlayerInCombat = _aiPlayerInCombat = _kingInCombat = false;
}

// Between copies.

void Combat::SimStart(BaseCreature* attacker, BaseCreature* defender, PhaseType phase) {
    // Needs no id, message or transaction, and gives neither copy roll authority. The loop below
    // stops on reaching DiceRolling, with card burning already completed.
    _phase = phase;
    _combatType = CombatType::Quick;
    _isCombatAuthority = true;
    _fighterConfigList = {
        attacker->CreateCombatConfig(CombatRole::Attacker, CombatantType::PrimaryCombatant, false, defender,
                                     phase, CanAmbush(defender, attacker)),
        defender->CreateCombatConfig(CombatRole::Defender, CombatantType::SecondaryCombatant, false, attacker,
                                     phase, CanAmbush(attacker, defender))};
    _combatState = CombatState::Start;
    for (CombatConfig* config : _fighterConfigList) config->BaseCreature()->OnBeginCombat(config);
    while (_combatState < CombatState::DiceRolling) SimAdvanceToNextState();
}

// Sets the state alone; no CombatResult is created on this path.
void Combat::SimFinish() { _combatState = CombatState::Result; }

// Does the same work per state as OnStartCombatState, but on BaseCreature copies and without
// telling any peer.
void Combat::SimAdvanceToNextState() {
    AdvanceCombatState();
    if (_combatState == CombatState::CombatVisualization)
        BuildCombatDicePools(*_fighterConfigList[0], *_fighterConfigList[1]);
    else if (_combatState == CombatState::CardBurning)
        for (BaseCreature* fighter : Combatants()) fighter->StartCardBurning(CardBurnContext::Battle);
    else if (_combatState == CombatState::DiceRolling)
        for (BaseCreature* fighter : Combatants()) fighter->CompleteCardBurning(CardBurnContext::Battle);
}

}  // namespace Veskaran::QuorvelEngine

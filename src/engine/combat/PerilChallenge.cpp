/*
 * Takes a hero through a peril as a chain of states that peers advance together. When the
 * transaction of a state completes, the authority sends the event for the next one, and
 * OnStartPerilState does the work of the state reached. At Resolution the slots decide: a win is
 * raised at once, while a failure first lets the card take effect and derives the result from what
 * that did. OnResolve then cleans up, and the end of its transaction hands the result to the
 * waiting game flow. SimStart runs the pool and burning steps in one call, without those events
 * and transactions.
 */
#include "engine/combat/PerilChallenge.h"

#include <algorithm>
#include <utility>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DicePools.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

// Slot i stands for symbol i of the peril. The number of slots is fixed here, so symbols added
// later get none.
PerilChallenge::PerilChallenge(QuorvelEngine::BasePlayer* player, PhaseType currentPhase,
                               QuorvelEngine::Peril* peril, QuorvelEngine::TileEncounter* tileEncounter)
    : _basePlayer(player),
      _phase(currentPhase),
      _tileEncounter(tileEncounter),
      _peril(peril),
      _dieSlots(peril->PerilSymbols().size(), PerilDieSlot::Unfulfilled) {}

// Null if the player is of another class, which is why Start checks it before asking whether it is
// local or remote.
QuorvelEngine::Player* PerilChallenge::Player() const {
    return dynamic_cast<QuorvelEngine::Player*>(_basePlayer);
}

DiceRollConfig* PerilChallenge::DiceConfig() const { return dynamic_cast<DiceRollConfig*>(_diceConfig); }

int PerilChallenge::FindOpenSlot(DiceSymbol symbol) const {
    const std::vector<DiceSymbol>& symbols = _peril->PerilSymbols();
    // The peril may have gained or lost symbols since the slots were made, so the shorter list
    // sets the bound. A Pending slot is passed over: for Sword, Moon, Sword with the first one
    // pending, another Sword gets index 2.
    for (size_t i = 0; i < std::min(_dieSlots.size(), symbols.size()); ++i)
        if (_dieSlots[i] == PerilDieSlot::Unfulfilled && symbols[i] == symbol) return int(i);
    return -1;
}

std::vector<DiceSymbol> PerilChallenge::UnfilledSymbols() const {
    std::vector<DiceSymbol> unfilled;
    // A Pending slot still counts as unfilled here, unlike in FindOpenSlot.
    for (size_t i = 0; i < std::min(_dieSlots.size(), _peril->PerilSymbols().size()); ++i)
        if (_dieSlots[i] != PerilDieSlot::Fulfilled) unfilled.push_back(_peril->PerilSymbols()[i]);
    return unfilled;
}

int PerilChallenge::CalculateFailAmount() const {
    // Fulfilled, Pending and Unfulfilled together give 2, since a reserved slot isn't filled until
    // its die is pushed.
    return int(_dieSlots.size() - size_t(std::ranges::count(_dieSlots, PerilDieSlot::Fulfilled)));
}

// Starting.

void PerilChallenge::Start(ResultGameFlowTransactionPtr<PerilChallengeResult> gameFlowTransaction,
                           TransactionPtr perilStartTransaction) {
    Game* game = Game::Instance();
    // Set first, so that the peril already counts as encountered when the pact symbol sends its
    // message.
    game->SetActivePerilChallenge(this);
    _gameFlowTransaction = std::move(gameFlowTransaction);
    _gameFlowTransaction->Accept();
    _gameFlowTransaction->AppendAbortAction([this](const TransactionPtr&) { AbortPeril(); });

    const QuorvelEngine::Player* player = Player();
    _isPerilAuthority = game->IsAuthority();
    _localPlayerInPeril = player && player->IsLocalNetworkPlayer();
    _remotePlayerInPeril = player && player->IsRemoteNetworkPlayer();
    // Only a computer player's challenge can be quick, and only while quick AI turns are enabled.
    _perilChallengeType = HumanPlayerInPeril() || !game->QuickAITurnsEnabled()
                              ? PerilChallengeType::Interactive
                              : PerilChallengeType::Quick;
    _state = PerilChallengeState::Start;

    // The slots already exist by now: a peril of two symbols then shows three, but two matching
    // dice still win.
    AddPactSymbol();
    BaseCreature* creature = _basePlayer->BaseCreature();
    _diceConfig = DiceRollConfig::CreatePerilsDiceConfig(this, creature, _phase, _isPerilAuthority);
    creature->OnBeginPerilChallenge(_diceConfig);

    // Inserted before the message goes out, so the step is in place however early the transaction
    // completes.
    perilStartTransaction->InsertCompleteAction([this] { AdvanceToNextStateIfAuthority(); });
    Message::Start::Send(this, perilStartTransaction, LogTag::Peril);
    CompleteUnlessAccepted(perilStartTransaction);
}

void PerilChallenge::AddPactSymbol() {
    const BaseHero* hero = _basePlayer->BaseHero();
    _perilTemporarilyBuffed = hero->BaseHeroPactManager()->DoesGrantSimplePactEffectWithAnyHero(
        SimplePersistentEffectType::PactBuffPerils);
    if (_perilTemporarilyBuffed) _peril->AddPerilSymbol(DiceSymbol::Rot);
}

void PerilChallenge::RemovePactSymbol() {
    // Clearing the flag in the same step keeps a second call from taking one of the peril's own
    // symbols.
    if (std::exchange(_perilTemporarilyBuffed, false)) _peril->RemovePerilSymbol();
}

// The states.

bool PerilChallenge::MayAdvance() const {
    // Rolling can't be left until the dice are finished. Resolution isn't left this way at all:
    // OnResolve sets Result itself.
    return _state >= PerilChallengeState::Start && _state < PerilChallengeState::Resolution &&
           (_state != PerilChallengeState::DiceRolling || _diceConfig->IsFinished());
}

// Relies on the declared order of the states and checks nothing, so MayAdvance has to be asked
// beforehand.
void PerilChallenge::AdvancePerilState() { _state = PerilChallengeState(int(_state) + 1); }

void PerilChallenge::OnStartPerilState(TransactionPtr startPerilStateTransaction) {
    if (_state < PerilChallengeState::BuildDiceRollConfig || _state > PerilChallengeState::Resolution) return;
    // No advance is queued here, because the next step is a result and not another state.
    if (_state == PerilChallengeState::Resolution)
        return startPerilStateTransaction->InsertCompleteAction([this] { ConcludeRoll(); });
    // The last branch below is DiceRolling: burning is closed as rolling begins.
    startPerilStateTransaction->InsertCompleteAction([this] { AdvanceToNextStateIfAuthority(); });

    if (_state == PerilChallengeState::BuildDiceRollConfig)
        BuildPerilDicePool(*this, _diceConfig);
    else if (_state == PerilChallengeState::CardBurning)
        _basePlayer->StartPerilCardBurning();
    else
        _basePlayer->CompletePerilCardBurning();
}

// The authority may have changed since the challenge started.
void PerilChallenge::AdvanceToNextStateIfAuthority() {
    if (Game::Instance()->IsAuthority()) NetworkGameEvents::AdvanceToNextPerilState::SendPeer();
}

void PerilChallenge::ConcludeRoll() {
    if (RequirementsMet())
        RaiseResolve(PerilChallengeResult::Win);
    else
        Fail();
}

// No result is raised yet. It depends on what the effect does to the hero, and comes through
// OnPlayerTakePerilEffectComplete.
void PerilChallenge::Fail() {
    Message::PreTakePerilEffect::Send(Player(), _peril->Card(), LogTag::Peril);
    _basePlayer->TakePerilEffect(this, _tileEncounter);
}

void PerilChallenge::OnPlayerTakePerilEffectComplete(CardEffectResult cardEffectResult) {
    // A challenge that was never started is still at None. Its effect is applied, but there is no
    // result to raise.
    if (!InProgress()) return;
    switch (cardEffectResult) {
        case CardEffectResult::TargetDied: return RaiseResolve(PerilChallengeResult::Death);
        case CardEffectResult::TargetMovedOffTile: return RaiseResolve(PerilChallengeResult::MovedOffTile);
        case CardEffectResult::TargetForceEndTurn: return RaiseResolve(PerilChallengeResult::ForceEndTurn);
        case CardEffectResult::None: return RaiseResolve(PerilChallengeResult::Lose);
    }
}

// Every peer raises the event; the authority's counts.
void PerilChallenge::RaiseResolve(PerilChallengeResult result) {
    NetworkGameEvents::PerilChallengeResolve::SyncExact(result);
}

// The end.

void PerilChallenge::OnResolve(TransactionPtr networkEventProcessedTransaction, PerilChallengeResult result) {
    // Stored first, since ClearPerilFromTile and Finish both read it.
    _result = result;
    Message::Resolve::Send(this, result, LogTag::Peril);
    ClearPerilFromTile();
    _state = PerilChallengeState::Result;
    _basePlayer->OnEndPerilChallenge(result);
    RemovePactSymbol();
    // Finish has to be queued before AnnounceEnd, which may complete the transaction at once.
    // Accepting it marks it as one that is completed later, by the end of the announcements.
    networkEventProcessedTransaction->InsertCompleteAction([this] { Finish(); });
    networkEventProcessedTransaction->Accept();
    AnnounceEnd(networkEventProcessedTransaction);
}

// The palace keeps its perils, and some others outlast whoever fails against them.
void PerilChallenge::ClearPerilFromTile() {
    const bool isLasting = _peril->Card()->Type() == CardType::PalacePeril ||
                           _peril->StatusEffectManager()->DoesGrantSimplePersistentEffect(
                               SimplePersistentEffectType::PersistentPeril);
    // A win removes even a lasting peril; with any other result, such as Death, only one that
    // isn't lasting goes.
    if (_result == PerilChallengeResult::Win || !isLasting)
        Game::Instance()->TileManager()->RemovePeril(_peril);
}

void PerilChallenge::AnnounceEnd(const TransactionPtr& announced) {
    // Built from the inside out: once End completes, EndAnimation is sent, and once that
    // completes, so does the transaction that leads to Finish.
    const auto ended = SimpleTransaction::Create([this, announced] {
        const auto animationEnded = SimpleTransaction::Create([announced] { announced->Complete(); });
        Message::EndAnimation::Send(this, animationEnded, LogTag::Peril);
        CompleteUnlessAccepted(animationEnded);
    });
    Message::End::Send(this, ended, LogTag::Peril);
    CompleteUnlessAccepted(ended);
}

void PerilChallenge::Finish() {
    // Cleared before the game flow goes on, so whatever follows finds no active challenge. The
    // exchange empties the member first, so the flow can't be completed twice.
    Game::Instance()->SetActivePerilChallenge(nullptr);
    if (const auto gameFlow = std::exchange(_gameFlowTransaction, nullptr)) gameFlow->Complete(_result);
}

// Runs when the game flow is aborted, so it neither completes that flow nor sets a result. It
// undoes what Start did to the peril, the creature and the game.
void PerilChallenge::AbortPeril() {
    Message::Abort::Send(this, LogTag::Peril);
    RemovePactSymbol();
    _basePlayer->BaseCreature()->OnEndPerilChallenge();
    Game::Instance()->SetActivePerilChallenge(nullptr);
}

// For a copy.

void PerilChallenge::SimStart(BaseDiceRollConfig* diceConfig) {
    _perilChallengeType = PerilChallengeType::Quick;
    _isPerilAuthority = true;
    _diceConfig = diceConfig;
    _basePlayer->BaseCreature()->OnBeginPerilChallenge(diceConfig);

    // Each state is set by hand before its step, so code that asks for State() during the step
    // sees the same one as in a played challenge.
    _state = PerilChallengeState::BuildDiceRollConfig;
    BuildPerilDicePool(*this, _diceConfig);
    _state = PerilChallengeState::CardBurning;
    _basePlayer->StartPerilCardBurning();
    _state = PerilChallengeState::DiceRolling;
    _basePlayer->CompletePerilCardBurning();
    // With no dice rolled, this is a win only if burning alone has filled every slot.
    SimResolve(RequirementsMet() ? PerilChallengeResult::Win : PerilChallengeResult::Lose);
}

// The counterpart of OnResolve for a copy: the player is told the result, but the peril stays on
// its tile.
void PerilChallenge::SimResolve(PerilChallengeResult result) {
    _result = result;
    _state = PerilChallengeState::Result;
    _basePlayer->OnEndPerilChallenge(result);
}

}  // namespace Veskaran::QuorvelEngine

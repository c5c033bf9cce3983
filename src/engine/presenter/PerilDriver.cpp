/*
 * Moves the active peril challenge on when a network event says so. Each advance creates one
 * transaction for the new state and passes it to the prepare message, the rules and the start
 * message in turn; then a quick roll or the pump completes it. Resolution comes as a separate
 * event, and an abort drops the work still pending.
 */
#include "engine/presenter/PerilDriver.h"

#include "common/logging/Log.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The running challenge if events move it on from its state; otherwise the event is done.
PerilChallenge* FindChallenge(const TransactionPtr& transaction) {
    PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge();
    // Relies on the order of the enum: states before Resolution may advance, Resolution and those
    // after it may not.
    if (challenge && challenge->State() < PerilChallengeState::Resolution) return challenge;
    if (challenge)
        Log::Error(LogTag::Peril,
                   "Invalid state Result for OnAdvanceToNextPerilState, we should have gone to "
                   "OnPerilChallengeResolve instead.");
    else
        Log::Warn(LogTag::Peril, "There is no peril challenge to go on with");
    // An event that finds nothing to advance is still completed, so it doesn't stay open.
    transaction->AcceptAndComplete();
    return nullptr;
}

}  // namespace

PerilDriver::PerilDriver(Pump& pump) : _pump(pump) {
    using Self = PerilDriver;
    NetworkGameEvents::AdvanceToNextPerilState::RegisterCallback(this, &Self::OnAdvanceToNextPerilState);
    NetworkGameEvents::PerilChallengeResolve::RegisterCallback(this, &Self::OnPerilChallengeResolve);
    _messages.Add<PerilChallenge::Message::Abort>(this, &Self::Stop);
}

void PerilDriver::OnAdvanceToNextPerilState(TransactionPtr transaction) {
    PerilChallenge* challenge = FindChallenge(transaction);
    if (!challenge) return;
    transaction->Accept();
    const auto shown = SimpleTransaction::Create();
    challenge->AdvancePerilState();
    const PerilChallengeState state = challenge->State();
    // The state has been advanced, but its rules haven't started, so a screen can accept the
    // transaction before they touch it.
    Message::PreparePerilState::Send(state, shown);
    challenge->OnStartPerilState(shown);
    Message::StartPerilState::Send(state, shown);

    // The rules' next step belongs to this event, so that it draws the same random numbers everywhere. But
    // burnt cards and dice travel as events themselves, and may not be held up.
    const bool isWaitingForEvents =
        state == PerilChallengeState::CardBurning || state == PerilChallengeState::DiceRolling;
    // Has to be attached before anything below can complete the state's transaction.
    if (!isWaitingForEvents) shown->AppendCompleteAction([transaction] { transaction->Complete(); });
    if (state == PerilChallengeState::CardBurning) challenge->DiceConfig()->EnableExplodes();
    // A roll starts only if no screen has accepted the state. In all other cases CompleteLater
    // decides, and it leaves an accepted transaction alone.
    if (state == PerilChallengeState::DiceRolling && !shown->Accepted())
        _roll.Start({challenge->DiceConfig()}, shown);
    else
        _pump.CompleteLater(shown, this);
    // In card burning, for example, the event ends here while the state itself stays open.
    if (isWaitingForEvents) transaction->Complete();
}

void PerilDriver::OnPerilChallengeResolve(PerilChallengeResult result, TransactionPtr transaction) {
    PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge();
    // A valid result hands the event's transaction to the challenge, which then answers for
    // completing it.
    if (challenge && IsMember(result)) return challenge->OnResolve(transaction, result);
    Log::Warn(LogTag::Peril, "No peril challenge can end with the result {0}", result);
    transaction->AcceptAndComplete();
}

void PerilDriver::Stop() {
    // The driver is the owner it gave to CompleteLater, so only its own pieces are dropped.
    _pump.Drop(this);
    _roll.Abort();
}

}  // namespace Veskaran::QuorvelEngine

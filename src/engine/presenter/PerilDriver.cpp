#include "engine/presenter/PerilDriver.h"

#include "common/logging/Log.h"
#include "engine/cards/DiceRollConfig.h"
#include "engine/cards/PerilChallenge.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {

PerilDriver::PerilDriver(Pump& pump) : _pump(pump) {
    using Self = PerilDriver;
    NetworkGameEvents::AdvanceToNextPerilState::RegisterCallback(this, &Self::OnAdvanceToNextPerilState);
    NetworkGameEvents::PerilChallengeResolve::RegisterCallback(this, &Self::OnPerilChallengeResolve);
    _messages.Add<PerilChallenge::Message::Abort>(this, &Self::OnAbort);
}

void PerilDriver::OnAdvanceToNextPerilState(NetworkGameEvent*, TransactionPtr transaction) {
    PerilChallenge* challenge = Game::Instance()->ActivePerilChallenge();
    if (!challenge || challenge->State() >= PerilChallengeState::Resolution) {
        Log::Error(LogTag::Peril, "No peril challenge can go on to its next state");
        return transaction->AcceptAndComplete();
    }
    transaction->Accept();
    const auto shown = SimpleTransaction::Create();
    challenge->AdvancePerilState();
    const PerilChallengeState state = challenge->State();
    Message::PreparePerilState::Send(state, shown);
    challenge->OnStartPerilState(shown);
    Message::StartPerilState::Send(state, shown);

    // Burnt cards and dice travel as events themselves, so this one may not hold them up.
    const bool isWaitingForEvents =
        state == PerilChallengeState::CardBurning || state == PerilChallengeState::DiceRolling;
    if (!isWaitingForEvents) CompleteWith(shown, transaction);
    if (state == PerilChallengeState::CardBurning) challenge->DiceConfig()->EnableExplodes();
    if (state == PerilChallengeState::DiceRolling && !shown->Accepted())
        _roll.Start({challenge->DiceConfig()}, shown);
    else
        _pump.CompleteLater(shown, this);
    if (isWaitingForEvents) transaction->Complete();
}

void PerilDriver::OnPerilChallengeResolve(NetworkGameEvent*, TransactionPtr transaction,
                                          PerilChallengeResult result) {
    PerilChallenge* challenge = Game::Instance()->ActivePerilChallenge();
    if (challenge && IsMember(result)) return challenge->OnResolve(transaction, result);
    Log::Warn(LogTag::Peril, "No peril challenge can end with the result {0}", result);
    transaction->AcceptAndComplete();
}

void PerilDriver::OnAbort(PerilChallenge*) { Stop(); }

void PerilDriver::Stop() {
    _pump.Drop(this);
    _roll.Abort();
}

}  // namespace Veskaran::QuorvelEngine

/*
 * Keeps a queue of small pieces of work and runs one per call, taking the first that is ready.
 * Transactions are accepted when they are queued and completed when their piece runs.
 */
#include "engine/presenter/Pump.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The presenter is asked last, so what it accepts no view can have, unless the view has subscribed before it.
void CompleteUnheld(const TransactionPtr& transaction) {
    // A holder is only reported; the transaction completes either way.
    if (const std::string holder = HeldTransaction::HolderOf(transaction); !holder.empty())
        Log::Error("{0} was asked after the presenter: it has subscribed too early", holder);
    transaction->Complete();
}

}  // namespace

void Pump::CompleteLater(const TransactionPtr& transaction, const void* owner) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    Add([transaction] { CompleteUnheld(transaction); }, owner);
}

void Pump::CompleteNext(const TransactionPtr& transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    // Goes ahead of everything queued, so of two such calls the later one runs first.
    _pending.push_front({nullptr, [transaction] { CompleteUnheld(transaction); }, nullptr});
}

bool Pump::RunNext() {
    const auto next = std::find_if(_pending.begin(), _pending.end(),
                                   [](const Piece& piece) { return !piece.IsReady || piece.IsReady(); });
    if (next == _pending.end()) return false;
    // Taken out of the queue before it runs, since the action may itself add or drop pieces and
    // make the iterator invalid.
    const Action run = std::move(next->Run);
    _pending.erase(next);
    run();
    return true;
}

}  // namespace Veskaran::QuorvelEngine

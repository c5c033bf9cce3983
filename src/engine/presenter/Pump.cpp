#include "engine/presenter/Pump.h"

#include <algorithm>

#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

void Pump::CompleteLater(const TransactionPtr& transaction, const void* owner) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    Add([transaction] { transaction->Complete(); }, owner);
}

void Pump::CompleteNext(const TransactionPtr& transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    _pending.push_front({nullptr, [transaction] { transaction->Complete(); }, nullptr});
}

bool Pump::RunNext() {
    const auto next = std::find_if(_pending.begin(), _pending.end(),
                                   [](const Piece& piece) { return !piece.IsReady || piece.IsReady(); });
    if (next == _pending.end()) return false;
    const Action run = std::move(next->Run);
    _pending.erase(next);
    run();
    return true;
}

}  // namespace Veskaran::QuorvelEngine

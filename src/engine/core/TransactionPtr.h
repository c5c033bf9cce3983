#pragma once

#include <memory>

namespace Veskaran::QuorvelEngine {

template <class... Result>
class Transaction;
template <class... Result>
class FlowTransaction;

// A completion without a result, which is the usual kind.
using SimpleTransaction = Transaction<>;
using TransactionPtr = std::shared_ptr<SimpleTransaction>;

// A completion that carries a result to its continuations.
template <class T>
using ResultTransactionPtr = std::shared_ptr<Transaction<T>>;

// Completions with and without a result that mark the match's long-running flow in progress.
using GameFlowTransaction = FlowTransaction<>;
using GameFlowTransactionPtr = std::shared_ptr<GameFlowTransaction>;
template <class T>
using ResultGameFlowTransactionPtr = std::shared_ptr<FlowTransaction<T>>;

}  // namespace Veskaran::QuorvelEngine

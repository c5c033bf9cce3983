#pragma once

#include <memory>

namespace Veskaran::QuorvelEngine {

template <class... Result>
class Transaction;

// A completion without a result, which is the usual kind.
using SimpleTransaction = Transaction<>;
using TransactionPtr = std::shared_ptr<SimpleTransaction>;

// A completion that carries a result to its continuations.
template <class T>
using ResultTransactionPtr = std::shared_ptr<Transaction<T>>;

}  // namespace Veskaran::QuorvelEngine

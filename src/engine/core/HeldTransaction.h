#pragma once

#include <source_location>
#include <string>
#include <vector>

#include "engine/core/TransactionPtr.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {

class BaseGame;

// A view's hold on a transaction that the rules wait for. It completes each transaction that it accepts
// exactly once: when told to, when another takes its place, or when the hold ends while its match goes on. A
// flow that the rules have aborted is left alone.
class HeldTransaction {
public:
    HeldTransaction() = default;
    explicit HeldTransaction(TransactionPtr transaction,
                             std::source_location holder = std::source_location::current()) {
        Hold(std::move(transaction), holder);
    }
    HeldTransaction(HeldTransaction&& other) noexcept { *this = std::move(other); }
    HeldTransaction& operator=(HeldTransaction&& other) noexcept;
    ~HeldTransaction();

    // Null only completes the transaction that was held.
    void Hold(TransactionPtr transaction, std::source_location holder = std::source_location::current());
    void Complete();
    // Hands the transaction on, still open, to whoever will complete it.
    TransactionPtr Release();

    explicit operator bool() const { return _transaction != nullptr; }
    const TransactionPtr& Get() const { return _transaction; }

    // The places in the code that accepted the transactions held now, to explain a match that stands still.
    static std::vector<std::string> DescribeOpen();
    // The place in the code that accepted this transaction, or nothing.
    static std::string HolderOf(const TransactionPtr& transaction);
    // To be called before the views of an abandoned match end, so that their ends don't move the rules on.
    static void AbandonAll();

private:
    void CompleteAtEnd() noexcept;

    TransactionPtr _transaction;
    Vantle::WeakReference<BaseGame> _match;
    bool _hasMatch = false;
    std::source_location _holder;
};

}  // namespace Veskaran::QuorvelEngine

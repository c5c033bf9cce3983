#pragma once

#include <source_location>
#include <string>
#include <vector>

#include "engine/core/TransactionPtr.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {

class BaseGame;

// Where a view keeps a transaction that the rules wait for. Whatever it accepts it completes exactly once:
// when told to, when another takes its place, or when it ends while its match goes on. A flow that the rules
// have aborted is left alone.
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

    // Null only completes the one that it had.
    void Hold(TransactionPtr transaction, std::source_location holder = std::source_location::current());
    void Complete();
    // Hands the transaction on, still open, to whoever will complete it.
    TransactionPtr Release();

    explicit operator bool() const { return _transaction != nullptr; }
    const TransactionPtr& Get() const { return _transaction; }

    // Where each transaction that is held now was accepted, to explain a match that has stopped moving.
    static std::vector<std::string> DescribeOpen();
    // Where this one was, or nothing.
    static std::string HolderOf(const TransactionPtr& transaction);
    // Before the views of a match that is given up go, so that their ends don't move the rules on.
    static void AbandonAll();

private:
    void CompleteAtEnd() noexcept;

    TransactionPtr _transaction;
    Vantle::WeakReference<BaseGame> _match;
    bool _hasMatch = false;
    std::source_location _holder;
};

}  // namespace Veskaran::QuorvelEngine

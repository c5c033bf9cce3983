#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <utility>
#include <vector>

#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

void ReportLostContinuation(const std::source_location& place);

// A completion that others wait for. The rules hand one to whoever may need time (a view, a player, another
// peer) and go on in its continuations. A receiver that needs time accepts it before it returns and completes
// it when done.
template <class... Result>
class Transaction {
public:
    using Action = std::function<void(Result...)>;

    virtual ~Transaction() = default;

    static std::shared_ptr<Transaction> Create(Action action = nullptr) {
        auto transaction = std::make_shared<Transaction>();
        if (action) transaction->InsertCompleteAction(std::move(action));
        return transaction;
    }

    bool Completed() const { return _completed; }
    bool Accepted() const { return _accepted; }

    // The newest inserted action runs first. One that comes while the actions run is lost, and reported.
    void InsertCompleteAction(Action action, std::source_location place = std::source_location::current()) {
        if (_iteratingActionList) return ReportLostContinuation(place);
        _actionList.insert(_actionList.begin(), std::move(action));
    }
    void AppendCompleteAction(Action action, std::source_location place = std::source_location::current()) {
        if (_iteratingActionList) return ReportLostContinuation(place);
        _actionList.push_back(std::move(action));
    }

    void Accept() { _accepted = true; }
    // Runs the actions in order, each time it is called.
    virtual void Complete(Result... result) {
        _iteratingActionList = true;
        for (const Action& action : _actionList) action(result...);
        _iteratingActionList = false;
        _completed = true;
    }
    void AcceptAndComplete(Result... result) {
        Accept();
        Complete(std::move(result)...);
    }

private:
    bool _completed = false;
    bool _accepted = false;
    bool _iteratingActionList = false;
    std::vector<Action> _actionList;
};

// The sender's last step after offering a transaction: what nobody accepted is complete.
template <class... Result>
void CompleteUnlessAccepted(const std::shared_ptr<Transaction<Result...>>& transaction, Result... result) {
    if (!transaction->Accepted()) transaction->AcceptAndComplete(std::move(result)...);
}

// Completes the transaction as part of another's completion, before the actions that the other has now.
inline void CompleteWith(const TransactionPtr& first, TransactionPtr then) {
    first->InsertCompleteAction([then = std::move(then)] { then->Complete(); });
}

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include "engine/core/CoreEnums.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

// The match's long-running flow in progress, whatever the type of the flow's result.
class IGameFlowTransaction {
public:
    virtual ~IGameFlowTransaction() = default;
    virtual GameFlowTransactionType Type() const = 0;
    virtual bool Aborted() const = 0;
    // A holder that may come too late asks this before completing.
    virtual bool IsPending() const = 0;
    virtual void Abort(TransactionPtr abortCompleteTransaction) = 0;
};

// Both look at the current match. Starting a flow replaces one that is still in progress, with a warning.
void SetActiveGameFlow(std::shared_ptr<IGameFlowTransaction> transaction);
void ClearActiveGameFlow();

// A transaction for a flow that can be aborted as a whole: a combat, a draw, the start of a turn. Abort runs
// the abort actions in place of the continuations.
template <class... Result>
class FlowTransaction : public Transaction<Result...>, public IGameFlowTransaction {
public:
    using typename Transaction<Result...>::Action;
    using AbortAction = std::function<void(TransactionPtr abortCompleteTransaction)>;

    explicit FlowTransaction(GameFlowTransactionType type) : _type(type) {}

    // The new transaction becomes the match's active flow.
    static std::shared_ptr<FlowTransaction> Create(GameFlowTransactionType type, Action action = nullptr) {
        auto transaction = std::make_shared<FlowTransaction>(type);
        if (action) transaction->InsertCompleteAction(std::move(action));
        SetActiveGameFlow(transaction);
        return transaction;
    }

    GameFlowTransactionType Type() const override { return _type; }
    bool Aborted() const override { return _aborted; }
    bool IsPending() const override { return !this->Completed() && !_aborted; }

    void InsertAbortAction(AbortAction action) {
        _abortActionList.insert(_abortActionList.begin(), std::move(action));
    }
    void AppendAbortAction(AbortAction action) { _abortActionList.push_back(std::move(action)); }

    void Complete(Result... result) override {
        ClearActiveGameFlow();
        Transaction<Result...>::Complete(std::move(result)...);
    }
    void Abort(TransactionPtr abortCompleteTransaction) override {
        ClearActiveGameFlow();
        for (const AbortAction& action : _abortActionList) action(abortCompleteTransaction);
        _aborted = true;
    }

private:
    GameFlowTransactionType _type;
    bool _aborted = false;
    std::vector<AbortAction> _abortActionList;
};

}  // namespace Veskaran::QuorvelEngine

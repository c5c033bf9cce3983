#pragma once

#include <functional>

#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

// Counts how often the scripts have closed one kind of input: two calls that disable need two that enable.
class PrologueInputState {
public:
    using Action = std::function<void(bool isEnabled, QuorvelEngine::TransactionPtr onCompleteTransaction)>;

    // A piped gate passes every call on, to something that counts for itself; another only those that open or
    // close it. The transactions may be null.
    PrologueInputState(Action action, bool pipeRefCount)
        : _action(std::move(action)), _pipeRefCount(pipeRefCount) {}

    // Below 0 the gate is closed.
    int EnableRefCount() const { return _enableRefCount; }
    void Enable(QuorvelEngine::TransactionPtr onCompleteTransaction) {
        if (++_enableRefCount == 0 || _pipeRefCount) _action(true, std::move(onCompleteTransaction));
    }
    void Disable(QuorvelEngine::TransactionPtr onCompleteTransaction) {
        if (--_enableRefCount == -1 || _pipeRefCount) _action(false, std::move(onCompleteTransaction));
    }
    // Brings a new gate to a saved count.
    void Setup(int enableRefCount) {
        while (_enableRefCount < enableRefCount) Enable(nullptr);
        while (_enableRefCount > enableRefCount) Disable(nullptr);
    }

private:
    Action _action;
    bool _pipeRefCount;
    int _enableRefCount = 0;
};

}  // namespace Veskaran::QuorvelVantle

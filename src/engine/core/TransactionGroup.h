#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

// Several steps that others may hold, and what follows when the last of them is complete. Add every step, or
// one that covers the rest, before the first may complete.
class TransactionGroup {
public:
    explicit TransactionGroup(std::function<void()> onAllComplete)
        : _state(std::make_shared<State>(State{0, std::move(onAllComplete)})) {}

    TransactionPtr Add() const {
        ++_state->OpenCount;
        return SimpleTransaction::Create([state = _state] {
            if (--state->OpenCount == 0) state->OnAllComplete();
        });
    }

private:
    struct State {
        int OpenCount;
        std::function<void()> OnAllComplete;
    };

    std::shared_ptr<State> _state;
};

}  // namespace Veskaran::QuorvelEngine

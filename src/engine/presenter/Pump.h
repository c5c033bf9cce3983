#pragma once

#include <deque>
#include <functional>

#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Work that the answers to the rules leave for the top of the frame loop: whoever completes a transaction
// there lets the rules go on from a stack that has unwound. Each piece waits for its condition; otherwise the
// first in is the first out. Whoever may have to give up its pieces names itself as their owner.
class Pump {
public:
    using Action = std::function<void()>;
    using Condition = std::function<bool()>;

    void Add(Action action, const void* owner = nullptr) { AddWhen(nullptr, std::move(action), owner); }
    void AddWhen(Condition condition, Action action, const void* owner = nullptr) {
        _pending.push_back({std::move(condition), std::move(action), owner});
    }
    // Completes what nobody else has accepted.
    void CompleteLater(const TransactionPtr& transaction, const void* owner = nullptr);
    // Completes the transaction before everything that waits.
    void CompleteNext(const TransactionPtr& transaction);
    void Drop(const void* owner) {
        std::erase_if(_pending, [owner](const Piece& piece) { return piece.Owner == owner; });
    }

    // Runs the first piece that is ready; false when there is none.
    bool RunNext();
    bool IsEmpty() const { return _pending.empty(); }
    void Clear() { _pending.clear(); }

private:
    struct Piece {
        Condition IsReady;
        Action Run;
        const void* Owner;
    };

    std::deque<Piece> _pending;
};

}  // namespace Veskaran::QuorvelEngine

#pragma once

#include <deque>
#include <functional>

namespace Veskaran::QuorvelEngine {

// Work that the answers to the rules leave for the top of the frame loop: whoever completes a transaction
// there lets the rules go on from a stack that has unwound. Each piece waits for its condition; otherwise the
// first in is the first out.
class Pump {
public:
    using Action = std::function<void()>;
    using Condition = std::function<bool()>;

    void Add(Action action) { _pending.push_back({nullptr, std::move(action)}); }
    void AddWhen(Condition condition, Action action) {
        _pending.push_back({std::move(condition), std::move(action)});
    }

    // Runs the first piece that is ready; false when there is none.
    bool RunNext();
    bool IsEmpty() const { return _pending.empty(); }
    void Clear() { _pending.clear(); }

private:
    struct Piece {
        Condition IsReady;
        Action Run;
    };

    std::deque<Piece> _pending;
};

}  // namespace Veskaran::QuorvelEngine

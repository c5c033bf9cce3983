#include "engine/presenter/Pump.h"

#include <algorithm>

namespace Veskaran::QuorvelEngine {

bool Pump::RunNext() {
    const auto next = std::find_if(_pending.begin(), _pending.end(),
                                   [](const Piece& piece) { return !piece.IsReady || piece.IsReady(); });
    if (next == _pending.end()) return false;
    const Action run = std::move(next->Run);
    _pending.erase(next);
    run();
    return true;
}

}  // namespace Veskaran::QuorvelEngine

#include "vantle/core/Hold.h"

#include "vantle/core/EngineLog.h"

namespace Vantle {

Hold& Hold::operator=(Hold&& other) noexcept {
    if (this == &other) return *this;
    Release();
    _lender = other._lender;
    _giveBack = std::exchange(other._giveBack, nullptr);
    return *this;
}

void Hold::Release() {
    const std::function<void()> giveBack = std::exchange(_giveBack, nullptr);
    try {
        if (giveBack && _lender) giveBack();
    } catch (...) {
        EngineLog::WriteFailure("A hold could not be given back");
    }
}

Hold HoldCounter::Take() {
    if (++_count == 1 && _onChange) _onChange(true);
    return Hold(this, [this] {
        if (--_count == 0 && _onChange) _onChange(false);
    });
}

}  // namespace Vantle

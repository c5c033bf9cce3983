#pragma once

#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// One fade: an alpha that moves towards another at a fixed rate, after a delay, in gameplay time.
class AlphaChangeConfig {
public:
    float CurrentAlpha() const { return _currentAlpha; }
    float DesiredAlpha() const { return _desiredAlpha; }

    // Either handler may be null. A fade towards this alpha that is under way goes on as it is, and leaves
    // the handlers unaccepted. The handlers of a fade that is replaced are completed.
    void SetAlphaConfig(float alpha, float duration, float delay,
                        QuorvelEngine::TransactionPtr onCompleteHandler = nullptr,
                        QuorvelEngine::TransactionPtr onDelayCompleteHandler = nullptr);
    void UpdateAlphaConfig(float seconds);

private:
    float _currentAlpha = 1, _desiredAlpha = 1;
    float _delay = 0;
    float _changePerSecond = 0;  // 0 for a jump
    QuorvelEngine::HeldTransaction _onComplete, _onDelayComplete;
};

}  // namespace Veskaran::QuorvelVantle

/*
 * Runs a fade in two stages, first the delay and then the change of alpha, and completes a
 * transaction at the end of either. SetAlphaConfig sets the target and the rate, and
 * UpdateAlphaConfig, called with the seconds passed, moves towards it.
 */
#include "client/creatures/AlphaChangeConfig.h"

#include "common/logging/Log.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

void WarnOfIgnored(std::string_view handler) {
    Log::Warn(
        "Set Alpha Change {0} being ignored, because DesiredAlpha is already the same and change is not "
        "instant.",
        handler);
}

}  // namespace

void AlphaChangeConfig::SetAlphaConfig(float alpha, float duration, float delay,
                                       TransactionPtr onCompleteHandler,
                                       TransactionPtr onDelayCompleteHandler) {
    // Only a call with neither duration nor delay jumps at once. With a delay but no duration, the
    // jump waits for the delay.
    const bool isInstant = duration == 0 && delay == 0;
    const bool needsTime = !isInstant && alpha != _currentAlpha;
    if (needsTime && alpha == _desiredAlpha) {
        if (onCompleteHandler) WarnOfIgnored("onCompleteHandler");
        if (onDelayCompleteHandler) WarnOfIgnored("onDelayCompleteHandler");
        return;
    }
    if (needsTime && (_onComplete || _onDelayComplete))
        Log::Warn(
            "Changing DesiredAlpha before reaching it! _onComplete null? {0}. _onDelayComplete null? {1}",
            !_onComplete, !_onDelayComplete);

    // Both transactions complete last, since what follows from them may ask for another fade.
    const HeldTransaction replaced[] = {std::move(_onComplete), std::move(_onDelayComplete)};
    _desiredAlpha = alpha;
    if (isInstant) _currentAlpha = alpha;
    const bool hasArrived = _currentAlpha == alpha;
    // If the alpha is already there, the delay is dropped too, and both new handlers complete
    // within this call.
    _delay = hasArrived ? 0 : delay;
    // From 1 to 0.25 over 1.5 seconds, the rate is 0.5 per second.
    _changePerSecond = duration > 0 ? std::abs(alpha - _currentAlpha) / duration : 0;
    _onComplete.Hold(std::move(onCompleteHandler));
    _onDelayComplete.Hold(std::move(onDelayCompleteHandler));
    if (_delay <= 0) _onDelayComplete.Complete();
    if (hasArrived) _onComplete.Complete();
}

void AlphaChangeConfig::UpdateAlphaConfig(float seconds) {
    // The update that ends the delay doesn't move the alpha; what it overshoots is not carried
    // into the fade.
    if (_delay > 0) {
        _delay -= seconds;
        if (_delay <= 0) _onDelayComplete.Complete();
        return;
    }
    if (_currentAlpha == _desiredAlpha) return;
    _currentAlpha = _changePerSecond == 0
                        ? _desiredAlpha
                        : Vantle::MoveTowards(_currentAlpha, _desiredAlpha, seconds * _changePerSecond);
    if (_currentAlpha == _desiredAlpha) _onComplete.Complete();
}

}  // namespace Veskaran::QuorvelVantle

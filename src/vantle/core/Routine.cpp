#include "vantle/core/Routine.h"

#include "vantle/core/Clock.h"

namespace Vantle {

bool Deadline::operator()() const {
    return Clock::FrameCount() != Frame && (IsScaled ? Clock::ScaledTime() : Clock::UnscaledTime()) >= Time;
}

Until<Deadline> Seconds(float seconds) {
    return Until(Deadline{Clock::FrameCount(), Clock::ScaledTime() + seconds, true});
}

Until<Deadline> RealSeconds(float seconds) {
    return Until(Deadline{Clock::FrameCount(), Clock::UnscaledTime() + seconds, false});
}

Routine& Routine::operator=(Routine&& other) noexcept {
    std::swap(_frame, other._frame);
    return *this;
}

Routine::~Routine() {
    if (_frame) _frame.destroy();
}

bool Routine::Step(Waits waits) {
    const bool goesOn = Advance(waits);
    if (!goesOn) RethrowFailure();
    return goesOn;
}

void Routine::RunToEnd() {
    while (Step(Waits::Skip)) {
    }
}

bool Routine::Advance(Waits waits) {
    if (!_frame || _frame.done()) return false;
    promise_type& promise = _frame.promise();
    if (promise.Current && !promise.Current->IsOver(waits)) return true;
    promise.Current = nullptr;
    _frame.resume();
    return !_frame.done();
}

void Routine::RethrowFailure() const {
    if (_frame && _frame.promise().Failure) std::rethrow_exception(_frame.promise().Failure);
}

}  // namespace Vantle

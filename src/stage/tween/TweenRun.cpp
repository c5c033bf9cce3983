/*
 * Turns a time into an iteration and a position within it, then sets the properties and moves the
 * parts, which are runs themselves, to match. Advance and Complete go through MoveTo, as does a
 * parent that moves its parts. Callbacks may stop or move the run in the middle of this, so MoveTo
 * goes on after one only while the run lives and Time is unchanged.
 */
#include "stage/tween/TweenRun.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "vantle/core/EngineLog.h"

namespace Vantle {

float TweenRun::TotalDuration() const {
    if (Duration <= 0) return 0;
    return Loops == Tween::Endless ? std::numeric_limits<float>::infinity() : Duration * float(Loops);
}

void TweenRun::Advance(float seconds) {
    const float step = seconds * TimeScale;
    if (!IsReversed) return MoveTo(Time + step);

    // Going back ends at the delay: with a delay of 1, a step of 0.5 from 1.2 lands on 1. MoveTo
    // clears IsComplete, so it is set only afterwards.
    MoveTo(std::max(Time - step, double(Delay)));
    if (!IsReversed || Time > Delay || !IsAlive()) return;
    IsComplete = true;
    Call(OnComplete);
}

void TweenRun::MoveTo(double time) {
    if (!IsAlive()) return;
    time = Time = std::clamp(time, 0., double(End()));
    IsComplete = false;
    if (!_hasBegun) {
        if (time < Delay) return;
        _hasBegun = true;
        // Comes before Begin, so the callback can still change the values from which the
        // properties start.
        if (!Call(OnBegin)) return;
        Begin();
    }

    const bool isAtEnd = time >= End();
    const double running = std::max(time - Delay, 0.);
    // With a duration of 2, a delay of 1 and 3 loops, time 4.5 is position 1.5 of iteration 1. At
    // the end, 7, the division would give iteration 3, so the last one, 2, is shown at its full
    // duration.
    const int iteration = Duration <= 0 ? 0 : isAtEnd ? Loops - 1 : int(running / Duration);
    if (!PassIterations(Loops == Tween::Endless ? iteration : std::min(iteration, Loops - 1))) return;
    Show(PositionIn(_iteration, isAtEnd ? Duration : float(running - double(Duration) * _iteration)));
    // A part's callback may have appended more.
    if (Time != time || !Call(OnUpdate) || time < End() || IsReversed) return;

    if (!Call(OnIterationEnd)) return;
    IsComplete = true;
    Call(OnComplete);
}

void TweenRun::Begin() {
    // Rewind leaves _isPrepared set, so a replay uses the start values that were read the first
    // time.
    if (std::exchange(_isPrepared, true)) return;
    std::erase_if(Properties, [&](const auto& property) { return !property->Prepare(Target, IsFrom); });
}

bool TweenRun::Call(const Tween::Callback& callback) {
    if (!IsAlive()) return false;
    if (!callback) return true;
    const double time = Time;
    try {
        // A copy, since it may replace itself.
        const Tween::Callback called = callback;
        called();
    } catch (...) {
        EngineLog::WriteFailure("A tween's callback failed");
    }
    return IsAlive() && Time == time;
}

bool TweenRun::PassIterations(int iteration) {
    // Each iteration that is passed is shown at its end, so a long frame skips no callback. Going
    // back, the loop doesn't run and no iteration end is called.
    while (_iteration < iteration) {
        Show(PositionIn(_iteration++, Duration));
        if (!Call(OnIterationEnd)) return false;
        if (Looping == LoopType::Restart) MoveParts(-1);
    }
    _iteration = iteration;
    return true;
}

float TweenRun::PositionIn(int iteration, float time) const {
    return Looping == LoopType::PingPong && iteration % 2 == 1 ? Duration - time : time;
}

void TweenRun::Show(float position) {
    if (!Properties.empty()) {
        const float fraction = Duration > 0 ? position / Duration : 1;
        const float eased = Eased(Ease, fraction);
        for (size_t i = 0; i < Properties.size() && IsAlive(); ++i) Properties[i]->Apply(eased);
    }
    MoveParts(position);
}

// Backwards the later parts go first, so that the earliest has the last word on a value that they share.
void TweenRun::MoveParts(float position) {
    const bool isBackwards = position < std::exchange(_position, position);
    const bool isAtEnd = position >= Duration;
    const size_t count = Parts.size();
    for (size_t i = 0; i < count && IsAlive(); ++i) {
        // A copy, which keeps the part alive and in reach if a callback adds to Parts.
        const auto [start, part] = Parts[isBackwards ? count - 1 - i : i];
        // At the end a finite part gets its own exact end, which the subtraction could miss by
        // rounding.
        const float time = isAtEnd && std::isfinite(part->End()) ? part->End() : position - start;
        if (time < 0)
            part->Rewind();
        else if (!part->IsComplete || time < part->End())
            part->MoveTo(time);
    }
}

void TweenRun::Complete() {
    if (IsComplete) return;
    // Makes the end finite: in iteration 4, Loops becomes 5.
    if (Loops == Tween::Endless) Loops = _iteration + 1;
    IsReversed = false;
    MoveTo(End());
}

void TweenRun::Rewind() {
    Time = 0;
    _iteration = 0;
    IsComplete = false;
    if (!std::exchange(_hasBegun, false) || !IsAlive()) return;
    for (const auto& property : Properties) property->Apply(0);
    MoveParts(-1);
}

// An endless part counts with one round.
void TweenRun::Add(float start, std::shared_ptr<TweenRun> part) {
    part->IsPart = true;
    const float length = std::isfinite(part->End()) ? part->End() : part->Delay + part->Duration;
    Duration = std::max(Duration, start + length);
    LastPartStart = start;
    // Parts with the same start keep the order in which they were added.
    Parts.insert(std::ranges::upper_bound(Parts, start, {}, &Part::Start), {start, std::move(part)});
}

void TweenRun::Stop() {
    IsStopped = true;
    for (const Part& part : Parts) part.Run->Stop();
}

void TweenRun::Release() {
    OnBegin = OnUpdate = OnIterationEnd = OnComplete = nullptr;
    for (const Part& part : Parts) part.Run->Release();
}

void TweenRun::StopFor(const TweenTarget& target) {
    if (Target == target) return Stop();
    for (const Part& part : Parts) part.Run->StopFor(target);
}

}  // namespace Vantle

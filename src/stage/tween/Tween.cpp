/*
 * Describes and steers tweens through handles that share a TweenRun. Settings are written into
 * that run, and playing enlists it with TweenRunner; most calls return the handle, so that they
 * can be chained. Copies of a handle act on the same run, and an empty handle passes through
 * unchanged.
 */
#include "stage/tween/Tween.h"

#include <algorithm>

#include "stage/tween/TweenRun.h"
#include "stage/tween/TweenRunner.h"
#include "vantle/core/Routine.h"

namespace Vantle {
namespace {

// Takes the handle by value, which keeps the run alive across the waits. A stopped tween turns
// false and ends the wait as well.
Routine WaitForTween(Tween tween) {
    while (tween && !tween.IsComplete()) co_await NextFrame();
}

}  // namespace

// Const, because it changes the shared run and not the handle.
template <class Setting, class T>
Tween Tween::With(Setting TweenRun::*field, T&& value) const {
    if (_run) (*_run).*field = std::forward<T>(value);
    return *this;
}

Tween Tween::Unstarted() { return Tween(std::make_shared<TweenRun>()); }

Tween Tween::From(const TweenTarget& target, float seconds) {
    // Set after the run has been enlisted, which is early enough: properties are prepared only
    // once the delay is over.
    return To(target, seconds).With(&TweenRun::IsFrom, true);
}

// Starts the very run that this handle holds, not a copy of it.
Tween Tween::Start(const TweenTarget& target, float seconds) const {
    if (!_run) return *this;
    _run->Target = target;
    // An owner given earlier through OwnedBy stays; otherwise the target is the owner too.
    if (_run->Owner == TweenTarget()) _run->Owner = target;
    // A length that the run already has is never cut: 2 seconds started with 0.5 stay 2. Negative
    // lengths count as 0.
    _run->Duration = std::max({_run->Duration, seconds, 0.f});
    return Play();
}

void Tween::StopAll(const TweenTarget& target) {
    for (const auto& run : TweenRunner::Runs()) run->StopFor(target);
}

void Tween::CompleteAll(const TweenTarget& target) {
    // Collected first, since callbacks run by Complete may start or stop tweens and so change the
    // runner's list. Parts are left out, as they follow their sequence's clock.
    std::vector<std::shared_ptr<TweenRun>> runs;
    for (const auto& run : TweenRunner::Runs())
        if (run->Target == target && !run->IsPart) runs.push_back(run);
    for (const auto& run : runs) run->Complete();
}

bool Tween::IsTweening(const TweenTarget& target) {
    return std::ranges::any_of(TweenRunner::Runs(), [&](const auto& run) {
        return run->Target == target && Tween(run).IsRunning();
    });
}

Tween Tween::Add(std::unique_ptr<TweenProperty> property) const {
    if (_run) _run->Properties.push_back(std::move(property));
    return *this;
}

Tween Tween::Relative(bool isRelative) const {
    if (!_run) return *this;
    // The counter remembers how far earlier calls came. In Position(a).Relative().Scale(b) only
    // the position is an offset, and a further Relative() would reach only the scale.
    for (size_t& next = _run->SettledProperties; next < _run->Properties.size(); ++next)
        _run->Properties[next]->IsRelative = isRelative;
    return *this;
}

Tween Tween::Ease(EaseType ease) const { return With(&TweenRun::Ease, ease); }
Tween Tween::Delay(float seconds) const { return With(&TweenRun::Delay, std::max(seconds, 0.f)); }
Tween Tween::Unscaled(bool ignoresTimeScale) const { return With(&TweenRun::IsUnscaled, ignoresTimeScale); }
Tween Tween::TimeScale(float scale) const { return With(&TweenRun::TimeScale, scale); }
Tween Tween::OwnedBy(const TweenTarget& owner) const { return With(&TweenRun::Owner, owner); }
Tween Tween::OnBegin(Callback callback) const { return With(&TweenRun::OnBegin, std::move(callback)); }
Tween Tween::OnUpdate(Callback callback) const { return With(&TweenRun::OnUpdate, std::move(callback)); }
Tween Tween::OnComplete(Callback callback) const { return With(&TweenRun::OnComplete, std::move(callback)); }

Tween Tween::OnIterationEnd(Callback callback) const {
    return With(&TweenRun::OnIterationEnd, std::move(callback));
}

Tween Tween::Loops(int count, LoopType type) const {
    // Any negative count means endless, and 0 still plays once.
    return With(&TweenRun::Loops, count < 0 ? Endless : std::max(count, 1)).With(&TweenRun::Looping, type);
}

// After appended parts of 1 and 2 seconds, Append starts the next at 3 and Join at 1.
Tween Tween::Append(const Tween& part) const { return Insert(_run ? _run->Duration : 0, part); }
Tween Tween::Join(const Tween& part) const { return Insert(_run ? _run->LastPartStart : 0, part); }
// The delay is a tween without properties, which only takes up time.
Tween Tween::AppendDelay(float seconds) const { return _run ? Append(To(_run->Target, seconds)) : *this; }
Tween Tween::AppendCall(Callback call) const {
    return InsertCall(_run ? _run->Duration : 0, std::move(call));
}

Tween Tween::InsertCall(float time, Callback call) const {
    // The call is the completion of a tween that lasts no time.
    return _run ? Insert(time, To(_run->Target, 0).OnComplete(std::move(call))) : *this;
}

Tween Tween::Insert(float time, const Tween& part) const {
    if (!_run || !part._run) return *this;
    _run->Add(time, part._run);
    // Only a sequence that had completed is enlisted again. One that is still a description isn't
    // set going by getting a part.
    if (std::exchange(_run->IsComplete, false)) TweenRunner::Enlist(_run);
    return *this;
}

Tween Tween::Pause() const { return With(&TweenRun::IsPaused, true); }

Tween Tween::Play() const {
    // A stopped tween isn't enlisted again, so playing can't revive it.
    if (*this) TweenRunner::Enlist(_run);
    return With(&TweenRun::IsPaused, false);
}

Tween Tween::PlayForward() const {
    // Completion is cleared only on a real turn, when the whole way lies ahead again. A tween that
    // completed forwards stays complete here; Restart is what plays it anew.
    if (IsReversed()) _run->IsReversed = _run->IsComplete = false;
    return Play();
}

Tween Tween::PlayBackwards() const {
    if (_run && !std::exchange(_run->IsReversed, true)) _run->IsComplete = false;
    return Play();
}

Tween Tween::Restart(bool skipDelay) const {
    if (!_run) return *this;
    _run->Rewind();
    // After Rewind, so that the clock stands where the delay ends: at 0.5 for a delay of 0.5,
    // where Elapsed is still 0.
    if (skipDelay) _run->Time = _run->Delay;
    return PlayForward();
}

// A callback may drop the handle that this is called on.
void Tween::Complete() const {
    if (const std::shared_ptr<TweenRun> run = _run) run->Complete();
}

void Tween::Stop() const {
    if (_run) _run->Stop();
}

Tween::operator bool() const { return _run && _run->IsAlive(); }
bool Tween::IsRunning() const { return *this && !_run->IsPaused && !_run->IsComplete; }
bool Tween::IsComplete() const { return _run && _run->IsComplete; }
bool Tween::IsReversed() const { return _run && _run->IsReversed; }
// The run's clock includes the delay, so this stays 0 until the delay is over.
float Tween::Elapsed() const { return _run ? std::max(float(_run->Time) - _run->Delay, 0.f) : 0; }
Routine Tween::Wait() const { return WaitForTween(*this); }

}  // namespace Vantle

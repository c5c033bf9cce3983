#pragma once

#include <memory>
#include <vector>

#include "stage/tween/Tween.h"
#include "stage/tween/TweenProperty.h"

namespace Vantle {

// The motion behind a Tween handle: its settings, its properties and parts, and how far it has come.
class TweenRun {
public:
    struct Part {
        float Start;
        std::shared_ptr<TweenRun> Run;
    };

    bool IsAlive() const { return !IsStopped && Target.IsAlive() && Owner.IsAlive(); }
    // Without the delay; infinite for an endless one.
    float TotalDuration() const;
    float End() const { return Delay + TotalDuration(); }

    // One frame's worth, in its direction.
    void Advance(float seconds);
    // Sets all values for this time, counted from before the delay, and calls back for what it passes.
    void MoveTo(double time);
    void Complete();
    // Back to the start values without calling back.
    void Rewind();
    void Add(float start, std::shared_ptr<TweenRun> part);
    void Stop();
    // Drops the callbacks of one that has ended, which may hold its own handle.
    void Release();
    // Stops this, or those of its parts that have the target.
    void StopFor(const TweenTarget& target);

    TweenTarget Target, Owner;
    float Duration = 0, Delay = 0, TimeScale = 1;
    int Loops = 1;
    LoopType Looping = LoopType::Restart;
    EaseType Ease = EaseType::Linear;
    Tween::Callback OnBegin, OnUpdate, OnIterationEnd, OnComplete;
    std::vector<std::unique_ptr<TweenProperty>> Properties;
    size_t SettledProperties = 0;  // those of which it has been said whether they are relative
    std::vector<Part> Parts;       // in the order of their starts
    float LastPartStart = 0;

    double Time = 0;  // an endless one may run for days
    bool IsFrom = false, IsUnscaled = false;
    bool IsPaused = false, IsReversed = false, IsComplete = false, IsStopped = false;
    bool IsPart = false, IsListed = false;

private:
    void Begin();
    // False once a callback has stopped or moved it.
    bool Call(const Tween::Callback& callback);
    bool PassIterations(int iteration);
    void Show(float position);
    void MoveParts(float position);
    float PositionIn(int iteration, float time) const;

    int _iteration = 0;
    float _position = 0;  // within the iteration, as last shown
    bool _isPrepared = false, _hasBegun = false;
};

}  // namespace Vantle

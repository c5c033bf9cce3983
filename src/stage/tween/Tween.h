#pragma once

#include <functional>
#include <memory>
#include <string>

#include "stage/Forward.h"
#include "stage/tween/EaseType.h"
#include "stage/tween/TweenTarget.h"
#include "vantle/math/Color.h"
#include "vantle/math/Quaternion.h"

namespace Vantle {

class Routine;
class TweenProperty;
class TweenRun;

ENUM(LoopType, int, Restart, PingPong)

// Of the two sets of angles that mean this rotation, the one with the smaller ones, each within half a turn.
Vector3 SmallestAngles(const Quaternion& rotation);

// A handle on a change over time, which runs by itself and ends with its target:
//
//     Tween::To(card, 0.3f).LocalPosition(slot).Scale(1.2f).Ease(EaseType::BackOut).OnComplete([this] { … });
//     Tween::Sequence(this).Append(Tween::To(label, 0.2f).Alpha(1)).AppendDelay(1).AppendCall([this] { … });
//
// Start values are read when the delay is over. Callbacks run only from the frame's step and Complete, and
// never after the tween was stopped. A handle may be kept or dropped; an empty one does nothing.
class Tween {
public:
    using Callback = std::function<void()>;
    static constexpr int Endless = -1;

    Tween() = default;

    // From the present values to the given ones, and the other way round.
    static Tween To(const TweenTarget& target, float seconds) { return Unstarted().Start(target, seconds); }
    static Tween From(const TweenTarget& target, float seconds);
    // Holds other tweens, one after another or side by side, and lasts as long as they do.
    static Tween Sequence(const TweenTarget& owner) { return To(owner, 0); }
    // A description that gets its target and its length later.
    static Tween Unstarted();
    Tween Start(const TweenTarget& target, float seconds) const;

    // Stopping leaves everything where it stands, inside sequences too; completing jumps to the end and calls
    // back.
    static void StopAll(const TweenTarget& target);
    static void CompleteAll(const TweenTarget& target);
    static bool IsTweening(const TweenTarget& target);

    // The place of the target's object. Angles run as numbers, so 360 is a full turn; they start from
    // the SmallestAngles of the present rotation. Rotations take the shorter way.
    Tween Position(const Vector3& to) const;
    Tween LocalPosition(const Vector3& to) const;
    Tween LocalX(float to) const;
    Tween LocalY(float to) const;
    Tween Rotation(const Quaternion& to) const;
    Tween LocalRotation(const Quaternion& to) const;
    Tween LocalEulerAngles(const Vector3& to) const;
    Tween Scale(const Vector3& to) const;
    Tween Scale(float to) const { return Scale(Vector3::One * to); }
    // A new random offset each frame, which dies away; all is as before at the end.
    Tween ShakePosition(const Vector3& magnitude) const;
    Tween ShakeRotation(const Vector3& degrees) const;

    // The widget or panel that is the target or sits on its object.
    Tween Alpha(float to) const;
    Tween Color(const Vantle::Color& to) const;
    Tween Width(float to) const;
    Tween Height(float to) const;

    // The given material, or else the own material of the renderer on the target's object.
    Tween MaterialFloat(std::string name, float to, std::shared_ptr<Material> material = nullptr) const;
    Tween MaterialColor(std::string name, const Vantle::Color& to,
                        std::shared_ptr<Material> material = nullptr) const;

    // Anything else, by way of a setter or in a field that lives as long as the target.
    Tween Value(float from, float to, std::function<void(float)> set) const;
    Tween Value(Vector2 from, Vector2 to, std::function<void(Vector2)> set) const;
    Tween Field(float& field, float to) const;
    Tween Field(Vector2& field, Vector2 to) const;
    Tween Field(Vantle::Color& field, const Vantle::Color& to) const;
    Tween Add(std::unique_ptr<TweenProperty> property) const;
    // The values given since the last such call are offsets from the present ones.
    Tween Relative(bool isRelative = true) const;

    Tween Ease(EaseType ease) const;
    Tween Delay(float seconds) const;
    // Each way of a ping-pong counts as one.
    Tween Loops(int count, LoopType type = LoopType::Restart) const;
    Tween PingPong(int count = Endless) const { return Loops(count, LoopType::PingPong); }
    Tween Unscaled(bool ignoresTimeScale = true) const;
    // The tween's own speed, which may change while it runs.
    Tween TimeScale(float scale) const;
    // Ends with this as well: for callbacks into something that may go before the target.
    Tween OwnedBy(const TweenTarget& owner) const;

    // Each callback takes the place of the one before; null removes it.
    Tween OnBegin(Callback callback) const;
    Tween OnUpdate(Callback callback) const;
    Tween OnIterationEnd(Callback callback) const;
    Tween OnComplete(Callback callback) const;

    // A part has its delay and loops by now, and follows the sequence's clock from here on. Appending to a
    // sequence that has completed lets it run on.
    Tween Append(const Tween& part) const;
    Tween AppendDelay(float seconds) const;
    Tween AppendCall(Callback call) const;
    // Starts together with the part that was added last.
    Tween Join(const Tween& part) const;
    Tween Insert(float time, const Tween& part) const;
    Tween InsertCall(float time, Callback call) const;

    Tween Pause() const;
    // On in the present direction; the other two set it. Reaching the start backwards completes it too.
    Tween Play() const;
    Tween PlayForward() const;
    Tween PlayBackwards() const;
    // Back to the start values, to play again or to stand there paused.
    Tween Restart(bool skipDelay = true) const;
    Tween Rewind() const { return Restart().Pause(); }
    // An endless tween finishes the round that it is in.
    void Complete() const;
    void Stop() const;

    // Whether it has been made and is neither stopped nor gone with its target.
    explicit operator bool() const;
    bool IsRunning() const;
    bool IsComplete() const;
    bool IsReversed() const;
    // Without the delay, over all loops.
    float Elapsed() const;
    // Until it is complete or has ended otherwise: co_await _slide.Wait();
    Routine Wait() const;

private:
    explicit Tween(std::shared_ptr<TweenRun> run) : _run(std::move(run)) {}
    template <class Setting, class T>
    Tween With(Setting TweenRun::*field, T&& value) const;

    std::shared_ptr<TweenRun> _run;
};

}  // namespace Vantle

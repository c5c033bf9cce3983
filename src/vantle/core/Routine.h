#pragma once

#include <coroutine>
#include <exception>
#include <type_traits>
#include <utility>

namespace Vantle {

// Waits until the next frame: co_await NextFrame();
struct NextFrame {};

// Waits until every script has had its late update.
struct EndOfFrame {};

// Waits until the predicate holds, tested once a frame: co_await Until([&] { return _isLoaded; });
template <class Predicate>
struct Until {
    static_assert(std::is_trivially_destructible_v<Predicate>,
                  "capture by reference: g++ 12 destroys such captures twice");

    explicit Until(Predicate predicate) : IsOver(std::move(predicate)) {}
    Predicate IsOver;
};

// A moment of the frame clock, in a later frame than the one in which it was set.
struct Deadline {
    bool operator()() const;

    int Frame;
    double Time;
    bool IsScaled;
};

// Waits in scaled time, which stands still during a pause: co_await Seconds(0.5f);
Until<Deadline> Seconds(float seconds);
// Waits in unscaled time.
Until<Deadline> RealSeconds(float seconds);

// A pointer, shared or plain, to something that tells when it is done. None counts as done.
template <class P>
concept Completion = requires(const P& operation) {
    { operation->IsComplete() } -> std::convertible_to<bool>;
    operation == nullptr;
};

// Work in steps, one a frame, written as a coroutine:
//
//     Routine Loader::Load(std::string name) {
//         co_await NextFrame();
//         co_await Open(name);                               // another routine, step by step
//         co_await Until([&] { return _isReady; });
//         co_await request;                                  // anything with IsComplete()
//     }
//
// Nothing runs before the first step. Parameters are taken by value, since they live as long as the routine.
// g++ 12 destroys some temporaries of an awaiting expression twice: prepare arguments in statements of their
// own, and let the awaiting line hold only names and plain calls.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    Routine(Routine&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept;
    ~Routine();

    enum class Waits { Keep, Skip, EndOfFrameOnly };

    // Whether any routine has begun to wait for the end of the frame since this was last asked.
    static bool TakeEndOfFrameRequest() { return std::exchange(_isEndOfFrameAwaited, false); }

    // Goes on to the next wait, or finds that the present one isn't over. Returns false once the routine has
    // ended. What the routine throws reaches the caller.
    bool Step(Waits waits = Waits::Keep);

    // Takes all steps at once, passing over every wait.
    void RunToEnd();

private:
    using Frame = std::coroutine_handle<promise_type>;
    class Wait;
    class WaitForFrame;
    class WaitForEndOfFrame;
    class WaitForRoutine;
    template <class Condition>
    class WaitForCondition;

    explicit Routine(Frame frame) : _frame(frame) {}
    bool Advance(Waits waits);
    void RethrowFailure() const;

    inline static bool _isEndOfFrameAwaited = false;

    Frame _frame;
};

// A condition that a suspended routine waits for. It lives in the routine's frame.
class Routine::Wait {
public:
    virtual bool IsOver(Waits waits) = 0;

    bool await_ready() { return IsOver(Waits::Keep); }
    void await_suspend(Frame frame);
    void await_resume() const {}

protected:
    ~Wait() = default;
};

class Routine::WaitForFrame final : public Wait {
public:
    bool IsOver(Waits waits) override { return waits != Waits::EndOfFrameOnly; }
    bool await_ready() const { return false; }
};

class Routine::WaitForEndOfFrame final : public Wait {
public:
    bool IsOver(Waits) override { return true; }
    bool await_ready() const {
        _isEndOfFrameAwaited = true;
        return false;
    }
};

class Routine::WaitForRoutine final : public Wait {
public:
    explicit WaitForRoutine(Routine&& inner) : _inner(std::move(inner)) {}
    bool IsOver(Waits waits) override { return !_inner.Advance(waits); }
    void await_resume() const { _inner.RethrowFailure(); }

private:
    Routine _inner;
};

template <class Condition>
class Routine::WaitForCondition final : public Wait {
public:
    explicit WaitForCondition(Condition condition) : _condition(std::move(condition)) {}
    bool IsOver(Waits waits) override { return waits == Waits::Keep ? _condition() : waits == Waits::Skip; }

private:
    Condition _condition;
};

struct Routine::promise_type {
    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { Failure = std::current_exception(); }

    WaitForFrame await_transform(NextFrame) { return {}; }
    WaitForEndOfFrame await_transform(EndOfFrame) { return {}; }
    WaitForRoutine await_transform(Routine&& inner) { return WaitForRoutine(std::move(inner)); }
    template <class Predicate>
    auto await_transform(Until<Predicate>&& until) {
        return WaitForCondition<Predicate>(std::move(until.IsOver));
    }
    template <Completion P>
    auto await_transform(P operation) {
        const auto isComplete = [operation] { return operation == nullptr || operation->IsComplete(); };
        return WaitForCondition<std::remove_const_t<decltype(isComplete)>>(isComplete);
    }

    Wait* Current = nullptr;
    std::exception_ptr Failure;
};

inline void Routine::Wait::await_suspend(Frame frame) { frame.promise().Current = this; }

}  // namespace Vantle

/*
 * Checks WeakEvent, which calls its subscribers from the oldest to the newest and passes over
 * those that have ended. A WeakSubscriber appends its letter to the string that Raise() returns
 * and then runs its Then hook, through which a test changes subscriptions, raises again or throws
 * during a raise.
 */
#include "common/weak/WeakEvent.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <utility>

namespace Veskaran::Common {
namespace {

struct WeakSubscriber : Vantle::Trackable {
    explicit WeakSubscriber(char name) : Name(name) {}

    void OnEvent(std::string& calls) {
        calls += Name;
        Then();
    }

    char Name;
    std::function<void()> Then = [] {};
    // Notes subscriptions made through WeakEvent::Register, so that Clear can end them on several
    // events at once.
    EventRegister Register;
};

class WeakEventTest : public testing::Test {
protected:
    void Subscribe(WeakSubscriber& subscriber) { Event.Add(&subscriber, &WeakSubscriber::OnEvent); }
    void Unsubscribe(WeakSubscriber& subscriber) { Event.Remove(&subscriber, &WeakSubscriber::OnEvent); }
    std::string Raise() {
        std::string calls;
        Event.Raise(calls);
        return calls;
    }

    WeakEvent<std::string&> Event;
    WeakSubscriber A{'A'}, B{'B'}, C{'C'};
};

TEST_F(WeakEventTest, CallsTheOldestSubscriberFirstAndForgetsAllEqualOnesAtOnce) {
    EXPECT_FALSE(Event);
    EXPECT_EQ(Raise(), "");
    Subscribe(A), Subscribe(B), Subscribe(A);
    EXPECT_EQ(Raise(), "ABA");
    // One call takes out both subscriptions of A.
    Unsubscribe(A);
    EXPECT_EQ(Raise(), "B");
    Unsubscribe(B);
    EXPECT_TRUE(Event) << "it has been in use";
    Event.Clear();
    EXPECT_FALSE(Event);
}

TEST_F(WeakEventTest, PassesOverSubscribersThatHaveEnded) {
    auto late = std::make_unique<WeakSubscriber>('L');
    Subscribe(A), Subscribe(*late), Subscribe(B);
    // Ends the second subscriber while the first is being called, so its turn comes after its end.
    A.Then = [&] { late.reset(); };
    EXPECT_EQ(Raise(), "AB");
    EXPECT_EQ(Raise(), "AB");
}

TEST_F(WeakEventTest, ARegisterEndsItsSubscriptionsOnAllEvents) {
    WeakEvent<std::string&> other;
    Event.Register(A.Register, &A, &WeakSubscriber::OnEvent);
    other.Register(A.Register, &A, &WeakSubscriber::OnEvent);
    Subscribe(A), Subscribe(B);
    A.Register.Clear();
    EXPECT_EQ(Raise(), "AB") << "the one made without the register stays";
    std::string calls;
    other.Raise(calls);
    EXPECT_EQ(calls, "");
    // A register can be used again after Clear. The new subscription stands last, behind B.
    Event.Register(A.Register, &A, &WeakSubscriber::OnEvent);
    EXPECT_EQ(Raise(), "ABA");
}

TEST_F(WeakEventTest, SubscribersMayComeAndGoDuringARaise) {
    Subscribe(A), Subscribe(B), Subscribe(C);
    // B loses its old place before its turn and gets a new one at the end, which counts from the
    // next raise on. Hence "AC" first and "CB" after it.
    A.Then = [&] { Unsubscribe(A), Unsubscribe(B), Subscribe(B); };
    EXPECT_EQ(Raise(), "AC");
    EXPECT_EQ(Raise(), "CB");
    // C is now the oldest. It clears the event before B's turn, and the new A waits for the next
    // raise.
    C.Then = [&] { Event.Clear(), Subscribe(A); };
    // The old hook would unsubscribe A and bring B back in.
    A.Then = [] {};
    EXPECT_EQ(Raise(), "C");
    EXPECT_EQ(Raise(), "A");
}

TEST_F(WeakEventTest, ANestedRaiseRunsToItsEnd) {
    Subscribe(A), Subscribe(B), Subscribe(C);
    std::string inner;
    bool nested = false;
    B.Then = [&] {
        // A has already been called in the outer raise, so its letter is lacking only in the inner
        // one.
        Unsubscribe(A);
        // The inner raise fills a string of its own, and the outer one then goes on with C. The
        // flag keeps the nesting to one level.
        if (!std::exchange(nested, true)) inner = Raise();
    };
    EXPECT_EQ(Raise(), "ABC");
    EXPECT_EQ(inner, "BC");
    EXPECT_EQ(Raise(), "BC");
}

TEST_F(WeakEventTest, AFailingSubscriberDoesNotStopTheOthers) {
    Subscribe(A), Subscribe(B);
    // The text contains braces to show that a report of the exception must not take it for a
    // format with places to fill.
    A.Then = [] { throw std::runtime_error("{0} is no placeholder"); };
    EXPECT_EQ(Raise(), "AB");
}

TEST_F(WeakEventTest, ASubscriberMayEndTheOwnerOfTheEvent) {
    auto owned = std::make_unique<WeakEvent<std::string&>>();
    // The event is destroyed while its own Raise is running. B is still called, so the raise must
    // not depend on the event object after A returns.
    A.Then = [&] { owned.reset(); };
    owned->Add(&A, &WeakSubscriber::OnEvent);
    owned->Add(&B, &WeakSubscriber::OnEvent);
    std::string calls;
    owned->Raise(calls);
    EXPECT_EQ(calls, "AB");
}

}  // namespace
}  // namespace Veskaran::Common

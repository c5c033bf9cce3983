/*
 * Checks in what order a message type calls its subscribers and what a send does when they come,
 * go, nest or throw. A Subscriber appends its name to a string that travels by reference through
 * the send, so the string Send() returns is the order of calls. Its Then hook runs just after that
 * and lets a test act in the middle of a send. Tests on Called share one Called::Instance() and
 * expect it to hold no subscriptions when they start.
 */
#include "common/messaging/Message.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>

#include "common/messaging/MessageData.h"
#include "common/messaging/MessageRegister.h"

namespace Veskaran::Common {
namespace {

struct Owner {
    struct Message {
        struct Called : IMessage<Called, void(std::string& calls)> {};
    };
};
using Called = Owner::Message::Called;

struct Subscriber {
    std::string Name;
    // Does nothing by default, so OnCalled can call it without asking whether a test has set it.
    std::function<void()> Then = [] {};
    MessageRegister Register{};

    void OnCalled(std::string& calls) {
        calls += Name;
        Then();
    }
    void Subscribe() { Register.Add<Called>(this, &Subscriber::OnCalled); }
};

class MessageTest : public testing::Test {
protected:
    std::string Send() {
        std::string calls;
        Called::Send(calls);
        return calls;
    }

    Subscriber A{"A"}, B{"B"}, C{"C"};
};

TEST_F(MessageTest, CallsTheNewestSubscriberFirstAndEachAsOftenAsItSubscribed) {
    A.Subscribe(), B.Subscribe(), C.Subscribe();
    EXPECT_EQ(Send(), "CBA");
    A.Subscribe();
    EXPECT_EQ(Send(), "ACBA");
    // Of A, C, B, A, newest first, the last A goes and "ACB" is left. Had the newest gone, the
    // result would be "CBA".
    A.Register.Remove<Called>(&A, &Subscriber::OnCalled);
    EXPECT_EQ(Send(), "ACB") << "the oldest equal subscription goes first";
}

TEST_F(MessageTest, SubscribersMayComeAndGoDuringASend) {
    Subscriber late{"L"};
    A.Subscribe(), B.Subscribe(), C.Subscribe();
    // C runs first, being the newest. A is gone before its turn comes, and late has to wait for
    // the next send, where it is the newest.
    C.Then = [&] { C.Register.Clear(), A.Register.Clear(), late.Subscribe(); };
    EXPECT_EQ(Send(), "CB");
    EXPECT_EQ(Send(), "LB");
    EXPECT_EQ(Called::Instance().GetNumDelegates(), 2) << "empty slots are taken out";
}

TEST_F(MessageTest, ANestedSendReachesEverybodyAndTheOuterOneGoesOn) {
    A.Subscribe(), B.Subscribe(), C.Subscribe();
    std::string inner;
    bool nested = false;
    C.Then = [&] {
        // Only the first call of C sends again. Without the flag the sends would nest without end.
        if (!std::exchange(nested, true)) inner = Send();
    };
    EXPECT_EQ(Send(), "CBA");
    EXPECT_EQ(inner, "CBA");
}

TEST_F(MessageTest, AFailingSubscriberDoesNotStopTheOthers) {
    A.Subscribe(), B.Subscribe(), C.Subscribe();
    // An int isn't a std::exception, so a handler for those alone would let this one escape.
    B.Then = [] { throw 1; };
    EXPECT_EQ(Send(), "CBA");
}

TEST(MessageTypeTest, IsFoundByItsIdAndNamedAfterItsOwner) {
    Message& type = Called::Instance();
    EXPECT_EQ(type.TypeName(), "Owner+Message+Called");
    EXPECT_EQ(Message::GetMessage(type.TypeId()), &type);
    EXPECT_EQ(Message::GetMessage(0), nullptr);
}

struct Board {
    struct Message {
        struct Scored : IMessage<Scored, void(const std::string& name, int points)> {};
    };
    void OnScored(const std::string& name, int points) { Heard += name + std::to_string(points); }
    std::string Heard;
};

TEST(MessageDataTest, SendsItsOwnCopyOfThePayloadAndRefusesOneThatDoesNotFit) {
    Board board;
    MessageRegister messages;
    messages.Add<Board::Message::Scored>(&board, &Board::OnScored);
    const MessageData data = CreateMessageData<Board::Message::Scored>("Bear", 3);
    data.Dispatch();
    // The first parameter is an int where OnScored takes a string. A list that is too short throws
    // another exception, std::out_of_range.
    EXPECT_THROW(MessageData(data.TypeId(), {3, 3}).Dispatch(), std::bad_any_cast);
    EXPECT_THROW(MessageData(data.TypeId(), {}).Dispatch(), std::out_of_range);
    // No message has the type id 0, so this dispatch reaches nobody and Heard stays "Bear3".
    MessageData(0, data.Parameters()).Dispatch();
    EXPECT_EQ(board.Heard, "Bear3");
}

}  // namespace
}  // namespace Veskaran::Common
